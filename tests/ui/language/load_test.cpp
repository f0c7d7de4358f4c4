/*
 * Runs the language loading step in a world of resources where one thing at a time is absent or
 * damaged, and checks that it ends in each case. A case sets up resource 261 (the list), 262 (the
 * dictionary) and a hand-written feature table, picks the language and runs frames until the step
 * is done. Localization is shared by the whole process, so the fixture empties it again when a
 * test goes.
 */
#include "objects/tables/FeatureCsv.h"
#include "tests/resources/resource_world.h"
#include "ui/language/LanaguageLoadProcessSub.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/language/Localization.h"

using namespace client;

namespace {

// What the step is given, and how it fares.
struct Case {
  const char* name;
  bool listed, hasList, hasDictionary;
  // `bag` is what 包 must give afterwards, the key itself when no dictionary got in. A null `error`
  // demands that nothing was reported.
  const char *list, *bag, *error;
};
constexpr const char* kList =
    R"([{"language": "english", "addFontResName": ["RES61"], "translationResName": "words"}])";
constexpr const char* kWithoutFonts = R"([{"language": "english", "translationResName": "words"}])";
constexpr Case kCases[] = {
    {"Whole", true, true, true, kList, "Bag", nullptr},
    {"WithoutFonts", true, true, true, kWithoutFonts, "Bag", nullptr},
    {"NoFeature", false, true, true, kList, "包", "Feature表中找不到资源custom_1"},
    {"ListMissing", true, false, true, kList, "包", "the language res don't contain"},
    {"ListDamaged", true, true, true, "[{", "包", "加载语言配置失败！"},
    {"DictionaryMissing", true, true, false, kList, "包", "文件不存在"},
};

class LanguageStep : public ResourceWorld, public testing::WithParamInterface<Case> {
 protected:
  static std::string dictionary(const Translations& words) {
    KerrowStream out;
    words.write(out);
    out.WriteInt(0);
    return std::string(out.GetBuffer().text());
  }
  ~LanguageStep() override {
    // The string dies with this statement, so the stream gets a copy of its bytes.
    KerrowStream nothing(ByteView(dictionary({})).copy());
    Localization::Inst().Load(nothing);
  }

  LanguageSingleton languages;
};

}  // namespace

TEST_P(LanguageStep, AlwaysEnds) {
  const Case& c = GetParam();
  KerrowStream list;
  list.WriteString(c.list);
  add(261, eResType::eCustom, c.hasList ? std::string(list.GetBuffer().text()) : "");
  add(262, eResType::eCustom, c.hasDictionary ? dictionary({._dicTranslater = {{"包", "Bag"}}}) : "");
  add(61, atOnce, "a font");
  add(62, atOnce, "another language's");
  loadTable();
  if (!tables.CreateCSV(eAllCSV::eFeatureInfo))
    tables.AddCSVCreate(eAllCSV::eFeatureInfo, "featureinfo", [] { return std::make_shared<FeatureCsv>(); });
  const auto features = tables.GetOrCreateCsv<FeatureCsv>(eAllCSV::eFeatureInfo);
  // The words are listed in every case; only the row of custom_1 depends on `listed`.
  features->Csv().LoadStreamByString(
      std::string("\n控制列,名字,编号,颜色\n,name,id,color\n,string,int,string\n\n,words,262,\n") +
      (c.listed ? ",custom_1,261,\n" : ""));
  features->_Load();

  languages.SetCurLanguage("english");
  LanaguageLoadProcessSub step;
  step.Start();
  EXPECT_FALSE(step.IsDone());
  // The comma drops the percentage, so only IsDone ends the wait.
  ASSERT_TRUE(framesUntil([&] { return step.GetPercent(), step.IsDone(); }));
  EXPECT_EQ(Localization::Inst().Get("包"), c.bag);
  EXPECT_EQ(c.error ? errorsWith(c.error) : int(errors.size()), c.error ? 1 : 0);
  // Compares addresses, not text, which works because the case holds this very pointer.
  const bool hasFont = c.list != kWithoutFonts;
  EXPECT_EQ(resources.GetManager(atOnce)->HasResource(61), hasFont);
  // No list names font 62, so it may be there only if no configuration was found.
  EXPECT_EQ(resources.GetManager(atOnce)->HasResource(62), !languages.GetCurLanguageCfg());
  if (c.error) return;
  EXPECT_NEAR(step.GetPercent(), hasFont ? 1 : 0.1f, 0.001f) << "nothing is awaited any more";

  frames(2);
  // The same resource now holds other words, so a restart that kept the old ones would still say
  // "Bag".
  add(262, eResType::eCustom, dictionary({._dicTranslater = {{"包", "Backpack"}}}));
  step.ReStart();
  ASSERT_TRUE(framesUntil([&] { return step.IsDone(); }));
  EXPECT_EQ(Localization::Inst().Get("包"), "Backpack");
}

INSTANTIATE_TEST_SUITE_P(, LanguageStep, testing::ValuesIn(kCases), [](const auto& info) { return info.param.name; });
