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
  addFile(kFigure, eResType::eModel, WriteTemplate(*source.root, TemplateForm::Combined, numbersFor(source)), "1000_1001",
          1);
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
    CombinePrefabLoader loader("figure", std::make_shared<KerrowStream>(file), false);
    while (!loader.ProceedParsing(0, 1e9f)) {
    }
    if (!loader.IsVaild()) return false;
    MasterCopy master(loader.GetResult());
    while (!master.Build(0, 1e9f)) {
    }
    destroyNow(master.Clone(0));
    return true;
  } catch (const Error&) {
    return false;
  }
}

TEST_F(Templates, DamagedFilesFailAlone) {
  const Figure source = makeFigure(3);
  const Bytes file = WriteTemplate(*source.root, TemplateForm::Combined, numbersFor(source));
  destroyNow(source.root);
  logged().clear();
  ASSERT_TRUE(works(file));
  const size_t before = rootObjects().size();
  std::printf("%zu bytes\n", file.size());
  if (getenv("QUICK")) return;
  for (size_t size = 0; size < file.size(); ++size)
    EXPECT_FALSE(works(Bytes(file.begin(), file.begin() + ptrdiff_t(size)))) << size << " bytes";
  EXPECT_EQ(rootObjects().size(), before);
  int good = 0;
  for (size_t at = 0; at < file.size(); ++at)
    for (const uint8_t byte : {0x00, 0x7f, 0xff}) {
      Bytes altered = file;
      altered[at] = byte;
      good += works(altered);
    }
  std::printf("%d good\n", good);
  EXPECT_EQ(rootObjects().size(), before);
}

}  // namespace
