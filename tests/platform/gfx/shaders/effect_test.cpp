/*
 * Draws particles, ribbons, beams, ground shadows and dropped items with meshes and materials
 * built by hand, and compares pixels with colours worked out beforehand. Many of these shaders
 * take places and sizes from material arrays or from vertex channels such as normals and tangents,
 * so a mesh and its arrays must agree on indices. A test fills both, sets the game time where
 * something moves, and then draws. With the usual camera a point x, y lands on pixel 32 + 8x, 32 +
 * 8y.
 */
#include "tests/platform/gfx/shaders/stage.h"

namespace platform {
namespace {

class EffectTest : public ShaderTest {
 protected:
  static MeshRenderer& quad(const Ref<Material>& m, Vec3 at, Vec2 size) { return add(Shape::Quad, at, {size, 1}, m); }
  // Copies of a square, all in one place; the index goes to the third set of coordinates.
  static Ref<Mesh> copies(int count, bool flat = false) {
    std::vector<Vec3> positions;
    std::vector<Vec2> uvs, indices;
    std::vector<int32_t> triangles;
    for (int i = 0; i < count; ++i) {
      for (Vec2 c : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
        // Upright copies share one place. Flat ones lie at height i, so a shader that kept the
        // mesh's own height would spread them upwards.
        positions.push_back(flat ? Vec3(c.x - 0.5f, i, 0.5f - c.y) : Vec3(c - 0.5f, 0));
        uvs.push_back(c);
        indices.push_back({i, 0});
      }
      for (int corner : {0, 2, 1, 0, 3, 2}) triangles.push_back(i * 4 + corner);
    }
    Ref<Mesh> mesh = create<Mesh>();
    mesh->setPositions(positions);
    mesh->setUVs(0, uvs);
    // The index goes to the second set as well; the dissolving particle overwrites that one with
    // its own values.
    mesh->setUVs(1, indices);
    mesh->setUVs(2, indices);
    mesh->setTriangles(triangles);
    return mesh;
  }
  static void set(Material& m, const char* name, std::vector<Vec4> values) {
    m.values.setVectorArray(propertyId(name), values);
  }
};

TEST_F(EffectTest, ParticlesAddOrCoverInTheirColoursAndStayInTheirRectangle) {
  Camera& camera = addCamera();
  camera.background = {0.2f, 0.2f, 0.2f, 1};
  const auto half = plain({1, 1, 1, 0.5f});
  const auto particle = [&](const char* shader, Vec3 at) {
    const Ref<Material> m = shade(shader, half.get(), {1, 0.5f, 0, 1});
    m->setColor("_TintColor", {0.5f, 0.5f, 0.5f, 1});
    // Twice the tint of 0.5 is 1, so the colour given to shade comes out unchanged.
    m->setFloat("_MMultiplier", 2);
    quad(m, at, {2, 2});
    return m;
  };
  particle("varnel/particle/particle_add_color", {-3, 3, 0});
  particle("varnel/particle/particle_alpha_color", {-1, 3, 0});
  // Left, top, right and bottom: what is right of x = 1 and below y = 3 stays. The square covers x
  // 0 to 2 and y 2 to 4, so just its lower right quarter is seen.
  particle("varnel/particle/particle_alpha_color", {1, 3, 0})->setVector("_ClipRange0", {1, 3, 9, -9});
  particle("varnel/particle/particle_alpha_color_gray", {3, 3, 0});
  // The second texture runs a quarter a second.
  const Ref<Material> scrolled = particle("varnel/particle/particle_uv_alpha", {-3, 1, 0});
  const auto left = paint(4, [](Vec2 p) { return Color{1, 1, 1, p.x < 0.5f ? 1.0f : 0.0f}; });
  scrolled->setTexture("_Texture2", left.get());
  scrolled->setVector("_Scroll_X_Y_2X_2Y", {0, 0, 0.25f, 0});
  // Half-way gone.
  const auto ramp = paint(64, [](Vec2 p) { return Color{p.x, p.x, p.x, 1}; });
  const Ref<Material> dissolving = particle("varnel/particle/particle_alpha_dissolution", {-1, 1, 0});
  dissolving->setTexture("_Texture2", ramp.get());
  Ref<Mesh> eaten = copies(1);
  // All four corners say 0.5, so the ramp is eaten where it is darker than that, which is the left
  // half.
  eaten->setUVs(1, std::vector<Vec2>(4, {0.5f, 0}));
  show(eaten, dissolving, {1, 1, 0}).transform().setLocalScale(Vec3(2));

  // Four objects of a merged effect: a shared picture with a red and a blue half, the third hidden.
  const auto shared = paint(16, [](Vec2 p) { return p.x < 0.5f ? Color{1, 0, 0, 1} : Color{0, 0, 1, 1}; });
  // The rows make a matrix for each object, with the shift in the last column. The first goes to x
  // = 2 * 0 - 3 and y = -2, which is pixel 8, 16. The second and third share one place, so the
  // third would cover the second if it weren't hidden.
  const Ref<Material> merged = shade("Hidden/merge/particle/particle_alpha_color", shared.get());
  set(*merged, "_TransRow0", {{2, 0, 0, -3}, {2, 0, 0, 0}, {2, 0, 0, 0}, {1, 0, 0, 3}});
  set(*merged, "_TransRow1", {{0, 2, 0, -2}, {0, 2, 0, -2}, {0, 2, 0, -2}, {0, 2, 0, -2}});
  set(*merged, "_TransRow2", std::vector<Vec4>(4, {0, 0, 1, 0}));
  set(*merged, "_TintColorArr", {{1, 1, 1, 1}, {1, 1, 1, 1}, {1, 1, 1, 1}, {1, 1, 1, 0.5f}});
  // The third object's 0 is what hides it; the second's 0.5 turns blue 255 into 128.
  merged->values.setFloatArray(propertyId("_MMultiplierArr"), std::vector<float>{1, 0.5f, 0, 1});
  set(*merged, "_UVFrame1", std::vector<Vec4>(4, {3, 1, 0, 0}));
  set(*merged, "_UVTransform1", {{0.5f, 1, 0, 0}, {0.5f, 1, 0.5f, 0}, {0.5f, 1, 0, 0}, {0.5f, 1, 0.5f, 0}});
  set(*merged, "_TexSampleMode", {{1, 0, 0, 0}, {0, 1, 0, 0}, {1, 0, 0, 0}, {1, 0, 0, 0}});
  show(copies(4), merged);

  // Sets the clock to 14401 seconds. A quarter of that is 3600.25, so the second texture is
  // shifted by 0.25 and shows in the first and last quarters of the square. The fraction has to
  // survive the large number: a 16-bit float moves in steps of 2 there.
  passTime(3600 * 4 + 1 - gameTime());
  // The background is 0.2 and the particle's alpha 0.5. Added red is 0.2 + 0.5 = 0.7, or 179;
  // blended red is 0.2 * 0.5 + 0.5 = 0.6, or 153. Grey weighs red and green as 0.299 + 0.5 * 0.587
  // = 0.59, which blends to 101.
  expectSmallPixels(drawFrame(), {{"added", 8, 56, {179, 115, 51}},
                                  {"blended", 24, 56, {153, 89, 26}},
                                  {"inside the rectangle", 44, 52, {153, 89, 26}},
                                  {"left of it", 36, 52, {51, 51, 51}},
                                  {"above it", 44, 60, {51, 51, 51}},
                                  {"grey", 56, 56, {101, 101, 101}},
                                  {"before the second texture's edge", 1, 40, {153, 89, 26}},
                                  {"behind it", 6, 40, {51, 51, 51}},
                                  {"the last quarter", 14, 40, {153, 89, 26}},
                                  {"eaten", 36, 40, {51, 51, 51}},
                                  {"left", 46, 40, {153, 89, 26}},
                                  {"the first merged object", 8, 16, kRed},
                                  {"the second, darker", 32, 16, {0, 0, 128}},
                                  {"the fourth, half clear", 56, 16, {26, 26, 153}}});
}

TEST_F(EffectTest, RibbonsAndBeams) {
  Camera& camera = addCamera();
  camera.background = {0.05f, 0.05f, 0.1f, 1};
  const auto soft = paint(32, [](Vec2 p) {
    const float a = 1 - std::abs(p.y - 0.5f) * 2;
    return Color{1, 1, 1, a * a};
  });
  const auto across = paint(32, [](Vec2 p) {
    const float a = 1 - std::abs(p.x - 0.5f) * 2;
    return Color{1, 1, 1, a * a};
  });

  // A trail along an arc: the vertices carry side, point, width and colour.
  constexpr int kPoints = 20;
  const auto trail = [&](float height) {
    std::vector<Vec3> positions, points;
    std::vector<Vec4> widths, shakes;
    std::vector<Vec2> uvs;
    std::vector<Color> colors;
    std::vector<int32_t> triangles;
    for (int k = 0; k <= kPoints; ++k) {
      const float t = float(k) / kPoints;
      for (float side : {-1, 1}) {
        positions.push_back({k, side, 1});
        // The place of a point travels as the normal, while the position holds just its number and
        // side. The first trail's object stands at 50, 50, 50 and the trail must still be seen: at
        // x = 1 it is 2.9 high, near pixel 40, 55.
        points.push_back({-3.5f + 7 * t, height + std::sin(t * 3.14f), 0});
        widths.push_back({0, 1, 0, 0.6f * t});
        uvs.push_back({t, side * 0.5f + 0.5f});
        colors.push_back({1, 0.6f * t, 0.2f, t});
        shakes.push_back({0, 1, 0, t * 6});
      }
      if (k < kPoints)
        for (int corner : {0, 1, 2, 2, 1, 3}) triangles.push_back(k * 2 + corner);
    }
    Ref<Mesh> mesh = create<Mesh>();
    mesh->setPositions(positions);
    mesh->setNormals(points);
    mesh->setTangents(widths);
    mesh->setUVs(0, uvs);
    mesh->setUVs(1, shakes);
    mesh->setColors(colors);
    mesh->setTriangles(triangles);
    return mesh;
  };
  show(trail(2), shade("varnel/other/trail_add", soft.get()), {50, 50, 50});
  show(trail(0.6f), shade("varnel/other/smoke_trail", soft.get()));

  // Two links of ten segments from the left to the right.
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> uvs;
  std::vector<int32_t> triangles;
  for (int link = 0; link < 2; ++link)
    for (int k = 0; k <= 10; ++k) {
      // The index of this pair's first vertex, taken before the pair is added. The triangles reach
      // into the next pair, so the last pair of a link gets none; otherwise the first link would
      // be joined to the second.
      const int at = int(positions.size());
      for (float side : {-0.5f, 0.5f}) {
        positions.push_back({link, k, side});
        // k % 10 is 0 at both ends of a link, so the first number is 0 there and 1 between.
        normals.push_back({k % 10 ? 1 : 0, std::sin(k * 5 + link), k % 2 ? 1 : -1});
        uvs.push_back({side + 0.5f, k / 10.0f});
      }
      if (k < 10)
        for (int corner : {0, 1, 2, 2, 1, 3}) triangles.push_back(at + corner);
    }
  Ref<Mesh> links = create<Mesh>();
  links->setPositions(positions);
  links->setNormals(normals);
  links->setUVs(0, uvs);
  links->setTriangles(triangles);
  const auto beam = [&](const char* shader, Color color, float y) {
    const Ref<Material> m = shade(shader, across.get(), color);
    m->setVector("_Direction", {7, 0, 0, 1});
    m->setVector("_UpDir", {0, 0, 1, 0});
    m->values.setMatrixArray(propertyId("_RotMatrix"), std::vector<Mat4>(10, Mat4(1.0f)));
    set(*m, "_LineInfo", {{10, 1, 0.4f, 0.5f}, {10, 1, 0.4f, 0.3f}});
    set(*m, "_LineSize", {{0.4f, 0, 0, 0}, {0.2f, 0, 0, 0}});
    set(*m, "_LineRandY", {{0, -0.4f, 0.8f, 3}, {0.5f, -0.4f, 0.8f, 7}});
    set(*m, "_LineRandXZ", {{0.2f, 0, 0, 0}, {0.2f, 0, 0, 0}});
    show(links, m, {-3.5f, y, 0});
  };
  beam("varnel/other/lightning", {0.5f, 0.7f, 1, 1}, -1.2f);
  beam("varnel/other/link", {0.4f, 1, 0.4f, 1}, -3.2f);
  const Picture picture = drawFrame();
  expectSmallPixels(picture, {{"nothing between them", 32, 36, {13, 13, 26}}});
  EXPECT_GT(at(picture, 40, 55).r, 120) << "the trail";
  EXPECT_GT(at(picture, 32, 24).b, 150) << "where two bolts cross";
  EXPECT_GT(at(picture, 32, 9).g, 150) << "the beam's arch";
}

TEST_F(EffectTest, ShadowsAndItemsInTheirSlots) {
  Camera& camera = addCamera();
  camera.background = {0.4f, 0.5f, 0.4f, 1};
  camera.transform().setPosition({0, 5, 0});
  // Looking straight down, x runs to the right of the picture and z upwards, so x = -2, z = 2 is
  // pixel 16, 48.
  camera.transform().setEuler({90, 0, 0});
  add(Shape::Quad, {0, 0, 0}, {8, 8, 1}, shade(kSolid, nullptr, {0.6f, 0.6f, 0.5f, 1}))
      .transform()
      .setEuler({90, 0, 0});
  const auto dark = paint(32, [](Vec2 p) {
    // With the larger edge first the step falls: full up to 0.2 from the middle, nothing from 0.5
    // on. The middle keeps 0.4 of the ground, so 153 becomes 61.
    return Color{0, 0, 0, glm::smoothstep(0.5f, 0.2f, glm::length(p - 0.5f)) * 0.6f};
  });
  const Ref<Material> shadows = shade("varnel/other/blob_shadow", dark.get());
  EXPECT_EQ(shadows->renderQueue(), 2490);
  set(*shadows, "_PosOffset", {{-2, 2, 2, 2}, {}, {2, 2, 3, 1}});
  // Lies in the ground's own plane and far from where its bounds are.
  show(copies(100, true), shadows, {0, 0, 0});

  const auto coin = paint(32, [](Vec2 p) { return Color{1, 0.8f, 0.2f, glm::length(p - 0.5f) < 0.5f ? 1.0f : 0.0f}; });
  const Ref<Material> items = shade("varnel/other/drop_item", coin.get());
  set(*items, "_Transforms", {{-2, 0.5f, -2, 2}, {}, {2, 0.5f, -2, 1}});
  // Indices are column, then row: y turns into z, and z into -y. The squares' fronts, which faced
  // -z, then face up to the camera.
  Mat4 flat(0.0f);  // from upright to lying
  flat[0][0] = flat[1][2] = flat[3][3] = 1;
  flat[2][1] = -1;
  items->setMatrix("_Rotation", flat);
  show(copies(100), items);
  // A slot of zeros has no size. If it were drawn, it would show at the origin, pixel 32, 32.
  expectSmallPixels(drawFrame(), {{"a blob", 16, 48, {61, 61, 51}},
                                  {"beside it", 5, 48, {153, 153, 128}},
                                  {"a flat one", 56, 48, {114, 114, 95}},
                                  {"an item", 16, 16, {255, 204, 51}},
                                  {"a smaller one", 48, 16, {255, 204, 51}},
                                  {"beside it", 54, 16, {153, 153, 128}},
                                  {"empty slots", 32, 32, {153, 153, 128}}});

  RenderSettings& scene = renderSettings();
  scene.fog = true;
  scene.fogMode = FogMode::Linear;
  scene.fogStart = 0;
  // The ground is 5 away, far past the end, so all of it is fog. A blob that stayed black would
  // darken the blue.
  scene.fogEnd = 1;
  scene.fogColor = {0, 0, 1, 1};
  expectSmallPixels(drawFrame(), {{"a blob in fog", 16, 48, kBlue}, {"an item in fog", 16, 16, kBlue}});
}

}  // namespace
}  // namespace platform
