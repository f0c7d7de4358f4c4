#include "resources/download/DownLoadHelper.h"

#include "core/LDebug.h"
#include "core/config/BuildConfig.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "platform/app/system_info.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/gfx/device/capabilities.h"
#include "platform/io/file.h"
#include "resources/download/MD5Checker.h"
#include "resources/download/PackageManager.h"
#include "resources/download/URLLoaders.h"

namespace client {

namespace {

// For each address.
int32_t maxTimes() { return BuildConfig::isMicroend ? 5 : 1; }

bool usesCopies() { return GlobalConfig::s_UseCache || GlobalConfig::s_NeedUnpackRes; }

// The installation doesn't have the file of the table: it came without the main package, or an update has brought
// another one. Where the downloaded copy is lost, as after a power cut, only the server has it. The resource table
// itself counts on from the installation's.
bool isOnlyServed(const std::string& installed, const ResInfo& row) {
  if (row.m_ResID == DataConfig::s_Resinfo) return false;
  if (BuildConfig::fujiaResA && !fileExists(installed)) return true;
  const int32_t release = parseInt32(BuildConfig::oriResVersion).value_or(0);
  if (release <= 0 || row.m_Version <= release) return false;
  return !fileExists(installed) || (row.m_Size > 0 && fileSize(installed) != row.m_Size) ||
         !MD5Checker::Matches(row.m_MD5, MD5Checker::CountMD5ByFile(installed));
}

}  // namespace

DownLoadHelper::DownLoadHelper() = default;
DownLoadHelper::~DownLoadHelper() = default;

void DownLoadHelper::InitNewDownLoad(const ResourcePtr& res) {
  m_res = res;
  m_begun = secondsSinceStart();
  m_attempt = 0;
  m_bDamaged = m_bTriedTwice = false;
  m_state = State::Loading;
  TryAsyncLoad();
}

std::string DownLoadHelper::GetFinalResUrl() const {
  const size_t prefix = size_t(m_attempt / maxTimes());
  ResInfo& row = *m_res->GetResInfo();
  if (prefix > 0) return s_arrBackupPrefixUrl[prefix - 1] + row.GetShortPath();
  if (m_res->IsDynamicRes() || !usesCopies()) return m_res->GetFullUrl();
  if (fileExists(row.GetWritablePath())) return row.GetWritablePath();
  if (row.GetFullPath().starts_with("http") || !isOnlyServed(row.GetFullPath(), row)) return m_res->GetFullUrl();
  ResInfo served = row;
  served.m_bIsFirstRes = false;
  return served.GetFullPath();
}

// False when there is nothing left to try.
bool DownLoadHelper::TryAsyncLoad() {
  for (m_loader = nullptr; m_attempt < maxTimes() * int32_t(1 + s_arrBackupPrefixUrl.size()); ++m_attempt) {
    if (m_attempt > 0 && m_attempt % maxTimes() == 0 && !m_res->HasFailed()) {
      LDebug::Warning("download error ", m_res_url, "  then try another url");
      LDebug::Log("OnSwitchUrlLoadAgain");
    }
    m_res_url = GetFinalResUrl();
    try {
      if (m_res_url.empty()) {
        DataConfig::s_nCurUseHttpUrl = 0;
        throw IoError("download failed res_url is null ");
      }
      m_loader = URLLoaderBase::Create(m_res_url, *m_res);
      ++m_attempt;
      return true;
    } catch (const std::exception& e) {
      if (!m_res->HasFailed()) LDebug::Error(e.what());
    }
  }
  return false;
}

ResourcePtr DownLoadHelper::UpdateDownLoad() {
  if (!m_res) return nullptr;
  if (m_state == State::Loading) {
    if (m_loader) {
      m_res->SetDownLoadProcess(m_loader->progress() * 0.6f);
      if (!m_loader->isDone()) return nullptr;
    }
    m_state = m_loader && deliver() ? State::Ok : State::Fail;
    if (m_state == State::Fail) return nullptr;
  }
  if (m_state == State::Fail && !m_res->IsDestroyed()) {
    m_state = TryAsyncLoad() ? State::Loading : State::Error;
    return nullptr;
  }
  if (m_state == State::Error && !m_res->IsDestroyed()) OnLoadFailed();
  m_loader = nullptr;
  return std::exchange(m_res, nullptr);
}

bool DownLoadHelper::deliver() {
  if (m_res->IsDestroyed()) return true;
  const auto wasCopy = [this] { return !m_res->IsDynamicRes() && m_res_url == m_res->GetResInfo()->GetWritablePath(); };
  const int32_t times = (m_attempt - 1) % maxTimes() + 1;  // at this address
  std::string fault;
  m_bDamaged = false;
  try {
    m_res->SetDownLoadProcess(0.6f);  // the rest is for reading it
    m_loader->GiveTo(*m_res);
    return true;
  } catch (const BadData& e) {
    fault = e.what();
    if (m_res->IsLoadAssetBundle() && !m_res->HasFailed()) {
      logError("资源加载失败 ab is null res:" + m_res->ToString() + m_res_url +
               " gMem=" + toText(graphicsInfo().memoryMegabytes) + " sMem=" + toText(systemMemoryMegabytes()));
    }
    m_bDamaged = true;
    // A damaged copy goes, so that the original is looked for. That is another address, hence another try.
    const std::string copy = m_res->IsDynamicRes() ? "" : m_res->GetResInfo()->GetWritablePath();
    try {
      if (!copy.empty() && deleteFile(copy)) LDebug::Warning("资源文件", copy, "损坏");
      if (wasCopy()) --m_attempt;
    } catch (const IoError& io) {
      LDebug::Warning("清理资源px文件发生px异常 ", io.what());
    }
    // What the way has damaged may come whole the next time.
    if (m_res_url.starts_with("http") && !std::exchange(m_bTriedTwice, true)) --m_attempt;
  } catch (const FileNotFound& e) {
    if (wasCopy()) {  // it was deleted since it was chosen, to make room
      LDebug::Log("the copy is gone: ", m_res_url);
      --m_attempt;
      return false;
    }
    fault = e.what();
  } catch (const std::exception& e) {
    fault = e.what();
  }
  if (dynamic_cast<URLLoaderFile*>(m_loader.get())) fault.insert(0, "URLLoaderFile execption : ");
  if (m_res->HasFailed()) return false;  // that was told
  fault += " url=" + m_res_url + " times=" + toText(times) + "/" + toText(maxTimes());
  isRefused() ? LDebug::Warning(fault) : LDebug::Error(fault);
  return false;
}

// A server has answered at once that it doesn't give the file. It may do so a moment later.
bool DownLoadHelper::isRefused() const {
  constexpr double kAtOnce = 2;
  return !m_bDamaged && m_res->IsAskedAgain() && m_res_url.starts_with("http") &&
         secondsSinceStart() - m_begun < kAtOnce;
}

void DownLoadHelper::OnLoadFailed() {
  if (m_bDamaged)
    m_res->SetDamaged();  // only now: another address might have had it
  else if (isRefused())
    m_res->SetRefused();
  m_res->SetDownLoadProcess(0);
  m_res->_SetResState(eResourceState::eNoFile);
  if (m_res_url.empty() || m_res_url.starts_with("http") || fileExists(m_res->GetResInfo()->GetWritablePath())) return;
  PackageManager::LocalFileError = true;
  PackageManager::LocalFileErrorMes = "resloadfailed " + m_res->GetResInfo()->ToString();
}

}  // namespace client
