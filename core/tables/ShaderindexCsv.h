// ShaderindexCsv: the table "shaderindex": every shader's number and name, and the path that it is loaded from.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/config/ShaderIds.h"
#include "core/tables/CsvWrapper.h"
#include "platform/base/ordered_map.h"

namespace client {

struct SHADERIND {
  std::string sMatname;  // one that begins with "hidden/" isn't listed
  int32_t uMatid = 0;
  int32_t strTransId = 0;  // the transparent variant that is loaded with it; 0 or below for none
  std::string strPath;
};

class ShaderindexCsv : public CsvWrapper, public ShaderIds {
 public:
  using Record = std::shared_ptr<SHADERIND>;
  static constexpr int32_t idx_Matname = 0, idx_Matid = 1, idx_Transname = 2, idx_Path = 3;

  ShaderindexCsv() { m_bOnlyLoadCsv = false; }
  static std::shared_ptr<CsvWrapper> CreateCSV() { return std::make_shared<ShaderindexCsv>(); }

  void ReCreateCSVTitle() override;
  void ClearCsv() override;
  void _Load() override;
  void _Save(bool bClearOldData) override;

  // A number or name that is there already gets the new record; the number is logged.
  void AddShaderCSV(const Record& record);
  // Only its name.
  void RemoveShaderCSV(std::string_view name) { m_mapStringCSV.erase(name); }
  // None when there is no such shader.
  Record GetShaderCSV(int32_t id) const { return m_MapCsv.get(id); }
  Record GetShaderCSVByString(std::string_view name) const { return m_mapStringCSV.get(name); }
  bool HasShaderName(std::string_view name) const { return m_mapStringCSV.contains(name); }
  const OrderedMap<int32_t, Record>& GetAllCSV() const { return m_MapCsv; }
  // In the order of the table; a number that stands in it twice is here twice.
  const std::vector<int32_t>& GetShaderIDs() const { return m_vShaderID; }
  // "" for an unknown number, which is logged.
  std::string ShaderIDtoName(int32_t id) const;

  // For lists in tools: "number^name;" for every shader, "name^first^last" for every group, and a number's group.
  std::string GetAllShader() const;
  std::string GetAllGroup() const;
  std::string GetGroupString(int32_t id) const;

 private:
  void add(const Record& record);

  OrderedMap<int32_t, Record> m_MapCsv;
  OrderedMap<std::string, Record> m_mapStringCSV;
  std::vector<int32_t> m_vShaderID;
};

}  // namespace client
