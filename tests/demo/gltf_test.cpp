// An artist's way in: a file as exporters write it, through the packer, to a figure in the client.
#include "demo/pack/GltfFile.h"
#include "demo/pack/TemplateFile.h"
#include "platform/base/text.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "resources/templates/IEngineGameObjectResource.h"
#include "tests/loading/figure.h"

using namespace client;

namespace {

// A triangle whose tip, at height 2, follows a bone at height 1 by its third weight. The bone makes a quarter turn
// whose second key is written with the opposite sign.
constexpr const char* kPuppet = "tests/demo/files/puppet.gltf";

Bytes templateOf(GltfFile& file) {
  const SceneObject& root = *file.makeTree("puppet", [](const std::string&) { return nullptr; });
  return WriteTemplate(root, TemplateForm::Combined, [](const Object&) { return -1; });
}

class Gltf : public TemplateWorld {};

TEST_F(Gltf, ASkinFollowsItsBones) {
  constexpr int32_t id = 20000001;
  GltfFile file(kPuppet);
  ASSERT_TRUE(file.isFigure());
  manage<IEngineGameObjectResource>(eResType::eModel, "model");
  addFile(id, eResType::eModel, templateOf(file), "", 1);
  loadTable();
  const Ref<SceneObject> puppet = InstanceAs<SceneObject>(loadNow(id)->InstantiateGameObjectAndCombine(0));
  ASSERT_TRUE(puppet);
  const auto& skin = *puppet->transform().find("Body")->object().get<SkinnedMeshRenderer>();
  EXPECT_EQ(skin.sharedMesh()->positions()[1], Vec3(-1, 0, 0)) << "the other hand";
  EXPECT_GT(skin.sharedMesh()->normals()[0].z, 0.9f) << "its front is still towards +z";

  file.makeClip("wave")->sample(*puppet, 0.5f);
  std::vector<Mat4> bones;
  skin.pose(Mat4(1), bones);
  const BoneWeight& weight = skin.sharedMesh()->boneWeights()[2];
  EXPECT_EQ(weight.weight[0], 1);
  const Vec3 tip = bones[size_t(weight.bone[0])] * Vec4(skin.sharedMesh()->positions()[2], 1);
  EXPECT_NEAR(tip.x, 0.707f, 0.01f);
  EXPECT_NEAR(tip.y, 1.707f, 0.01f);
}

TEST_F(Gltf, WhatCannotBeUsedIsNamed) {
  const struct {
    const char *from, *to, *message;
  } cases[] = {
      {R"("scene": 0)", R"("extensionsRequired": ["KHR_draco_mesh_compression"])", "the extension KHR_draco"},
      {R"("path": "rotation")", R"("path": "weights")", "wave changes weights"},
      {R"({"attributes")", R"({"mode": 1, "attributes")", "Body is not made of triangles"},
      {R"("count": 3, "type": "VEC3")", R"("count": 300, "type": "VEC3")", "reaches beyond its buffer"},
      {R"("joints": [1, 2])", R"("joints": [1])", "names bones that it doesn't have"},
      {R"("name": "Arm",)", R"("name": "Arm", "children": [0],)", "hang on themselves"},
      {R"("name": "Arm",)", R"("name": "Arm", "mesh": 0,)", "the bone Arm has components"},
  };
  const std::string path = temporaryFolder() + "/broken" + std::to_string(getpid()) + ".gltf";
  for (const auto& c : cases) {
    replaceFile(path, replaceAll(readText(kPuppet), c.from, c.to));
    try {
      GltfFile file(path);
      templateOf(file);
      file.makeClip("wave");
      ADD_FAILURE() << c.message;
    } catch (const Error& e) {
      EXPECT_NE(std::string(e.what()).find(c.message), std::string::npos) << e.what();
    }
  }
  deleteFile(path);
}

}  // namespace
