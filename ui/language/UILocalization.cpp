/*
 * Finds the text of a key in the current language and loads the texts when they are first needed.
 * They come from a table with a column for each language (mDictionary) or from the lines of a
 * single language (mOldDictionary). mLanguages names the columns and mLanguageIndex picks one,
 * with -1 for not resolved yet. loadOnce and setLanguage lead through LoadDictionary to
 * LoadCSVByBytes or Set. Selecting a language successfully ends in announce, which saves the
 * choice and tells the listeners.
 */
#include "ui/language/UILocalization.h"

#include <algorithm>

#include "platform/app/prefs.h"
#include "platform/assets/importer.h"
#include "platform/base/log.h"
#include "ui/base/ByteReader.h"
#include "ui/events/UICamera.h"
#include "ui/panels/UIRoot.h"

namespace client {
namespace {

constexpr const char* kPreference = "Language";

std::string preferredLanguage() { return prefs::text(kPreference, "English"); }

}  // namespace

// --- Texts

std::optional<std::string> UILocalization::Get(const std::string& key) {
  if (key.empty()) return {};
  loadOnce();
  // Replacements, too, are out of reach until at least one language is known.
  if (mLanguages.empty()) {
    logError("No localization data present");
    return {};
  }
  const std::string wanted = language();
  if (mLanguageIndex == -1) mLanguageIndex = indexOf(wanted);
  // Falling back sets the index, so the warning isn't repeated at the next call. The preference
  // stays as it was, and no listener is told.
  if (mLanguageIndex == -1) {
    mLanguageIndex = 0;
    mLanguage = mLanguages[0];
    logWarning("Language not found: " + wanted);
  }

  // Searches the replacements, then the table, then the single language's texts. For the plain
  // key, an empty or missing cell gives way to the first language's. A key with a suffix has no
  // such fallback, so a missing cell there can lead on to the plain key.
  const auto find = [](const std::string& name, bool orFirstLanguage) -> const std::string* {
    if (const std::string* text = mReplacement.find(name)) return text;
    if (const std::vector<std::string>* row = mDictionary.find(name); row && !row->empty()) {
      const std::string* text = size_t(mLanguageIndex) < row->size() ? &(*row)[size_t(mLanguageIndex)] : nullptr;
      if (orFirstLanguage && (!text || text->empty())) text = &row->front();
      if (text) return text;
    }
    return mOldDictionary.find(name);
  };
  const eControlScheme scheme = UICamera::currentScheme();
  const std::string* text = nullptr;
  if (scheme != eControlScheme::eMouse)
    text = find(key + (scheme == eControlScheme::eTouch ? " Mobile" : " Controller"), false);
  if (!text) text = find(key, true);
  return text ? *text : key;
}

bool UILocalization::Exists(const std::string& key) {
  if (!localizationHasBeenSet) setLanguage(preferredLanguage());
  const auto known = [](const std::string& name) {
    return mDictionary.contains(name) || mOldDictionary.contains(name);
  };
  return known(key + " Mobile") || known(key);
}

void UILocalization::ReplaceKey(const std::string& key, const std::string& text) {
  if (text.empty())
    mReplacement.erase(key);
  else
    mReplacement.set(key, text);
}

// --- Languages

const std::vector<std::string>& UILocalization::knownLanguages() {
  loadOnce();
  return mLanguages;
}

int UILocalization::indexOf(const std::string& language) {
  const auto at = std::ranges::find(mLanguages, language);
  return at == mLanguages.end() ? -1 : int(at - mLanguages.begin());
}

bool UILocalization::HasLanguage(const std::string& name) { return indexOf(name) != -1; }

size_t UILocalization::addLanguage(const std::string& name) {
  if (HasLanguage(name)) return size_t(indexOf(name));
  mLanguages.push_back(name);
  // The new column starts with copies of the first one: adding German to {"Hello", "Bonjour"}
  // gives {"Hello", "Bonjour", "Hello"}.
  for (auto& [key, row] : mDictionary) row.resize(mLanguages.size(), row.empty() ? "" : std::string(row[0]));
  return mLanguages.size() - 1;
}

std::string UILocalization::language() {
  if (mLanguage.empty()) setLanguage(preferredLanguage());
  return mLanguage;
}

void UILocalization::setLanguage(const std::string& name) {
  // The name is stored before anything loads, because LoadCSVByBytes looks for mLanguage in the
  // header. Setting the current name again does nothing.
  if (std::exchange(mLanguage, name) != name) LoadAndSelect(name);
}

bool UILocalization::LoadAndSelect(const std::string& name) {
  if (!name.empty()) {
    if (mDictionary.empty() && !LoadDictionary(name)) return false;
    if (SelectLanguage(name)) return true;
  }
  // SelectLanguage succeeds only with the table, so texts loaded for a single language arrive here
  // and count as success.
  if (!mOldDictionary.empty()) return true;
  mDictionary.clear();
  if (name.empty()) prefs::remove(kPreference);
  return false;
}

// On success the single language's texts are dropped, since Get would otherwise still fall back to
// them. On failure the index is -1, and the next Get resolves the language anew.
bool UILocalization::SelectLanguage(const std::string& name) {
  mLanguageIndex = mDictionary.empty() ? -1 : indexOf(name);
  if (mLanguageIndex == -1) return false;
  mOldDictionary.clear();
  mLanguage = name;
  announce();
  return true;
}

void UILocalization::announce() {
  // Saved before the listeners run, so one that reads the preference finds the new language. The
  // broadcast carries the message name that UILocalize registers.
  prefs::setText(kPreference, mLanguage);
  onLocalize();
  UIRoot::Broadcast("OnLocalize");
}

// --- Loading

void UILocalization::loadOnce() {
  if (!localizationHasBeenSet) LoadDictionary(preferredLanguage());
}

bool UILocalization::LoadDictionary(std::string name) {
  // The flag goes up before loading, so a loadOnce during the load doesn't start another. While it
  // stays up, later calls skip the table and ask for the language's own lines.
  if (!std::exchange(localizationHasBeenSet, true))
    if (const std::optional<Bytes> table = loadFunction("Localization"); table && LoadCSVByBytes(*table)) return true;
  if (name.empty()) name = mLanguage;
  const std::optional<Bytes> lines = name.empty() ? std::nullopt : loadFunction(name);
  if (lines) SetLanguaBytes(name, *lines);
  return lines.has_value();
}

const UILocalization::Table& UILocalization::dictionary() {
  loadOnce();
  return mDictionary;
}

// Without a table the flag goes down, and the next loadOnce loads again. mLanguages isn't touched,
// so the cells of a given table must follow its order.
void UILocalization::setDictionary(std::optional<Table> table) {
  localizationHasBeenSet = table.has_value();
  mDictionary = std::move(table).value_or(Table());
}

bool UILocalization::LoadCSVByBytes(const Bytes& bytes, bool merge) {
  ByteReader reader(bytes);
  const std::vector<std::string>* row = reader.ReadCSV();
  if (!row || row->size() < 2) return false;
  const std::vector<std::string> header(row->begin() + 1, row->end());

  // LoadDictionary has already raised the flag. Without a current language it is lowered again, so
  // this counts as a first load: nothing is merged, and the language comes from the preference or
  // else the first column.
  if (mLanguage.empty()) localizationHasBeenSet = false;
  const bool merging = localizationHasBeenSet && (merge || mMerging) && !mLanguages.empty();
  if (!merging) {
    mDictionary.clear();
    mLanguages = header;
    if (!std::exchange(localizationHasBeenSet, true)) mLanguage = prefs::text(kPreference, header[0]);
    if (HasLanguage(mLanguage)) mLanguageIndex = indexOf(mLanguage);
  }
  // Maps the file's columns to the table's. Merging a file with English and German into a table
  // with English and French gives {0, 2}; without merging, the positions are the same.
  std::vector<size_t> columns;
  for (const std::string& name : header) columns.push_back(merging ? addLanguage(name) : columns.size());

  // An empty row ends the table, while a row without a key or without texts is only skipped.
  while ((row = reader.ReadCSV()) && !row->empty()) {
    if (row->size() < 2 || row->front().empty()) continue;
    const auto [texts, isNew] = mDictionary.add(row->front());
    // A repeated key in a fresh load starts over, so its last row counts. In a merge the old cells
    // stay unless the file has a cell for their column.
    if (!isNew && !merging) {
      logWarning("Localization key " + row->front() + " isalready present");
      texts->clear();
    }
    texts->resize(mLanguages.size());
    for (size_t i = 0; i < columns.size() && i + 1 < row->size(); ++i) (*texts)[columns[i]] = (*row)[i + 1];
  }

  // Only the outermost load calls the listeners. Tables they load in turn are merged, as mMerging
  // is up, and onLocalize is empty meanwhile, so announcements from inside don't call the
  // listeners again.
  if (!std::exchange(mMerging, true)) {
    const Event<void()> listeners = std::exchange(onLocalize, {});
    fireAll("after loading the interface's texts", listeners);
    onLocalize = listeners;
    mMerging = false;
  }
  return true;
}

bool UILocalization::LoadCSVByAsset(const TextAsset& asset, bool merge) { return LoadCSVByBytes(asset.bytes, merge); }

void UILocalization::SetLanguageKeyVale(const std::string& language, const std::string& key, const std::string& text) {
  loadOnce();
  const size_t column = addLanguage(language);
  // A new row begins with the text in its first cell, which gives Get a fallback for the other
  // languages. An existing row changes only in the given column.
  std::vector<std::string>& row = *mDictionary.add(key, 1, text).first;
  row.resize(mLanguages.size());
  row[column] = text;
}

void UILocalization::Set(const std::string& language, Texts texts) {
  mLanguage = language;
  // Get gives up without languages, so the single one is listed here; its index is resolved at the
  // next Get.
  mLanguages = {language};
  mLanguageIndex = -1;
  mOldDictionary = std::move(texts);
  localizationHasBeenSet = true;
  announce();
}

void UILocalization::SetLanguaBytes(const std::string& language, const Bytes& bytes) {
  Set(language, ByteReader(bytes).ReadDictionary());
}

void UILocalization::Load(const TextAsset& asset) { SetLanguaBytes(asset.name(), asset.bytes); }

}  // namespace client
