// A character in a scene: what the player looks at most of the time.
#include "tests/platform/gfx/shaders/stage.h"

namespace platform {
namespace {

class WorldTest : public ShaderTest {
 protected:
  static float noise(Vec2 p) {
    const auto at = [](float x, float y) { return glm::fract(std::sin(x * 12.99f + y * 78.23f) * 43758.5f); };
    const Vec2 cell = glm::floor(p), f = glm::smoothstep(Vec2(0), Vec2(1), p - cell);
    return glm::mix(glm::mix(at(cell.x, cell.y), at(cell.x + 1, cell.y), f.x),
                    glm::mix(at(cell.x, cell.y + 1), at(cell.x + 1, cell.y + 1), f.x), f.y);
  }
};

TEST_F(WorldTest, AFigureStandsInItsScene) {
  Camera& camera = addCamera();
  camera.orthographic = false;
  camera.fieldOfView = 40;
  camera.clearMode = ClearMode::Sky;
  camera.farPlane = 100;
  camera.transform().setPosition({0, 4, -7});
  camera.transform().lookAt({0, 0.6f, 0});
  const Ref<Material> sky = shade("varnel/sky/gradient");
  renderSettings().skybox = sky;
  renderSettings().fog = true;
  renderSettings().fogMode = FogMode::Linear;
  renderSettings().fogStart = 8;
  renderSettings().fogEnd = 40;
  renderSettings().fogColor = {0.73f, 0.83f, 0.9f, 1};

  const auto grassy = paint(64, [](Vec2 p) {
    const float n = 0.6f + 0.3f * noise(p * 16.0f) + 0.2f * noise(p * 40.0f);
    return Color{0.32f * n, 0.5f * n, 0.2f * n, 1};
  });
  const auto stony = paint(64, [](Vec2 p) {
    const float n = 0.7f + 0.4f * noise(p * 12.0f);
    return Color{0.6f * n, 0.55f * n, 0.48f * n, 1};
  });
  const auto weights = paint(64, [](Vec2 p) {
    return Color{glm::smoothstep(0.08f, 0.02f, std::abs(p.x - 0.5f + 0.05f * std::sin(p.y * 20))), 0, 0, 1};
  });
  const Ref<Material> soil = shade("Hidden/scene_light/sl_ground_surface", grassy.get());
  soil->setTexture("_Texture2", stony.get());
  soil->setTexture("_WeightMap", weights.get());
  for (const char* name : {"_MainTex", "_Texture2"}) soil->setTextureScale(propertyId(name), {20, 20});
  soil->setVector("_centerPos0", {2.2f, 0, 0.5f, 2});
  soil->setColor("_maskColor0", {1, 0.6f, 0.2f, 1.2f});
  MeshRenderer& ground = add(Shape::Quad, {}, {40, 40, 1}, soil);
  ground.transform().setEuler({90, 0, 0});

  const auto dressed = paint(64, [](Vec2 p) {
    if (p.y > 0.75f) return p.y > 0.9f ? Color{0.25f, 0.16f, 0.1f, 1} : Color{0.9f, 0.72f, 0.58f, 1};
    if (p.y > 0.33f) return std::abs(p.y - 0.42f) < 0.04f ? Color{0.8f, 0.65f, 0.2f, 1} : Color{0.55f, 0.14f, 0.14f, 1};
    return Color{0.2f, 0.18f, 0.25f, 1};
  });
  const Ref<Material> man = shade("varnel/3d/normal/opaque/texture", dressed.get());
  man->setVector("_SDirection", {0.6f, -1, 0.5f, 0.01f});
  show(figure(), man);
  expectSmallPixels(drawFrame(), {});
}

}  // namespace
}  // namespace platform
