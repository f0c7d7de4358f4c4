// An artist's way in: a file as exporters write it, through the packer, to a figure in the client.
#include "demo/pack/AssetFiles.h"
#include "demo/pack/GltfFile.h"
#include "demo/pack/TemplateFile.h"
#include "platform/base/text.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "resources/loaders/TextureLoader.h"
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

class Gltf : public TemplateWorld {
 protected:
  using Changes = std::initializer_list<std::pair<const char*, const char*>>;

  // The changes are made in turn, each to every occurrence, so a later pair can fill in text that
  // an earlier one brought. The file is gone once this returns, so GltfFile must have read all it
  // needs while it was constructed.
  static std::unique_ptr<GltfFile> changed(Changes changes) {
    std::string text = readText(kPuppet);
    for (const auto& [from, to] : changes) text = replaceAll(text, from, to);
    const std::string path = temporaryFolder() + "/changed" + std::to_string(getpid()) + ".gltf";
    replaceFile(path, text);
    auto file = std::make_unique<GltfFile>(path);
    deleteFile(path);
    return file;
  }

  // Goes the whole way from tree to template to a registered model file to an instance, so the
  // tests see what the client makes of it. The file is added before the table is loaded, so that
  // its id can be found.
  Ref<SceneObject> load(GltfFile& file) {
    constexpr int32_t id = 20000001;
    manage<IEngineGameObjectResource>(eResType::eModel, "model");
    addFile(id, eResType::eModel, templateOf(file), "", 1);
    loadTable();
    return InstanceAs<SceneObject>(loadNow(id)->InstantiateGameObjectAndCombine(0));
  }
};

TEST_F(Gltf, ASkinFollowsItsBones) {
  GltfFile file(kPuppet);
  ASSERT_TRUE(file.isFigure());
  const Ref<SceneObject> puppet = load(file);
  ASSERT_TRUE(puppet);
  const auto& skin = *puppet->transform().find("Body")->object().get<SkinnedMeshRenderer>();
  // glTF is right-handed and the client left-handed, so x changes its sign.
  EXPECT_EQ(skin.sharedMesh()->positions()[1], Vec3(-1, 0, 0)) << "the other hand";
  EXPECT_GT(skin.sharedMesh()->normals()[0].z, 0.9f) << "its front is still towards +z";

  file.makeClip("wave")->sample(*puppet, 0.5f);
  std::vector<Mat4> bones;
  skin.pose(Mat4(1), bones);
  const BoneWeight& weight = skin.sharedMesh()->boneWeights()[2];
  // The file gives this bone as the third weight; the client's mesh has to hold the one that
  // counts first.
  EXPECT_EQ(weight.weight[0], 1);
  const Vec3 tip = bones[size_t(weight.bone[0])] * Vec4(skin.sharedMesh()->positions()[2], 1);
  // Halfway the bone has turned by 45 degrees, and the tip is 1 away from it: x is sin 45 = 0.707
  // and y is 1 + cos 45 = 1.707. If the second key's sign were taken as written, the turn would go
  // the long way round, and halfway the tip would be at (-0.707, 0.293).
  EXPECT_NEAR(tip.x, 0.707f, 0.01f);
  EXPECT_NEAR(tip.y, 1.707f, 0.01f);
}

// Its body becomes a red cape that is thin as paper, and the same triangle hangs on the arm as a stiff blue hat.
TEST_F(Gltf, ACapeIsSeenFromBothSidesAndAStiffHatMovesAlong) {
  // The new hat is node 4, hung on the arm. Its mesh has no joints or weights, so it can only move
  // with the arm as a whole. Only the cape is double-sided.
  const Changes additions = {
      {R"("name": "Arm",)", R"("name": "Arm", "children": [4],)"},
      {R"("translation": [5, 5, 5]}])", R"("translation": [5, 5, 5]}, {"name": "Hat", "mesh": 1}])"},
      {R"("WEIGHTS_0": 2}}]}])",
       R"("WEIGHTS_0": 2}, "material": 0}]}, {"primitives": [{"attributes": {"POSITION": 0}, "material": 1}]}],
          "materials": [{"doubleSided": true, "pbrMetallicRoughness": {"baseColorFactor": [1, 0, 0, 1]}},
                        {"pbrMetallicRoughness": {"baseColorFactor": [0, 0, 1, 1]}}])"}};
  const auto file = changed(additions);
  const Ref<SceneObject> puppet = load(*file);
  ASSERT_TRUE(puppet && puppet->transform().find("Hat"));

  setResolution(128, 128, false);
  addCamera().background = {0, 1, 0, 1};
  puppet->setActive(true);
  const auto colorAt = [](Vec2 place) {  // the camera sees 4 units to each side
    runFrame();
    const Picture picture = Pictures::drawFrame();
    Pictures::expectPixels(picture, {});
    // 128 pixels show 8 units, so a unit is 16 pixels and the middle is at 64: the hat's (0.2,
    // 2.4) is read at (67, 102).
    return Pictures::pixel(picture, int(64 + 16 * place.x), int(64 + 16 * place.y));
  };
  const Color32 red{255, 0, 0, 255}, blue{0, 0, 255, 255}, green{0, 255, 0, 255};
  const Vec2 cape(0.3f, 0.3f), hat(0.2f, 2.4f);
  EXPECT_EQ(colorAt({-cape.x, cape.y}), red) << "from behind";
  EXPECT_EQ(colorAt({-hat.x, hat.y}), green) << "its back isn't to be seen";
  // A half turn about y swaps left and right, so with x negated before it both looks meet the same
  // spot of the cloth.
  puppet->transform().setLocalEuler({0, 180, 0});
  EXPECT_EQ(colorAt(cape), red);
  EXPECT_EQ(colorAt(hat), blue);
  const Renderer& painted = *puppet->transform().find("Hat")->object().get<Renderer>();
  EXPECT_EQ(painted.sharedMaterial()->color(), Color::white()) << "games tint and fade it by that";
  file->makeClip("wave")->sample(*puppet, 1);
  // The hat's tip stood at 1 + 2 = 3. The quarter turn lays it down to height 1, which leaves
  // nothing at 2.4.
  EXPECT_EQ(colorAt(hat), green) << "the arm has turned";
}

// Its arm has no size until an animation shows the shield that hangs there.
TEST_F(Gltf, WhatIsHiddenAtRestCanBeShown) {
  // A scale of zero has no inverse, so a shield bound through the arm's matrix at rest would be
  // lost for good.
  const auto file =
      changed({{R"("name": "Arm",)", R"("name": "Arm", "scale": [0, 0, 0], "children": [4],)"},
               {R"([5, 5, 5]}])", R"([5, 5, 5]}, {"name": "Shield", "mesh": 0, "translation": [0, 1, 0]}])"}});
  const Ref<SceneObject> puppet = load(*file);
  ASSERT_TRUE(puppet && puppet->transform().find("Shield"));
  const auto& shield = *puppet->transform().find("Shield")->object().get<SkinnedMeshRenderer>();
  const auto& body = *puppet->transform().find("Body")->object().get<SkinnedMeshRenderer>();
  body.bones()[1]->setLocalScale(Vec3(1));
  std::vector<Mat4> bones;
  shield.pose(Mat4(1), bones);
  // With the arm back at size 1, the tip's height is 1 for the arm, 1 for the shield and 2 within
  // the mesh: 4.
  EXPECT_LT(distance(Vec3(bones[0] * Vec4(0, 2, 0, 1)), Vec3(0, 4, 0)), 1e-4f);
}

// Whoever puts it on has one renderer for each piece.
TEST_F(Gltf, APieceOfASuitIsOneMesh) {
  // The piece gets a second primitive with a material, and the last pair puts the wanted alpha
  // mode where the one before wrote CHOICE.
  const auto piece = [](const char* alphaMode) {
    return changed({{"Body", "mod_chest.001"},
                    {R"("WEIGHTS_0": 2}}]}])",
                     R"("WEIGHTS_0": 2}},
            {"attributes": {"POSITION": 0, "JOINTS_0": 1, "WEIGHTS_0": 2}, "material": 0}]}],
          "materials": [{"alphaMode": "CHOICE", "pbrMetallicRoughness": {"baseColorFactor": [1, 0, 0, 1]}}])"},
                    {"CHOICE", alphaMode}});
  };
  const auto plain = piece("OPAQUE");
  const SceneObject& suit = *plain->makeTree("suit", [](const std::string&) { return nullptr; });
  EXPECT_EQ(suit.getAllInChildren<Renderer>(true).size(), 1u);
  // A cut-out part beside an opaque one is refused with an error; it isn't given a renderer of its
  // own.
  EXPECT_THROW(templateOf(*piece("MASK")), BadData);
}

// One mesh would hide the potion behind the glass.
TEST_F(Gltf, SeeThroughPartsOfAPropAreDrawnApart) {
  // Without the skin this is a prop, not a figure, so its two see-through primitives may stay
  // separate renderers.
  const auto file = changed({{R"("skins")", R"("extras")"},
                             {R"(, "skin": 0)", ""},
                             {R"("WEIGHTS_0": 2}}]}])",
                              R"("WEIGHTS_0": 2}, "material": 0}, {"attributes": {"POSITION": 0}, "material": 1}]}],
          "materials": [{"name": "glass", "alphaMode": "BLEND"}, {"name": "potion", "alphaMode": "BLEND"}])"}});
  const SceneObject& bottle = *file->makeTree("bottle", [](const std::string&) { return nullptr; });
  EXPECT_EQ(bottle.getAllInChildren<Renderer>(true).size(), 2u);
}

// As downloaded characters have them: hips that are turned by half, a head with shape keys, and paint without a
// picture.
TEST_F(Gltf, HalfTurnsShapesAndPaintArrive) {
  // The quaternion's w is so small that its square is 0 in a float, yet the hips must still make
  // their half turn, so that up points down. Both the colours and the shape key reuse the
  // positions: vertex 1 at x = 1 becomes red, and the key at full weight moves it to 2, which the
  // mirrored x makes -2.
  const Changes changes = {
      {R"({"name": "Hips",)", R"({"name": "Hips", "rotation": [1, 0, 0, 6.6e-24],)"},
      {R"("WEIGHTS_0": 2}}]}])", R"("WEIGHTS_0": 2, "COLOR_0": 0}, "targets": [{"POSITION": 0}]}], "weights": [1]}])"},
      {R"("channels": [)", R"("channels": [{"sampler": 0, "target": {"node": 3, "path": "weights"}}, )"}};
  const auto file = changed(changes);
  const Ref<SceneObject> puppet = load(*file);
  ASSERT_TRUE(puppet);
  const auto& skin = *puppet->transform().find("Body")->object().get<SkinnedMeshRenderer>();
  EXPECT_LT(distance(skin.bones()[0]->rotation() * Vec3(0, 1, 0), Vec3(0, -1, 0)), 1e-4f);
  EXPECT_EQ(skin.sharedMesh()->positions()[1], Vec3(-2, 0, 0));
  EXPECT_EQ(skin.sharedMesh()->colors32()[1], (Color32{255, 0, 0, 255}));
  EXPECT_EQ(skin.sharedMaterial()->shader().name(), "varnel/3d/normal/opaque/texture") << "which can fade and flash";
  EXPECT_EQ(file->makeClip("wave")->curves().size(), 4u) << "it still turns the arm";
}

TEST_F(Gltf, APictureOfTheAuthorsOwnMaterialCoversThePaint) {
  const auto file = changed({{R"("WEIGHTS_0": 2}}]}])", R"("WEIGHTS_0": 2, "COLOR_0": 0}}]}])"}});
  const struct {
    const char* shader;
    bool picture, painted;
  } cases[] = {{"varnel/3d/normal/opaque/texture", true, false},
               {"varnel/3d/normal/opaque/texture", false, true},
               {"varnel/plain/texture_vertex_color", true, true},
               {"varnel/particle/particle_add_color", true, true}};
  // The normal shader with a picture drops the vertex colours; without a picture they are all the
  // paint there is, so they stay. The last two shaders keep them even beside a picture.
  for (const auto& c : cases) {
    Material* own = material("own", c.shader, c.picture ? &Texture2D::white() : nullptr, Color::white());
    const SceneObject& puppet = *file->makeTree("puppet", [&](const std::string&) { return own; });
    const auto& skin = *puppet.transform().find("Body")->object().get<SkinnedMeshRenderer>();
    EXPECT_EQ(!skin.sharedMesh()->colors32().empty(), c.painted) << c.shader << c.picture;
  }
}

TEST_F(Gltf, AFiguresHeightIsKnown) { EXPECT_EQ(GltfFile(kPuppet).height(), 2); }

TEST_F(Gltf, LargePicturesArePackedAndLookTheSame) {
  constexpr int side = 256;
  Picture picture{side, side, {}};
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {
      const bool inside = (x / 16 + y / 16) % 2 == 0;  // patches with soft edges, on a slope
      // The light rises from 0 by 8 per pixel to 60 and stays there. At (4, 0), inside, it is 32
      // and the pixel is (168, 92, 122, 255); at (20, 0), outside, the pixel is (10, 0, 122, 0).
      const int light = std::clamp(8 * (x % 16), 0, 60);
      for (const int part : {inside ? 200 - light : x / 2, inside ? 60 + light : y / 2, 90 + light, inside ? 255 : y})
        picture.pixels.push_back(uint8_t(part));
    }
  const Ref<Texture2D> original = Texture2D::fromPicture(picture, "patches", true);
  KerrowStream out;
  WriteTexture(out, *original);
  EXPECT_LT(out.Length(), side * side * 4 / 2);
  const auto stream = std::make_shared<KerrowStream>(out.PopBuffer());
  TextureLoader loader("patches", stream, TextureLoader::NextHandle());
  loader.ProceedParsing(0, 0);

  setResolution(side, side, false);
  const auto seen = [](Texture2D* texture) {
    // Texture and screen are both 256 wide and nothing is blended between texels, so the
    // difference measured below comes from the packing and not from the drawing.
    texture->setFilterMode(FilterMode::Point);
    overlay::quad({0, 0, side, side}, Color::white(), texture);
    const Picture drawn = Pictures::drawFrame();
    Pictures::expectPixels(drawn, {});
    return drawn;
  };
  ASSERT_TRUE(loader.GetResult());
  const Picture before = seen(original.get()), after = seen(loader.GetResult());
  double sum = 0;
  for (size_t i = 0; i < before.pixels.size(); ++i) sum += std::abs(before.pixels[i] - after.pixels[i]);
  EXPECT_LT(sum / double(before.pixels.size()), 2);
}

TEST_F(Gltf, WhatCannotBeUsedIsNamed) {
  const struct {
    const char *from, *to, *message;
  } cases[] = {
      {R"("scene": 0)", R"("extensionsRequired": ["KHR_draco_mesh_compression"])", "the extension KHR_draco"},
      {R"("path": "rotation")", R"("path": "pointer")", "wave changes pointer"},
      {"{\n\"asset\"", "<!DOCTYPE html>", "this is a web page"},
      {"{\n\"asset\"", "version https://", "this is no glTF file"},
      {R"({"attributes")", R"({"mode": 1, "attributes")", "Body is not made of triangles"},
      {R"("count": 3, "type": "VEC3")", R"("count": 300, "type": "VEC3")", "reaches beyond its buffer"},
      {R"("joints": [1, 2])", R"("joints": [1])", "names bones that it doesn't have"},
      {R"("name": "Arm",)", R"("name": "Arm", "children": [0],)", "hang on themselves"},
  };
  const std::string path = temporaryFolder() + "/broken" + std::to_string(getpid()) + ".gltf";
  // The mistakes come to light at different steps, so each file goes through reading, tree and
  // clip until one of them throws.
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
