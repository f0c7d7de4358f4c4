// UILocalization: the toolkit's own table of texts by key, with a column for each language or just one language. It is
// apart from the game's dictionary (Localization), and empty until somebody gives it a `loadFunction` or loads a table.
//
//   UILocalization::LoadCSVByBytes(table);          // KEY,English,French / hello,Hello,Bonjour
//   UILocalization::setLanguage("French");          // kept in the preferences; every UILocalize follows
//   label.setText(UILocalization::Get("hello").value_or(""));
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "platform/base/delegate.h"
#include "platform/base/ordered_map.h"

namespace platform {
class TextAsset;
}

namespace client {

class UILocalization {
 public:
  using Texts = OrderedMap<std::string, std::string>;
  using Table = OrderedMap<std::string, std::vector<std::string>>;
  UILocalization() = delete;

  // The bytes of "Localization", a CSV table, or else of a language's "key = text" lines.
  static inline Delegate<std::optional<Bytes>(const std::string& name)> loadFunction;
  static inline Event<void()> onLocalize;
  static inline bool localizationHasBeenSet = false;  // a first load was tried

  // --- Texts

  // The key itself when it has no text; none for an empty key or without any table. With touch or a controller,
  // "key Mobile" or "key Controller" comes first.
  static std::optional<std::string> Get(const std::string& key);
  static bool Exists(const std::string& key);
  // Wins over the tables; an empty text takes that back.
  static void ReplaceKey(const std::string& key, const std::string& text);
  static void ClearReplacements() { mReplacement.clear(); }

  // --- Languages

  static const std::vector<std::string>& knownLanguages();
  static bool HasLanguage(const std::string& name);
  static std::string language();
  static void setLanguage(const std::string& name);
  // Loads the texts if there are none yet. False when there are none for the language.
  static bool LoadAndSelect(const std::string& name);
  // The table, if it wasn't tried yet, else that language's texts. False when there are none.
  static bool LoadDictionary(std::string name);
  // One of the table's languages.
  static bool SelectLanguage(const std::string& name);

  // --- The table of several languages

  static const Table& dictionary();
  static void setDictionary(std::optional<Table> table);
  // Its header names the languages. Merged, new languages and keys join those that are there.
  static bool LoadCSVByBytes(const Bytes& bytes, bool merge = false);
  static bool LoadCSVByAsset(const TextAsset& asset, bool merge = false);
  static void SetLanguageKeyVale(const std::string& language, const std::string& key, const std::string& text);

  // --- The texts of one language, which becomes the current one

  static void Set(const std::string& language, Texts texts);
  static void SetLanguaBytes(const std::string& language, const Bytes& bytes);
  static void Load(const TextAsset& asset);
  static void SetKeyValue(const std::string& key, const std::string& text) { mOldDictionary.set(key, text); }

 private:
  static void loadOnce();
  static int indexOf(const std::string& language);
  static size_t addLanguage(const std::string& name);
  static void announce();

  static inline std::vector<std::string> mLanguages;
  static inline Table mDictionary;
  static inline Texts mOldDictionary, mReplacement;
  static inline std::string mLanguage;
  static inline int mLanguageIndex = -1;
  static inline bool mMerging = false;  // onLocalize runs after a load: what it loads is merged
};

}  // namespace client
