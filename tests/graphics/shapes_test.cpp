/*
 * Tests the built-in meshes and the screen quads first as data and then as a picture. The data
 * tests compare sizes and counts, check that normals agree with the winding, and look for holes in
 * the closed shapes. The picture test draws the six shapes in two rows with a few bars in front
 * and samples pixels whose places follow from the camera size and the quad vectors, so moving
 * either means working out the sample points again.
 */
#include <gtest/gtest.h>

#include <set>

#include "core/math/MathEx.h"
#include "graphics/PrimitiveFactory.h"
#include "graphics/ScreenQuads.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "tests/picture_test.h"

using namespace client;

namespace {

using Corner = std::tuple<int, int, int>;
// Rounds to a grid of 1/10000, so 0.5 becomes 5000. Vertices that share a place but differ in
// normal or texture coordinate then compare equal, and tiny float errors do not split them.
Corner placeOf(Vec3 p) {
  const auto round = [](float f) { return MathEx::RoundToInt(f * 10000); };
  return {round(p.x), round(p.y), round(p.z)};
}

TEST(PrimitiveFactory, MakesWholeShapes) {
  EXPECT_EQ(PrimitiveFactory::GetPrimitive(eMeshType::ePrimitiveSphere), nullptr) << "before they are made";
  PrimitiveFactory::InitPrimitiveMesh();
  struct Case {
    const char* name;
    int vertices, triangles, places;
    Vec3 half;
  };
  // Places are distinct positions, fewer than the vertices where normals or texture seams need
  // copies: the cube has 6 faces with 4 vertices each, 24 in all, on 8 corners.
  const Case cases[] = {{"Cube", 24, 12, 8, {0.5f, 0.5f, 0.5f}},     {"Sphere", 515, 768, 386, {0.5f, 0.5f, 0.5f}},
                        {"Capsule", 550, 832, 418, {0.5f, 1, 0.5f}}, {"Cylinder", 88, 80, 42, {0.5f, 1, 0.5f}},
                        {"Plane", 121, 200, 121, {5, 0, 5}},         {"Quad", 4, 2, 4, {0.5f, 0.5f, 0}}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    const eMeshType type = MeshType::NameToType(c.name);
    EXPECT_EQ(MeshType::TypeToName(type), c.name);
    const Mesh* mesh = PrimitiveFactory::GetPrimitive(type);
    ASSERT_NE(mesh, nullptr);
    EXPECT_EQ(mesh, PrimitiveFactory::GetPrimitive(type));
    EXPECT_EQ(mesh->name(), c.name);
    EXPECT_EQ(mesh->vertexCount(), c.vertices);
    EXPECT_EQ(mesh->triangles().size(), size_t(c.triangles) * 3);
    EXPECT_LT(glm::distance(mesh->bounds().extents, c.half), 1e-5f);

    const auto& at = mesh->positions();
    // The seam limit of 0.26 further down is for the sphere and the capsule, the two cases with
    // more than 500 vertices. The others may span the whole texture along one edge.
    const std::vector<Vec2> uvs = mesh->uvs(0);
    std::set<Corner> places;
    std::map<std::pair<Corner, Corner>, int> edges;  // how often each direction of an edge is used more than the other
    for (Vec3 p : at) places.insert(placeOf(p));
    EXPECT_EQ(places.size(), size_t(c.places));
    for (size_t t = 0; t < mesh->triangles().size(); t += 3) {
      size_t i[3];
      for (size_t k = 0; k < 3; ++k) i[k] = size_t(mesh->triangles()[t + k]);
      // The winding alone gives this direction. A dot product above 0.9 with the stored normals
      // allows about 25 degrees between them, which leaves room for smooth shading but not for a
      // flipped triangle.
      const Vec3 front = glm::normalize(glm::cross(at[i[1]] - at[i[0]], at[i[2]] - at[i[0]]));
      for (size_t k = 0; k < 3; ++k) {
        EXPECT_NEAR(glm::length(mesh->normals()[i[k]]), 1, 1e-5f);
        EXPECT_GT(glm::dot(front, mesh->normals()[i[k]]), 0.9f);
        const Corner from = placeOf(at[i[k]]), to = placeOf(at[i[(k + 1) % 3]]);
        // A triangle running from A to B counts +1 for AB and -1 for BA; its neighbour runs from B
        // to A and brings both back to 0. An edge without a neighbour stays at 1 and -1.
        ++edges[{from, to}];
        --edges[{to, from}];
        // The texture around round shapes never runs backwards across its seam.
        EXPECT_LT(std::abs(uvs[i[k]].x - uvs[i[(k + 1) % 3]].x), c.vertices > 500 ? 0.26f : 1.1f);
      }
    }
    // The plane has no height and the quad no depth, so their rims are open by nature and are left
    // out.
    if (c.half.y > 0 && c.half.z > 0)
      for (const auto& [edge, uses] : edges) EXPECT_EQ(uses, 0) << "it has a hole";
  }
  EXPECT_EQ(PrimitiveFactory::GetPrimitive(eMeshType::eUndefine), nullptr);
  EXPECT_EQ(MeshType::NameToType("cube"), eMeshType::eNormalMesh);
  EXPECT_EQ(MeshType::TypeToName(eMeshType::eUndefine), "");
  EXPECT_EQ(MeshType::CorvaTypeToType(3), eMeshType::ePrimitiveCube);
  EXPECT_EQ(MeshType::CorvaTypeToType(-1), eMeshType::eNormalMesh);
}

TEST(ScreenQuads, HoldWhatTheirShadersRead) {
  const auto quads = MeshEx::Make<ScreenCombineQuad>(3, "clouds");
  EXPECT_EQ(quads->GetVertices().size(), 12u);
  // With four vertices to a quad, index 9 is the second corner of quad 2.
  EXPECT_EQ(quads->GetVertices()[9], Vec3(1, -1, 2)) << "z names the quad";
  EXPECT_EQ(quads->GetTriangles().size(), 18u);
  quads->SetVertex(2, 1, 2, 3, 4);
  // With three quads the valid indices are 0 to 2, so this call and the next must change nothing.
  quads->SetVertex(3, 1, 2, 3, 4);
  quads->SetVertex(-1, 1, 2, 3, 4);
  EXPECT_EQ(quads->GetQuadOffset(), (std::vector<Vec4>{{}, {}, {1, 2, 3, 4}}));
  EXPECT_EQ(quads->GetRGBA().size(), 3u);

  struct Shadows final : ScreenCombineQuad {
    Shadows() : ScreenCombineQuad(2, "shadows") {}
    void InitQuad() override {
      // The flags have to be off before the base method runs, because it sets up the arrays
      // according to them.
      m_bHasColor = m_bHasUV = false;
      ScreenCombineQuad::InitQuad();
    }
  };
  const auto shadows = MeshEx::Make<Shadows>();
  shadows->SetRGBA(0, 1, 1, 1, 1);
  EXPECT_TRUE(shadows->GetRGBA().empty() && shadows->GetUVOffset().empty());

  const auto words = MeshEx::Make<ScreenCombineWord>(6, "words");
  EXPECT_EQ(words->GetVertices().size(), 4u);
  EXPECT_EQ(words->GetVertices()[3].z, 3) << "z names the vertex";
  EXPECT_EQ(MeshEx::Make<ScreenCombineWord>(3, "")->GetVertices().size(), 0u);

  const Ref<Mesh> mesh = words->Mesh();
  words->Destroy();
  EXPECT_EQ(mesh, nullptr);
  EXPECT_NE(quads->Mesh(), nullptr);
}

// The six shapes in a row, and in front of them quads that only their vectors place.
class ShapesPicture : public PictureTest {
 protected:
  void SetUp() override {
    setResolution(480, 320, false);
    presentScreen();
  }
  static Material* show(Mesh* mesh, const char* shader, Vec3 at, float size = 1) {
    SceneObject* object = SceneObject::make("shown");
    object->transform().setPosition(at);
    object->transform().setEuler({-20, 30, 0});
    object->transform().setLocalScale(Vec3(size));
    object->add<MeshFilter>().setSharedMesh(mesh);
    auto* material = create<Material>(Shader::find(shader));
    object->add<MeshRenderer>().setSharedMaterial(material);
    return material;
  }
  static Texture2D* checks() {
    auto* texture = create<Texture2D>(16, 16);
    std::vector<Color32> pixels(256);
    // Red grows by 16 with each column and green with each row. Adding the row number to i shifts
    // the blue pattern by one texel per row, which makes a chessboard instead of stripes: texel 0
    // has blue 0 and texel 16, right next to it in the following row, has 200.
    for (size_t i = 0; i < 256; ++i)
      pixels[i] = Color32{uint8_t(i % 16 * 16), uint8_t(i / 16 * 16), uint8_t((i + i / 16) % 2 * 200), 255};
    texture->setPixels32(pixels);
    texture->apply();
    return texture;
  }
};

TEST_F(ShapesPicture, ShowsThemWhole) {
  PrimitiveFactory::InitPrimitiveMesh();
  SceneObject* eye = SceneObject::make("eye");
  eye->transform().setPosition({0, 0, -10});
  auto& camera = eye->add<Camera>();
  camera.clearMode = ClearMode::Color;
  camera.orthographic = true;
  camera.orthographicSize = 3;

  Texture2D* texture = checks();
  for (int32_t type = eMeshType::ePrimitiveCube; type <= eMeshType::ePrimitiveQuad; ++type) {
    // Places 0 to 5 fill two rows of three. Place 4 lands at x = 4 % 3 * 2.8 - 2.8 = 0 and y = 1.4
    // - 1 * 2.4 = -1, where 4 / 3 must stay an integer division.
    const int place = type - 1;
    Material* material =
        show(PrimitiveFactory::GetPrimitive(type), "varnel/plain/texture",
             {place % 3 * 2.8f - 2.8f, 1.4f - place / 3 * 2.4f, 0}, type == eMeshType::ePrimitivePlane ? 0.15f : 1);
    material->setMainTexture(texture);
  }

  // Room for 120 quads, of which four are placed. The rest keep a zero size and must not show,
  // which the sample for a fifth bar checks.
  const auto quads = MeshEx::Make<ScreenCombineQuad>(120, "bars");
  for (int32_t i = 0; i < 4; ++i) {
    // The vector is the left and top edge, then width and height, on a screen from -1 to 1. Bar 0
    // covers -0.9 to -0.7, which is pixels 24 to 72 of 480, so its middle is 48; from the top it
    // covers 8 to 24, so 16.
    quads->SetVertex(i, -0.9f + 0.3f * float(i), 0.95f, 0.2f, 0.1f);
    quads->SetUV(i, 0, 0, 1, 1);
    quads->SetRGBA(i, 1, float(i) / 3, 0, 1);
  }
  Material* bars = show(quads->Mesh(), "varnel/screen/image", {});
  bars->values.setVectorArray(propertyId(ScreenQuad::s_POSOFFSET), quads->GetQuadOffset());
  bars->values.setVectorArray(propertyId(ScreenQuad::s_UVOFFSET), quads->GetUVOffset());
  bars->values.setVectorArray(propertyId(ScreenQuad::S_COLOR), quads->GetRGBA());

  const Picture picture = drawFrame();
  expectPixels(picture, {{"the first bar", 48, 16, {255, 0, 0}},
                         {"the last bar", 264, 16, {255, 255, 0}},
                         {"no fifth one", 336, 16, {0, 0, 0}},
                         {"between the shapes", 160, 160, {0, 0, 0}}});
  // Six units of height on 320 pixels make about 53 per unit, so columns at -2.8, 0 and 2.8 fall
  // near 90, 240 and 390. The background adds up to 0, and the checks vary, so a sum above 60 is
  // enough.
  for (const int x : {90, 240, 390})
    for (const int y : {108, 235}) {
      const Color32 seen = pixel(picture, x, y);
      EXPECT_GT(seen.r + seen.g + seen.b, 60) << "a shape at " << x << ", " << y;
    }
}

}  // namespace
