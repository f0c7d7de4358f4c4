#include "platform/base/random.h"
#include "platform/object/find.h"
#include "resources/TokenResources.h"
#include "resources/loaders/CombinePrefabLoader.h"
#include "resources/templates/IEngineGameObjectResource.h"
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
    KerrowStream trail;
    WriteMaterial(trail, *figure.trail, numbersFor(figure));
    addFile(kTrail, eResType::eMaterial, trail.PopBuffer(), "1000");
    addFile(kTexture, eResType::eTex, fileOf(*figure.glow));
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
  auto* hero = InstanceAs<SceneObject>(model->InstantiateGameObjectAndCombine(0));
  ASSERT_TRUE(hero);
  EXPECT_LT(difference(wanted, show(*hero, 40)), 0.01);
  resources.UnLoadResource(model);
}

// Reads and makes the whole thing; false when the file is no good.
bool works(const Bytes& file) {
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
  const size_t before = rootObjects().size();
  for (size_t size = 0; size < file.size(); size += 29)
    EXPECT_FALSE(works(Bytes(file.begin(), file.begin() + ptrdiff_t(size)))) << size << " bytes";
  RandomSequence random{1};
  for (int i = 0; i < 300; ++i) {
    Bytes altered = file;
    altered[random.next() % file.size()] = std::array<uint8_t, 3>{0, 0x7f, 0xff}[random.next() % 3];
    works(altered);
  }
  EXPECT_EQ(rootObjects().size(), before) << "nothing is left of them";
}

}  // namespace
