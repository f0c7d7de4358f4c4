// FeatureCsv: the table "featureinfo": the resources that scripts attach by name, weapons and effects, with the colours
// of some.
//
//   const int32_t resId = FeatureCsv::Table()->GetFeatureIdByName("sword");
#pragma once

#include "objects/tables/ObjectTable.h"

namespace client {

struct FEATUREINFOCSV {
  std::string strFeatureName;
  int32_t iResId = 0;
  std::string strModelColorData;
};

// The colours of a feature: three that flow over it, three that take turns, and how much brighter it is.
struct ModelColorData {
  int32_t flowCol1 = 0, flowCol2 = 0, flowCol3 = 0, changeCol1 = 0, changeCol2 = 0, changeCol3 = 0;
  float baseColorIntensityOffset = 0;
};

class FeatureCsv final : public ObjectTable<FeatureCsv, eAllCSV::eFeatureInfo> {
 public:
  static constexpr int32_t idx_ResName = 0, idx_ResID = 1, idx_Color = 2;

  // 0, with an error, for a name that isn't there.
  int32_t GetFeatureIdByName(std::string_view name) const;
  std::string GetModelColorByName(std::string_view name) const;

  void ClearCsv() override;
  void _Load() override;

 private:
  OrderedMap<std::string, FEATUREINFOCSV> m_strmapFeatureCSV;
};

struct ModelColorDataCollector {
  // False, and all 0, for a feature without colours. What is missing or no number is 0.
  static bool GetModelColorData(std::string_view name, ModelColorData& colors);
};

}  // namespace client
