// A character in a scene: what the player looks at most of the time.
#include "tests/platform/gfx/shaders/stage.h"

namespace platform {
namespace {

class WorldTest : public ShaderTest {};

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
  // The camera is about 7.8 from the point it looks at, closer than the fog's start, so the coat
  // keeps its plain colour: 0.55 * 255 = 140.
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
    // The edges are given in falling order, so the weight is 1 up to 0.02 from a winding line and
    // 0 from 0.08 on. On 40 units of ground that is a path with full stone 0.8 to each side.
    return Color{glm::smoothstep(0.08f, 0.02f, std::abs(p.x - 0.5f + 0.05f * std::sin(p.y * 20))), 0, 0, 1};
  });
  const Ref<Material> soil = shade("Hidden/scene_light/sl_ground_surface", grassy.get());
  soil->setTexture("_Texture2", stony.get());
  soil->setTexture("_WeightMap", weights.get());
  // Each picture repeats every 2 units. The weight map is left out, as it must stretch once over
  // the whole ground.
  for (const char* name : {"_MainTex", "_Texture2"}) soil->setTextureScale(propertyId(name), {20, 20});
  // The lamp stands to the right of the figure, at x 2.2 and z 0.5; its orange light lifts red
  // well above blue there.
  soil->setVector("_centerPos0", {2.2f, 0, 0.5f, 2});
  soil->setColor("_maskColor0", {1, 0.6f, 0.2f, 1.2f});
  MeshRenderer& ground = add(Shape::Quad, {}, {40, 40, 1}, soil);
  ground.transform().setEuler({90, 0, 0});

  const auto dressed = paint(64, [](Vec2 p) {
    // The figure's v counts rows of its profile, not height. The coat starts at 0.33, row 4 of 12,
    // which is 0.85 high; the head starts at 0.75, row 9, at 1.55.
    if (p.y > 0.75f) return p.y > 0.9f ? Color{0.25f, 0.16f, 0.1f, 1} : Color{0.9f, 0.72f, 0.58f, 1};
    if (p.y > 0.33f) return std::abs(p.y - 0.42f) < 0.04f ? Color{0.8f, 0.65f, 0.2f, 1} : Color{0.55f, 0.14f, 0.14f, 1};
    return Color{0.2f, 0.18f, 0.25f, 1};
  });
  const Ref<Material> man = shade("varnel/3d/normal/opaque/texture", dressed.get());
  // The shadow falls to the right and backwards: a point 1.2 high lands at x 0.72, z 0.6.
  man->setVector("_SDirection", {0.6f, -1, 0.5f, 0.01f});
  show(figure(), man);
  const Picture picture = drawFrame();
  expectSmallPixels(picture, {{"the coat", 32, 39, {140, 36, 36}}});
  // Both pixels lie in one column on the ground, the first near x 0.8, z 0.5 in the shadow, the
  // second in front of it at z -0.3. The factor leaves room for the grass's own spots.
  EXPECT_LT(at(picture, 40, 28).g, at(picture, 40, 24).g * 0.85f) << "the shadow";
  EXPECT_GT(at(picture, 53, 28).r, at(picture, 53, 28).b + 60) << "near the lamp";
}

TEST_F(WorldTest, GrassBendsWaterFlowsAndLeavesSway) {
  Camera& camera = addCamera();
  camera.orthographic = false;
  camera.fieldOfView = 40;
  camera.background = {0.6f, 0.75f, 0.85f, 1};
  camera.farPlane = 100;
  camera.transform().setPosition({0, 2.5f, -7});
  camera.transform().lookAt({0, 0.8f, 0});
  add(Shape::Quad, {}, {40, 40, 1}, shade("varnel/surface/diffuse", nullptr, {0.3f, 0.42f, 0.2f, 1}))
      .transform()
      .setEuler({90, 0, 0});

  // 1500 blades: the corners' third coordinates say how freely they move.
  std::vector<Vec3> positions;
  std::vector<Vec2> uvs, map, weights;
  std::vector<Color> colors;
  std::vector<int32_t> triangles;
  for (int i = 0; i < 1500; ++i) {
    // The noise depends only on the index, so each run places the same blades: x from -6 to 0, z
    // from -4 to 6, leaving the right side to the water.
    const Vec2 at{6 * noise(Vec2(i * 7.31f, 0)) - 6, 10 * noise(Vec2(0, i * 3.77f)) - 4};
    const float angle = float(i), width = 0.12f, height = 0.35f + 0.2f * noise(Vec2(i, i));
    const Vec3 side{std::sin(angle) * width, 0, std::cos(angle) * width}, foot{at.x, 0, at.y}, up{0, height, 0};
    for (const Vec3& p : {foot - side + up, foot + side + up, foot + side, foot - side}) {
      positions.push_back(p);
      map.push_back({p.x / 40, p.z / 40});
      // Whole numbers give noise without blending, one value a blade, so its four corners share a
      // colour.
      colors.push_back({0.5f + 0.4f * noise(Vec2(i * 2, 5)), 0.8f, 0.3f, 1});
    }
    // Must follow the order of the corners above. The weight is 1 at the tips and 0 at the feet,
    // so the blades bend but stay rooted.
    for (Vec2 uv : {Vec2(1, 1), Vec2(0, 1), Vec2(0, 0), Vec2(1, 0)}) uvs.push_back(uv), weights.push_back({uv.y, 0});
    for (int corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(i * 4 + corner);
  }
  Ref<Mesh> blades = create<Mesh>();
  blades->setPositions(positions);
  blades->setUVs(0, uvs);
  blades->setUVs(1, map);
  blades->setUVs(2, weights);
  blades->setColors(colors);
  blades->setTriangles(triangles);
  const auto tuft = paint(64, [](Vec2 p) {
    float a = 0;
    for (int i = 0; i < 5; ++i) {
      // The five blades lean away from the middle one, more towards the tips, and narrow to
      // nothing at the top.
      const float x = 0.1f + 0.2f * i + 0.12f * p.y * p.y * (i - 2);
      if (std::abs(p.x - x) < 0.07f * (1 - p.y) && p.y < 0.98f) a = 1;
    }
    return Color{0.6f + 0.4f * p.y, 0.6f + 0.4f * p.y, 0.5f, a};
  });
  const Ref<Material> grass = shade("varnel/terrain/grass", tuft.get());
  // The middle is x -3, z 1, and 9 is 3 squared. The pixel checked for bare ground shows about x
  // -1.2, z -2.4, which is 3.9 away, so the blades put there must be gone.
  grass->setVector("_Posit", {-3, 1, 9, 0});  // none beyond 3 units
  show(blades, grass);

  const auto ripples = paint(64, [](Vec2 p) {
    const float n = 0.5f * noise(p * 8.0f) + 0.5f * noise(p * 16.0f + 3.0f);
    return Color{0.5f + 0.4f * n, 0.6f + 0.4f * n, 0.7f + 0.3f * n, 1};
  });
  const Ref<Material> water = shade("varnel/water/water_flow", ripples.get(), {0.25f, 0.5f, 0.65f, 0.9f});
  water->setTextureScale(propertyId("_MainTex"), {3, 3});
  // Slightly above the ground, since two surfaces at the same height would flicker through each
  // other.
  add(Shape::Quad, {2.6f, 0.02f, 0}, {4, 5, 1}, water).transform().setEuler({90, 0, 0});

  const auto leaves = paint(64, [](Vec2 p) {
    const float n = noise(p * 24.0f);
    // Low noise leaves holes. Where leaves remain, n is above 0.35, so green leads red by at least
    // 0.185, or 47 of 255, well over the 20 asked for below.
    return Color{0.2f + 0.2f * n, 0.35f + 0.3f * n, 0.12f, n > 0.35f ? 1.0f : 0.0f};
  });
  show(ball(0.9f), shade("Hidden/scene_light/sl_leaf", leaves.get()), {0.2f, 2, 2});
  const Ref<Material> trunk = shade("Hidden/varnel/scenelight/shadow_branch_opaque", nullptr, {0.5f, 0.38f, 0.25f, 1});
  trunk->setColor("_shadowColor", {0.35f, 0.35f, 0.55f, 1});
  trunk->setVector("_rotX", {-1, 0.3f, 0, 0});
  // The trunk ends at 1.6 and the crown begins at 2 - 0.9 = 1.1, so its open top is hidden among
  // the leaves.
  show(turned({{0.2f, 0}, {0.12f, 0.4f}, {0.1f, 1.6f}}), trunk, {0.2f, 0, 2});
  const Picture picture = drawFrame();
  expectSmallPixels(picture, {{"the ground", 10, 8, {77, 107, 51}}, {"the sky", 5, 60, {153, 191, 217}}});
  const Color32 field = at(picture, 14, 25), pond = at(picture, 52, 19), crown = at(picture, 34, 48);
  EXPECT_GT(field.r + field.g, 220) << "the grass";
  EXPECT_GT(pond.b, pond.r + 50) << "the water";
  EXPECT_GT(crown.g, crown.r + 20) << "the leaves";
}

}  // namespace
}  // namespace platform
