// What scripts learn about the device, the screen and the build, and the switches of the client that they set.
#include <vector>

#include "app/Global.h"
#include "app/config/CodeLoader.h"
#include "app/phone/PhoneInterface.h"
#include "app/phone/SafeAreaUtils.h"
#include "app/util/CommonUtil.h"
#include "components/EffectLODCollect.h"
#include "components/EffectLODCollectExt.h"
#include "core/Classes.h"
#include "core/config/BuildConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/log/CLog.h"
#include "luabridge/system/CommonBridge.h"
#include "objects/UIObjectSingleton.h"
#include "objects/equipment/CombineEquipFeature.h"
#include "platform/app/input.h"
#include "platform/app/screen.h"
#include "platform/app/system_info.h"
#include "platform/app/time.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/base/text.h"
#include "platform/gfx/texture/formats.h"
#include "scene/SceneSingleton.h"
#include "tools/qa/TestComponents.h"
#include "tools/qa/TestUtilManager.h"
#include "ui/views/UIResFacade.h"

namespace client {
namespace {

void describeDevice(LuaClass<CommonBridge>& c) {
  c.fn("GetSystemInfoMemorySize", &systemMemoryMegabytes);
  // In lower case, so scripts needn't care how a maker writes the name: "ABC-1" arrives as
  // "abc-1".
  c.fn("GetDeviceModel", [] { return toLower(deviceModel()); });
  c.fn("GetOperatingSystem", &operatingSystem);
  c.fn("IsApplicationMobile", &isMobile);
  c.fn("get_arch_abi", &CodeLoader::abi);
  c.fn("LuaCallCSGetGid", &PhoneInterface::GetGid);
  // A float has 24 significant bits: after 16384 seconds, about four and a half hours,
  // neighbouring values lie about 2 milliseconds apart. Short spans measured by scripts get
  // coarser the longer the program runs.
  c.fn("GetRealtimeSinceStartup", [] { return float(secondsSinceStart()); });
  c.fn("GetFrameCount", [] { return int32_t(frameCount()); });

  c.fn("GetOpenGLVer", &CommonUtil::GetOpenGLVer);
  c.fn("GetSupportFormat", &CommonUtil::GetSupportFormat);
  // Depth, shadow map, colour. Shadows are drawn into depth pictures here.
  c.fn("GetSupportsRenderTextureFormat", [] {
    // Scripts read the digits by position, so the fixed "0" has to stay in the middle. If the
    // first part is "1" and ARGB32 is supported, the result is "101".
    return CommonUtil::GetSupportsRenderTextureFormat() + "0" + (supports(TargetFormat::ARGB32) ? "1" : "0");
  });
}

void describeScreen(LuaClass<CommonBridge>& c) {
  c.fn("GetSafeArea", [] {
    const Rect& area = SafeAreaUtils::Get();
    // The order x, y, width, height is the agreement with scripts, which get a plain list without
    // names.
    return std::vector{truncate(area.x), truncate(area.y), truncate(area.width), truncate(area.height)};
  });
  // Both sides become floats before the division: 1920 by 1080 gives about 1.78, where whole
  // numbers would give 1.
  c.fn("GetResolutionRate", [] { return float(screenWidth()) / float(screenHeight()); });
  c.fn("GetMousePosition", [] {
    const Vec2 place = input::mousePosition();
    // The mouse has two coordinates; the third is a constant 0, so that scripts get a place with
    // three.
    return std::vector{place.x, place.y, 0.f};
  });
  c.fn("SetNotchHeight", &SafeAreaUtils::SetNotchHeight).fn("GetNotchHeight", &SafeAreaUtils::NotchHeight);
}

void describeBuild(LuaClass<CommonBridge>& c) {
  // Fixed answers: scripts that ask take the way of a build outside the editor. To give one of
  // these names a real answer, take it out of the list, or it is registered twice.
  for (const char* never :
       {"IsCorvaEditor", "IS_CORVA_EDITOR", "IS_CORVA_IPHONE", "isProfileMode", "IsInEditor", "IsApplicationEditor"})
    c.fn(never, [] { return false; });
  // The counterpart with true, which together with the list above tells scripts that they run in
  // the Android client.
  for (const char* always : {"IS_CORVA_ANDROID", "IsApplicationPlaying"}) c.fn(always, [] { return true; });
  for (const char* empty : {"GetBuildConfigContent", "GetLuaEmmyDebugInfo"}) c.fn(empty, [] { return std::string(); });
  // The number is accepted but has no influence on the answer.
  c.fn("IsCanDebug", [](int32_t) { return false; });
  c.fn("GetIs64", &BuildConfig::Is64);
}

void describeSwitches(LuaClass<CommonBridge>& c) {
  // Overwrites isLowBrightness with the state of the permission. A value that scripts want to keep
  // has to be set after this call, through SetIsLowBrightnessWhenSaveEnergy.
  c.fn("SetEnterMap", [] {
    Global::isEnterGame = true;
    Global::isLowBrightness = PhoneInterface::IsHasWriteSettingsPermission();
  });
  c.fn("SetIsLowBrightnessWhenSaveEnergy", [](bool low) { Global::isLowBrightness = low; });
  c.fn("GetIsLowBrightnessWhenSaveEnergy", [] { return Global::isLowBrightness; });
  c.fn("SetDownLoadSpeed", [](int32_t speed) {
    GlobalConfig::s_nDownloadSpeed = speed;
    CLog::Info("SetDownLoadSpeed =" + toText(speed));
  });
  c.fn("SetDuWuAstartCase", [](bool val) {
    SceneSingleton::Inst()->DuWuAstartCase = val;
    CLog::Info("SetDuWuAstartCase = " + toText(val));
  });
  // Both collectors get the same level. Set only one, and the effects of the other would stay at
  // their old level.
  c.fn("SetEffectLOD", [](int32_t lod) {
    EffectLODCollect::SetEffectLOD(lod);
    EffectLODCollectExt::SetEffectLOD(lod);
  });
  c.fn("SetEffectLODConfig", &EffectLODCollectExt::SetEffectLODConfig);
  c.fn("RecollectEffectLOD", &EffectLODCollectExt::RecollectEffectLOD);
  c.fn("SetSuitCombineCase", [](bool val) {
    CombineEquipFeature::CombineCase = val;
    CLog::Info("SetSuitCombineCase  = " + toText(val));
  });
  c.fn("SetResUnDelay", [](float d) { UIResFacade::DelayToUnLoad = d; });
  c.fn("PreLoadUIResByName", [](const std::string& uiName) {
    // The callback is empty: the script starts the loading but isn't told when it ends.
    theInst<UIObjectSingleton>().PreLoadUIResByName(uiName, [](const Value&, int32_t, const Value&) {}, 0);
  });
  c.fn("SetUIMergerCall", [](bool use) { GlobalConfig::s_bMergerUIDrawCall = use; });
  c.fn("SetHDLable", [](bool active) { GlobalConfig::s_bHDUILable = active; });
  c.fn("AddPoco", [](bool) {});  // an agent for automatic tests of the interface isn't part of the client
  c.fn("InstanceRecordTick", &InstanceCreateRecord::Tick);
  c.fn("InstanceRecordLog", &InstanceCreateRecord::LogRetainInstance);
  // The lambda puts off Instance() until a script calls, so describing the bridge doesn't touch
  // TestUtilManager.
  c.fn("InitTestUtil", [] { TestUtilManager::Instance().Init(); });
}

}  // namespace

// Called at the end of CommonBridge's own description. The four parts only add names to the class
// and use nothing of one another, so their order is free.
void describeDeviceAndSwitches(LuaClass<CommonBridge>& c) {
  describeDevice(c);
  describeScreen(c);
  describeBuild(c);
  describeSwitches(c);
}

}  // namespace client
