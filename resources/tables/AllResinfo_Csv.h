// AllResinfo_Csv: the table "resinfo": the rows of all resources.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/tables/CsvWrapper.h"
#include "platform/base/ordered_map.h"
#include "resources/tables/ResInfo.h"

namespace client {

class AllResinfo_Csv : public CsvWrapper {
 public:
  static constexpr int32_t idx_ResID = 0, idx_ResName = 1, idx_Size = 2, idx_version = 3, idx_url = 4, idx_type = 5,
                           idx_resexr = 6, idx_MD5 = 7, idx_ExtString = 8;

  AllResinfo_Csv();
  static std::shared_ptr<CsvWrapper> CreateCSV() { return std::make_shared<AllResinfo_Csv>(); }

  // None when there is no such row.
  ResInfoPtr GetResInfo(int32_t nResID) const { return m_mapResinfo.get(nResID); }
  std::string GetNameById(int32_t uID) const;  // "nullres" without a row
  const OrderedMap<int32_t, ResInfoPtr>& GetAll() const { return m_mapResinfo; }
  // By names as the table writes them. Only in development mode; else 0, none and an error.
  int32_t GetIdByName(std::string_view strname) const;
  ResInfoPtr GetResInfoByName(std::string_view strName) const { return GetResInfo(GetIdByName(strName)); }

  // Adds a row in place of those with its name or its number.
  void AddRes(const ResInfoPtr& info);
  // Adds it unless there is one with its name or its number.
  void AddExrIfNoPng(const ResInfoPtr& info);
  // Adds it in place of the one with its number, which it returns.
  ResInfoPtr Replace(const ResInfoPtr& info);
  void RemoveRes(const ResInfo& res);
  bool RemoveResID(int32_t resId) { return m_mapResinfo.erase(resId); }

  // Each type has a range of numbers from 1000 on; lower ones fit all.
  static bool CheckIdInCorrectRange(int32_t res, int32_t id);
  // A number that no row has, and one that wasn't handed out yet; 0 for types without a range.
  int32_t GenResID(int32_t res) const;
  int32_t EditorGenResID(int32_t res);

  eCsvErrorInfo LoadStream(KerrowStream& stream) override;
  void ReCreateCSVTitle() override;
  void ClearCsv() override;
  void _Load() override;
  void _Save(bool bClearOldData) override;

 private:
  OrderedMap<int32_t, ResInfoPtr> m_mapResinfo;
  OrderedMap<std::string, ResInfoPtr> m_mapNameResInfo;
  OrderedMap<int32_t, int32_t> m_EditorMapResinfo;  // the last number that was handed out, by the range's first
};

}  // namespace client
