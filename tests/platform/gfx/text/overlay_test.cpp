/*
 * Checks the overlay, which draws text and quads straight in screen pixels with y upwards. Calls
 * gather what is to be drawn, and drawFrame() then returns the finished picture. Tests either look
 * at single pixels or search the picture for ink and compare the box around it with the expected
 * place. Clips form a stack and hold for what is drawn between push and pop. The screen is 200 by
 * 120, on which the numbers in the tests rest.
 */
#include <cmath>

#include "platform/base/text.h"
#include "tests/picture_test.h"

using namespace platform;

namespace {

// The box around everything brighter than half.
struct Ink {
  // The start values lie beyond any pixel, so the first one found sets all four sides. Without
  // ink, right stays below left and pixels stays 0.
  int left = 9999, right = -1, bottom = 9999, top = -1;
  int pixels = 0;
};
Ink inkOf(const Picture& picture, auto&& isInk) {
  Ink ink;
  for (int y = 0; y < picture.height; ++y)
    for (int x = 0; x < picture.width; ++x) {
      // Four bytes a pixel, the bottom row first.
      const uint8_t* p = &picture.pixels[size_t(y * picture.width + x) * 4];
      if (!isInk(p[0], p[1], p[2])) continue;
      ink.left = std::min(ink.left, x);
      ink.right = std::max(ink.right, x);
      ink.bottom = std::min(ink.bottom, y);
      ink.top = std::max(ink.top, y);
      ++ink.pixels;
    }
  return ink;
}
Ink brightInk(const Picture& picture) {
  // 384 is three times 128. Pure red adds up to 255 and does not count, which the test of tags
  // relies on.
  return inkOf(picture, [](int r, int g, int b) { return r + g + b > 384; });
}

class OverlayTest : public PictureTest {
 protected:
  void SetUp() override {
    PictureTest::SetUp();
    setResolution(200, 120, false);
  }
};

TEST_F(OverlayTest, LettersStandUprightAndInPlace) {
  // An F has no symmetry, so the three pixels below would show it mirrored or upside down.
  overlay::text({16, 40, 60, 40}, "F", {.size = 40, .alignX = -1, .alignY = -1, .wrap = false});
  const Picture picture = drawFrame();
  const Ink ink = brightInk(picture);
  EXPECT_NEAR(ink.left, 20, 2);
  // A capital is 0.73 of the size high: 40 gives about 29.
  EXPECT_NEAR(ink.top - ink.bottom, 29, 2);
  EXPECT_GT(ink.bottom, 40);
  expectPixels(picture, {{"the upper bar", ink.right - 2, ink.top - 1, {255, 255, 255}},
                         {"nothing at the foot's right", ink.right - 2, ink.bottom + 1, {0, 0, 0}},
                         {"the stem", ink.left + 1, ink.bottom + 1, {255, 255, 255}}});
}

TEST_F(OverlayTest, AlignsInItsRectangle) {
  const Rect box{20, 20, 160, 80};
  for (int x : {-1, 0, 1})
    for (int y : {-1, 0, 1}) {
      SCOPED_TRACE(std::to_string(x) + " " + std::to_string(y));
      overlay::text(box, "国国", {.size = 20, .alignX = x, .alignY = y});
      const Ink ink = brightInk(drawFrame());
      // The two characters are 40 wide, which leaves 120 of the box's 160, so 60 to either side of
      // its middle at 100. Upwards, a line of about 26 leaves 54 of 80, so 27 each way from 60.
      EXPECT_NEAR((ink.left + ink.right) / 2.0, 100 + x * 60, 2);
      EXPECT_NEAR((ink.bottom + ink.top) / 2.0, 60 + y * 27, 3);
    }
}

TEST_F(OverlayTest, WrapsChineseAnywhereAndWordsAtBlanks) {
  const overlay::TextStyle style{.size = 20};
  const float line = overlay::textSize("国", style).y;
  struct Case {
    const char* text;
    float maxWidth;
    int lines;
    float width;  // 0: not checked
  };
  // A width of 0 sets no limit. At 45, two characters of 20 fit a line, so five take three lines;
  // a long word breaks inside, and one character wider than the limit still gets its line. A final
  // line break opens another line, while an empty text has none. A private-use character takes up
  // 20, a zero-width blank and a skin tone nothing.
  for (const Case& c :
       {Case{"国国国国国", 0, 1, 100}, Case{"国国国国国", 45, 3, 40}, Case{"国\n国国", 0, 2, 40},
        Case{"aaa bbb", 0, 1, 0}, Case{"wwww wwww", 90, 2, 0}, Case{"wwwwwwwwwwwwwwww", 60, 6, 0}, Case{"国", 5, 1, 20},
        Case{"a\n", 0, 2, 0}, Case{"", 0, 0, 0}, Case{"<color=#ff0000>国</color>国", 0, 1, 40}, Case{"\n\n", 50, 3, 0},
        Case{"国\xF4\x8F\xBF\xBD", 0, 1, 40}, Case{"国\u200B国\U0001F3FD", 0, 1, 40}}) {
    SCOPED_TRACE(c.text);
    const Vec2 size = overlay::textSize(c.text, style, c.maxWidth);
    EXPECT_EQ(std::lround(size.y / line), c.lines);
    if (c.width > 0) EXPECT_EQ(size.x, c.width);
    // Limits up to 20 are left out, as a single character may exceed them.
    if (c.maxWidth > 20) EXPECT_LE(size.x, c.maxWidth);
  }
}

TEST_F(OverlayTest, TagsColourTheirTextOnly) {
  // Each character is 30 wide, so the red one lies from 30 to 60. The last tag has letters that
  // are no hexadecimal digits and is therefore drawn as text behind it.
  overlay::text({0, 0, 200, 120}, "国<color=#ff0000>国</color><color=#0000zz>",
                {.size = 30, .alignX = -1, .wrap = false});
  const Picture picture = drawFrame();
  const Ink red = inkOf(picture, [](int r, int g, int) { return r > 200 && g < 50; });
  EXPECT_GT(red.pixels, 50);
  EXPECT_GE(red.left, 30);
  EXPECT_LT(red.right, 60);
  EXPECT_GT(brightInk(picture).right, 150) << "what is no tag is written out";
}

TEST_F(OverlayTest, ClipsInsideEachOther) {
  overlay::pushClip({50, 0, 100, 120});
  // The inner clip is cut by the outer one: x from 50 to 99 and y from 30 to 59 remain, with the
  // far edges no longer inside.
  overlay::pushClip({0, 30, 100, 30});
  overlay::quad({0, 0, 200, 120}, {0, 1, 0, 1});
  // Takes away the inner clip alone; the outer one holds for the next quad.
  overlay::popClip();
  overlay::quad({0, 100, 200, 10}, {0, 1, 0, 1});
  overlay::popClip();
  overlay::quad({190, 0, 10, 10}, {0, 1, 0, 1});
  expectPixels(drawFrame(), {{"in both", 50, 30, {0, 255, 0}},
                             {"in both, far corner", 99, 59, {0, 255, 0}},
                             {"left", 49, 40, {0, 0, 0}},
                             {"right", 100, 40, {0, 0, 0}},
                             {"above", 70, 60, {0, 0, 0}},
                             {"outer clip alone", 149, 105, {0, 255, 0}},
                             {"outside the outer one", 150, 105, {0, 0, 0}},
                             {"no clip", 195, 5, {0, 255, 0}}});
}

TEST_F(OverlayTest, DrawsAnyFourCorners) {
  const Color32 green{0, 255, 0, 255}, blue{0, 0, 255, 255};
  overlay::pushClip({0, 0, 100, 120});
  overlay::quad({{{50, 10}, {}, green}, {{100, 60}, {}, green}, {{50, 110}, {}, green}, {{0, 60}, {}, green}});
  // The last two corners are the same, which makes a triangle below the line from (80, 0) to (140,
  // 60). The clip ends at 100, so (97, 5) is blue and (110, 5) is not.
  overlay::quad({{{80, 0}, {}, blue}, {{140, 0}, {}, blue}, {{140, 60}, {}, blue}, {{140, 60}, {}, blue}});
  overlay::popClip();
  overlay::quad({150, 0, 10, 10}, {0, 1, 0, 1});
  expectPixels(drawFrame(), {{"middle of the standing square", 50, 60, {0, 255, 0}},
                             {"its corner", 50, 105, {0, 255, 0}},
                             {"beside its corner", 20, 100, {0, 0, 0}},
                             {"the triangle", 97, 5, {0, 0, 255}},
                             {"above its long side", 90, 30, {0, 0, 0}},
                             {"the triangle, cut off", 110, 5, {0, 0, 0}},
                             {"no clip any more", 155, 5, {0, 255, 0}}});
}

TEST_F(OverlayTest, ClippedPicturesKeepTheirScale) {
  auto* texture = create<Texture2D>(4, 1);
  texture->setFilterMode(FilterMode::Point);
  texture->setPixels32(std::vector<Color32>{{255, 0, 0, 255}, {0, 255, 0, 255}, {0, 0, 255, 255}, {255, 255, 0, 255}});
  texture->apply();
  overlay::pushClip({30, 0, 40, 10});
  // Each texel covers 20 pixels, so 35, 45 and 65 show the second, third and fourth. If the
  // picture were squeezed into the clip, texels would be 10 wide and 35 would still be red.
  overlay::quad({0, 0, 80, 10}, Color::white(), texture);
  overlay::popClip();
  expectPixels(drawFrame(), {{"cut off", 10, 5, {0, 0, 0}},
                             {"second", 35, 5, {0, 255, 0}},
                             {"third", 45, 5, {0, 0, 255}},
                             {"fourth", 65, 5, {255, 255, 0}}});
  // Comes after the frame, because the waiting quad still needs the texture.
  destroyNow(texture);
}

TEST_F(OverlayTest, TextStaysRightWhileItsTextureGrows) {
  const auto say = [] { overlay::text({0, 0, 200, 120}, "变大之前的文字", {.size = 24}); };
  say();
  const Picture before = drawFrame();
  // This text is waiting to be drawn when the 300 large characters below make the glyph texture
  // grow. It must still come out as in the first picture.
  say();
  std::string many;
  for (int i = 0; i < 300; ++i) many += toUtf8(char32_t(0x5000 + i));
  overlay::textSize(many, {.size = 90});
  EXPECT_EQ(drawFrame().pixels, before.pixels);
}

}  // namespace
