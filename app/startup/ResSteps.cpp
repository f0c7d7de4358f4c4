/*
 * Updates the resources during the start-up and then asks about the extra package. The resource
 * step lets VersionManager check for news, asks the player before a download where BuildConfig
 * calls for it, shows the progress and notes the new versions once all has arrived. While the
 * check runs, a routine beside it shows connection trouble on the loading screen, and the checking
 * flag tells it when to stop. The second step depends on the first and downloads nothing: it only
 * stores what it learns for ExtraPackageLoaderController.
 */
#include "app/startup/ResSteps.h"

#include "app/startscreens/ExtraPackageLoaderController.h"
#include "app/startscreens/FirstAlert.h"
#include "app/startscreens/FirstMeet.h"
#include "app/startup/Game.h"
#include "core/config/BuildConfig.h"
#include "core/config/StartConfig.h"
#include "core/log/CLog.h"
#include "core/storage/SettingBridge.h"
#include "platform/app/time.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/base/text.h"
#include "resources/update/VersionManager.h"

namespace client {

// Why nothing comes, though the download goes on trying; "" while all is well.
static std::string troubleText() {
  const std::string why = ServerFile::Trouble();
  return why.empty() ? "" : "暂时无法连接资源服务器，正在重试：" + utf16Substring(why, 0, 80);
}

// The step is held weakly, so this routine doesn't keep it alive while waiting. Each second it is
// locked anew, and the routine ends once the step is gone or the check is over.
Routine ResJinHuaStep::TellTrouble(Game&, std::weak_ptr<ResJinHuaStep> step) {
  for (;;) {
    co_await forSeconds(1);
    const auto me = step.lock();
    if (!me || !me->checking) co_return;
    if (const std::string text = troubleText(); !text.empty()) FirstMeet::Instance().loadingview().SetDesc(text);
  }
}

void ResJinHuaStep::Start() {
  if (!BuildConfig::fuhua || StartConfig::InKaoShiTime()) return Finish();
  // By the time of a retry there may be another release: its resources don't fit the scripts, which run already.
  if (checkTime > 0 && BuildConfig::luaVersion() < StartConfig::luaVersion) return FirstMeet::Restart();
  DoCheck();
}

void ResJinHuaStep::DoCheck() {
  checkTime = secondsSinceStart();
  CLog::Info("jinhuaResNames Length = 0");  // no single resources
  CLog::Info("BuildConfig.downLoadResA = " + toText(BuildConfig::fujiaResA));
  bForceDownLoadResA = false;
  if (BuildConfig::fujiaResA) {
    const std::string downloaded = SettingBridge::ReadValue(BuildConfig::fujiaResAKey);
    CLog::Info("SettingBridge localDowanLoadLog value = " + downloaded);
    // An absent record or "false" in any case forces the main package. OnFuHuaOver writes "True"
    // after the update, which ends this.
    bForceDownLoadResA = downloaded.empty() || toLower(downloaded) == "false";
  }
  CLog::Info("need ForceDownLoadResA = " + toText(bForceDownLoadResA));
  if (!std::exchange(checking, true)) Game::Instance()->start(TellTrouble(*Game::Instance(), me(this)));
  VersionManager::Inst()->CheckResUpdate(bind<&ResJinHuaStep::OnCheckResUpdateHandler>(me(this)), {},
                                         StartConfig::resVersion, bForceDownLoadResA,
                                         bind<&ResJinHuaStep::OnResUpdateError>(me(this)));
}

void ResJinHuaStep::OnCheckResUpdateHandler(bool needUpdate, int32_t res_version, int32_t packet_size) {
  CLog::Info("检测资源jinhua新耗时 " + millisecondsSince(checkTime) + "毫秒  资源版本号：" + toText(res_version));
  checking = false;
  new_res_version = res_version;
  if (!needUpdate) return Finish();
  Report(100);
  // Widened before the multiplication, because in 32 bits it would overflow from 2097152 on:
  // 2097152 * 1024 is 2^31. The question to the player gets the size divided by 1024 instead, so
  // 1536 becomes 1.5.
  if (!BuildConfig::IsAlertJinHua(int64_t(packet_size) * 1024)) return OnOk();
  FirstMeet::AskForDownload(packet_size / 1024.0, bind<&ResJinHuaStep::OnOk>(me(this)));
}

void ResJinHuaStep::OnOk() {
  // An error leads back through the check to this method, and the counter keeps such repeats from
  // being reported again.
  if (downloadTimes++ == 0) Report(200);
  FirstMeet::Instance().ShowLoading("商队正在运来新的货物...", false, 2);
  CLog::Info("StartResUpdate " + toText(new_res_version));
  // Set before the update starts, so that its first progress call finds it and switches from the
  // simulated bar to the real one.
  begins = true;
  VersionManager::Inst()->StartResUpdate(bind<&ResJinHuaStep::OnFuHuaOver>(me(this)),
                                         bind<&ResJinHuaStep::OnResUpdateProgressHandler>(me(this)),
                                         bind<&ResJinHuaStep::OnResUpdateError>(me(this)));
  Pass();
}

void ResJinHuaStep::OnResUpdateProgressHandler(int32_t type, float progress, int32_t, float download_speed) {
  FirstLoadingView& view = FirstMeet::Instance().loadingview();
  if (std::exchange(begins, false)) {  // a long download moves the bar from its first byte on
    view.StopFakeLoader();
    view.BeginPart(true);
  }
  if (type == VersionManager::TYPE_RELOAD) view.SetDesc("正在更新配置中");
  if (type == VersionManager::TYPE_UNZIP) view.SetDesc("正在解压文件中");
  // The text changes at most about once a second, except at the end. After a change at 10.0, a
  // call at 10.4 leaves it alone and one at 11.1 renews it. The bar itself moves with each call.
  if (type == VersionManager::TYPE_DOWN && (progress >= 1 || gameTime() - _lastUpdateTime > 1)) {
    _lastUpdateTime = gameTime();
    view.StopFakeLoader();
    const std::string trouble = troubleText();
    view.SetDesc(trouble.empty() ? "正在更新资源，请勿关闭游戏：" + toText(roundHalfEven(download_speed)) + "KB/s"
                                 : trouble);
  }
  view.SetProgress(progress);
}

void ResJinHuaStep::OnFuHuaOver() {
  if (BuildConfig::csv() < StartConfig::csvVersion) BuildConfig::CacheNewCSVViersion(StartConfig::csvVersion);
  if (bForceDownLoadResA) SettingBridge::SetValue(BuildConfig::fujiaResAKey, "True");
  CLog::Info("OnFuHuaOver " + toText(new_res_version));
  // Noted only when the update is over, so one that broke off leaves the old number and is found
  // again by the next check.
  BuildConfig::CacheNewResVersion(new_res_version);
  Report(300);
  Finish();
}

void ResJinHuaStep::OnResUpdateError(const std::string& error) {
  // This handler serves the check as well as the download, so the flag may still be set here.
  checking = false;
  const auto check = bind<&ResJinHuaStep::DoCheck>(me(this));
  // Failing to save is no network problem, so that message is shown as it is and the retry runs
  // DoCheck directly.
  if (!error.starts_with(ServerFile::kCannotSave))
    return FirstAlert::Retry("您的网络好像出现问题，资源更新失败：" + error, Again(check));
  FirstAlert::Retry(error, [self = me(this), check] { self->Try(check, check); });
}

// --- The extra package, which the scripts download when the player is already in the game

void CheckExtraPackageStep::Start() {
  if (!BuildConfig::fuhua || StartConfig::InKaoShiTime()) return Finish();
  if (BuildConfig::isMicroend || BuildConfig::DoneB || !BuildConfig::is_split_res) {
    // Set explicitly, because the value is static and no answer from VersionManager will follow on
    // this path.
    ExtraPackageLoaderController::IsExtraPackage = false;
    return Finish();
  }
  Report(100);
  VersionManager::Inst()->CheckExtraUpdate(
      StartConfig::resVersion, bind<&CheckExtraPackageStep::OnCheckResUpdate>(me(this)), StartConfig::resVersion);
}

void CheckExtraPackageStep::OnCheckResUpdate(bool exists, int32_t res_version, int32_t packet_size,
                                             int32_t downloaded_size) {
  CLog::Info("检测weibao信息返回：" + toText(exists) + " _ " + toText(res_version) + " _ " + toText(packet_size));
  // Stored even when there is no package, so the four values always come from the same answer.
  ExtraPackageLoaderController::IsExtraPackage = exists;
  ExtraPackageLoaderController::res_version = res_version;
  ExtraPackageLoaderController::packet_size = packet_size;
  ExtraPackageLoaderController::curr_down_size = downloaded_size;
  Report(200);
  Finish();
}

}  // namespace client
