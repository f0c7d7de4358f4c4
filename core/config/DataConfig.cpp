#include "core/config/DataConfig.h"

#include "core/Records.h"
#include "core/config/GlobalConfig.h"
#include "platform/base/math.h"

namespace client {

void DataConfig::SwitchDynamicResDownLoadUrl() {
  if (++s_nCurUseHttpUrl >= int32_t(GlobalConfigIP::s_vIPAddress.size())) s_nCurUseHttpUrl = 0;
}

void DataConfig::describe(ClassOf<DataConfig>& c) {
  c.name("DataConfig").fn("SwitchDynamicResDownLoadUrl", &SwitchDynamicResDownLoadUrl);
  FOR_SCRIPTS(s_bStopPreLoadAnimEvent, s_bStopPreLoadElementCombineRes, s_bStopPreLoadCCEventRes,
              s_bStopPreLoadFontConfig, s_bStopPreLoadEnv, s_bStopPreLoadSoundConfigRes,
              s_bStopPreLoadTerrainElementRes, s_DefaultModelID, s_ModelDelayTime, s_HttpsTempfilePath,
              s_vDynamicResCanStopDownLoad, s_strLocalDynamicResPath, s_nCurUseHttpUrl, s_Resinfo, s_CsvDataID,
              s_AnimEventID, s_FootShadowID, s_ErrorResID, s_ElementCombineResID, s_SceneBlackID, s_LoadShaderID,
              s_ErrorTexID, s_ErrorModel, s_DistortionID, s_DistortionAID, s_ConcomiID, s_TransparentTexID,
              s_DefaultTexID, s_SoundConfigID, s_TerrainElementID, s_UIDataID, s_DropItemID, s_FloatString, s_EnvID,
              s_DynamicRes, s_DynamicResEnd, s_FontStart, s_FontEnd, s_Font0, s_Font1, s_Font2, s_Font3, s_FontTexStart,
              s_FontTexEnd, s_FontTex0, s_FontTex1, s_FontTex2, s_FontTex3, s_CustomDataStart, s_CustomDataEnd,
              s_magicHeader, ONE_VECTOR3D, ZERO_VECTOR3D, ZERO_VECTOR4D, X_VECTOR3D, Y_VECTOR3D, Z_VECTOR3D,
              NX_VECTOR3D, NY_VECTOR3D, NZ_VECTOR3D, NormalRect, XZPlane, EMPTYBOUND, s_vDynamicResPath);
  // For scripts, which may keep there what they like.
  static Vec3 TEMP_VECTOR3D;
  static Vec4 TEMP_VECTOR4D;
  static Color TEMP_COLOR;
  c.var("TEMP_VECTOR3D", &TEMP_VECTOR3D).var("TEMP_VECTOR4D", &TEMP_VECTOR4D).var("TEMP_COLOR", &TEMP_COLOR);
}

}  // namespace client
