// The part of the skins that belongs to the start-up: their list is fetched behind its screen, with its dialogs.
#include "app/config/SkinSingleton.h"
#include "app/startscreens/FirstAlert.h"
#include "app/startscreens/FirstMeet.h"
#include "app/telemetry/ClickStreamMgr.h"
#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "platform/base/number.h"
#include "platform/io/file.h"

namespace client {

void SkinSingleton::UpdateSkinVersion(int32_t skinVer, Delegate<void(int32_t)> callback, Delegate<void()> again) {
  // The same version isn't enough, as the list file must exist too. A lower number than the noted
  // one also leads to a download, since only equality is tested.
  if (skinVer < 1 || (skinVer == BuildConfig::skinVersion() && fileExists(listPath()))) return callback(0);
  _skinVer = skinVer;
  OnUpdateSkinCallback = std::move(callback);
  _again = std::move(again);
  ClickStreamMgr::SendClickData(220100);
  FirstMeet::Instance().StartLoader(BuildConfig::CdnUrl + std::string(folder) + "skin_" + toText(skinVer) + ".bytes",
                                    bind<&SkinSingleton::OnSkinBytesDownloadComplete>(this), 3, false);
}

void SkinSingleton::OnSkinBytesDownloadComplete(WebRequest& request) {
  // Both are taken out of the fields first, so a new update begun from one of them can store its
  // own.
  const auto callback = std::exchange(OnUpdateSkinCallback, nullptr);
  const auto again = std::exchange(_again, nullptr);
  std::string error = request.error();
  if (!request.failed()) {
    ClickStreamMgr::SendClickData(220200);
    try {
      replaceFile(listPath(), request.bytes());
    } catch (const std::exception& e) {
      // A list that can't be written is treated like a failed download, with the same dialog and
      // retry.
      error = e.what();
    }
  }
  FirstMeet::Instance().ClearLoader();
  if (!error.empty()) {
    CLog::Error("下载" + request.url() + "失败！！" + error);
    ClickStreamMgr::SendClickData(220300);
    return FirstAlert::NetworkError("4003_1", again, request.badCertificate());
  }
  // Noted only after the file has been replaced. Otherwise a failed write would look up to date at
  // the next start if an older list existed.
  BuildConfig::CacheNewSkinViersion(_skinVer);
  init(_gid);
  callback(0);
}

}  // namespace client
