/*
 * Keeps the shader table in three views that `add` fills together: records by number, records by
 * name, and the numbers in table order. Loading turns each row into one record that both maps
 * share, so a change to it shows through either. Saving writes from the map by number, so that map
 * decides what is kept.
 */
#include "core/tables/ShaderindexCsv.h"

#include "platform/base/log.h"
#include "platform/base/text.h"

namespace client {

void ShaderindexCsv::ReCreateCSVTitle() {
  using Type = eCsvValueType;
  // _Load reads cells by the idx_ positions and _Save writes them in this same order, so a column
  // that moves here has to move in both.
  SetTitle({"名字", "id", "transparent", "path"}, {"matname", "matid", "transid", "path"},
           {Type::eTypeString, Type::eTypeInt, Type::eTypeInt, Type::eTypeString});
}

void ShaderindexCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  m_MapCsv.clear();
  m_mapStringCSV.clear();
  m_vShaderID.clear();
}

void ShaderindexCsv::_Load() {
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    const auto record = std::make_shared<SHADERIND>();
    record->sMatname = m_csv->GetData(row, idx_Matname);
    record->uMatid = m_csv->GetIntData(row, idx_Matid);
    record->strTransId = m_csv->GetIntData(row, idx_Transname);
    record->strPath = m_csv->GetData(row, idx_Path);
    add(record);
  }
}

void ShaderindexCsv::_Save(bool bClearOldData) {
  CsvWrapper::_Save(bClearOldData);
  // A number that stood twice in the table is written once, with its last record. A shader removed
  // by name is still written, since RemoveShaderCSV leaves this map alone.
  for (const auto& [id, record] : m_MapCsv)
    addRow({record->sMatname, record->uMatid, record->strTransId, record->strPath});
}

void ShaderindexCsv::add(const Record& record) {
  m_MapCsv.set(record->uMatid, record);
  m_mapStringCSV.set(record->sMatname, record);
  m_vShaderID.push_back(record->uMatid);
}

void ShaderindexCsv::AddShaderCSV(const Record& record) {
  if (m_MapCsv.contains(record->uMatid)) logError("重复的id" + std::to_string(record->uMatid));
  add(record);
}

std::string ShaderindexCsv::ShaderIDtoName(int32_t id) const {
  // Numbers of 0 and below count as unknown without a lookup.
  const Record record = id > 0 ? GetShaderCSV(id) : nullptr;
  if (!record) logError("无法通过ID查找到shader , ID: " + std::to_string(id));
  return record ? record->sMatname : "";
}

std::string ShaderindexCsv::GetAllShader() const {
  std::string list;
  // The test for "hidden/" ignores case. Without a "/" in the name, npos + 1 wraps to 0 and the
  // whole name is listed. "Custom/Glow" with number 10001 gives "10001^Glow;".
  for (const auto& [name, record] : m_mapStringCSV)
    if (!toLower(name).starts_with("hidden/"))
      list += std::to_string(record->uMatid) + "^" + name.substr(name.rfind('/') + 1) + ";";
  return list;
}

std::string ShaderindexCsv::GetAllGroup() const {
  return "Transparent^10000^10999;hidden_Transparent/Cutout1^11000^11999;hidden_ImageEffect^12000^12999;"
         "VertexColored^14000^14999;LightFlow^15000^15999;Handle^19002^19004;Particle^16000^16999;NonTransparent^0^19";
}

std::string ShaderindexCsv::GetGroupString(int32_t id) const {
  // Both bounds are exclusive: a number equal to the BEGIN or END constant doesn't match.
  if (id > SHADER_TRANSPARENT_BEGIN && id < SHADER_TRANSPARENT_END) return "Transparent";
  if (id > SHADER_TRANSPARENT_CUTOUT_BEGIN && id < SHADER_TRANSPARENT_CUTOUT_END) return "Cutout1";
  if (id > SHADER_IMAGE_EFFECT_BEGIN && id < SHADER_IMAGE_EFFECT_END) return "ImageEffect";
  return "";
}

}  // namespace client
