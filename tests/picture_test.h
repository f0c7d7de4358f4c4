// Pictures are tested as pictures: draw something small, read it back, compare a few telling pixels.
//
//   class CameraTest : public PictureTest {};
//   TEST_F(CameraTest, RedIsRight) {
//     ...set up cameras and objects, or call overlay::quad()...
//     const Picture picture = drawFrame();
//     expectPixels(picture, {{"red is right", 60, 32, {255, 0, 0}}, {"green is up", 32, 60, {0, 255, 0}}});
//   }
//
// PICTURES=/tmp ./test platform/gfx/render   also writes every checked picture there as PNG, to be looked at.
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <vector>

#include "platform/app/loop.h"
#include "platform/gfx/device/gl_check.h"
#include "platform/gfx/device/screen.h"
#include "platform/gfx/services.h"
#include "platform/gfx/texture/render_texture.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"

struct Pixel {
  const char* what;
  int x, y;                 // from the bottom left
  platform::Color32 color;  // alpha 0: not compared
};

class PictureTest : public testing::Test {
 protected:
  static constexpr int side = 64, tolerance = 2;

  void SetUp() override {
    platform::setResolution(side, side, false);
    platform::presentScreen();  // what other tests drew is over
  }
  void TearDown() override { EXPECT_TRUE(platform::checkGraphics("this test")); }

  // Cameras and overlay draw the screen; the next call starts a new frame.
  static platform::Picture drawFrame() {
    platform::frameSlots().draw();
    const platform::Picture picture = platform::readScreen();
    platform::presentScreen();
    return picture;
  }

  static platform::Color32 pixel(const platform::Picture& picture, int x, int y) {
    if (x < 0 || y < 0 || x >= picture.width || y >= picture.height) return {};
    const uint8_t* p = &picture.pixels[(size_t(y) * size_t(picture.width) + size_t(x)) * 4];
    return {p[0], p[1], p[2], p[3]};
  }

  static void expectPixels(const platform::Picture& picture, const std::vector<Pixel>& wanted) {
    save(picture);
    for (const Pixel& p : wanted) {
      const platform::Color32 is = pixel(picture, p.x, p.y);
      const auto far = [](int a, int b) { return std::abs(a - b) > tolerance; };
      if (far(is.r, p.color.r) || far(is.g, p.color.g) || far(is.b, p.color.b) || (p.color.a && far(is.a, p.color.a)))
        ADD_FAILURE() << p.what << ": pixel " << p.x << ", " << p.y << " is " << text(is) << ", not " << text(p.color);
    }
  }

 private:
  static std::string text(platform::Color32 c) {
    return std::to_string(c.r) + " " + std::to_string(c.g) + " " + std::to_string(c.b) + " " + std::to_string(c.a);
  }
  static void save(const platform::Picture& picture) {
    const char* folder = std::getenv("PICTURES");
    if (!folder) return;
    static int number = 0;
    const auto* test = testing::UnitTest::GetInstance()->current_test_info();
    const platform::Bytes png = platform::encodePng(picture);
    std::ofstream(std::string(folder) + "/" + test->test_suite_name() + "." + test->name() + "." +
                      std::to_string(++number) + ".png",
                  std::ios::binary)
        .write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
  }
};
