/*
 * Draws a blue picture with a red strip and lets a one-line tour judge single pixels. An empty
 * failure means that the colour was found, or with "not" that it wasn't.
 */
#include "platform/app/tour.h"
#include "tests/picture_test.h"

namespace platform {
namespace {

class TourPixels : public PictureTest {};

TEST_F(TourPixels, AreCheckedAtTheirPlaceOrNearIt) {
  overlay::quad({0, 0, side, side}, Color{0, 0, 1, 1});
  // The strip decides the rows with "within": 8 pixels miss it, 9 reach it. 1010f0 is at most 16
  // away per channel from the blue, so a tolerance of 15 refuses it.
  overlay::quad({40, 0, 4, side}, Color{1, 0, 0, 1});  // nine pixels right of the middle
  frameSlots().draw();
  const struct {
    const char *text, *failure;
  } cases[] = {
      {"pixel 0.5 0.5 1010f0", ""},
      {"pixel 0.5 0.5 1010f0 15", "t:1: the pixel is 0000ff"},
      {"pixel 0.5 0.5 not ff0000", ""},
      {"pixel 0.5 0.5 ff0000 within 8", "t:1: the pixel is 0000ff"},
      {"pixel 0.5 0.5 ff0000 2 within 9", ""},
      {"pixel 0.5 0.5 not ff0000 within 9", "t:1: the pixel is ff0000"},
      {"pixel 1 1 00ff00 within 999", "t:1: the pixel is 0000ff"},
      {"pixel 2 0 0000ff", "t:1: the place is outside the picture"},
  };
  for (const auto& c : cases) {
    Tour tour("t", c.text);
    tour.advance();
    EXPECT_EQ(tour.failure(), c.failure) << c.text;
  }
}

}  // namespace
}  // namespace platform
