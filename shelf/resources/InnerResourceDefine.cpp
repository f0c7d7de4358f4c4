/*
 * Builds the rows for the engine's own files from a fixed table, followed by a run of numbered
 * custom files. Each call makes new ResInfo objects, so changing one doesn't touch what an earlier
 * call gave.
 */
#include "shelf/resources/InnerResourceDefine.h"

#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"

namespace client {

namespace {

// Holds only what differs between the fixed rows; add fills in the rest.
struct Row {
  int32_t id;
  const char *name, *url;
  eResType type;
};
constexpr const char *kBytes = "bytes/", *kErrorRes = "errorres/";
// The order here is the order of the result.
constexpr Row kRows[] = {
    {DataConfig::s_Resinfo, "resinfo", kBytes, eResType::eResInfo},
    {DataConfig::s_CsvDataID, "csv", kBytes, eResType::eCsvList},
    {DataConfig::s_AnimEventID, "animevent", kBytes, eResType::eAnimEvent},
    {DataConfig::s_FootShadowID, "footshadow", kErrorRes, eResType::eTex},
    {DataConfig::s_ElementCombineResID, "element", kBytes, eResType::eElement},
    {DataConfig::s_SceneBlackID, "mapblack", kErrorRes, eResType::eTex},
    {DataConfig::s_LoadShaderID, "allshaderes", kBytes, eResType::eShader},
    {DataConfig::s_ErrorTexID, "errortex", kErrorRes, eResType::eTex},
    {DataConfig::s_ErrorModel, "errormode", kErrorRes, eResType::eModel},
    {DataConfig::s_DistortionID, "distortion1", kErrorRes, eResType::eTex},
    {DataConfig::s_DistortionAID, "distortion1_a", kErrorRes, eResType::eTex},
    {DataConfig::s_ConcomiID, "concomitantevent", kBytes, eResType::eConcomitant},
    {DataConfig::s_TransparentTexID, "transparent", kErrorRes, eResType::eTex},
    {DataConfig::s_DefaultTexID, "defaulttex", kErrorRes, eResType::eTex},
    {DataConfig::s_FloatString, "floatstring", kBytes, eResType::eFloatString},
    {DataConfig::s_DynamicRes, "dynamicres", kBytes, eResType::eDynamic},
    {DataConfig::s_SoundConfigID, "soundcfg", kBytes, eResType::eSoundConfig},
    {DataConfig::s_TerrainElementID, "terrainelement", kBytes, eResType::eTerrainElement},
    {DataConfig::s_DropItemID, "merge_dropitem", kErrorRes, eResType::eModel},
    {DataConfig::s_EnvID, "environment", kBytes, eResType::eEnvironment},
};

}  // namespace

std::vector<ResInfoPtr> InnerResourceDefine::GetAllInnerResourceInfo(bool bForce) {
  std::vector<ResInfoPtr> rows;
  // Outside development an empty list is a normal answer, not a fault. With bForce the mode isn't
  // even asked for.
  if (!bForce && !GlobalConfig::UseDevelop()) return rows;
  // Serves both loops, so fixed and custom rows get the same constants.
  const auto add = [&](int32_t id, const std::string& name, const char* url, eResType type) {
    rows.push_back(std::make_shared<ResInfo>(name, url, 1, type, 0, id));
  };
  for (const Row& row : kRows) add(row.id, row.name, row.url, row.type);
  // Both ends belong to the range, and the names count from 1: s_CustomDataStart gives custom_1,
  // the next id custom_2. Moving the start therefore gives every custom id another name.
  for (int32_t id = DataConfig::s_CustomDataStart; id <= DataConfig::s_CustomDataEnd; ++id)
    add(id, "custom_" + std::to_string(id - DataConfig::s_CustomDataStart + 1), "custom/", eResType::eCustom);
  return rows;
}

}  // namespace client
