// DownLoadHelperManager: gets the files that ResourceSingleton asks for, several at a time. While it runs, it is the
// resource system's source (ResourceSource), together with PackageManager and VersionManager.
#pragma once

#include <memory>
#include <vector>

#include "core/frame/Singleton.h"
#include "resources/download/DiskChecker.h"
#include "resources/download/DownLoadHelper.h"
#include "resources/download/URLLoaderHttp.h"

namespace client {

class DownLoadHelperManager : public SingletonOf<DownLoadHelperManager> {
 public:
  // Stops the download into a file, if it may be stopped: DataConfig::s_vDynamicResCanStopDownLoad. What is there of
  // the file stays for the next time.
  static inline bool s_bStopHttps = false;

  DownLoadHelperManager();

  // False when the resource has to wait: all helpers are busy, or its package is being unpacked.
  bool HelpMe(const ResourcePtr& res);
  // Tells how many wait: for many, there are two helpers more.
  void AdjustDownloadHelper(int32_t nWaitNums);

  void InitSingleton() override;
  void UnInitSingleton() override;
  void UpdateForDestroy(float fTime, float fDTime) override;

 private:
  using Helpers = std::vector<DownLoadHelper>;
  static bool assign(Helpers& helpers, size_t used, const ResourcePtr& res);

  Helpers m_dh;  // the first ones are in use
  size_t m_uWWWNums = 0, m_uInitWWWNums = 0;
  Helpers m_minidh;  // of a client that fetches what it needs: for files that aren't here yet
  std::unique_ptr<URLLoaderHttp> m_httpdh;
  std::unique_ptr<DiskChecker> m_DiskChecker;
};

}  // namespace client
