// CsvExForEditor: a table as the designers' text files hold it. They have one title line more than a plain table: what
// the server calls each column.
//
//   description lines        free
//   控制列,编号,名字          names for people
//   CLIENT,id,name           names for the client
//   ,int,string              types
//   SERVER,id,item_name      names for the server
//   ,7,剑                    rows; the last one begins with END
#pragma once

#include "core/tables/CsvEx.h"

namespace client {

class CsvExForEditor final : public CsvEx {
 public:
  CsvExForEditor() { m_pool = &s_strPool; }

  std::string GetServerNameByIndex(int32_t i) const { return at(m_strArrSName, i); }
  void SetTitle(Texts chineseNames, Texts englishNames, std::vector<eCsvValueType> types, Texts serverNames);
  void ClearTitle();
  void ForceReload() { ClearTitle(); }

  // Columns without a name or a known type are kept. A title line that is shorter than that of the client's names, and
  // a text without a description line, throw BadData.
  eCsvErrorInfo LoadStreamByString(std::string_view text) override;
  void SaveStreamToString(Texts& lines) override;

  // True unless two rows that should have the same number of cells differ, which is logged.
  bool CheckCSV() const;

  // Its tables share texts with each other, not with those of the game.
  static Texts SetStringPool(Texts pool) { return std::exchange(s_strPool.texts, std::move(pool)); }
  static void SetStringDic(std::unordered_map<std::string, int32_t> dic) { s_strPool.places = std::move(dic); }
  static void ClearStringPool() { s_strPool = {}; }

 private:
  Texts m_strArrSName;
  static inline StringPool s_strPool;
};

}  // namespace client
