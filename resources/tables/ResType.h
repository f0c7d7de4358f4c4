// The types of resources: their numbers, the words that stand for them in the resource table, and the extensions of
// their files.
#pragma once

#include <string>
#include <string_view>

#include "core/Enum.h"
#include "core/Platform.h"

namespace client {

CLIENT_ENUM(eResType, eTex, eBone, eEffect, eModel, eSceneCfg, eCsvList, eResInfo, eShader, eSprite2D, eAnim,
            eAnimEvent, eUITex, eElement, eUVAnim, eXlsxList, eMaterial, eTerrain, eMerger, eDynamic, ePlumeResource,
            eMesh, eFloatString, eSound, eCutScene, eEnvironment, eConcomitant, eUIAtlas, eUIFont, eFont, eSprite,
            eSkeletonModel2D, eSoundConfig, eTerrainElement, eUIData, eCustom, eVideo, eFontConfig, eOriginScene,
            eOriginMovie, eUnDefine, eMaxResTypeNum);

// How far a resource is.
CLIENT_ENUM(eResourceState, eLoading, eWaitNeedResources, eLoaded, eNone, eNoFile);

// How a step of a resumable download ended.
CLIENT_ENUM(eResHttpLoadStateType, eIdle = 1, eHttpLoading, eUncomplessing, eDone, eHttpError, eUncomplessError,
            eHttpStop, eHttpTryAgain);
struct ResHttpLoadStateType {
  // "HttpLoading"; throws OutOfRanceError for eHttpTryAgain and other numbers.
  static std::string TypeToString(int32_t state);
};

class ResType {
 public:
  // The extension of packed files in the released game.
  static constexpr std::string_view ResExt = ".px";
  // The same as it is found in the installation; see EncryptResInfo.
  static const std::string& ResExtEnc();

  // Fills the registry, once.
  static void Init();
  // An empty text keeps what is there. A type outside 0..39 is refused with an error.
  static void Regist(int32_t type, std::string_view name, std::string_view ext, std::string_view uwebrext,
                     std::string_view rext, std::string_view urext);

  // eUnDefine for numbers that no type of the table has.
  static eResType IntToResType(int32_t val);
  // By the word of the table, exactly; eUnDefine for others.
  static eResType String2Type(std::string_view strName, bool showError);
  static std::string Type2String(int32_t type);
  // The name of the member: "eTex".
  static std::string MemberName(int32_t type);
  // Of the files as this platform and mode has them; with bOrgResExt, or in development mode, of the source assets.
  static std::string Type2ExtString(int32_t type, bool bOrgResExt = false);
};

}  // namespace client
