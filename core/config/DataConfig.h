// DataConfig: the ids of resources that everybody knows, what is loaded at start, and constant vectors.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace platform {
template <class T>
class ClassOf;
}

namespace client {

struct DataConfig {
  static constexpr int32_t s_Resinfo = 1, s_CsvDataID = 2, s_AnimEventID = 3, s_FootShadowID = 4, s_ErrorResID = 5;
  static constexpr int32_t s_ElementCombineResID = 6, s_SceneBlackID = 7, s_LoadShaderID = 8, s_ErrorTexID = 9;
  static constexpr int32_t s_ErrorModel = 10, s_DistortionID = 11, s_DistortionAID = 12, s_ConcomiID = 13;
  static constexpr int32_t s_TransparentTexID = 14, s_DefaultTexID = 15, s_SoundConfigID = 16, s_TerrainElementID = 17;
  static constexpr int32_t s_UIDataID = 18, s_DropItemID = 19, s_FloatString = 34, s_EnvID = 70;

  // Ranges, both ends included. A font's configuration has the font's id plus 100.
  static constexpr int32_t s_DynamicRes = 50, s_DynamicResEnd = 60;
  static constexpr int32_t s_FontStart = 61, s_FontEnd = 160;
  static constexpr int32_t s_Font0 = 61, s_Font1 = 62, s_Font2 = 63, s_Font3 = 64;
  static constexpr int32_t s_FontTexStart = 161, s_FontTexEnd = 260;
  static constexpr int32_t s_FontTex0 = 161, s_FontTex1 = 162, s_FontTex2 = 163, s_FontTex3 = 164;
  static constexpr int32_t s_CustomDataStart = 261, s_CustomDataEnd = 360;

  // What the start leaves out.
  static inline bool s_bStopPreLoadAnimEvent = false;
  static inline bool s_bStopPreLoadElementCombineRes = false;
  static inline bool s_bStopPreLoadCCEventRes = true;
  static inline bool s_bStopPreLoadFontConfig = false;
  static inline bool s_bStopPreLoadEnv = true;
  static inline bool s_bStopPreLoadSoundConfigRes = false;
  static inline bool s_bStopPreLoadTerrainElementRes = true;

  // Stands in for an object whose model is still loading after that many seconds; 0: none does.
  static inline int32_t s_DefaultModelID = 0;
  static inline float s_ModelDelayTime = 0.5f;

  static inline std::string s_HttpsTempfilePath;
  static inline std::array<std::string, 16> s_vDynamicResPath;
  static inline bool s_vDynamicResCanStopDownLoad = false;
  static inline std::string s_strLocalDynamicResPath;
  // Which of GlobalConfigIP::s_vIPAddress is used. A download that failed moves on to the next one.
  static inline int32_t s_nCurUseHttpUrl = 0;
  static void SwitchDynamicResDownLoadUrl();

  static constexpr std::string_view s_magicHeader = "vrn";  // opens a script package

  static inline const Vec3 ONE_VECTOR3D{1, 1, 1}, ZERO_VECTOR3D{0, 0, 0};
  static inline const Vec4 ZERO_VECTOR4D{0, 0, 0, 0};
  static inline const Vec3 X_VECTOR3D{1, 0, 0}, Y_VECTOR3D{0, 1, 0}, Z_VECTOR3D{0, 0, 1};
  static inline const Vec3 NX_VECTOR3D{-1, 0, 0}, NY_VECTOR3D{0, -1, 0}, NZ_VECTOR3D{0, 0, -1};
  static inline const Plane XZPlane{{0, 1, 0}, 0};
  static inline const Rect NormalRect{0, 0, 1, 1};
  static inline const Bounds EMPTYBOUND;

  static void describe(ClassOf<DataConfig>& c);
};

}  // namespace client
