/*
 * Keeps the rows of a table by feature name and answers a name's resource id or colour text from
 * them. _Load fills the map and ClearCsv empties it. GetModelColorData asks the game's table for
 * the colour text and cuts it into seven numbers.
 */
#include "objects/tables/FeatureCsv.h"

#include "core/LDebug.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

void FeatureCsv::ClearCsv() {
  CsvWrapper::ClearCsv();
  m_strmapFeatureCSV.clear();
}

void FeatureCsv::_Load() {
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    const FEATUREINFOCSV feature{m_csv->GetData(row, idx_ResName), m_csv->GetIntData(row, idx_ResID),
                                 m_csv->GetData(row, idx_Color)};
    m_strmapFeatureCSV.set(feature.strFeatureName, feature);
  }
}

int32_t FeatureCsv::GetFeatureIdByName(std::string_view name) const {
  if (const FEATUREINFOCSV* feature = m_strmapFeatureCSV.find(name)) return feature->iResId;
  LDebug::Error("Feature表中找不到资源" + std::string(name),
                "的信息，请使用px动态配置刷表工具，或检查该px资源是否正确");
  return 0;
}

std::string FeatureCsv::GetModelColorByName(std::string_view name) const {
  const FEATUREINFOCSV* feature = m_strmapFeatureCSV.find(name);
  return feature ? feature->strModelColorData : "";
}

bool ModelColorDataCollector::GetModelColorData(std::string_view name, ModelColorData& colors) {
  // The parts below are views into this text, so it has to outlive them.
  const std::string text = FeatureCsv::Table()->GetModelColorByName(name);
  std::vector<std::string_view> parts = splitViews(text, ";");
  // A short text is filled up with empty parts and a long one cut: "255;0;16" gives flowCol1 255,
  // flowCol2 0, flowCol3 16 and 0 for the rest.
  parts.resize(7);
  const auto whole = [&](size_t i) { return parseInt32(parts[i]).value_or(0); };
  colors = {whole(0), whole(1), whole(2), whole(3), whole(4), whole(5), parseFloat(parts[6]).value_or(0)};
  return !text.empty();
}

}  // namespace client
