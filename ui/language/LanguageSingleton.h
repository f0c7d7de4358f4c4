// LanguageSingleton: which languages there are, which one is spoken, and which fonts it wants. The start-up chooses one
// if the start configuration lists any; without that, views stay as they were written.
//
//   languages.SetShowLangs("zh|中文;english|English");
//   languages.SetCurLanguage(languages.GetDefaultLanguage());     // LanaguageLoadProcessSub then loads it
#pragma once

#include <string>
#include <vector>

#include "core/frame/Singleton.h"
#include "platform/base/ordered_map.h"
#include "platform/object/object.h"

namespace platform {
class Font;
}

namespace client {

class CsvEx;

struct LanguageConfig {
  using Map = OrderedMap<std::string, LanguageConfig>;  // by code

  std::string language;
  // The fonts that views name, and at the same places those that stand in for them and their resources' names.
  std::vector<std::string> orgFontName, newFontName, newFontResName;
  std::vector<std::string> addFontName, addFontResName;  // further fonts
  std::string translationResName;                        // the feature name of its dictionary

  // A list of objects with these members; of two for one language the later counts. Throws BadData.
  static Map LoadLangCfgFromJson(std::string_view text);
  // Seven columns in this order, the lists with ";" between their items.
  static Map LoadLangCfgFromCsv(CsvEx& table);
  static void describe(ClassOf<LanguageConfig>& c);
};

class LanguageSingleton : public SingletonOf<LanguageSingleton> {
 public:
  // While a language is set: labels take its styles, and pictures its lettering.
  static inline bool s_UILabelStyleEnable = false, s_RepleceUIAtlasEnable = false;

  LanguageSingleton()
      : SingletonOf(true, eSingletonInitDeclare::eLanguageSingleton, eSingletonDeclare::eLanguageSingleton) {}
  ~LanguageSingleton() override { SetCurLanguage(""); }

  // The languages that the player may choose from: "code|label;code|label". Adds to those that are there.
  void SetShowLangs(const std::string& list);
  const OrderedMap<std::string, std::string>& GetShowLangs() const { return _dicShowLans; }
  // The device's language if it is among them, else the first.
  const std::string& GetDefaultLanguage();

  void SetCurLanguage(const std::string& code);
  const std::string& GetCurLanguage() const { return _curLanguage; }
  void SetLangList(LanguageConfig::Map languages) { _dicLanguages = std::move(languages); }
  // None for a language that isn't configured.
  const LanguageConfig* GetCurLanguageCfg() const;

  // What stands in for a font in the current language; the font itself when nothing does.
  std::string GetFonNameByOrgName(const std::string& name) const;
  Font* GetNewFontByOrgName(const std::string& name) const;

  void InitSingleton() override;  // brings the templates of views, whose copies it makes ready for the language
  void UnInitSingleton() override {}
  static void describe(ClassOf<LanguageSingleton>& c);

 private:
  LanguageConfig::Map _dicLanguages;
  OrderedMap<std::string, std::string> _dicShowLans;
  std::string _curLanguage, _defaultLang, _firstLang;
};

}  // namespace client
