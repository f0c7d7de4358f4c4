// DownLoadHelper: gets the file of one resource at a time: the downloaded copy if there is one, else the one of the
// installation or of the content server. DownLoadHelperManager owns several.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "resources/Resource.h"

namespace client {

class URLLoaderBase;

class DownLoadHelper {
 public:
  // What stands before a resource's short path on other servers; tried in turn when its own address fails.
  static inline std::vector<std::string> s_arrBackupPrefixUrl;

  DownLoadHelper();
  ~DownLoadHelper();

  bool IsFree() const { return !m_res; }
  void InitNewDownLoad(const ResourcePtr& res);
  // Each frame. The resource once it is over: it has its data, or the state eNoFile.
  ResourcePtr UpdateDownLoad();

 private:
  std::string GetFinalResUrl() const;
  bool TryAsyncLoad();
  bool deliver();
  bool isRefused() const;
  void OnLoadFailed();

  // One step a frame; whoever is told of a failure has had a frame for the next try before.
  enum class State { Loading, Ok, Fail, Error };

  ResourcePtr m_res;
  State m_state = State::Loading;
  std::unique_ptr<URLLoaderBase> m_loader;
  std::string m_res_url;
  double m_begun = 0;          // when, in seconds
  int32_t m_attempt = 0;       // that were begun, over all addresses
  bool m_bDamaged = false;     // the last one brought what can't be read
  bool m_bTriedTwice = false;  // what was damaged was fetched once more
};

}  // namespace client
