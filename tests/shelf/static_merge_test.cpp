// Objects that never move, merged.
#include "platform/base/number.h"
#include "scene/Classes.h"
#include "shelf/objects/MergedObjectData.h"
#include "shelf/objects/StaticMeshMerger.h"
#include "tests/loading/figure.h"

namespace client {
namespace {

class StaticMerge : public TemplateWorld {
 protected:
  StaticMerge() { registerSceneClasses(); }

  // Makes a cube with a material of its own and lists it in roots, so cubes are merged although
  // they never share a material object. The default lightmap of -1 is kept by cubes that name
  // none.
  SceneObject& add(const std::string& name, Texture* texture, int lightmap = -1, const char* shader = kSolid,
                   const Color& color = Color::white()) {
    SceneObject& cube = *SceneObject::make(name);
    cube.add<MeshFilter>().setSharedMesh(PrimitiveFactory::CreateCubeMesh());
    cube.add<MeshRenderer>().setSharedMaterial(material("paint", shader, texture, color));
    cube.get<MeshRenderer>()->lightmapIndex = lightmap;
    roots.emplace_back(&cube);
    return cube;
  }
  // How many cubes each merged object has | the roots left whole | the nodes left alone.
  std::string merge() {
    // The exchange hands the roots over and leaves the list empty, so that each call starts with
    // only the cubes added since. The merged objects stay in a member and are still there to be
    // drawn afterwards.
    StaticMeshMerger::Objects whole, alone;
    merged.clear();
    StaticMeshMerger::MergeStaticObject(std::exchange(roots, {}), merged, whole, &alone);
    std::string text;
    // The third UV channel holds in x the number of the cube a vertex came from, counted from
    // zero. The last vertex therefore tells the count: 4 means five cubes.
    for (const auto& one : merged) text += toText(int(one->get<MeshFilter>()->sharedMesh()->uvs(2).back().x) + 1) + " ";
    for (const auto* list : {&whole, &alone}) {
      text += "|";
      for (const auto& one : *list) text += one->name();
    }
    return text;
  }

  Texture *plain = &Texture2D::white(), *other = paint("other", [](Vec2) { return Color::black(); });
  StaticMeshMerger::Objects roots, merged;
};

TEST_F(StaticMerge, GroupsByShaderLightmapAndTexture) {
  // A merged object takes ten cubes at most, so 25 become 10, 10 and 5.
  for (int i = 0; i < 25; ++i) add("x", plain);
  EXPECT_EQ(merge(), "10 10 5 ||");

  // Only a and c share lightmap 2. The cubes b and d have no partner and come back whole.
  for (const auto& [name, lightmap] : {std::pair("a", 2), {"b", 0}, {"c", 2}, {"d", 1}}) add(name, plain, lightmap);
  EXPECT_EQ(merge(), "2 |db|");

  for (const auto& [name, texture] : {std::pair("a", plain), {"b", other}, {"c", plain}}) add(name, texture);
  EXPECT_EQ(merge(), "2 |b|");

  // With this shader neither the two textures nor the twelve different lightmaps keep cubes apart;
  // only the limit of ten splits them.
  for (int i = 0; i < 12; ++i) add("x", i % 2 ? plain : other, i, "varnel/particle/particle_uv_add");
  EXPECT_EQ(merge(), "10 2 ||");
}

TEST_F(StaticMerge, ARootIsMergedWholeOrNotAtAll) {
  // A node that gets a parent is no root any more. The last entry of roots is dropped for it, so
  // the node must be the one added last.
  const auto below = [&](SceneObject& parent, SceneObject& node) {
    node.transform().setParent(&parent.transform(), Transform::Keep::Local);
    roots.pop_back();
  };
  child(add("a", plain), "b").add<Animation>();
  SceneObject& refused = add("c", plain);
  below(refused, add("d", plain, -1, "varnel/other/trail_add"));
  SceneObject& bare = *roots.emplace_back(SceneObject::make("e"));
  below(bare, add("f", plain));
  below(bare, add("g", other));
  add("h", plain);
  // The animation below a and the shader of d keep the roots a and c out of the merge. The plain f
  // joins h from another root, which makes the 2. As e is merged as a whole, g becomes a merged
  // object too, though it stands alone with its texture.
  EXPECT_EQ(merge(), "2 1 |ac|ecd");
}

TEST_F(StaticMerge, ItLooksAsTheObjectsDid) {
  setResolution(128, 128, false);
  addCamera();
  float x = -2.5f;
  for (const Color& color : {Color{1, 0, 0, 1}, Color{0, 1, 0, 1}, Color{0, 0, 1, 1}}) {
    Transform& cube = add("x", plain, -1, kSolid, color).transform();
    // The exchange moves x on before the rotation uses it: the cubes stand at -2.5, 0 and 2.5 and
    // are turned by 0, 25 and 50 degrees.
    cube.setPosition({std::exchange(x, x + 2.5f), 1, 0});
    cube.setLocalEuler({0, 0, x * 10});
    cube.setLocalScale({1, 3, 1});
  }
  const Picture before = Pictures::drawFrame();
  // merge() empties roots, so the cubes are remembered here. They are hidden afterwards, and the
  // second picture shows the merged object alone.
  const StaticMeshMerger::Objects cubes = roots;
  EXPECT_EQ(merge(), "3 ||");
  for (const auto& cube : cubes) cube->setActive(false);
  const Picture after = Pictures::drawFrame();
  // Two equally empty pictures would also have no difference, so one pixel is checked for its
  // colour first.
  Pictures::expectPixels(after, {{"the second", 64, 80, {0, 255, 0}}});
  EXPECT_LT(difference(before, after), 0.001);
}

TEST_F(StaticMerge, RecordsAreInTheWorldAndTheLightmap) {
  Mesh& mesh = *create<Mesh>();
  mesh.setPositions(std::vector(3, Vec3(1, 0, 0)));
  mesh.setNormals(mesh.positions());
  mesh.setUVs(1, std::vector(3, Vec2(1)));
  mesh.setTriangles(std::array{0, 1, 2});
  SceneObject& object = add("x", plain, 0, kAdd);
  object.get<MeshFilter>()->setSharedMesh(&mesh);
  object.get<Renderer>()->lightmapScaleOffset = {0.5f, 0.5f, 0.25f, 0};
  object.get<Renderer>()->sharedMaterial()->setTextureScale("_MainTex", {3, 4});
  object.transform().setPosition({10, 0, 0});
  object.transform().setLocalScale(Vec3(2));

  // Position 1 scaled by 2 and moved by 10 gives 12. The normal is scaled too and stays at length
  // 2. Triangle indices start at the given 40. The lightmap coordinate 1 becomes 1 * 0.5 + 0.25 =
  // 0.75 and 1 * 0.5 + 0 = 0.5. The mesh has no first UV channel, yet the record has an entry for
  // each of the three vertices.
  const MergedObjectData record(object, 2, 40, false, true);
  EXPECT_EQ(record.vertices[0], Vec3(12, 0, 0));
  EXPECT_EQ(record.normals[0], Vec3(2, 0, 0));
  EXPECT_EQ(record.triangles, (std::vector{40, 41, 42}));
  EXPECT_EQ(record.uv2[0], Vec2(0.75f, 0.5f));
  EXPECT_EQ(record.uv.size(), 3u);

  object.transform().setLocalEuler({0, 90, 0});
  // Without the billboard flag the vertex stays in the object's own space. With it the vertex is
  // scaled and moved but not turned: the rotation by 90 degrees would otherwise have taken it away
  // from x = 12.
  EXPECT_EQ(MergedEffectObjectData(object, 0, 0, false, true).vertices[0], Vec3(1, 0, 0));
  const MergedEffectObjectData billboard(object, 0, 0, true, true);
  EXPECT_EQ(billboard.vertices[0], Vec3(12, 0, 0));
  // The texture's scale travels with the record, in the first two components.
  EXPECT_EQ(billboard._vUVTrans, Vec4(3, 4, 0, 0));
}

}  // namespace
}  // namespace client
