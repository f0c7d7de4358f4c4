// ResinfoResource: the file that the client starts with: the resource table, the engine's other tables, and what the
// shaders' properties are called. Its manager answers for every resource's row.
#pragma once

#include <memory>
#include <string>

#include "resources/ResourceManager.h"
#include "resources/tables/AllResinfo_Csv.h"

namespace client {

class ResinfoResource final : public Resource {
 public:
  using Resource::Resource;

  const std::shared_ptr<AllResinfo_Csv>& GetCsv() const { return m_csv; }
  // One of the engine's tables; none, with a warning, for another name.
  std::shared_ptr<CsvWrapper> GetCsvByName(std::string_view strname) const;
  // Answers from another table from now on.
  void SetNewData(std::shared_ptr<AllResinfo_Csv> csv) { m_csv = std::move(csv); }
  // Rows of the loaded table.
  ResInfoPtr GetResInfoByID(int32_t nResID) const { return m_csv->GetResInfo(nResID); }
  ResInfoPtr AddOrUpdateResInfo(const ResInfoPtr& res) { return m_csv->Replace(res); }  // the row that was there
  bool RemoveOldResInfo(int32_t resId) { return m_csv->RemoveResID(resId); }

  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return m_csv && m_bLoadOk; }
  // Reads the whole file into the engine's tables. With SetForceReload tables that were read are read again.
  bool LoadCustom() override;

 protected:
  void _DestoryRes() override { m_csv = nullptr; }
  const std::vector<int32_t>* GetNeedResources() override { return nullptr; }

 private:
  void readEntry(KerrowStream& stream);

  std::shared_ptr<AllResinfo_Csv> m_csv;
  bool m_bLoadOk = false;
};

class ResInfoResourceManager final : public ResourceManager {
 public:
  ResInfoResourceManager() : ResourceManager(eResType::eResInfo, "resinfo") { m_fCacheTime = kKeep; }

  // The row of a resource; none when there is none. The numbers 50 to 60, which are lent to files that aren't in the
  // table, always have one.
  ResInfoPtr CheckResInfo(int32_t nRef);
  // The table and the resource that brought it; none until it was asked for.
  std::shared_ptr<AllResinfo_Csv> GetCsv() const { return m_spBaseInfo ? m_spBaseInfo->GetCsv() : nullptr; }
  const std::shared_ptr<ResinfoResource>& GetBaseResource() const { return m_spBaseInfo; }
  void DynamicAddResInfo(std::shared_ptr<AllResinfo_Csv> rinfo) {
    if (m_spBaseInfo) m_spBaseInfo->SetNewData(std::move(rinfo));
  }

 protected:
  ResourcePtr CreateResource(const ResInfoPtr& resInfo) override;

 private:
  std::shared_ptr<ResinfoResource> m_spBaseInfo;
};

}  // namespace client
