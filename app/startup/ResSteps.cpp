#include "app/startup/ResSteps.h"

#include "app/startscreens/ExtraPackageLoaderController.h"
#include "app/startscreens/FirstAlert.h"
#include "app/startscreens/FirstMeet.h"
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

void ResJinHuaStep::Start() {
  if (!BuildConfig::fuhua || StartConfig::InKaoShiTime()) return Finish();
  DoCheck();
}

void ResJinHuaStep::DoCheck() {
  checkTime = secondsSinceStart();
  const std::string downloaded = SettingBridge::ReadValue(BuildConfig::fujiaResAKey);
  CLog::Info("BuildConfig.downLoadResA = " + toText(BuildConfig::fujiaResA));
  if (BuildConfig::fujiaResA) CLog::Info("SettingBridge localDowanLoadLog value = " + downloaded);
  bForceDownLoadResA = BuildConfig::fujiaResA && (downloaded.empty() || toLower(downloaded) == "false");
  CLog::Info("need ForceDownLoadResA = " + toText(bForceDownLoadResA));
  VersionManager::Inst()->CheckResUpdate(bind<&ResJinHuaStep::OnCheckResUpdateHandler>(me(this)), {},
                                         StartConfig::resVersion, bForceDownLoadResA,
                                         bind<&ResJinHuaStep::OnResUpdateError>(me(this)));
}

void ResJinHuaStep::OnCheckResUpdateHandler(bool needUpdate, int32_t res_version, int32_t packet_size) {
  CLog::Info("检测资源jinhua新耗时 " + millisecondsSince(checkTime) + "毫秒  资源版本号：" + toText(res_version));
  new_res_version = res_version;
  if (!needUpdate) return Finish();
  Report(100);
  if (!BuildConfig::IsAlertJinHua(int64_t(packet_size) * 1024)) return OnOk();
  FirstMeet::AskForDownload(packet_size / 1024.0, bind<&ResJinHuaStep::OnOk>(me(this)));
}

void ResJinHuaStep::OnOk() {
  if (downloadTimes++ == 0) Report(200);
  FirstMeet::Instance().ShowLoading("商队正在运来新的货物...", false, 2);
  CLog::Info("StartResUpdate " + toText(new_res_version));
  VersionManager::Inst()->StartResUpdate(bind<&ResJinHuaStep::OnFuHuaOver>(me(this)),
                                         bind<&ResJinHuaStep::OnResUpdateProgressHandler>(me(this)),
                                         bind<&ResJinHuaStep::OnResUpdateError>(me(this)));
  Pass();
}

void ResJinHuaStep::OnResUpdateProgressHandler(int32_t type, float progress, int32_t, float download_speed) {
  FirstLoadingView& view = FirstMeet::Instance().loadingview();
  if (type == VersionManager::TYPE_RELOAD) view.SetDesc("正在更新配置中");
  if (type == VersionManager::TYPE_UNZIP) view.SetDesc("正在解压文件中");
  if (type == VersionManager::TYPE_DOWN && (progress >= 1 || gameTime() - _lastUpdateTime > 1)) {
    _lastUpdateTime = gameTime();
    view.StopFakeLoader();
    view.SetDesc("正在更新资源，请勿关闭游戏：" + toText(roundHalfEven(download_speed)) + "KB/s");
  }
  view.SetProgress(progress);
}

void ResJinHuaStep::OnFuHuaOver() {
  if (BuildConfig::csv() < StartConfig::csvVersion) BuildConfig::CacheNewCSVViersion(StartConfig::csvVersion);
  if (bForceDownLoadResA) SettingBridge::SetValue(BuildConfig::fujiaResAKey, "True");
  CLog::Info("OnFuHuaOver " + toText(new_res_version));
  BuildConfig::CacheNewResVersion(new_res_version);
  Report(300);
  Finish();
}

void ResJinHuaStep::OnResUpdateError(const std::string& error) {
  const auto check = bind<&ResJinHuaStep::DoCheck>(me(this));
  FirstAlert::Retry(error.starts_with(ServerFile::kCannotSave) ? error : "您的网络好像出现问题，资源更新失败：" + error,
                    [self = me(this), check] { self->Try(check, check); });
}

// --- The extra package, which the scripts download when the player is already in the game

void CheckExtraPackageStep::Start() {
  if (!BuildConfig::fuhua || StartConfig::InKaoShiTime()) return Finish();
  if (BuildConfig::isMicroend || BuildConfig::DoneB || !BuildConfig::is_split_res) {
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
  ExtraPackageLoaderController::IsExtraPackage = exists;
  ExtraPackageLoaderController::res_version = res_version;
  ExtraPackageLoaderController::packet_size = packet_size;
  ExtraPackageLoaderController::curr_down_size = downloaded_size;
  Report(200);
  Finish();
}

}  // namespace client
