/*
 * Writes figures as template files, loads them and checks the instances, in several tests by
 * comparing a rendered picture with one of the source. Tests that load by number call addFile for
 * the template and what it needs, then loadTable, then loadNow, and unload the resource at the
 * end. The others hand streams or blocks straight to the classes that read them, or damage the
 * bytes and look for a refusal that leaves nothing behind.
 */
#include "components/GameObjectOption.h"
#include "demo/pack/ComponentBlocks.h"
#include "platform/base/random.h"
#include "platform/object/find.h"
#include "resources/loaders/CombinePrefabLoader.h"
#include "resources/templates/IEngineGameObjectResource.h"
#include "resources/templates/ParticleSystemData.h"
#include "resources/types/TokenResources.h"
#include "tests/loading/figure.h"

using namespace client;

namespace {

class Templates : public TemplateWorld {
 protected:
  Templates() {
    manage<IEngineGameObjectResource>(eResType::eModel, "model");
    manage<MaterialResource>(eResType::eMaterial, "material");
  }
  // The trail's material and the texture of the sparks.
  void addNeeds(const Figure& figure) {
    // The string given to addFile lists the numbers of the files that this one needs, joined by
    // underscores where there are several; the trail's material needs the texture added after it.
    KerrowStream trail;
    WriteMaterial(trail, *figure.trail, numbersFor(figure));
    addFile(kTrail, eResType::eMaterial, trail.PopBuffer(), "1000");
    addFile(kTexture, eResType::eTex, fileOf(*figure.glow));
  }
  static Picture showInstance(const ResourcePtr& model) {
    // The instance is destroyed before the picture is returned, so that it does not stand in the
    // next one.
    const Value instance = model->InstantiateGameObjectAndCombine(0);
    const Picture picture = show(*InstanceAs<SceneObject>(instance), 40);
    model->DestroyGameObject(instance);
    return picture;
  }
};

TEST_F(Templates, FilesShowWhatTheyWereMadeOf) {
  setResolution(320, 320, false);
  const Figure source = makeFigure();
  source.root->setActive(false);
  addNeeds(source);
  addFile(kFigure, eResType::eModel, WriteTemplate(*source.root, TemplateForm::Combined, numbersFor(source)),
          "1000_1001", 1);
  loadTable();
  const ResourcePtr model = loadNow(kFigure);
  ASSERT_TRUE(model->IsLoaded());
  addCamera();
  const Picture wanted = show(*source.root, 40);
  EXPECT_LT(difference(wanted, showInstance(model)), 0.01);
  resources.UnLoadResource(model);
  frames(3);
  EXPECT_TRUE(model->IsDestroyed());
}

TEST_F(Templates, PartsMayBeResourcesOfTheirOwn) {
  setResolution(320, 320, false);
  const Figure source = makeFigure();
  source.root->setActive(false);
  SceneObject& sparks = source.root->transform().find("sparks")->object();
  addNeeds(source);
  addFile(kStripes, eResType::eTex, fileOf(*source.stripes));
  KerrowStream cloth, clip;
  WriteMaterial(cloth, *source.cloth, numbersFor(source));
  addFile(kCloth, eResType::eMaterial, cloth.PopBuffer(), "1006");
  WriteClip(clip, *source.clip);
  addFile(kClip, eResType::eAnim, UtilCompress::CompressInZlib(clip.PopBuffer()));
  addFile(kSparks, eResType::eModel, WriteTemplate(sparks, TemplateForm::Split, numbersFor(source)), "1000");
  // Once as it is, once with sparks on its upmost bone.
  const auto write = [&] { return WriteTemplate(*source.root, TemplateForm::Split, numbersFor(source)); };
  // The lambda takes the source as it is at the time of the call, so this file has the sparks on
  // the root and the one after setParent has them on the bone.
  addFile(kFigure, eResType::eModel, write(), "1001_1002_1003_1004");
  Transform* bone = source.root->transform().find("bip001/bone1/bone2/bone3/bone4/bone5");
  sparks.transform().setParent(bone, Transform::Keep::Local);
  addFile(kFigure + 10, eResType::eModel, write(), "1001_1002_1003_1004");
  bone->setName("boneX");  // only in the path that the sparks hang on, which is the last one in the file
  Bytes lost = write();
  // The X is the fifth letter of boneX, hence + 4. The path now ends in boneY, which no bone is
  // called, and the length is unchanged, so the rest of the file still reads as before.
  lost[ByteView(lost).text().rfind("boneX") + 4] = 'Y';
  bone->setName("bone5");
  addFile(kFigure + 11, eResType::eModel, lost, "1001_1002_1003_1004");
  loadTable();
  addCamera();

  const ResourcePtr model = loadNow(kFigure), other = loadNow(kFigure + 10);
  ASSERT_TRUE(model->IsLoaded() && other->IsLoaded());
  // The sparks still hang on the bone here, so this picture belongs to the second file; they go
  // back to the root before the picture for the first.
  const Picture onBone = show(*source.root, 40);
  sparks.transform().setParent(&source.root->transform(), Transform::Keep::Local);
  const Picture onRoot = show(*source.root, 40);
  EXPECT_LT(difference(onRoot, showInstance(model)), 0.01);
  EXPECT_LT(difference(onBone, showInstance(other)), 0.01);
  EXPECT_EQ(Resource::GetMapGame2Resource().get(kSparks), 0) << "parts that ended with the whole count no more";

  // A part that finds no bone stands alone, and still ends with the whole.
  const ResourcePtr third = loadNow(kFigure + 11);
  const Value whole = third->InstantiateGameObjectAndCombine(0);
  const Ref<GameObjectOption> part = InstanceAs<SceneObject>(whole)->get<GameObjectOption>()->_nextOri.at(0);
  EXPECT_FALSE(part->transform().parent());
  EXPECT_EQ(Resource::GetMapGame2Resource().get(kSparks), 1);
  third->DestroyGameObject(whole);
  runFrame();
  // A Ref tests as false once its object is gone, which is checked a frame after
  // DestroyGameObject.
  EXPECT_FALSE(part);
  resources.UnLoadResource(third);
  resources.UnLoadResource(model);
  resources.UnLoadResource(other);
  frames(3);
}

TEST_F(Templates, AreReadAnewWhenTheirFileIsWhole) {
  const Figure source = makeFigure();
  const Bytes good = WriteTemplate(*source.root, TemplateForm::Combined, numbersFor(source));
  destroyNow(source.root);
  addFile(kFigure, eResType::eModel, Bytes(good.begin(), good.begin() + ptrdiff_t(good.size() / 2)), "", 1);
  loadTable();
  const ResourcePtr model = loadNow(kFigure);
  EXPECT_FALSE(model->IsLoaded());
  // The same resource object has to recover: after the file is replaced and some time has passed,
  // it turns loaded without another loadNow.
  replaceFile(model->GetFullUrl(), good);
  pass(60);
  EXPECT_TRUE(framesUntil([&] { return model->IsLoaded(); }));
  resources.UnLoadResource(model);
  frames(3);
}

// An aura on the node with the body's bones, and a halo that hangs there. The weapon's bones have a root of their own.
TEST_F(Templates, TheSkeletonsRootHasThingsToo) {
  const Figure source = makeFigure();
  addNeeds(source);
  addFile(kFigure, eResType::eModel, WriteTemplate(*source.root, TemplateForm::Combined, numbersFor(source)),
          "1000_1001", 1);
  loadTable();
  const ResourcePtr halo = loadNow(kFigure);

  const auto data = std::make_shared<PrefabDataBundle>();
  data->vTansformsData.resize(2);
  // These references hold because the vector got its size before and does not grow after.
  // nParentId and nBoneRootId name an nObjectId, not an nGameObjId: the parent of bip001 is 2, and
  // the bone root 4 is bip001.
  GameObjectConstructor &root = data->vTansformsData[0], &hips = data->vTansformsData[1];
  root.sName = "hero", root.nGameObjId = 1, root.nObjectId = 2, root.nParentId = -1;
  hips.sName = "bip001", hips.nGameObjId = 3, hips.nObjectId = 4, hips.nParentId = 2;
  data->nPrefabRootId = 2;
  data->nBoneRootId = 4;
  data->jointData = std::make_shared<JointConstructor>();
  data->jointData->bones.resize(2);
  data->jointData->nRootBoneNode = 1;
  auto aura = std::make_unique<MeshRendererConstructor>();
  aura->nObjectId = 5;
  aura->nParentId = 4;
  aura->mat = source.cloth;
  data->vComponentsData.push_back(std::move(aura));
  // An empty path means the bone root itself, so the halo hangs on bip001; GetRenderer finds the
  // aura under the same empty path.
  data->vReferInJointConstructor.push_back({"", std::dynamic_pointer_cast<IEngineGameObjectResource>(halo)});

  MasterCopy master(data);
  while (!master.Build(0, 1e9f)) {
  }
  SceneObject& hero = *master.Clone(0);
  const auto& option = *hero.get<GameObjectOption>();
  const Transform* bones = hero.transform().find("bip001");
  EXPECT_EQ(option.GetRenderer(""), bones->object().get<Renderer>());
  EXPECT_EQ(option._nextOri.at(0)->transform().parent(), bones);
  EXPECT_EQ(errorsWith("找不到骨骼中的节点"), 0);
  MasterCopy::End(hero);
  resources.UnLoadResource(halo);
}

TEST_F(Templates, LoadInOneCallInDevelopmentMode) {
  addFile(kFigure, eResType::eModel,
          WriteTemplate(*SceneObject::make("empty"), TemplateForm::Combined, [](auto&) { return -1; }), "", 1);
  loadTable();
  // Made by hand and not through loadNow, so the test sets the stream and calls Destroy itself;
  // LoadCustom does the whole reading in one call.
  IEngineGameObjectResource model(resources.GetResInfo(kFigure));
  model.SetStream(std::make_shared<KerrowStream>(readFile(model.GetFullUrl())));
  EXPECT_TRUE(model.LoadCustom() && model.IsLoaded());
  model.Destroy();
}

TEST_F(Templates, ABlockOfParticlesGoesOnAnySystem) {
  const Figure source = makeFigure();
  auto& sparks = *source.root->transform().find("sparks")->object().get<ParticleSystem>();
  sparks.main.maxParticles = 77;
  auto& drawn = *sparks.object().get<ParticleRenderer>();
  drawn.renderMode = ParticleRenderMode::Mesh;
  drawn.mesh = create<Mesh>();
  // The last callback gives 55 for whatever it is asked about, here the mesh. No file was added
  // under that number, so a message is logged, while Load itself still returns true.
  KerrowStream block(WriteBlock(sparks, numbersFor(source), [](auto&) { return 55; })->data.PopBuffer());

  auto& particles = SceneObject::make("other")->add<ParticleSystem>();
  // Two bytes short: Load must refuse and leave maxParticles alone. The cut stream has a position
  // of its own, so block is still unread for the next call.
  KerrowStream cut = KerrowStream::Over(block.GetBuffer().subspan(0, block.Length() - 2));
  EXPECT_FALSE(ParticleLoader::Load(particles, cut, {}));
  EXPECT_NE(particles.main.maxParticles, 77);
  EXPECT_TRUE(ParticleLoader::Load(particles, block, {}));
  runFrame();
  EXPECT_EQ(particles.main.maxParticles, 77);
  EXPECT_EQ(particles.object().get<ParticleRenderer>()->sharedMaterial()->shader().name(), kAdd);
  EXPECT_EQ(errorsWith("Invalid ShootModelResource"), 1) << "its mesh is a resource";

  sparks.shape.enabled = true;
  sparks.shape.kind = ShapeKind(6);
  KerrowStream fromMesh(WriteBlock(sparks, numbersFor(source), [](auto&) { return 55; })->data.PopBuffer());
  EXPECT_FALSE(ParticleLoader::Load(particles, fromMesh, {}));
  EXPECT_EQ(errorsWith("other，ParticleLoader.LoadEmitShape"), 1);
}

// Reads and makes the whole thing; false when the file is no good.
bool works(const Bytes& file) {
  // An Error from reading, building or the two frames counts as a refusal; other exceptions get
  // through and fail the test.
  try {
    freeDeadMemory();
    CombinePrefabLoader loader("figure", std::make_shared<KerrowStream>(file), false);
    while (!loader.ProceedParsing(0, 1e9f)) {
    }
    if (!loader.IsVaild()) return false;
    MasterCopy master(loader.GetResult());
    while (!master.Build(0, 1e9f)) {
    }
    SceneObject* object = master.Clone(0);
    object->setActive(true);
    runFrame();
    runFrame();
    destroyNow(object);
    return true;
  } catch (const Error&) {
    return false;
  }
}

// Every place was tried once; a few of them are tried each time.
TEST_F(Templates, DamagedFilesFailAlone) {
  const Figure source = makeFigure(3);
  const Bytes file = WriteTemplate(*source.root, TemplateForm::Combined, numbersFor(source));
  destroyNow(source.root);
  addCamera();
  logged().clear();
  ASSERT_TRUE(works(file));
  // Counted after a good run, so that objects made once and kept are not taken for leftovers.
  const size_t before = rootObjects().size();
  for (size_t size = 0; size < file.size(); size += 29)
    EXPECT_FALSE(works(Bytes(file.begin(), file.begin() + ptrdiff_t(size)))) << size << " bytes";
  RandomSequence random{1};
  for (int i = 0; i < 300; ++i) {
    Bytes altered = file;
    // One byte becomes 0, 0x7f or 0xff; as the top byte of a signed number these make it small,
    // huge or negative.
    altered[random.next() % file.size()] = std::array<uint8_t, 3>{0, 0x7f, 0xff}[random.next() % 3];
    // The result is not checked: a changed byte, say in a colour, need not make the file invalid,
    // and it may even be the same as before.
    works(altered);
  }
  EXPECT_EQ(rootObjects().size(), before) << "nothing is left of them";
}

}  // namespace
