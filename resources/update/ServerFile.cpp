/*
 * Keeps at most one request per object and offers it to the client's single download slot until
 * that is free. Fetch stores the request and tries at once, Update repeats the try, and the
 * download's end passes the checksum to whenDone. The request is shared with that callback, so
 * Drop can silence it even when this object is gone afterwards. s_DiskFault is common to all
 * objects.
 */
#include "resources/update/ServerFile.h"

#include <algorithm>
#include <utility>

#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/log/CLog.h"
#include "platform/app/time.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/io/url.h"
#include "resources/ResourceSingleton.h"
#include "resources/download/MD5Checker.h"
#include "resources/types/DynamicResource.h"

namespace client {

// Hosts and ports are paired by index; what is left over in the longer list is ignored. Port 80 is
// left out, 8080 becomes ":8080".
std::vector<std::string> ServerFile::Urls(const std::string& name) {
  const auto& hosts = GlobalConfigIP::s_vIPAddress;
  const auto& ports = GlobalConfigIP::s_vIPPort;
  const std::string catalog = GlobalConfigIP::s_ResCatalog.empty() ? "" : GlobalConfigIP::s_ResCatalog + "/";
  std::vector<std::string> urls;
  for (size_t i = 0; i < std::min(hosts.size(), ports.size()); ++i)
    urls.push_back((GlobalConfigIP::IsIP(hosts[i]) ? "http" : GlobalConfigIP::s_IPScheme) + "://" + hosts[i] +
                   (ports[i] == "80" ? "" : ":" + ports[i]) + "/" + catalog + escapeUrlPath(name));
  return urls;
}

std::string ServerFile::Blame(const std::string& error) {
  return s_DiskFault.empty() ? error : std::string(kCannotSave) + "\n" + s_DiskFault;
}

// Looks at whatever download holds the slot, which may belong to another object.
std::string ServerFile::Trouble() {
  const ResourcePtr res = ResourceSingleton::Inst() ? ResourceSingleton::Inst()->GetHttpDyRes() : nullptr;
  return res ? static_cast<DynamicResource&>(*res).m_strTrouble : "";
}

void ServerFile::BeginWithFirstServer() { DataConfig::s_nCurUseHttpUrl = 0; }

void ServerFile::Fetch(const std::string& path, const std::string& name, int64_t mostBytes, const OnDone& whenDone,
                       double patience) {
  Drop();
  s_DiskFault.clear();
  m_request = std::make_shared<Request>(Request{path, Urls(name), mostBytes, whenDone, patience, nullptr});
  Update();
}

void ServerFile::FetchAnew(const std::string& path, const std::string& name, int64_t mostBytes, const std::string& md5,
                           const OnDone& whenDone, double patience) {
  // Fetch would continue an old .part, so that one goes first.
  const std::string part = path + ".part";
  if (deleteFile(part)) LDebug::Log("clear cache file ", part);
  const auto done = [path, part, md5, whenDone](const std::string& found) {
    bool good = !found.empty() && MD5Checker::Matches(md5, found);
    try {
      good = good && fileSize(part) > 0;
      good ? moveFile(part, path) : void(deleteFile(part));
    } catch (const IoError& e) {
      // Set after Update() has stored the download's own fault, so this one stays for Blame.
      LDebug::Error(s_DiskFault = e.what());
      good = false;
    }
    whenDone(good ? found : "");
  };
  Fetch(part, name, mostBytes, done, patience);
}

void ServerFile::Update() {
  const auto request = m_request;
  if (!request || request->res) return;
  const auto done = [this, request](const StreamPtr&) {
    // Has to be asked before m_request is touched: after a drop this object may no longer exist.
    if (!request->whenDone) return;  // dropped
    const std::string md5 = request->res ? static_cast<DynamicResource&>(*request->res).m_strMD5 : "";
    s_DiskFault = request->res ? static_cast<DynamicResource&>(*request->res).m_strDiskFault : "";
    // Cleared before whenDone, which may call Fetch for the next file; done later, it would wipe
    // out that new request.
    m_request = nullptr;
    request->res = nullptr;
    request->whenDone(md5);
  };
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  // When the slot is taken, res stays null and the next Update() asks again.
  if (!resources.DownHttpDyResource(request->path, request->urls, false, done, 5, false, request->mostBytes)) return;
  CLog::InfoU("文件下载开始：  " + join(request->urls, " ") + " " + request->path + " " + toText(secondsSinceStart()));
  request->res = resources.GetHttpDyRes();
  if (request->res) static_cast<DynamicResource&>(*request->res).m_fPatience = request->patience;
}

void ServerFile::Drop() {
  const auto request = std::exchange(m_request, nullptr);
  if (!request) return;
  request->whenDone = nullptr;
  if (request->res) static_cast<DynamicResource&>(*request->res).m_bDropped = true;
}

float ServerFile::Progress() const {
  // Stays below 1, as a file that has all its bytes still has to pass its checksum.
  return m_request && m_request->res ? std::min(m_request->res->GetDownLoadProcess(), 0.99f) : 0;
}

}  // namespace client
