/*
 * Puts the downloads in the place of plain files and shares requests out among helpers. HelpMe
 * picks a helper or refuses, and a refused resource is offered again later. Each frame
 * UpdateForDestroy moves all helpers on and hands what has ended to
 * ResourceSingleton::OnDownLoadend.
 */
#include "resources/download/DownLoadHelperManager.h"

#include <algorithm>

#include "core/config/GlobalConfig.h"
#include "platform/io/file.h"
#include "resources/ResourceSingleton.h"
#include "resources/ResourceSource.h"
#include "resources/download/PackageManager.h"
#include "resources/update/VersionManager.h"

namespace client {

namespace {

constexpr size_t kMoreHelpers = 2, kMiniHelpers = 3;
constexpr int32_t kManyWait = 10;

// Passes each question on to the singletons. Where PackageManager or VersionManager doesn't exist,
// it answers as the base class does.
class Downloads final : public ResourceSource {
 public:
  bool HelpMe(const ResourcePtr& res) override { return DownLoadHelperManager::Inst()->HelpMe(res); }
  void AdjustDownloadHelper(int32_t nWaitNums) override {
    DownLoadHelperManager::Inst()->AdjustDownloadHelper(nWaitNums);
  }
  bool IsFirstRes(const ResInfo& row) override {
    return !PackageManager::Inst() || PackageManager::Inst()->IsFirstRes(row);
  }
  void StartUnpack(const Delegate<void()>& done) override {
    PackageManager::Inst() ? PackageManager::Inst()->StartUnpack(done) : done();
  }
  void CheckParsePackDescConfig(const std::string& filePath) override {
    if (PackageManager::Inst()) PackageManager::Inst()->CheckParsePackDescConfig(filePath);
  }
  int32_t LoadVersion() override {
    return VersionManager::Inst() ? VersionManager::Inst()->LoadVersion() : ResourceSource::LoadVersion();
  }
};

}  // namespace

DownLoadHelperManager::DownLoadHelperManager()
    : SingletonOf(true, eSingletonInitDeclare::eDownloadSingleton, eSingletonDeclare::eDownloadSingleton) {}

void DownLoadHelperManager::InitSingleton() {
  // Level 0 gives 6 helpers in use out of 8 made, level 1 gives 8 out of 10. The last two join in
  // only when many resources wait.
  m_uWWWNums = m_uInitWWWNums = GlobalConfig::GetDeviceLevel() < 1 ? 6 : 8;
  m_dh = Helpers(m_uInitWWWNums + kMoreHelpers);
  if (!GlobalConfig::s_PlatformFlash) m_httpdh = std::make_unique<URLLoaderHttp>();
  if (GlobalConfig::s_IsMiniClient) {
    m_minidh = Helpers(kMiniHelpers);
    m_DiskChecker = std::make_unique<DiskChecker>();
  }
  ResourceSource::SetInst(std::make_unique<Downloads>());
}

void DownLoadHelperManager::UnInitSingleton() {
  // Goes first, so that later requests no longer reach the helpers that are cleared below.
  ResourceSource::SetInst(nullptr);
  m_dh.clear();
  m_minidh.clear();
  m_httpdh = nullptr;
  if (m_DiskChecker) m_DiskChecker->Save();
  m_DiskChecker = nullptr;
}

// Only the first `used` helpers may take new work; false when all of these are busy.
bool DownLoadHelperManager::assign(Helpers& helpers, size_t used, const ResourcePtr& res) {
  const auto end = helpers.begin() + ptrdiff_t(used);
  const auto free = std::find_if(helpers.begin(), end, [](const DownLoadHelper& helper) { return helper.IsFree(); });
  if (free == end) return false;
  free->InitNewDownLoad(res);
  return true;
}

bool DownLoadHelperManager::HelpMe(const ResourcePtr& res) {
  if (res->UseHttp()) {
    if (!m_httpdh || !m_httpdh->IsFree()) return false;
    m_httpdh->Load(res);
    return true;
  }
  ResInfo& row = *res->GetResInfo();
  // A client with a DiskChecker fetches through its own few helpers. What already has a downloaded
  // copy goes on to the ordinary ones, provided that copies are in use.
  if (m_DiskChecker) {
    if (!res->IsDynamicRes()) m_DiskChecker->Check(row);
    if (!GlobalConfig::s_UseCache || !fileExists(row.GetWritablePath())) return assign(m_minidh, m_minidh.size(), res);
  }
  // While this returns true the resource gets no helper; false makes it wait and be offered again.
  if (!res->IsDynamicRes() && PackageManager::Inst() && PackageManager::Inst()->CheckAndTryUnpack(row)) return false;
  return assign(m_dh, m_uWWWNums, res);
}

void DownLoadHelperManager::AdjustDownloadHelper(int32_t nWaitNums) {
  // More than 10 waiting opens all helpers. From 1 to 10 nothing changes, and at 0 the number
  // falls back once the additional ones are idle.
  if (nWaitNums > kManyWait)
    m_uWWWNums = m_dh.size();
  else if (nWaitNums <= 0 && std::all_of(m_dh.begin() + ptrdiff_t(m_uInitWWWNums), m_dh.end(),
                                         [](const DownLoadHelper& helper) { return helper.IsFree(); }))
    m_uWWWNums = m_uInitWWWNums;
}

void DownLoadHelperManager::UpdateForDestroy(float, float) {
  const auto report = [](const ResourcePtr& res) {
    if (res && ResourceSingleton::Inst()) ResourceSingleton::Inst()->OnDownLoadend(res);
  };
  // Runs over all helpers, not just the first m_uWWWNums. Those still busy return none, which
  // report ignores.
  for (DownLoadHelper& helper : m_dh) report(helper.UpdateDownLoad());
  if (m_httpdh) report(m_httpdh->Update());
  for (DownLoadHelper& helper : m_minidh) report(helper.UpdateDownLoad());
  if (m_DiskChecker) m_DiskChecker->OnUpdate();
}

}  // namespace client
