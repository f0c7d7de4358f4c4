// VersionManager: keeps the local resource files in step with the content servers: patches of single resources, updates
// of everything, the extra package, and repairs.
//
//   VersionManager::Inst()->CheckResUpdate(bind<&Step::onChecked>(this), {}, topVersion, false, onError);
//   ...when an update is needed and the player agrees:
//   VersionManager::Inst()->StartResUpdate(onSuccess, onProgress, onError);
//
// One thing at a time. The callbacks come in later frames. Main thread only.
#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "core/Enum.h"
#include "core/frame/Singleton.h"
#include "platform/base/delegate.h"
#include "platform/io/file.h"
#include "resources/update/DeepCheckChannel.h"
#include "resources/update/JinhuaChannel.h"
#include "resources/update/LiteCheckChannel.h"
#include "resources/update/PacketChannel.h"

namespace client {

class LoadProcessSub;

CLIENT_ENUM(eUpdateState, eNone, eReadyUpdate, eReadyExtra, eDownloadJinHua, eDownloadDiffA, eDownloadDiffB,
            eDownloadDiffBranch, eDownloadExtra, ePauseExtra, eParsing, eWaitResinfo, eUpdateResinfo,
            eUpdatePreloadProcess, eUpdated, eError, eDone);

// Whether there is an update, the version after it, and its size in kilobytes.
using OnCheckResUpdate = Delegate<void(bool need, int32_t res_version, int32_t packet_size)>;
// False when the extra package is installed already. What is there of it: also in kilobytes.
using OnCheckExtraResUpdate =
    Delegate<void(bool checked, int32_t res_version, int32_t packet_size, int32_t downloaded_size)>;
// The type is VersionManager::TYPE_...; the progress of it all goes from 0 to 1, the speed is in kilobytes a second.
using OnResUpdateProgress =
    Delegate<void(int32_t type, float total_progress, int32_t total_packet_size, float download_speed)>;
using OnResUpdateSuccess = Delegate<void()>;
using OnResUpdateError = Delegate<void(const std::string& error)>;
using OnCheckJiZai = Delegate<void(bool, int32_t app_version)>;

class VersionManager : public SingletonOf<VersionManager> {
 public:
  static constexpr int32_t TYPE_DOWN = 0, TYPE_UNZIP = 1, TYPE_RELOAD = 2;

  VersionManager();

  // Asks the servers. vResIDAndVersion are patches, see JinhuaChannel; cdnTopVersion is the servers' latest version, or
  // 0; with forceDownLoadResA the whole package is fetched, whatever is installed. A server that can't give its list
  // for a minute is an error.
  void CheckResUpdate(const OnCheckResUpdate& callback, const std::vector<std::string>& vResIDAndVersion,
                      int32_t cdnTopVersion, bool forceDownLoadResA, const OnResUpdateError& onCheckError);
  // Does what the last check found.
  void StartResUpdate(const OnResUpdateSuccess& onSuccess, const OnResUpdateProgress& onProgress,
                      const OnResUpdateError& onError);

  // The extra package of version v. The answer comes within seconds, also when the servers don't tell its size: then it
  // is 0.
  void CheckExtraUpdate(int32_t v, const OnCheckExtraResUpdate& callback, int32_t cdnTopVersion);
  // Not during a deep repair, which brings the package, too.
  void StartExtraUpdate(const OnResUpdateSuccess& onSuccess, const OnResUpdateProgress& onProgress,
                        const OnResUpdateError& onError);
  // The same for that repair.
  void DownloadExtra(const OnResUpdateSuccess& onSuccess, const OnResUpdateProgress& onProgress,
                     const OnResUpdateError& onError);
  // False, and why, when it isn't being downloaded, or isn't paused.
  bool PauseExtraUpdate(std::string& errorStr);
  bool RestartExtraUpdate(std::string& errorStr);

  // Finds and replaces damaged files; the other one deletes all downloads and updates anew. Not while an update runs.
  void LiteCheck(const OnResCheckSuccess& onSuccess, const OnResCheckProgress& onProgress,
                 const OnResCheckError& onError);
  void DeepCheck(const OnResCheckSuccess& onSuccess, const OnResCheckProgress& onProgress,
                 const OnResCheckError& onError);

  // Updates of the app itself: there are none. Tells false and 0.
  void CheckJiZai(const OnCheckJiZai& callback);

  // What is loaded anew after an update: resources, and parts of the start's loading.
  void AddPreLoadResId(int32_t resId);
  void AddPreLoadProcess(std::shared_ptr<LoadProcessSub> proc) { m_lstPreLoadPro.push_back(std::move(proc)); }

  // Reads the installed versions into GlobalConfig and returns the main one.
  int32_t LoadVersion();
  void _SaveVersion();

  eUpdateState State() const { return m_state; }
  bool isBusy() const;  // a check, an update or a repair runs

  // For the deep repair: reads the resource table anew, by default that of the installation. Throws when the file is
  // damaged; the old table stays then.
  void ReloadTable(std::string path = "");
  void ResetDiffABChannel();

  void InitSingleton() override;
  void UnInitSingleton() override;
  bool IsAutoUpdate(bool bLogic) override;
  void UpdateForCreate(float fTime, float fDTime) override;

 private:
  UpdateChannel::OnVersionLoaded listed(const char* error, void (VersionManager::*all)());
  void onResChecked();
  void fetchExtraLists(void (VersionManager::*all)());
  int32_t countExtra();
  void onExtraChecked();
  void onExtraListed();
  void downloadExtra();
  void begin(const OnResUpdateSuccess& onSuccess, const OnResUpdateProgress& onProgress,
             const OnResUpdateError& onError);
  template <class Channel>
  void drive(Channel& channel, void (VersionManager::*done)());
  void onUpdated();
  void onExtraUnpacked();
  void next();
  void reloadNext();
  bool reloadResource(int32_t id);  // false: it didn't change
  void finish();
  void fail(const std::string& error);
  void report(int32_t type, float progress, int32_t size = 0, float speed = 0);

  const FileTime m_start = FileTime::clock::now();
  eUpdateState m_state = eUpdateState::eNone;
  JinhuaChannel m_jinhuaChannel;
  std::unique_ptr<UpdateChannel> m_adiffChannel, m_bdiffChannel,
      m_branchChannel;  // the last one only with a branch tag
  PacketChannel m_packetChannel;
  LiteCheckChannel m_liteCheckChannel;
  DeepCheckChannel m_deepCheckChannel;

  OnCheckResUpdate m_onCheckResUpdate;
  OnCheckExtraResUpdate m_onCheckExtraUpdate;
  OnResUpdateError m_onCheckError, m_onResUpdateError;
  OnResUpdateSuccess m_onResUpdateSuccess;
  OnResUpdateProgress m_onResUpdateProgress;

  int32_t m_lists = 0;  // that were asked for and haven't come
  std::string m_strError;
  std::deque<UpdateChannel*> m_updates;  // that are to be done, in order
  UpdateChannel* m_current = nullptr;
  bool m_newTable = false;
  int32_t m_nDestVersion = 0;
  int32_t m_nExtraVersion = 0, m_nExtraTopVersion = 0;  // the package's, and the latest that the servers have
  int32_t m_downloadedSize = 0, m_totalSize = 0;        // kilobytes: of the channels that are done, and of all

  size_t m_reloaded = 0;  // 0: nothing, 1: the table, then the resources
  float m_parseProgress = 0;
  std::vector<int32_t> m_vPreLoadRes;
  std::vector<std::shared_ptr<LoadProcessSub>> m_lstPreLoadPro;
};

}  // namespace client
