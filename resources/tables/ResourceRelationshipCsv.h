// ResourceRelationshipCsv: the table "resourcereleaseship": which resources each resource needs.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/tables/CsvWrapper.h"
#include "platform/base/ordered_map.h"

namespace client {

// What one resource needs, in nine kinds.
class RESOURCERELATIONSHIP {
 public:
  static constexpr std::string_view s_col[] = {"MeshRes",      "BoneRes",        "TexRes",
                                               "MaterialRes",  "SoundRes",       "CombineDataRes",
                                               "AtlasDataRes", "PrefabsDataRes", "ShaderRes"};
  static constexpr int32_t s_colCount = std::size(s_col);
  static int32_t CheckID(std::string_view name);  // the place in s_col, or -1

  int32_t m_perfResId = 0;
  std::array<std::vector<int32_t>, s_colCount> ResRelations;

  // Numbers as the table writes them, "12_13"; setting adds to those that are there.
  void SetIdColData(int32_t colID, std::string_view colData);
  std::string GetIdColData(int32_t colID) const;
  // Names, "sword;shield", by the kind's word with "Name" behind it; only in development mode.
  void SetNameColData(const std::string& colName, std::string_view colData);
  std::string GetNameColData(std::string_view colName) const;
  // Leaves each number and name once.
  void Dedup();

 private:
  OrderedMap<std::string, std::vector<std::string>> ResNameRelations;
};

class ResourceRelationshipCsv : public CsvWrapper {
 public:
  static constexpr int32_t idx_ID = 0, idx_MeshesID = 1, idx_JointsID = 2, idx_MaterialsID = 3, idx_TexturesID = 4,
                           idx_MeshesName = 5, idx_JointsName = 6, idx_MaterialsName = 7, idx_TexturesName = 8,
                           idx_SoundsID = 9, idx_SoundsName = 10, idx_CombineDatasID = 11, idx_CombineDatasName = 12,
                           idx_AtlasID = 13, idx_AtlasName = 14, idx_PrefabsID = 15, idx_PrefabsName = 16;

  ResourceRelationshipCsv() { m_bOnlyLoadCsv = false; }
  static std::shared_ptr<CsvWrapper> CreateCSV() { return std::make_shared<ResourceRelationshipCsv>(); }

  void ReCreateCSVTitle() override;
  void ClearCsv() override;
  void _Load() override;
  // Without names.
  void _Save(bool bClearOldData) override;

  void AddRelationship(std::shared_ptr<RESOURCERELATIONSHIP> resship);
  // None when the table has no row for the resource.
  std::shared_ptr<RESOURCERELATIONSHIP> GetRelationship(int32_t uID) const { return m_mapResRelationship.get(uID); }
  // All that it needs: meshes, bones, textures, materials, sounds, combine data, atlases, templates, shaders.
  std::vector<int32_t> GetNeedResource(int32_t uResID) const;

 private:
  void _CacheResIdRelease(const RESOURCERELATIONSHIP& resship);

  OrderedMap<int32_t, std::shared_ptr<RESOURCERELATIONSHIP>> m_mapResRelationship;
  OrderedMap<int32_t, std::vector<int32_t>> m_mapResDependResID;
};

}  // namespace client
