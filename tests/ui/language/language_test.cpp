#include "core/streams/KerrowStream.h"
#include "platform/app/prefs.h"
#include "platform/io/file.h"
#include "tests/ui/text/text_stage.h"
#include "ui/language/ImageLocalization.h"
#include "ui/language/LabelLocalization.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/language/Localization.h"
#include "ui/language/UILabelMark.h"
#include "ui/language/UILabelStyleManager.h"
#include "ui/language/UILocalization.h"
#include "ui/language/UILocalize.h"
#include "ui/sprites/UITexture.h"
#include "ui/text/UILabelExt.h"
#include "ui/text/fonts/CustomFontManager.h"

using namespace client;

namespace {

class Languages : public TextStage {
 protected:
  Languages() {
    fonts.AddFont("Latin", 0, &Font::builtIn(), nullptr);
    languages.SetLangList(LanguageConfig::LoadLangCfgFromJson(
        R"([{"language": "english", "orgFontName": ["text"], "newFontName": ["latin"]}])"));
    languages.SetCurLanguage("english");
  }
  ~Languages() override { speak({}); }

  static Bytes fileOf(const Translations& words, const UILabelStyleSysData& styles = {}) {
    KerrowStream out;
    words.write(out);
    styles.SaveToStreamData(out);
    return out.PopBuffer();
  }
  static void speak(const Translations& words, const UILabelStyleSysData& styles = {}) {
    KerrowStream in(fileOf(words, styles));
    Localization::Inst().Load(in);
  }

  CustomFontManager fonts;
  LanguageSingleton languages;
};

}  // namespace

TEST_F(Languages, TheDeviceChoosesAmongThoseThatAreShown) {
  languages.SetShowLangs("zh|中文;korea|한국어;zh|again;");
  EXPECT_EQ(languages.GetShowLangs().size(), 2u);
  EXPECT_EQ(languages.GetShowLangs().get("zh"), "中文");
  setenv("LC_ALL", "ko_KR", 1);
  EXPECT_EQ(languages.GetDefaultLanguage(), "korea");
  unsetenv("LC_ALL");
  EXPECT_EQ(languages.GetNewFontByOrgName("text"), &Font::builtIn());
  languages.SetCurLanguage("");
  EXPECT_EQ(languages.GetFonNameByOrgName("text"), "text");
  EXPECT_FALSE(LanguageSingleton::s_UILabelStyleEnable);
}

TEST_F(Languages, ADamagedDictionaryChangesNothing) {
  speak({._dicTranslater = {{"包", "Bag"}}});
  UILabelStyleSysData styles;
  styles.m_allLabelDatas.set(7, {.m_hashID = 7});
  const Bytes whole = fileOf({._dicTranslater = {{"包", "Sac"}}, ._dicImageText = {{"-a", {{"x", {}}}}}}, styles);
  for (size_t size = 0; size < whole.size(); ++size) {
    KerrowStream cut(Bytes(whole.begin(), whole.begin() + ptrdiff_t(size)));
    Localization::Inst().Load(cut);
    ASSERT_EQ(Localization::Inst().Get("包"), "Bag") << size;
    ASSERT_FALSE(UILabelStyleManager::ContainsStyle(7));
  }
}

TEST_F(Languages, LabelsTakeTranslationAndStyle) {
  root->setName("LoginView");
  UILabel &title = addLabel("进入\n游戏"), &other = addLabel(R"(a\\nb)");
  title.setName("Title");
  title.transform().setParent(&PlumeTools::AddChildStepLayer(root).transform(), Transform::Keep::Local);
  title.transform().parent()->setName("Bg");
  EXPECT_EQ(UILabelStyleManager::GetNodePath(title, &root->transform()), "loginview.Bg.Title_进入\n游戏");
  EXPECT_EQ(UILabelStyleManager::GetNodePath(title, nullptr), "loginview.LoginView.Bg.Title_进入\n游戏");
  EXPECT_EQ(UILabelStyleManager::GetStringHashCode("ab"), 3105);

  UILabelStyleMainData record{.m_hashID = UILabelStyleManager::GetNewLabelHashCode(title, &root->transform())};
  UILabelStylePropData& style = record.m_styleInfo;
  style.Collect(title.transform());
  style.mFontName = "text", style.fontSize = 31, style.width = 333, style.effectStyle = eEffect::eOutline;
  UILabelStyleSysData styles;
  styles.m_allLabelDatas.set(record.m_hashID, record);
  speak({._dicTranslater = {{R"(进入\n游戏)", R"(Enter\nthe game)"}}}, styles);

  for (UILabel* label : {&title, &other}) {
    label->object().add<LabelLocalization>();
    UILabelMark::addTo(*label, &root->transform());
  }
  EXPECT_EQ(title.text(), "Enter\nthe game");
  UILabelStylePropData now;
  now.Collect(title.transform());
  EXPECT_EQ(now.differences(&style), (std::vector<std::string>{"mFontName"}));
  EXPECT_EQ(other.text(), R"(a\\nb)");
  EXPECT_EQ(other.fontSize(), 20);
}

TEST_F(Languages, StylesComeBackFromJsonAndStream) {
  UILabelStyleMainData record{.m_hashID = 97, .m_objPath = "a"};
  record.m_styleInfo = {
      .eType = eUILabelStylePropType::eLabelEx, .mRot = {0, 0, 0, 1}, .aspectRatio = 2, .EffectCenter = true};
  ASSERT_TRUE(UILabelStyleManager::EnabelSaveToStyleData(record) && UILabelStyleManager::AddStyleDataToSysData(record));
  EXPECT_FALSE(UILabelStyleManager::AddStyleDataToSysData({.m_hashID = 97, .m_objPath = "b"}));

  const auto differences = [&](const UILabelStyleSysData& data) {
    return data.m_allLabelDatas.get(97).m_styleInfo.differences(&record.m_styleInfo);
  };
  EXPECT_TRUE(differences(UILabelStyleSysData::ReadFromJson(UILabelStyleManager::m_allConfigDatas().ToJson())).empty());
  KerrowStream out;
  UILabelStyleManager::SaveDataToStream(out);
  KerrowStream in(out.PopBuffer());
  EXPECT_EQ(differences(UILabelStyleSysData::ReadFromStreamData(in)), std::vector<std::string>{"EffectCenter"});
}

TEST_F(Languages, PicturesAreLettered) {
  const ImageTextStyle style{.fontName = "text", .fontSize = 40, .color = {255, 0, 0, 255}};
  speak({._dicImgTranslater = {{"胜利", "Victory"}},
         ._dicImageText = {{"-banner", {{"胜利", style}, {"!", style}}}, {"-plain", {{"平", style}}}}});
  UITexture& banner = addWidget<UITexture>({100, 100}, 300, 80);
  banner.object().add<ImageLocalizationEx>().root = &root->transform();
  const auto show = [&](const char* name) {
    Texture2D* texture = create<Texture2D>(4, 4);
    texture->setName(name);
    banner.SetTexture(texture, &Texture2D::white());
    frames(2);
    std::vector<std::string> texts;
    for (UILabelExt* label : banner.object().getAllInChildren<UILabelExt>())
      if (label->isVisible()) texts.push_back(label->text());
    return texts;
  };
  EXPECT_EQ(show("banner_rgb"), (std::vector<std::string>{"Victory", "!"}));
  EXPECT_GT(countIn(look(), banner, {255, 0, 0}), 500);
  EXPECT_EQ(show("plain"), std::vector<std::string>{"平"});
  EXPECT_TRUE(show("other").empty());
}

TEST_F(Languages, TheToolkitsOwnTableHasAColumnForEach) {
  const auto bytes = [](std::string_view text) { return Bytes(text.begin(), text.end()); };
  prefs::remove("Language");
  EXPECT_EQ(UILocalization::Get("hello"), std::nullopt);
  UICamera::setCurrentScheme(eControlScheme::eMouse);
  ASSERT_TRUE(UILocalization::LoadCSVByBytes(
      bytes("KEY,English,French\nhello,Hello,\nbye,Bye,Salut\nbye Mobile,Tap,Touche\n")));
  UILabel& label = addLabel("bye");
  label.object().add<UILocalize>();
  frames();
  EXPECT_EQ(label.text(), "Bye");
  UILocalization::setLanguage("French");
  EXPECT_EQ(label.text(), "Salut");
  EXPECT_EQ(UILocalization::Get("hello"), "Hello");
  EXPECT_EQ(UILocalization::Get("unknown"), "unknown");

  ASSERT_TRUE(UILocalization::LoadCSVByBytes(bytes("KEY,German\nhello,Hallo\n"), true));
  UILocalization::setLanguage("German");
  EXPECT_EQ(UILocalization::Get("hello"), "Hallo");
  EXPECT_EQ(label.text(), "Bye");
  UILocalization::ReplaceKey("hello", "Moin");
  EXPECT_EQ(UILocalization::Get("hello"), "Moin");
  UICamera::setCurrentScheme(eControlScheme::eTouch);
  EXPECT_EQ(UILocalization::Get("bye"), "Tap");
  prefs::remove("Language");
}
