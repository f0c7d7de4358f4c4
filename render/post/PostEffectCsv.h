// PostEffectCsv: the table "posteffect": a row for each type of post effect that may run, with the values that its
// script begins with:
//
//   ,1,bloom,,float^threshold^0.6&float^exposure^0.9
//   ,4,sprite,,float4^SpriteParameter^4^4^0^12&tex^SpriteTex
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/Enum.h"
#include "core/tables/CsvWrapper.h"
#include "platform/base/math.h"
#include "platform/base/ordered_map.h"

namespace client {

CLIENT_ENUM(ePostEffectDataType, eFloat, eVector, eTexture, eOutRange);

// An item of the data column. A texture has no value: it is handed over while the effect runs.
struct PostEffectParameter {
  ePostEffectDataType kind;
  std::string name;
  Vec4 value;  // a float is x

  // Up to the first item of less than two fields. Those with too few or bad numbers are logged and left out.
  static std::vector<PostEffectParameter> Parse(std::string_view data);
};

struct POSTEFFECTSTRUCT {
  using Properties = OrderedMap<std::string, Vec4>;

  int32_t id = 0;
  std::string name, shaderList, data;
  // What CollectPropertyType found in `data`.
  std::vector<std::string> needSetTexture;
  OrderedMap<int32_t, Properties> m_dicPropetyTypeSet;  // by ePostEffectDataType

  void CollectPropertyType();
};

class PostEffectCsv : public CsvWrapper {
 public:
  static constexpr int32_t idx_Id = 0, idx_Name = 1, idx_ShaderList = 2, idx_Data = 3, idx_Max = 4;

  PostEffectCsv() { m_bOnlyLoadCsv = false; }
  static std::shared_ptr<CsvWrapper> CreateCSV() { return std::make_shared<PostEffectCsv>(); }
  // The row of the client's table; none when either is missing. Good until the table changes.
  static const POSTEFFECTSTRUCT* Row(int32_t id);

  const POSTEFFECTSTRUCT* GetCsv(int32_t id) const { return m_mapPostEffectCsv.find(id); }
  const POSTEFFECTSTRUCT::Properties* GetPosteffectProperty(int32_t effectId, ePostEffectDataType kind) const;
  // For editors: a row as "id;name;shaders;data", and a row's data. Neither collects the items.
  void SetCsvByString(int32_t key, std::string_view text);
  void SetCsvParameters(int32_t key, const std::string& data);

  void ClearCsv() override;
  void _Load() override;
  void _Save(bool bClearOldData) override;

 private:
  OrderedMap<int32_t, POSTEFFECTSTRUCT> m_mapPostEffectCsv;
};

}  // namespace client
