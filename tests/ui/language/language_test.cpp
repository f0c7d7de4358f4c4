/*
 * Checks the game's translations and label styles, and beside them the toolkit's own CSV table.
 * The dictionary tests pass words and styles through a byte stream into the shared Localization
 * and then look at what labels, pictures or lookups make of them. A label finds its style by a
 * hash of its path and text, so the tests compute the hash before a translation changes the text.
 * The shared instance outlives a test, and the fixture loads an empty dictionary at the end.
 */
#include "core/streams/KerrowStream.h"
#include "platform/app/prefs.h"
#include "platform/base/json.h"
#include "platform/io/file.h"
#include "platform/object/clone.h"
#include "platform/object/message.h"
#include "resources/types/CustomFontManager.h"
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

using namespace client;

namespace {

class Languages : public TextStage {
 protected:
  Languages() {
    fonts.AddFont("Latin", 0, &Font::builtIn(), nullptr);
    // While English is chosen, a style that asks for the font text gets the latin one.
    languages.SetLangList(LanguageConfig::LoadLangCfgFromJson(
        R"([{"language": "english", "orgFontName": ["text"], "newFontName": ["latin"]}])"));
    languages.SetCurLanguage("english");
  }
  // Runs before fonts and languages are destroyed, and leaves an empty dictionary in the shared
  // instance for the next test.
  ~Languages() override { speak({}); }

  // The order is fixed: words first, then the styles in the same stream.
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
  // zh comes twice and keeps its first name, and the closing semicolon adds no entry, so two
  // languages remain.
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

TEST_F(Languages, ADictionaryWrittenByHandIsRead) {
  // The bytes are laid down value by value instead of by Translations::write, so a mistake shared
  // by reader and writer would show.
  KerrowStream out;
  const auto ints = [&](std::initializer_list<int32_t> values) {
    for (const int32_t value : values) out.WriteInt(value);
  };
  const auto floats = [&](std::initializer_list<float> values) {
    for (const float value : values) out.WriteFloat(value);
  };
  const auto texts = [&](std::initializer_list<const char*> values) {
    for (const char* value : values) out.WriteString(value);
  };
  const auto yes = [&] { out.WriteBool(true); };
  ints({77, 1}), texts({"胜", "Won"});
  // Two pairs with the same key; Get returns the first, Bag.
  ints({2}), texts({"包", "Bag", "包", "Second"});
  // Two pieces for one picture: 平 has an empty style text and ends up without a style, while 胜
  // gets the JSON on the next line and is shown as Won.
  ints({1}), texts({"-banner"}), ints({2}), texts({"平", "", "胜"});
  texts({R"({"fontSize": 30, "localPos": {"x": 1, "y": 2, "z": 3}, "color": {"r": 255, "g": 128, "b": 1, "a": 64}})"});
  // The numbers mostly count upwards, so a field read out of turn gets a wrong value and appears
  // by name in differences. They match the JSON further down, such as 21 for fontSize or 28 for
  // width.
  ints({1, 9, 4242, 1}), floats({1, 2, 3, 0.1f, 0.2f, 0.3f, 0.4f}), yes(), texts({"text"});  // one style; its place
  ints({21, 3, 2}), floats({4, 5, 6, 7, 8, 9}), ints({1});                                   // size, effect, overflow
  yes(), floats({10, 11, 12, 13, 14, 15, 16, 17});                                           // gradient
  ints({18, 19}), yes(), floats({20, 22}), yes(), ints({23});                                // spacing, ellipsis
  floats({24, 25, 26, 27}), yes(), ints({6, 28, 29, 30}), yes(), floats({31});               // the widget
  yes(), floats({32, 33, 34, 35}), ints({36, 37}), floats({38, 39, 40, 41});                 // shadow
  yes(), floats({42, 43, 44, 45}), ints({46, 47}), floats({48, 49});                         // outline
  // Thirteen floats: four for the upper colour, four for the centre, 58 for the centre's position
  // and four for the lower colour.
  yes(), floats({50, 51, 52, 53, 54, 55, 56, 57, 58, 59, 60, 61, 62});                       // three colours
  KerrowStream in(out.PopBuffer());
  Localization::Inst().Load(in);

  EXPECT_EQ(Localization::Inst().Get("包"), "Bag");
  const std::vector<ImageText> lettering = Localization::Inst().GetImageText("-banner");
  ASSERT_EQ(lettering.size(), 2u);
  EXPECT_FALSE(lettering[0].style);
  EXPECT_EQ(lettering[1].text, "Won");
  EXPECT_EQ(lettering[1].style.value().localPos, Vec3(1, 2, 3));
  EXPECT_EQ(lettering[1].style.value().color, (Color32{255, 128, 1, 64}));
  EXPECT_EQ(lettering[1].style.value().upColor, (Color32{0, 0, 0, 0}));

  // The JSON spells colours and vectors in two ways, as objects with named parts and as plain
  // arrays; both must give the same fields.
  const UILabelStyleSysData asJson =
      UILabelStyleSysData::ReadFromJson(R"({"m_allFontDatas": {}, "m_allLabelListDatas": [
    {"m_version": 9, "m_hashID": 4242, "m_objPath": "a", "m_styleInfo": {
      "eType": 1, "mPos": {"x": 1, "y": 2, "z": 3}, "mRot": {"x": 0.1, "y": 0.2, "z": 0.3, "w": 0.4},
      "mFontName": "text", "fontSize": 21, "alignment": 3, "effectStyle": 2, "overflowMethod": 1,
      "effectColor": {"r": 4, "g": 5, "b": 6, "a": 7}, "effectDistance": {"x": 8, "y": 9},
      "applyGradient": true, "gradientTop": [10, 11, 12, 13], "gradientBottom": [14, 15, 16, 17],
      "spacingX": 18, "spacingY": 19, "useFloatSpacing": true, "floatSpacingX": 20, "floatSpacingY": 22,
      "overflowEllipsis": true, "overflowWidth": 23, "color": [24, 25, 26, 27], "grayState": true, "pivot": 6,
      "width": 28, "height": 29, "depth": 30, "autoResizeBoxCollider": true, "aspectRatio": 31,
      "EffectShadow": true, "EffectShaodwColor": [32, 33, 34, 35], "EffectShadowDensityX": 36,
      "EffectShadowDensityY": 37, "EffectShadowDistance": [38, 39], "EffectShadowSize": [40, 41],
      "EffectOutline": true, "EffectOutlineColor": [42, 43, 44, 45], "EffectOutlineDensityX": 46,
      "EffectOutlineDensityY": 47, "EffectOutlineSize": [48, 49], "EffectGradient": true,
      "EffectGradientColorUp": [50, 51, 52, 53], "EffectGradientColorCenter": [54, 55, 56, 57],
      "EffectCenterPos": 58, "EffectGradientColorDown": [59, 60, 61, 62]}}]})");
  const UILabelStylePropData style = UILabelStyleManager::m_allConfigDatas().m_allLabelDatas.get(4242).m_styleInfo;
  EXPECT_EQ(asJson.m_allLabelDatas.get(4242).m_styleInfo.differences(&style), std::vector<std::string>{});
  EXPECT_EQ(style.mRot.w, 0.4f);
  // Other tools read what is written here.
  const Json written = parseJson(asJson.ToJson())["m_allLabelListDatas"].items()[0]["m_styleInfo"];
  // Vectors are written as objects even though this one was read from the array [48, 49], and the
  // pivot as its number.
  EXPECT_EQ(writeJson(written["pivot"]) + writeJson(written["EffectOutlineSize"]), R"(6{"x":48,"y":49})");
}

TEST_F(Languages, ADamagedDictionaryChangesNothing) {
  speak({._dicTranslater = {{"包", "Bag"}}});
  UILabelStyleSysData styles;
  styles.m_allLabelDatas.set(7, {.m_hashID = 7});
  const Bytes whole = fileOf({._dicTranslater = {{"包", "Sac"}}, ._dicImageText = {{"-a", {{"x", {}}}}}}, styles);
  // Each cut is tried, from no bytes to all but the last. Load may change nothing until it has
  // read everything, or Sac or style 7 would show up.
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
  // With a root given, the path is the root's name in lower case, the names below it and the text.
  // Without one, the topmost object's own name follows its lower-case form.
  EXPECT_EQ(UILabelStyleManager::GetNodePath(title, &root->transform()), "loginview.Bg.Title_进入\n游戏");
  EXPECT_EQ(UILabelStyleManager::GetNodePath(title, nullptr), "loginview.LoginView.Bg.Title_进入\n游戏");
  // 31 * 97 + 98 = 3105, with 97 and 98 for a and b.
  EXPECT_EQ(UILabelStyleManager::GetStringHashCode("ab"), 3105);

  // Taken from the path and the untranslated text; once translated, the label would hash to
  // something else.
  UILabelStyleMainData record{.m_hashID = UILabelStyleManager::GetNewLabelHashCode(title, &root->transform())};
  UILabelStylePropData& style = record.m_styleInfo;
  style.Collect(title.transform());
  style.mFontName = "text", style.fontSize = 31, style.width = 333, style.effectStyle = eEffect::eOutline;
  UILabelStyleSysData styles;
  styles.m_allLabelDatas.set(record.m_hashID, record);
  // The raw strings hold a backslash and an n, while the label has a real line break. The lookup
  // has to bring the two together, and the result gets a real break again.
  speak({._dicTranslater = {{R"(进入\n游戏)", R"(Enter\nthe game)"}}}, styles);

  for (UILabel* label : {&title, &other}) {
    label->object().add<LabelLocalization>();
    UILabelMark::addTo(*label, &root->transform());
  }
  EXPECT_EQ(title.text(), "Enter\nthe game");
  UILabelStylePropData now;
  now.Collect(title.transform());
  // What the label has now matches the style except for the font's name, because text was
  // exchanged for the English font.
  EXPECT_EQ(now.differences(&style), (std::vector<std::string>{"mFontName"}));
  EXPECT_EQ(other.text(), R"(a\\nb)");
  EXPECT_EQ(other.fontSize(), 20);
}

TEST_F(Languages, ScriptsHaveTheLastWord) {
  UILabel& label = addLabel("狼");
  UILabelStyleMainData record{.m_hashID = UILabelStyleManager::GetNewLabelHashCode(label, &root->transform())};
  record.m_styleInfo.Collect(label.transform());
  record.m_styleInfo.mFontName = "text", record.m_styleInfo.color = {1, 0, 0, 1};
  UILabelStyleSysData styles;
  styles.m_allLabelDatas.set(record.m_hashID, record);
  // Wolf is a key as well, so a second pass over translated text would show as Lupus.
  speak({._dicTranslater = {{"狼", "Wolf"}, {"Wolf", "Lupus"}}}, styles);

  label.object().setActive(false);
  label.object().add<LabelLocalization>().Start();
  UILabelMark::addTo(label, &root->transform());
  EXPECT_EQ(label.text(), "Wolf");
  EXPECT_EQ(label.color(), (Color{1, 0, 0, 1}));
  label.setText("狼");  // a player's name
  label.setColor({0, 1, 0, 1});
  // The clone is made before the first round, from the inactive label with the script's text and
  // colour. Neither it nor the original may translate or style itself again when activated, though
  // 狼 is a key.
  for (SceneObject* shown : {&label.object(), clone(label.object(), &root->transform())}) {
    shown->setActive(true);
    frames();
    broadcast(*shown, "OnLocalize");  // as when the toolkit's table changes its language
    EXPECT_EQ(shown->get<UILabel>()->text(), "狼");
    EXPECT_EQ(shown->get<UILabel>()->color(), (Color{0, 1, 0, 1}));
  }
}

TEST_F(Languages, ALabelThatWasEmptyIsTranslatedWhenItIsAsked) {
  speak({._dicTranslater = {{"狼", "Wolf"}}});
  UILabel& label = addLabel("");
  label.object().add<LabelLocalization>();
  frames();
  // At its start the label had no text to translate, so the later one is still open to it, unlike
  // in the test above.
  label.setText("狼");
  broadcast(label.object(), "OnLocalize");
  EXPECT_EQ(label.text(), "Wolf");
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
  // The stream has no place for EffectCenter, so true comes back as false; JSON keeps it.
  EXPECT_EQ(differences(UILabelStyleSysData::ReadFromStreamData(in)), std::vector<std::string>{"EffectCenter"});

  UILabelExt& title = addLabel<UILabelExt>("Victory");
  LabelExtLook look = title.look();
  look.mEffectCenter = true;
  title.setLook(look);
  UILabelStylePropData style;
  style.Collect(title.transform());
  // Set to false, as a style read from a stream would have it. Apply must not carry that false
  // over to the label.
  style.mFontName = "text", style.EffectCenter = false;
  style.Apply(title.transform());
  EXPECT_TRUE(title.look().mEffectCenter) << "a stream doesn't say that it has none";
}

TEST_F(Languages, PicturesAreLettered) {
  const ImageTextStyle style{.fontName = "text", .fontSize = 40, .color = {255, 0, 0, 255}};
  ImageTextStyle growing = style;
  growing.overflow = eOverflow::eResizeFreely, growing.alignment = eAlignment::eA_Right;
  speak({._dicImgTranslater = {{"胜利", "Victory"}},
         ._dicImageText = {{"-banner", {{"胜利", style}, {"!", style}}}, {"-plain", {{"平", growing}}}}});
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
  // The lettering is stored under -banner: the _rgb ending is dropped for the search.
  EXPECT_EQ(show("banner_rgb"), (std::vector<std::string>{"Victory", "!"}));
  const int red = countIn(look(), banner, {255, 0, 0});
  EXPECT_GT(red, 500);
  // The words follow the picture's size, however it changes.
  banner.SetDimensions(40, 20);
  frames(2);
  EXPECT_EQ(banner.object().getInChildren<UILabelExt>()->GetLocalSize(), Vec2(40, 20));
  banner.SetDimensions(300, 80);
  // The comma runs two frames before the count, so the words have followed the picture. An equal
  // count means that they are back at the old size.
  EXPECT_EQ((frames(2), countIn(look(), banner, {255, 0, 0})), red);
  banner.setPivot(ePivot::eCenter);
  EXPECT_EQ((frames(2), countIn(look(), banner, {255, 0, 0})), red);
  banner.setDepth(50);
  EXPECT_EQ(banner.object().getInChildren<UILabelExt>()->depth(), 51) << "they stay above it";
  banner.setEnabled(false);
  EXPECT_EQ((frames(2), countIn(look(), banner, {255, 0, 0})), 0) << "no picture, no words";
  EXPECT_TRUE(show("banner").empty());
  banner.setEnabled(true);
  EXPECT_EQ((frames(2), countIn(look(), banner, {255, 0, 0})), red);
  EXPECT_EQ(show("plain"), std::vector<std::string>{"平"});
  // The style of plain lets its label grow freely. Going back to banner must give the label the
  // picture's 300 by 80 again.
  show("banner");
  EXPECT_EQ(banner.object().getInChildren<UILabelExt>()->GetLocalSize(), Vec2(300, 80)) << "not that of the last text";
  EXPECT_TRUE(show("other").empty());
}

TEST_F(Languages, TheToolkitsOwnTableHasAColumnForEach) {
  const auto bytes = [](std::string_view text) { return Bytes(text.begin(), text.end()); };
  prefs::remove("Language");
  // Without a table there is no answer at all; with one, an unknown key comes back as itself.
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
  // The French column is empty for hello, so the English text stands in.
  EXPECT_EQ(UILocalization::Get("hello"), "Hello");
  EXPECT_EQ(UILocalization::Get("unknown"), "unknown");

  // true adds the German column to the table instead of replacing it: bye is still there and falls
  // back to Bye.
  ASSERT_TRUE(UILocalization::LoadCSVByBytes(bytes("KEY,German\nhello,Hallo\n"), true));
  UILocalization::setLanguage("German");
  EXPECT_EQ(UILocalization::Get("hello"), "Hallo");
  EXPECT_EQ(label.text(), "Bye");
  UILocalization::ReplaceKey("hello", "Moin");
  EXPECT_EQ(UILocalization::Get("hello"), "Moin");
  UICamera::setCurrentScheme(eControlScheme::eTouch);
  // With touch, the row bye Mobile goes before bye; German has no text there either, so the
  // English Tap is used.
  EXPECT_EQ(UILocalization::Get("bye"), "Tap");
  prefs::remove("Language");
}
