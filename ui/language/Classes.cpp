/*
 * Registers the language classes and sets out what scripts find under the name Localization. That
 * one name covers two sources: Get asks the Localization instance, while the choice of language,
 * the loaders and the key functions go to UILocalization, which gets no registration of its own
 * here.
 */
#include "ui/Classes.h"

#include "core/Records.h"
#include "platform/assets/importer.h"
#include "platform/registry/registry.h"
#include "ui/language/ImageLocalization.h"
#include "ui/language/LabelLocalization.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/language/Localization.h"
#include "ui/language/UILabelMark.h"
#include "ui/language/UILocalization.h"
#include "ui/language/UILocalize.h"

namespace client {

DESCRIBE(Localization) {
  c.name("Localization").open("Inst", +[] { return std::make_shared<StandIn>(); });
  // Scripts pass the key alone, so the lambda fetches the instance at the time of the call.
  c.fn("Get", +[](const std::string& key) { return Localization::Inst().Get(key); });
  FOR_SCRIPTS(GetImageText);

  // Scripts know the toolkit's table by the same name.
  using Table = UILocalization;
  c.open("language", &Table::language, &Table::setLanguage);
  c.open("knownLanguages", +[] { return kept::value(Table::knownLanguages()); });
  c.open("dictionary", +[] { return kept::value(Table::dictionary()); });
  c.var("localizationHasBeenSet", &Table::localizationHasBeenSet).fn("isActive", +[] { return true; });
  c.fn("Localize", &Table::Get).fn("Exists", &Table::Exists).fn("HasLanguage", &Table::HasLanguage);
  c.fn("LoadDictionary", &Table::LoadDictionary).fn("Load", &Table::Load).fn("LoadCSVByAsset", &Table::LoadCSVByAsset);
  c.fn("LoadAndSelect", &Table::LoadAndSelect).fn("SelectLanguage", &Table::SelectLanguage);
  c.fn("ReplaceKey", &Table::ReplaceKey).fn("ClearReplacements", &Table::ClearReplacements);
  c.fn("SetKeyValue", &Table::SetKeyValue).fn("SetLanguageKeyVale", &Table::SetLanguageKeyVale);
  // A string_view owns no bytes and is good only while the script's string lives, so the table is
  // handed a copy that does not depend on it. SetLanguaBytes does the same with its texts.
  c.fn(
      "LoadCSVByBytes",
      +[](std::string_view table, bool merge) { return Table::LoadCSVByBytes(ByteView(table).copy(), merge); });
  c.fn(
      "SetLanguaBytes", +[](const std::string& language, std::string_view texts) {
        Table::SetLanguaBytes(language, ByteView(texts).copy());
      });
}

void registerLanguageClasses() {
  registerClass<ImageLocalization>();
  registerClass<ImageLocalizationEx>();
  registerClass<LabelLocalization>();
  registerClass<LanguageSingleton>();
  registerStandIns<Localization>();
  registerClass<UILabelMark>();
  registerClass<UILocalize>();
}

}  // namespace client
