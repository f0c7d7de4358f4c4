/*
 * Answers resource requests from the disk. HelpMe queues them up to a limit, and Update empties
 * the queue, reads each file and reports the outcome to ResourceSingleton.
 */
#include "resources/PlainFiles.h"

#include "core/streams/KerrowStream.h"
#include "platform/assets/bundle.h"
#include "platform/base/log.h"
#include "platform/io/file.h"
#include "resources/ResourceSingleton.h"

namespace client {

namespace {

// A dynamic resource skips the writable copy and goes straight to its full path.
void read(Resource& res) {
  std::string path = res.IsDynamicRes() ? "" : res.GetResInfo()->GetWritablePath();
  if (path.empty() || !fileExists(path)) path = res.GetFullUrl();
  if (!fileExists(path)) return res._SetResState(eResourceState::eNoFile);
  if (!res.IsLoadAssetBundle()) return res.SetStream(std::make_shared<KerrowStream>(readFile(path)));
  Bundle* bundle = Bundle::open(path);
  if (bundle) {
    res.SetAB(bundle);
    return res.TryLoadAB();
  }
  // The file is there but doesn't open as a bundle, so it is marked damaged besides counting as no
  // file.
  res.SetDamaged();
  res._SetResState(eResourceState::eNoFile);
}

}  // namespace

bool PlainFiles::HelpMe(const std::shared_ptr<Resource>& res) {
  if (m_requests.size() >= m_atATime) return false;
  m_requests.push_back(res);
  return true;
}

void PlainFiles::Update() {
  // What ends here may ask for more, which is for the next frame.
  for (const auto& res : std::exchange(m_requests, {})) {
    if (res->IsDestroyed()) continue;
    try {
      read(*res);
    } catch (const std::exception& e) {
      if (!res->HasFailed()) logError(res->GetFullUrl() + ": " + e.what());
      res->SetDamaged();
      res->OnLoadFailed();
    }
    // Reached after a failure too, so the request is ended either way; only destroyed resources
    // are passed over.
    ResourceSingleton::Inst()->OnDownLoadend(res);
  }
}

}  // namespace client
