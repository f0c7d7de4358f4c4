/*
 * Keeps the rows of the table by id and turns their data text into typed parameters. Parse reads
 * that text: _Load runs it through CollectPropertyType to sort the items by kind, and PostEffect
 * runs it again when a script is attached. So data changed by SetCsvParameters in the client's
 * table reaches scripts attached later, even though the row's sorted items are still the old ones.
 */
#include "render/post/PostEffectCsv.h"

#include <cmath>

#include "core/LDebug.h"
#include "core/tables/CsvWrapperManager.h"
#include "core/text/StringProxy.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

std::vector<PostEffectParameter> PostEffectParameter::Parse(std::string_view data) {
  using enum ePostEffectDataType;
  std::vector<PostEffectParameter> all;
  for (const std::string_view item : splitViews(data, "&")) {
    const auto fields = splitViews(item, "^");
    // "float^a^1&x&float^b^2" gives only a: the item x ends the whole parse, without a log.
    if (fields.size() < 2) break;
    const std::string_view word = fields[0];
    PostEffectParameter one{eOutRange, std::string(fields[1])};
    if (word == "float") one.kind = eFloat;
    if (word == "float4") one.kind = eVector;
    if (word == "tex") one.kind = eTexture;

    // An unknown word keeps eOutRange and needs no numbers, so its item stays in the list. A
    // float4 needs 2 + 4 = 6 fields; further ones are ignored.
    const size_t numbers = one.kind == eFloat ? 1 : one.kind == eVector ? 4 : 0;
    bool good = fields.size() >= 2 + numbers;
    // Text that is no number becomes NAN, so one isfinite test turns away both it and infinity,
    // and the loop stops there.
    for (size_t i = 0; good && i < numbers; ++i)
      good = std::isfinite(one.value[int(i)] = parseFloat(fields[2 + i]).value_or(NAN));
    if (good)
      all.push_back(std::move(one));
    else
      LDebug::Error("posteffect: bad numbers in ", item);
  }
  return all;
}

void POSTEFFECTSTRUCT::CollectPropertyType() {
  needSetTexture.clear();
  m_dicPropetyTypeSet.clear();
  for (const PostEffectParameter& one : PostEffectParameter::Parse(data)) {
    m_dicPropetyTypeSet[one.kind].set(one.name, one.value);
    if (one.kind == ePostEffectDataType::eTexture) needSetTexture.push_back(one.name);
  }
}

const POSTEFFECTSTRUCT* PostEffectCsv::Row(int32_t id) {
  CsvWrapperManager* tables = CsvWrapperManager::Inst();
  const auto table = tables ? tables->GetOrCreateCsv<PostEffectCsv>(eAllCSV::ePostEffect) : nullptr;
  return table ? table->GetCsv(id) : nullptr;
}

const POSTEFFECTSTRUCT::Properties* PostEffectCsv::GetPosteffectProperty(int32_t effectId,
                                                                         ePostEffectDataType kind) const {
  const POSTEFFECTSTRUCT* row = GetCsv(effectId);
  return row ? row->m_dicPropetyTypeSet.find(kind) : nullptr;
}

void PostEffectCsv::SetCsvByString(int32_t key, std::string_view text) {
  const auto parts = split(text, ";");
  if (parts.size() < idx_Max) return LDebug::Error("缺少足够的post effect csv信息: ", text);
  // The row is filed under key, while _Save writes the id from the text, so both should be the
  // same number.
  m_mapPostEffectCsv.set(key, {StringProxy::String2Int(parts[0]), parts[1], parts[2], parts[3]});
}

void PostEffectCsv::SetCsvParameters(int32_t key, const std::string& data) {
  if (POSTEFFECTSTRUCT* row = m_mapPostEffectCsv.find(key)) row->data = data;
}

void PostEffectCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  m_mapPostEffectCsv.clear();
}

void PostEffectCsv::_Load() {
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    const POSTEFFECTSTRUCT record{m_csv->GetIntData(row, idx_Id), m_csv->GetData(row, idx_Name),
                                  m_csv->GetData(row, idx_ShaderList), m_csv->GetData(row, idx_Data)};
    // Collected on what set returns, since record is const.
    m_mapPostEffectCsv.set(record.id, record).CollectPropertyType();
  }
}

void PostEffectCsv::_Save(bool bClearOldData) {
  CsvWrapper::_Save(bClearOldData);
  for (const auto& [key, record] : m_mapPostEffectCsv) addRow({record.id, record.name, record.shaderList, record.data});
}

}  // namespace client
