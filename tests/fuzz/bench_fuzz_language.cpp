// Dictionaries with their label styles, the list of languages and the toolkit's tables of texts; labels are laid out
// by what is read. ./test --bench fuzz_language
#include "core/streams/KerrowStream.h"
#include "resources/types/CustomFontManager.h"
#include "tests/fuzzing.h"
#include "tests/ui/text/text_stage.h"
#include "ui/language/ImageLocalization.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/language/Localization.h"
#include "ui/language/UILabelStyleManager.h"
#include "ui/language/UILocalization.h"
#include "ui/text/UILabelExt.h"

using namespace client;

namespace {

enum Reader { kDictionary, kList, kTable, kLines, kReaders };

struct World : fuzzing::Staying<TextStage> {
  World() {
    // The font goes by the name "text", which the small dictionaries and the list of languages ask
    // for.
    fonts.AddFont("text", 0, &Font::builtIn(), nullptr);
    languages.SetCurLanguage("zh");
  }

  // One stream holds the words and then the label styles, so these two must be read in that order.
  // The stream is then opened again from its start for Localization, which reads the words for
  // itself.
  void speak(ByteView file) {
    KerrowStream in = KerrowStream::Over(file);
    const Translations words = Translations::read(in);
    UILabelStyleSysData::ReadFromStreamData(in);
    in = KerrowStream::Over(file);
    Localization::Inst().Load(in);

    const std::string text = Localization::unescape(Localization::Inst().Get("Enter"));
    const Component* shown[] = {&addLabel(text), &addLabel<UILabelExt>(text), &stage.sprite("white", {}, {200, 50})};
    // Each style is put on both kinds of label, whatever kind it was made for.
    for (const auto& [hash, style] : UILabelStyleManager::m_allConfigDatas().m_allLabelDatas)
      for (const Component* label : {shown[0], shown[1]})
        UILabelStyleManager::ApplyUILabelStyle(hash, label->transform());
    auto& lettering = shown[2]->object().add<ImageLocalizationEx>();
    lettering.UpdateImg(shown[2]->object().get<UISprite>());
    for (const auto& [picture, texts] : words._dicImageText) lettering.OnKeyChanged(picture);
    // The frames lay out and draw up what was set above, so they must come before the labels are
    // destroyed.
    frames(2);
    for (const Component* one : shown) destroyNow(one->owner());
  }

  CustomFontManager fonts;
  LanguageSingleton languages;
}* world;

// Short, and with every effect.
Bytes smallDictionary(eUILabelStylePropType type) {
  // A dictionary small enough to be changed well: one text with colour marks and an escaped line
  // break, one picture text, and one style with its effects on. The words are written before the
  // styles, as speak reads them.
  Translations words;
  words._dicTranslater.set("Enter", "[ff0000]Come[-] in,\\nstranger");
  words._dicImageText["title"].push_back(
      {"Hail", ImageTextStyle{.fontName = "text", .fontSize = 1000, .bShadow = true, .bOutLine = true}});
  // The hash is the same 1 that is the style's key in the map below.
  UILabelStyleMainData style{.m_hashID = 1};
  UILabelStylePropData& look = style.m_styleInfo;
  look.eType = type, look.mFontName = "text", look.fontSize = 20, look.effectStyle = eEffect::eOutline;
  look.applyGradient = look.EffectShadow = look.EffectOutline = look.EffectGradient = true;
  UILabelStyleSysData styles;
  styles.m_allLabelDatas.set(1, style);
  KerrowStream out;
  words.write(out);
  styles.SaveToStreamData(out);
  return out.PopBuffer();
}

}  // namespace

std::vector<Bytes> fuzzing::prepare() {
  world = make<World>();
  // The small dictionary is given once for each of two label types. The list is taken out of its
  // stream as bare text, since its reader wants JSON. The table has a quoted field with a comma
  // and doubled quotes in it.
  return {forReader(kDictionary, demoFile("custom/language_zh.px")),
          forReader(kDictionary, smallDictionary(eUILabelStylePropType::eLable)),
          forReader(kDictionary, smallDictionary(eUILabelStylePropType::eLabelEx)),
          forReader(kList, KerrowStream(demoFile("custom/custom_1.px")).ReadString()),
          forReader(kTable, "KEY,English,French\nhello,Hello,\"Bon\"\"jour,\\n\"\n"),
          forReader(kLines, "// a comment\nhello = Hello\\nthere\n")};
}

void fuzzing::feed(ByteView input) {
  const ByteView file = input.subspan(1);
  switch (input[0] % kReaders) {
    case kDictionary:
      return world->speak(file);
    case kList:
      world->languages.SetLangList(LanguageConfig::LoadLangCfgFromJson(file.text()));
      world->languages.GetNewFontByOrgName("text");
      // The list is emptied again, so the next input doesn't start with these languages.
      return world->languages.SetLangList({});
    case kTable:
      UILocalization::setDictionary({});
      // The same table is loaded afresh and then merged over itself, so that both ways meet keys
      // that exist already.
      for (const bool merge : {false, true}) UILocalization::LoadCSVByBytes(file.copy(), merge);
      UILocalization::setLanguage("French");
      break;
    // The remainder is 0 to 3, so what comes here is kLines.
    default:
      UILocalization::SetLanguaBytes("English", file.copy());
  }
  // Both the table and the lines have "hello" in their seeds, so the lookup can find what was
  // read.
  UILocalization::Get("hello");
}
