#include "resources/LoadProcess.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "resources/ResourceSingleton.h"
#include "resources/ResourceSource.h"

namespace client {

LoadProcess::~LoadProcess() = default;

// More of the same batch, which may have been over already.
void LoadProcess::ask() {
  m_bAsked = true;
  if (!std::exchange(m_bDone, false)) return;
  m_SimulatePercent = 0;
  std::erase_if(m_vFailed,
                [this](int32_t id) { return m_mapNeedDownLoadID.contains(id); });  // they are looked at again
}

void LoadProcess::AddNeedDownLoadResources(int32_t uRes, int32_t uDownLoadWeight, bool bLock, const Value& exr,
                                           const std::string& strDebug) {
  ask();
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  if (!resources.HasResource(uRes)) return LDebug::Warning("预加载的资源不存在, 请检查是否配在A包! resID=", uRes);
  if (m_mapNeedDownLoadID.contains(uRes)) return;
  const ResourcePtr res = resources.LoadResourceByID(uRes, {}, uDownLoadWeight, 0, exr, bLock);
  if (!res) {
    m_vFailed.push_back(uRes);
    return LDebug::Error("Error Resource ID---", uRes);
  }
  if (bLock) ++res->m_nPreloadRefs;
  add(uRes, res, strDebug, bLock);
}

void LoadProcess::add(int32_t id, ResourcePtr res, const std::string& strInfo, bool locked) {
  ++m_TotleDownLoadResNumber;
  if (res->IsLoaded()) ++m_DownLoadedResNumber;
  m_TotalDownLoadSize = 0;
  m_mapNeedDownLoadID.set(id, {std::move(res), strInfo, locked});
}

void LoadProcess::AddSubProcess(std::shared_ptr<LoadProcessSub> subPro) {
  ask();
  m_lstSubProcess.push_back(subPro);
  subPro->Start();
}

// The resource table

void LoadProcess::QuestResFileDown(const std::string& strDebug) {
  ask();
  if (GlobalConfig::UseDevelop()) {
    m_Percent = 1;
    m_bDone = true;
    return;
  }
  m_bNeedUnpack = true;
  m_strDebug = strDebug;
  ResourceSource::Inst().StartUnpack([this, alive = std::weak_ptr(m_alive)] {
    if (!alive.expired() && m_bNeedUnpack) OnUnpackCallback();
  });
}

void LoadProcess::OnUnpackCallback() {
  LDebug::Log(" OnUnpackCallback ");
  m_bNeedUnpack = false;
  LDebug::Log("RealQuestResFileDown ");
  ResourceSource& source = ResourceSource::Inst();
  const int32_t version = source.LoadVersion();
  source.CheckParsePackDescConfig(ResInfo::s_writablePath + "pack_desc_v" + toText(version) + ".px");
  constexpr int32_t id = DataConfig::s_Resinfo;
  const auto row =
      std::make_shared<ResInfo>(std::string(GlobalConfig::s_ResInfoName), std::string(GlobalConfig::s_ResInfoPath),
                                version, eResType::eResInfo, 0, id);
  const ResourcePtr res = ResourceSingleton::Inst()->LoadResource(row, {});
  if (res) return add(id, res, m_strDebug, false);
  m_vFailed.push_back(id);
  LDebug::Warning("Error Resource ID---", id);
}

// How far it is

float LoadProcess::GetPercent() {
  if (m_bDone || !m_bAsked) return 1;
  if (m_TotalDownLoadSize == 0)
    for (const auto& [id, need] : m_mapNeedDownLoadID)
      m_TotalDownLoadSize += ResourceSingleton::Inst()->GetResourceSize(id);

  // A resource that failed is over like one that has loaded.
  float p = 0;
  int32_t loaded = 0, failed = 0;
  for (const auto& [id, need] : m_mapNeedDownLoadID) {
    const bool over = need.res->IsLoadEnd();
    (need.res->IsLoaded() ? loaded : failed) += over;
    p += over ? 1 : need.res->GetDownLoadProcess();
  }
  const int32_t n = int32_t(m_mapNeedDownLoadID.size());
  p = n == 0 ? 1 : p / float(n);
  m_DownLoadedResNumber = loaded;
  bool done = loaded + failed == n && !m_bNeedUnpack;

  if (const auto s = float(m_lstSubProcess.size()); s > 0) {
    float sum = 0;
    for (const auto& sub : m_lstSubProcess) {
      sum += sub->GetPercent();
      done = done && sub->IsDone();
    }
    // Each weighs a hundredth.
    p = 0.01f * sum + (1 - 0.01f * s) * p;
  }

  m_SimulatePercent += GlobalConfig::DTime() / 30;
  m_Percent = std::clamp(std::max(p, m_SimulatePercent), 0.f, 1.f);
  m_CurDownLoadSize = truncate(double(m_Percent) * m_TotalDownLoadSize);
  if (!done) return m_Percent;
  for (const auto& [id, need] : m_mapNeedDownLoadID)
    if (!need.res->IsLoaded()) m_vFailed.push_back(id);
  m_bDone = true;
  LDebug::Log("依赖px资源下载完px成");
  return m_Percent = 1;
}

// Its end

void LoadProcess::UnLoadResource() {
  const auto held = std::exchange(m_mapNeedDownLoadID, {});
  ResourceSingleton* resources = ResourceSingleton::Inst();
  if (!resources) return;
  for (const auto& [id, need] : held)
    if (need.locked)
      resources->UnLoadPreload(need.res);
    else
      resources->UnLoadResource(need.res);
}

void LoadProcess::ResetLoadProcess() {
  UnLoadResource();
  Clear();
}

void LoadProcess::Clear() {
  m_mapNeedDownLoadID.clear();
  m_lstSubProcess.clear();
  m_vFailed.clear();
  m_TotleDownLoadResNumber = m_DownLoadedResNumber = m_TotalDownLoadSize = m_CurDownLoadSize = 0;
  m_Percent = m_SimulatePercent = 0;
  m_bDone = m_bAsked = m_bNeedUnpack = false;
  m_strDebug.clear();
}

}  // namespace client
