/*
 * Asks for lines, boxes, wires, icons and text at known places, draws a frame and probes its
 * pixels. The shapes go to whatever camera draws next, so each test sets up its camera first and
 * asks again for every picture in which it wants them.
 */
#include "platform/gfx/debug/debug_draw.h"

#include "platform/base/geometry.h"
#include "tests/platform/gfx/render/scene.h"

namespace platform {
namespace {

class DebugDrawTest : public SceneTest {
 protected:
  // The switch is global, so it must not stay on for other tests.
  ~DebugDrawTest() override { debug::setDrawing(false); }

  static void drawEverything() {
    const Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1}, white = Color::white();
    debug::line({-3, 0, 0}, {3, 0, 0}, red);
    debug::line({0, 0, 99}, {0, 0, -99}, green);  // through the eye
    debug::line({-3, 1, 0}, {3, 1, 0}, red, 5);
    debug::box(Bounds{{0, 0, 0}, {3, 3, 1}}, blue);
    debug::wire(sharedMesh(Shape::Quad), transformMatrix({2, 2, 0}, Quat(1, 0, 0, 0), Vec3(1)), white);
    debug::icon({-1, -1.5f, 0}, Texture2D::white(), Color{1, 1, 0, 1});
    debug::print("ii");
  }
};

TEST_F(DebugDrawTest, ShowsForOneFrameWhenSwitchedOn) {
  Camera& camera = addCamera();
  // Leaves layer 0 only, which hides the line drawn on layer 5.
  camera.cullingMask = 1;
  setResolution(128, 128, false);  // one unit is 16 pixels
  drawEverything();
  expectPixels(drawFrame(), {{"switched off", 40, 64, kBlack}});
  debug::setDrawing(true);
  drawEverything();
  const Picture picture = drawFrame();
  // The origin is at pixel 64, 64, so x -1.5 is column 40 and the box's top at y 3 is row 112. The
  // quad around 2, 2 has its left edge in column 88.
  expectPixels(picture, {{"line", 40, 64, kRed},
                         {"line of another layer", 40, 80, kBlack},
                         {"box", 40, 112, kBlue},
                         {"box's side", 16, 90, kBlue},
                         {"wire", 88, 96, kWhite},
                         {"wire's diagonal", 96, 96, kWhite},
                         {"icon", 40, 34, kYellow}});
  int letters = 0;
  for (int y = 116; y < 124; ++y)
    for (int x = 4; x < 16; ++x) letters += pixel(picture, x, y).g > 128;
  EXPECT_GT(letters, 4);
  expectPixels(drawFrame(), {{"the next frame", 40, 64, kBlack}});
}

TEST_F(DebugDrawTest, LinesEndBeforeTheEye) {
  Camera& camera = addCamera();
  camera.orthographic = false;
  debug::setDrawing(true);
  // The line runs from behind the eye to far ahead. Projected uncut, the part behind would turn up
  // mirrored above the horizon, where the second probe looks.
  debug::line({0, -1, -50}, {0, -1, 50}, Color::white());
  expectPixels(drawFrame(), {{"ahead", 32, 20, kWhite}, {"beyond the horizon", 32, 40, kBlack}});
}

}  // namespace
}  // namespace platform
