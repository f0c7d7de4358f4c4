/*
 * Keeps the configured languages, those offered to the player and the code of the current one, and
 * finds the fonts that stand in for others. Configs come from JSON or from a table, and both
 * follow the one list of font columns. The default language falls back to the first one offered,
 * so SetShowLangs has to run before GetDefaultLanguage. Setting the current language just stores
 * its code and turns two switches; its config is looked up anew at each question, so the list may
 * arrive later.
 */
#include "ui/language/LanguageSingleton.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/Records.h"
#include "core/tables/CsvEx.h"
#include "platform/app/system_info.h"
#include "platform/base/text.h"
#include "platform/gfx/text/font.h"
#include "platform/registry/json_map.h"
#include "resources/types/CustomFontManager.h"
#include "ui/views/UIResource.h"

namespace client {
namespace {

// In the order of the table's columns 1 to 5.
constexpr std::pair<const char*, std::vector<std::string> LanguageConfig::*> kFontLists[] = {
    {"orgFontName", &LanguageConfig::orgFontName},       {"newFontName", &LanguageConfig::newFontName},
    {"newFontResName", &LanguageConfig::newFontResName}, {"addFontName", &LanguageConfig::addFontName},
    {"addFontResName", &LanguageConfig::addFontResName},
};

// The device's names for languages, and our codes.
constexpr std::pair<std::string_view, const char*> kCodes[] = {
    {"English", "english"}, {"French", "french"},         {"German", "german"},      {"Japanese", "japan"},
    {"Korean", "korea"},    {"Portuguese", "portuguesa"}, {"Russian", "russia"},     {"Spanish", "spain"},
    {"Thai", "thailand"},   {"Turkish", "turkey"},        {"Vietnamese", "vietnam"}, {"ChineseTraditional", "taiwan"},
};

}  // namespace

LanguageConfig::Map LanguageConfig::LoadLangCfgFromJson(std::string_view text) {
  const Json list = parseJson(text);
  if (!list.isArray()) throw BadData("the languages are no list");
  Map languages;
  for (const Json& item : list.items()) {
    LanguageConfig config;
    fromJson(item, config);
    languages.set(config.language, config);
  }
  return languages;
}

LanguageConfig::Map LanguageConfig::LoadLangCfgFromCsv(CsvEx& table) {
  Map languages;
  for (int32_t row = 0, rows = table.GetRows(); row < rows; ++row) {
    int32_t column = 0;
    LanguageConfig c{.language = table.GetData(row, column++)};
    // An empty cell isn't split, so its list stays empty, but the column moves on either way.
    // Column 0 was the code, and 6 is left for the dictionary.
    for (const auto& [name, list] : kFontLists)
      if (const std::string cell = table.GetData(row, column++); !cell.empty()) c.*list = split(cell, ";");
    c.translationResName = table.GetData(row, column);
    // Here the first of two rows for one language counts, unlike in the JSON form, where the later
    // does.
    if (!languages.add(c.language, c).second) {
      LDebug::Error("解析Language表时出现错误，重复的Key：", c.language);
      continue;
    }
    // Lists of unequal length are logged but the config is kept, so whoever uses one list's index
    // in another must check it, as GetFonNameByOrgName does.
    if (c.orgFontName.size() != c.newFontName.size() || c.orgFontName.size() != c.newFontResName.size())
      LDebug::Error("解析Language表时出现错误， 原字体与新字体个数不匹配！");
    if (c.addFontName.size() != c.addFontResName.size())
      LDebug::Error("解析Language表时出现错误， 增加字体与字体资源个数不匹配！");
  }
  return languages;
}

void LanguageConfig::describe(ClassOf<LanguageConfig>& c) {
  c.name("LanguageConfig").open("language", &LanguageConfig::language);
  for (const auto& [name, list] : kFontLists) c.open(name, list);
  c.open("translationResName", &LanguageConfig::translationResName);
}

void LanguageSingleton::InitSingleton() { addUIResources(); }

void LanguageSingleton::SetShowLangs(const std::string& list) {
  const std::vector<std::string> entries = split(list, ";");
  for (const std::string& entry : entries) {
    const std::vector<std::string> parts = split(entry, "|");
    // One bad entry ends the reading; the entries before it have been added already and stay.
    if (parts.size() != 2) return LDebug::Error("语言配置错误！", list);
    // A second call adds to the languages, but the fallback becomes the first of the new list.
    // "zh|中文;english|English" makes it "zh".
    if (&entry == &entries.front()) _firstLang = parts[0];
    if (!_dicShowLans.add(parts[0], parts[1]).second) LDebug::Error("语言配置错误！， 重复配置", parts[0]);
  }
}

const std::string& LanguageSingleton::GetDefaultLanguage() {
  const auto takeFirstFor = [this](std::string_view wanted) {
    // The message has to come before the assignment, because wanted may be a view of _defaultLang
    // itself.
    LDebug::Error(formatText("don't support language {0}, use {1}instead", {wanted, _firstLang}));
    _defaultLang = _firstLang;
  };
  // The answer is remembered, so the device isn't asked again unless it is empty, as it is while
  // no languages are offered.
  if (_defaultLang.empty()) {
    const auto known = std::ranges::find(kCodes, systemLanguage(), [](const auto& row) { return row.first; });
    if (known != std::end(kCodes))
      _defaultLang = known->second;
    else
      takeFirstFor(systemLanguage());
  }
  // Checked at each call, for a known code needn't be on offer: a "French" device gives "french",
  // and if the list has just "zh", the result is "zh".
  if (!_dicShowLans.contains(_defaultLang)) takeFirstFor(_defaultLang);
  return _defaultLang;
}

void LanguageSingleton::SetCurLanguage(const std::string& code) {
  _curLanguage = code;
  // The switches are static and outlive the object; the destructor turns them off by setting an
  // empty code.
  s_UILabelStyleEnable = s_RepleceUIAtlasEnable = !code.empty();
}

const LanguageConfig* LanguageSingleton::GetCurLanguageCfg() const {
  // Points into _dicLanguages, so the result must not be kept across SetLangList.
  return _curLanguage.empty() ? nullptr : _dicLanguages.find(_curLanguage);
}

std::string LanguageSingleton::GetFonNameByOrgName(const std::string& name) const {
  const LanguageConfig* config = GetCurLanguageCfg();
  if (!config) return name;
  // An unknown name gives the size of the list, which fails the check below. With the originals A,
  // B and the single replacement X, A becomes X, while B at place 1 has no partner and stays B.
  const size_t at = size_t(std::ranges::find(config->orgFontName, name) - config->orgFontName.begin());
  return at < config->orgFontName.size() && at < config->newFontName.size() ? config->newFontName[at] : name;
}

Font* LanguageSingleton::GetNewFontByOrgName(const std::string& name) const {
  const CustomFontManager* fonts = CustomFontManager::Inst();
  return fonts ? fonts->GetFontByFontName(GetFonNameByOrgName(name), 0) : nullptr;
}

void LanguageSingleton::describe(ClassOf<LanguageSingleton>& c) {
  using L = LanguageSingleton;
  c.name("LanguageSingleton");
  c.open("Inst", &L::Inst);
  c.var("s_UILabelStyleEnable", &s_UILabelStyleEnable).var("s_RepleceUIAtlasEnable", &s_RepleceUIAtlasEnable);
  c.msg("GetCurLanguage", &L::GetCurLanguage).msg("SetCurLanguage", &L::SetCurLanguage);
  c.msg("GetDefaultLanguage", &L::GetDefaultLanguage).msg("GetFonNameByOrgName", &L::GetFonNameByOrgName);
  FOR_SCRIPTS(SetShowLangs, GetNewFontByOrgName, GetCurLanguageCfg, GetShowLangs);
}

}  // namespace client
