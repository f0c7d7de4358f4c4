#include "resources/tables/ResourceRelationshipCsv.h"

#include <algorithm>
#include <span>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/text/StringProxy.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

namespace {

struct Column {
  const char* name;
  int32_t kind;  // -1: the resource itself
  bool names;
};
// In the table's order, which isn't that of the kinds.
constexpr Column kColumns[] = {
    {"ResID", -1, false},
    {"MeshRes", 0, false},
    {"BoneRes", 1, false},
    {"MaterialRes", 3, false},
    {"TexRes", 2, false},
    {"MeshResName", 0, true},
    {"BoneResName", 1, true},
    {"MaterialResName", 3, true},
    {"TexResName", 2, true},
    {"SoundRes", 4, false},
    {"SoundResName", 4, true},
    {"CombineDataRes", 5, false},
    {"CombineDataResName", 5, true},
    {"AtlasDataRes", 6, false},
    {"AtlasDataResName", 6, true},
    {"PrefabsDataRes", 7, false},
    {"PrefabsDataResName", 7, true},
};

template <class T>
void dedup(std::vector<T>& list) {
  std::vector<T> once;
  for (T& item : list)
    if (std::find(once.begin(), once.end(), item) == once.end()) once.push_back(std::move(item));
  list = std::move(once);
}

}  // namespace

int32_t RESOURCERELATIONSHIP::CheckID(std::string_view name) {
  const auto* found = std::find(std::begin(s_col), std::end(s_col), name);
  return found == std::end(s_col) ? -1 : int32_t(found - std::begin(s_col));
}

void RESOURCERELATIONSHIP::SetIdColData(int32_t colID, std::string_view colData) {
  if (colData.empty()) return;
  for (const std::string_view id : splitViews(colData, "_"))
    ResRelations.at(size_t(colID)).push_back(StringProxy::String2Int(id));
}
std::string RESOURCERELATIONSHIP::GetIdColData(int32_t colID) const {
  std::vector<std::string> ids;
  for (const int32_t id : ResRelations.at(size_t(colID))) ids.push_back(toText(id));
  return join(ids, "_");
}

void RESOURCERELATIONSHIP::SetNameColData(const std::string& colName, std::string_view colData) {
  if (colName.empty() || colData.empty()) return;
  for (std::string& name : split(colData, ";")) ResNameRelations[colName].push_back(std::move(name));
}
std::string RESOURCERELATIONSHIP::GetNameColData(std::string_view colName) const {
  return join(ResNameRelations.get(colName), ";");
}

void RESOURCERELATIONSHIP::Dedup() {
  for (auto& ids : ResRelations) dedup(ids);
  for (auto& [kind, names] : ResNameRelations) dedup(names);
}

void ResourceRelationshipCsv::ReCreateCSVTitle() {
  CsvEx::Texts names;
  for (const Column& column : kColumns) names.push_back(column.name);
  std::vector<eCsvValueType> types(names.size(), eCsvValueType::eTypeString);
  types[0] = eCsvValueType::eTypeInt;
  SetTitle(names, names, types);
}

void ResourceRelationshipCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  m_mapResRelationship.clear();
  m_mapResDependResID.clear();
}

void ResourceRelationshipCsv::_Load() {
  const bool cache = m_csv->IsBytes || GlobalConfig::s_bOpenFastCsvRead;
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    const auto resship = std::make_shared<RESOURCERELATIONSHIP>();
    resship->m_perfResId = m_csv->GetIntData(row, 0);
    for (int32_t col = 1; col < int32_t(std::size(kColumns)); ++col) {
      const Column& column = kColumns[col];
      const std::string cell = m_csv->GetData(row, col);
      if (!column.names)
        resship->SetIdColData(column.kind, cell);
      else if (GlobalConfig::UseDevelop() && !m_csv->IsBytes)
        resship->SetNameColData(column.name, cell);
    }
    if (resship->m_perfResId == 0) continue;
    m_mapResRelationship.set(resship->m_perfResId, resship);
  }
  if (cache)
    for (const auto& [id, resship] : m_mapResRelationship) _CacheResIdRelease(*resship);
}

void ResourceRelationshipCsv::_Save(bool bClearOldData) {
  CsvWrapper::_Save(bClearOldData);
  for (const auto& [id, resship] : m_mapResRelationship) {
    ValueList cells = {id};
    for (const Column& column : std::span(kColumns).subspan(1))
      cells.emplace_back(column.names ? "" : resship->GetIdColData(column.kind));
    addRow(cells);
  }
}

void ResourceRelationshipCsv::AddRelationship(std::shared_ptr<RESOURCERELATIONSHIP> resship) {
  _CacheResIdRelease(*resship);
  const int32_t id = resship->m_perfResId;
  m_mapResRelationship.set(id, std::move(resship));
}

void ResourceRelationshipCsv::_CacheResIdRelease(const RESOURCERELATIONSHIP& resship) {
  std::vector<int32_t> needs;
  for (const auto& ids : resship.ResRelations) needs.insert(needs.end(), ids.begin(), ids.end());
  if (!needs.empty()) m_mapResDependResID.set(resship.m_perfResId, std::move(needs));
}

std::vector<int32_t> ResourceRelationshipCsv::GetNeedResource(int32_t uResID) const {
  if (const auto* needs = m_mapResDependResID.find(uResID)) return *needs;
  LDebug::Warning(uResID, "资源没有引用px其他资源但刷表了，需要将其px删除");
  return {};
}

}  // namespace client
