/*
 * Checks that lamps light the objects they should, by distance in one test and by layer mask in
 * the other. The fixture makes ambient light black, so the colour of a lit quad tells which lamps
 * reached it.
 */
#include "platform/gfx/render/light.h"

#include "tests/platform/gfx/render/scene.h"

namespace platform {
namespace {

class LightTest : public SceneTest {
 protected:
  static constexpr const char* kLit = "varnel/lit/diffuse";

  static Light& addLight(LightType type, Vec3 at, Color32 color) {
    SceneObject* object = SceneObject::make("light");
    object->transform().setPosition(at);
    Light& l = object->add<Light>();
    l.type = type;
    l.color = toFloats(color);
    l.range = 2;
    return l;
  }
  LightTest() {
    RenderSettings& s = renderSettings();
    s.ambientSky = s.ambientEquator = s.ambientGround = Color::black();
  }
};

TEST_F(LightTest, EachObjectHasItsOwnLamps) {
  addCamera();
  // With seven in a row, neighbours differ in colour upwards too, as i and i + 7 are never both
  // even.
  const auto place = [](int i) { return Vec3(float(i % 7) - 3, float(i / 7) - 1.5f, 0); };
  for (int i = 0; i < 28; ++i) {
    addQuad(place(i), {0.9f, 0.9f}, kWhite, kLit);
    // The range ends before the next quad, whose edge is 1 - 0.45 = 0.55 away.
    addLight(LightType::Point, place(i) - Vec3(0, 0, 0.2f), i % 2 ? kBlue : kRed).range = 0.5f;
  }
  const Picture picture = drawFrame();
  expectPixels(picture, {});
  for (int i = 0; i < 28; ++i) {
    const Vec3 at = Vec3(32) + place(i) * 8.0f;
    const Color32 is = pixel(picture, int(at.x), int(at.y));
    EXPECT_GT(i % 2 ? is.b : is.r, 100) << i;
    EXPECT_EQ(i % 2 ? is.r : is.b, 0) << i;
  }
}

TEST_F(LightTest, MasksChooseLayers) {
  addCamera();
  addQuad({-2, 0, 0}, {3, 3}, kWhite, kLit);
  addQuad({2, 0, 0}, {3, 3}, kWhite, kLit).object().setLayer(9);
  addLight(LightType::Directional, {}, {0, 0, 255, 255}).mask = 0;
  addLight(LightType::Directional, {}, {255, 0, 0, 255}).mask = 1 << 9;
  // Layer 9 fits this light too, yet stays red and not yellow: an object takes one directional
  // light, the first that fits.
  addLight(LightType::Directional, {}, {0, 255, 0, 255}).mask = 1 << 0 | 1 << 9;
  // Right in front of the left quad, but not for its layer. The right quad is beyond the range of
  // 2.
  addLight(LightType::Point, {-2, 0, -0.5f}, {255, 0, 0, 255}).mask = 1 << 9;
  expectPixels(drawFrame(), {{"layer 0", 16, 32, kGreen}, {"layer 9, the first one", 46, 32, kRed}});
}

}  // namespace
}  // namespace platform
