/*
 * Holds back the rest of the app until the platform's SDK is ready. onCreated sets the instance,
 * the build configuration and the log's path, which the later components rely on. onUpdate then
 * asks for the SDK in each frame and, once it is there, adds the task runner, the shell and the
 * log catcher in that order. The two repairs stand apart from this and only start work in
 * VersionManager.
 */
#include "app/startup/Game.h"

#include "app/log/LogCatch.h"
#include "app/phone/PhoneInterface.h"
#include "app/startup/CPUUseManager.h"
#include "app/startup/GameImpl.h"
#include "app/telemetry/ClickStreamMgr.h"
#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "platform/app/wall_clock.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "resources/update/VersionManager.h"

namespace client {

void Game::onCreated() {
  s_Instance = this;
  object().setTag("Game");
  startTime = std::chrono::system_clock::now();
  logInfo("Game " + formatTime(startTime, longTime));
  UseLuaScript = true;
  BuildConfig::StaticInit();
  CLogConfig::LOG_OUTPUT_PATH = BuildConfig::GetWritePath();
}

void Game::onUpdate() {
  if (sdkReady || !PhoneInterface::GetPXSDKInitStatus()) return;
  // Set before the components are added, so that an error below can't make the next frame add them
  // a second time.
  sdkReady = true;
  ClickStreamMgr::SendClickData(200);
  constexpr const char* form = "MM-dd HH:mm:ss:fff";
  // The gap between the two times is the wait for the SDK: 10:00:01:200 and 10:00:03:700 mean 2.5
  // seconds.
  CLog::Info("StartTime:" + formatTime(startTime, form) + " InitedSdkTime:" + timeText(form));
  // The shell frees the task runner while it is made.
  object().add<CPUUseManager>();
  object().add<GameImpl>();
  object().add<LogCatch>();
}

// --- Repairs

static void repair(void (VersionManager::*kind)(const OnResCheckSuccess&, const OnResCheckProgress&,
                                                const OnResCheckError&)) {
  (VersionManager::Inst()->*kind)(
      [] { CLog::Info("修复完成"); },
      [](int32_t, float progress, int32_t done, int32_t all) {
        // The percentage is cut, not rounded: 0.456 is logged as 45%, and 0.999 still as 99%.
        CLog::Info("修复中" + toText(truncate(progress * 100)) + "%, " + toText(done) + "/" + toText(all));
      },
      [](const std::string& error) { CLog::Error("修复失败：" + error); });
}
void Game::LiteCheck() { repair(&VersionManager::LiteCheck); }
void Game::DeepCheck() { repair(&VersionManager::DeepCheck); }

void Game::describe(ClassOf<Game>& c) {
  c.name("Game").base<Component>().open("UseLuaScript", &Game::UseLuaScript);
  c.open("UseCenterData", &Game::UseCenterData).open("CenterDataUrl", &Game::CenterDataUrl);
  c.open("Instance", &Game::Instance).var("EngineStart", &Game::EngineStart);
  c.fn("LiteCheck", &Game::LiteCheck).fn("DeepCheck", &Game::DeepCheck);
}

}  // namespace client
