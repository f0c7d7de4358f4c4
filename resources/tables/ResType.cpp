#include "resources/tables/ResType.h"

#include "core/Errors.h"
#include "core/LDebug.h"
#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "platform/base/log.h"
#include "platform/registry/types.h"
#include "resources/tables/EncryptResInfo.h"

namespace client {

namespace {

constexpr int32_t kTypes = eResType::eMaxResTypeNum;

struct ResTypeInfo {
  eResType type = eResType::eUnDefine;
  std::string name = "undefine", ext = ".err", uwebrext = ".corva3d", rext = ".px", urext = ".px";
};
ResTypeInfo s_types[kTypes];
bool s_bInited = false;

// What differs from the defaults: the word, the source asset's extension, and the file's on the engine's own web
// platform, on the other web platforms and on devices.
struct Row {
  eResType type;
  std::string_view name, ext, uwebrext, rext, urext;
};
constexpr std::string_view kBytes = ".bytes", kBundle = ".assetbundle", kPrefab = ".prefab";
constexpr Row kRows[] = {
    {eResType::eTex, "tex", ".png", "", "", kBundle},
    {eResType::eBone, "bone", "", "", "", ""},
    {eResType::eEffect, "effect", kPrefab, "", "", ""},
    {eResType::eModel, "model", kPrefab, "", "", ""},
    {eResType::eSceneCfg, "scenecfg", ".sc", "", ".sc", ".sc"},
    {eResType::eCsvList, "csvlist", kBytes, kBytes, kBytes, kBytes},
    {eResType::eResInfo, "resinfo", kBytes, kBytes, kBytes, kBytes},
    {eResType::eShader, "shader", kBytes, kBytes, kBytes, kBundle},
    {eResType::eSprite2D, "sprite2d", ".png", "", "", ""},
    {eResType::eAnim, "anim", ".anim", "", "", ""},
    {eResType::eAnimEvent, "animevent", kBytes, kBytes, kBytes, kBytes},
    {eResType::eUITex, "uitex", ".png", "", "", kBundle},
    {eResType::eElement, "element", kBytes, kBytes, kBytes, kBytes},
    {eResType::eUVAnim, "uvanim", kPrefab, "", "", ""},
    {eResType::eXlsxList, "xlsxlist", kBytes, kBytes, kBytes, kBytes},
    {eResType::eMaterial, "material", "", "", "", ""},
    {eResType::eMerger, "merge", ".merge", "", "", ""},
    {eResType::ePlumeResource, "plume", kPrefab, "", "", kBundle},
    {eResType::eMesh, "mesh", "", "", "", ""},
    {eResType::eFloatString, "floatstring", kBytes, kBytes, kBytes, kBytes},
    {eResType::eCutScene, "cut", ".cut", "", ".cut", ".cut"},
    {eResType::eEnvironment, "environment", kBytes, kBytes, kBytes, kBytes},
    {eResType::eConcomitant, "ccevent", kBytes, kBytes, kBytes, kBytes},
    {eResType::eUIAtlas, "uiatlas", kPrefab, "", "", kBundle},
    {eResType::eUIFont, "uifont", kPrefab, "", "", kBundle},
    {eResType::eFont, "font", ".ttf", "", kBytes, kBundle},
    {eResType::eSprite, "overridecontroller", ".overridecontroller", "", kBytes, kBytes},
    {eResType::eSkeletonModel2D, "smodel2d", kPrefab, "", "", ""},
    {eResType::eDynamic, "dynamic_res", kBytes, kBytes, ".zip", ".zip"},
    {eResType::eSoundConfig, "soundcfg", kBytes, kBytes, kBytes, kBytes},
    {eResType::eTerrainElement, "terrainelement", kBytes, kBytes, kBytes, kBytes},
    {eResType::eCustom, "custom", ".px", ".px", ".px", ".px"},
    {eResType::eUIData, "uidata", kBytes, kBytes, kBytes, kBytes},
    {eResType::eVideo, "video", ".mp4", kBytes, kBytes, kBytes},
    {eResType::eOriginScene, "scene", "", "", "", ""},
    {eResType::eOriginMovie, "movie", ".mp4", ".mp4", ".mp4", ".mp4"},
};

}  // namespace

std::string ResHttpLoadStateType::TypeToString(int32_t state) {
  constexpr std::string_view kNames[] = {"Idle",      "HttpLoading",     "Uncomplessing", "Done",
                                         "HttpError", "UncomplessError", "HttpStop"};
  if (state < 1 || state > int32_t(std::size(kNames))) throw OutOfRanceError();
  return std::string(kNames[state - 1]);
}

const std::string& ResType::ResExtEnc() {
  static const std::string text = [] {
    std::string scrambled = "." + EncryptResInfo::GetEncodeStr(ResExt.substr(1));
    logInfo("===_ResExtEnc:" + scrambled);
    return scrambled;
  }();
  return text;
}

void ResType::Init() {
  if (s_bInited) return;
  for (ResTypeInfo& info : s_types) info = {};
  for (const Row& row : kRows) Regist(row.type, row.name, row.ext, row.uwebrext, row.rext, row.urext);
  const std::string_view sound = GlobalConfig::s_UseFMOD ? "" : kBytes;
  Regist(eResType::eSound, "sound", sound, sound, sound, sound);
  s_bInited = true;
}

void ResType::Regist(int32_t type, std::string_view name, std::string_view ext, std::string_view uwebrext,
                     std::string_view rext, std::string_view urext) {
  if (type < 0 || type >= kTypes)
    return LDebug::Error("无效的资源类型: " + std::to_string(type) + ", " + std::string(name) + ", " +
                         std::string(ext));
  ResTypeInfo& info = s_types[type];
  info.type = eResType(type);
  for (const auto& [to, text] :
       {std::pair(&info.name, name), std::pair(&info.ext, ext), std::pair(&info.uwebrext, uwebrext),
        std::pair(&info.rext, rext), std::pair(&info.urext, urext)})
    if (!text.empty()) *to = text;
}

eResType ResType::IntToResType(int32_t val) {
  return val < 0 || val >= kTypes ? eResType::eUnDefine : s_types[val].type;
}

eResType ResType::String2Type(std::string_view strName, bool showError) {
  for (const ResTypeInfo& info : s_types)
    if (info.name == strName) return info.type;
  if (showError) LDebug::Error("未知的资源类型", strName);
  return eResType::eUnDefine;
}

std::string ResType::Type2String(int32_t type) {
  if (type >= 0 && type < kTypes) return s_types[type].name;
  LDebug::Error("未知的类型");
  return "undefine";
}

std::string ResType::MemberName(int32_t type) {
  const std::string_view name = enumOf<eResType>().text(type);
  return name.empty() ? std::to_string(type) : std::string(name);
}

std::string ResType::Type2ExtString(int32_t type, bool bOrgResExt) {
  if (type == eResType::eOriginScene) return std::string(kBundle);
  const ResTypeInfo& info = s_types[type < 0 || type >= kTypes ? eResType::eUnDefine : type];
  if (bOrgResExt || GlobalConfig::UseDevelop()) return info.ext;
  switch (PlatformDefine::EngineRuntimePlatform()) {
    case eEnginePlatform::eFlash:
    case eEnginePlatform::eWebGLWindows:
    case eEnginePlatform::eWebGLAndroid:
    case eEnginePlatform::eWebGLIOS:
      return info.rext;
    case eEnginePlatform::eWebGLCorva:
      return info.uwebrext;
    default:
      return info.urext;
  }
}

}  // namespace client
