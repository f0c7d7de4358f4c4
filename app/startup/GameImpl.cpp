/*
 * Links the frame loop and the app's events to the engine and the scripts. onCreated installs the
 * hooks and calls FirstMeet, whose steps make the engine later, so the other methods check
 * Global::m_Engine before they use it. Requests to move or update the anchors are only noted in
 * two flags, by a hook, a focus change or a new screen size, and onUpdate carries them out. onQuit
 * marks the end of the run, and onDestroyed closes the connection, the engine and the globals.
 */
#include "app/startup/GameImpl.h"

#include "app/Global.h"
#include "app/config/SkinSingleton.h"
#include "app/phone/PhoneInterface.h"
#include "app/phone/SafeAreaUtils.h"
#include "app/startscreens/FirstAlert.h"
#include "app/startscreens/FirstMeet.h"
#include "app/startup/Game.h"
#include "app/telemetry/ClickStreamMgr.h"
#include "core/Hooks.h"
#include "core/ShellHooks.h"
#include "core/config/BuildConfig.h"
#include "core/config/SplitPackageConst.h"
#include "core/log/CLog.h"
#include "engine/EngineBridge.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "engine/lua/EventMgr.h"
#include "luabridge/system/CommonBridge.h"
#include "luabridge/system/PhoneBridges.h"
#include "platform/app/input.h"
#include "platform/app/paths.h"
#include "platform/app/screen.h"
#include "platform/app/time.h"
#include "platform/app/wall_clock.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/registry/registry.h"

namespace client {

void GameImpl::onCreated() {
  s_Instance = this;
  hooks().isQuitGame = [] { return Global::isQuitGame; };
  // The hook looks the shell up at each call instead of capturing it, and does nothing when there
  // is none.
  shellHooks().needMoveAnchor = [] {
    if (s_Instance) s_Instance->NeedMoveAnchor = true;
  };
  // The result tells the caller whether the alert was shown. Both of its callbacks are empty, so
  // no answer has an effect here.
  shellHooks().startAlert = [](const std::string& text) {
    if (FirstMeet::HasInstance()) FirstAlert::Show(text, [] {}, [] {});
    return FirstMeet::HasInstance();
  };
  CLog::Info("Start Time " + toText(truncate(secondsSinceStart() * 1000)) + " " + timeText("HH:mm:ss.fff"));
  CLog::Info("Const:\ndataPath:" + dataFolder() + "\npersistentDataPath:" + persistentFolder() +
             "\nstreamingAssetsPath:" + assetsFolder() + "\ntemporaryCachePath:" + temporaryFolder() + "\n" +
             SplitPackageConst::PACKAGE_NAME + "\n\n" + SplitPackageConst::HTTPS_HOST() + "\n" +
             SplitPackageConst::TemboCode);
  // Values that are already set win. The SDK can be asked here because Game adds the shell only
  // after its initialisation.
  if (BuildConfig::Pid.empty()) BuildConfig::Pid = PhoneInterface::GetPid();
  if (BuildConfig::Gid.empty()) BuildConfig::Gid = PhoneInterface::GetGid();
  CLog::InfoU("GameImpl " + timeText("yyyyMMdd_HHmmss"));

  // The screen shows the publisher's picture.
  if (BuildConfig::IsAndroid()) SkinSingleton::Instance().init(PhoneInterface::GetGid());
  FirstMeet& screen = FirstMeet::Instance();
  screen.ShowLoading("充满未知的世界正在等候富有冒险精神的您探索...", false, 1);
  // Taken before the first onUpdate and InitGameStep call ResetResolution.
  Global::originalScreenSize = Vec2(screenWidth(), screenHeight());
  screen.DoFirstMeet();
}

void GameImpl::onUpdate() {
  // Runs as soon as InitEngineStep has made the engine, while later steps of the start-up are
  // still at work.
  if (Global::m_Engine) Global::m_Engine->OnFrame();
  if (input::released(Key::Escape)) CsCallLuaMgr::ShowExit();

  const Vec2 now(SafeAreaUtils::GetDeviceScreenWidth(), SafeAreaUtils::GetDeviceScreenHeight());
  // lastScreen begins as 0 x 0, so the first frame with a real size, such as 2400 x 1080, counts
  // as a change. After that only a different size does.
  if (now != lastScreen) {
    lastScreen = now;
    NeedMoveAnchor = true;
    SafeAreaUtils::ResetResolution();
  }
  // While the anchors can't be touched both flags stay set, so a request waits and isn't lost.
  if (!(NeedMoveAnchor || needUpdateAnchors) || !shellHooks().canOpAnchors()) return;
  // The flag is cleared before the call, so a request that is raised during it is kept for the
  // next frame.
  if (std::exchange(NeedMoveAnchor, false)) shellHooks().moveAnchors();
  if (std::exchange(needUpdateAnchors, false)) {
    shellHooks().updateAnchors();
    CsCallLuaMgr::UpdateAnchors();
  }
}

void GameImpl::onLate() {
  if (Global::m_Engine) Global::m_Engine->OnLateFrame();
}

void GameImpl::onFocus(bool focused) {
  PhoneHelperBridge::isFocus = focused;
  CLog::Info("OnApplicationFocus " + toText(focused));
  if (focused) needUpdateAnchors = true;
  if (Global::m_Engine) Global::m_Engine->OnFocus(focused);
  // The engine has heard of the focus by now, but the scripts are left out until InitLazyCSVStep
  // has set EngineStart.
  if (!EventMgr::Inst() || !Game::EngineStart) return;
  EventMgr::Inst()->RaiseEventBool(eGlobalEvent::ApplicationFocus, focused);
  CsCallLuaMgr::LuaOffLineReconnectSetFocus(focused);
  focused ? CsCallLuaMgr::JudgeTimePaddingVal() : CsCallLuaMgr::SetPreFocusTimeVal();
}

void GameImpl::onPause(bool paused) {
  CLog::Info("OnApplicationPause " + toText(paused));
  if (Global::m_Engine) Global::m_Engine->OnPause(paused);
  // Unlike the focus, a pause doesn't wait for EngineStart; an existing EventMgr is enough.
  if (EventMgr::Inst()) EventMgr::Inst()->RaiseEventBool(eGlobalEvent::ApplicationPause, paused);
}

void GameImpl::onQuit() {
  // Set first, so that the isQuitGame hook already answers true while the click stream is sent.
  Global::isQuitGame = true;
  ClickStreamMgr::SendClickStream2BSD();
}

void GameImpl::onDestroyed() {
  // The log is closed first, so errors below go to logException. Each part has its own try: a
  // failure in the connection doesn't keep the engine from its OnExit, nor either of them the last
  // two calls from running.
  CLog::Dispose();
  try {
    CsCallLuaMgr::InstF_CloseSocketCon();
  } catch (const std::exception& e) {
    logException("----catch----", e);
  }
  try {
    if (Global::m_Engine) Global::m_Engine->OnExit();
  } catch (const std::exception& e) {
    logException("----catch----", e);
  }
  FirstMeet::ForgetSteps();
  Global::Exit();
}

void GameImpl::LuaDynamicMagic() { CommonBridge::LuaDoFile("DynamicMagic.lua"); }

void GameImpl::describe(ClassOf<GameImpl>& c) {
  // The managers' late update comes after everything else.
  c.name("GameImpl").base<Component>().order(10000);
  c.open("Instance", &GameImpl::Instance).open("NeedMoveAnchor", &GameImpl::NeedMoveAnchor);
  c.msg("LuaDynamicMagic", &GameImpl::LuaDynamicMagic);
}

}  // namespace client
