// Every packed resource, read by the client's own readers.
#include "demo/pack/World.h"
#include "effects/records/ElementCombineResource.h"
#include "resources/templates/IEngineGameObjectResource.h"
#include "resources/types/TokenResources.h"
#include "tests/loading/figure.h"
#include "ui/text/fonts/CustomFontManager.h"

using namespace client;

struct FontManager {
  CustomFontManager fonts;  // ends after the resources
};

class PackedResources : FontManager, public TemplateWorld {
 protected:
  // The packer has managers of its own.
  static inline const std::string world = temporaryFolder() + "/packed" + std::to_string(getpid());
  static void SetUpTestSuite() {
    TemplateWorld::SetUpTestSuite();
    PackWorld("demo/content", world);
  }
  static void TearDownTestSuite() { deleteFolder(world); }

  PackedResources() {
    manage<IEngineGameObjectResource>(eResType::eModel, "model");
    manage<IEngineGameObjectResource>(eResType::eEffect, "effect");
    manage<MaterialResource>(eResType::eMaterial, "material");
    manage<ElementCombineResource>(eResType::eElement, "element");
    ResInfo::s_readonlyPath = world + "/data/assets/";
    LoadProcess process;
    process.QuestResFileDown("table");
    framesUntil([&] { return process.GetPercent(), process.m_bDone; });
  }
  Ref<SceneObject> make(int32_t id, Vec3 at) {
    auto* object = InstanceAs<SceneObject>(loadNow(id)->InstantiateGameObjectAndCombine(0));
    object->transform().setPosition(at);
    object->setActive(true);
    return object;
  }
};

TEST_F(PackedResources, AllOfThemLoad) {
  const auto rows = tables.GetOrCreateCsv<AllResinfo_Csv>(eAllCSV::eResinfo);
  ASSERT_TRUE(rows);
  int loaded = 0;
  for (const auto& [id, row] : rows->GetAll()) {
    // Tables, and the description of the installation.
    if (row->m_Type == eResType::eResInfo || row->m_Type == eResType::eCsvList || row->m_Url.empty()) continue;
    const ResourcePtr res = loadNow(id);
    EXPECT_TRUE(res && res->IsLoaded()) << row->m_OrgName;
    if (res) resources.UnLoadResource(res);
    ++loaded;
  }
  EXPECT_GT(loaded, 8);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(PackedResources, ModelsLookLikeTheirSources) {
  setResolution(480, 320, false);
  addCamera().orthographicSize = 1.2f;
  const Ref<SceneObject> lantern = make(20000001, {-0.8f, 0, 0}), fireflies = make(30000001, {0.9f, 0, 0});
  for (int i = 0; i < 120; ++i) runFrame();
  const Picture picture = Pictures::drawFrame();
  Pictures::expectPixels(picture, {{"background", 10, 10, {26, 26, 51, 255}},
                                   {"paper", 90, 160, {251, 119, 52, 255}},
                                   {"wood", 133, 229, {89, 54, 34, 255}}});
  int glowing = 0;
  for (int y = 0; y < picture.height; ++y)
    for (int x = picture.width / 2; x < picture.width; ++x) glowing += Pictures::pixel(picture, x, y).g > 150;
  EXPECT_GT(glowing, 20);
}
