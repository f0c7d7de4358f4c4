/*
 * Gathers requested resources into one batch and works out how far they have come. Ordinary
 * requests and the one for the resource table both end in add(), which fills the map; GetPercent
 * recounts from that map, mixes in the sub-processes and alone finds the batch done, while IsOver
 * also accepts failures. The map keeps the resources until UnLoadResource, and remembers for each
 * whether it was locked, since locked ones go back by another call.
 */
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

// Gives nothing back through ResourceSingleton, so UnLoadResource has to come first.
LoadProcess::~LoadProcess() = default;

void LoadProcess::AddNeedDownLoadResources(int32_t uRes, int32_t uDownLoadWeight, bool bLock, const Value& exr,
                                           const std::string& strDebug) {
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  if (!resources.HasResource(uRes)) return LDebug::Warning("预加载的资源不存在, 请检查是否配在A包! resID=", uRes);
  // A repeated number returns before the request, so the batch asks for each resource once. The
  // weight and lock of the second call have no effect.
  if (m_mapNeedDownLoadID.contains(uRes)) return;
  const ResourcePtr res = resources.LoadResourceByID(uRes, {}, uDownLoadWeight, 0, exr, bLock);
  if (!res) return LDebug::Error("Error Resource ID---", uRes);
  add(uRes, res, strDebug, bLock);
}

void LoadProcess::add(int32_t id, ResourcePtr res, const std::string& strInfo, bool locked) {
  ++m_TotleDownLoadResNumber;
  m_DownLoadedResNumber += res->IsLoaded();
  // Zero marks the sum of sizes as out of date; the next GetPercent that counts adds it up again.
  m_TotalDownLoadSize = 0;
  m_mapNeedDownLoadID.set(id, {std::move(res), strInfo, locked});
}

void LoadProcess::AddSubProcess(std::shared_ptr<LoadProcessSub> subPro) {
  m_lstSubProcess.push_back(subPro);
  subPro->Start();
}

// The resource table

void LoadProcess::QuestResFileDown(const std::string& strDebug) {
  if (GlobalConfig::UseDevelop()) {
    m_Percent = 1;
    m_bDone = true;
    return;
  }
  m_bNeedUnpack = true;
  m_strDebug = strDebug;
  // The weak pointer is tested first because the process may be gone by then. If it was cleared
  // meanwhile, m_bNeedUnpack is false and the callback does nothing.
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
  // The row is built by hand, because what it loads is the very table that rows are looked up in.
  const auto row =
      std::make_shared<ResInfo>(std::string(GlobalConfig::s_ResInfoName), std::string(GlobalConfig::s_ResInfoPath),
                                version, eResType::eResInfo, 0, id);
  const ResourcePtr res = ResourceSingleton::Inst()->LoadResource(row, {});
  if (!res) return LDebug::Warning("Error Resource ID---", id);
  add(id, res, m_strDebug, false);
}

// How far it is

float LoadProcess::GetPercent() {
  if (m_bDone || m_TotleDownLoadResNumber == 0) return 1;
  if (m_TotalDownLoadSize == 0)
    for (const auto& [id, need] : m_mapNeedDownLoadID)
      m_TotalDownLoadSize += ResourceSingleton::Inst()->GetResourceSize(id);

  double p = 0;
  m_DownLoadedResNumber = 0;
  for (const auto& [id, need] : m_mapNeedDownLoadID) {
    m_DownLoadedResNumber += need.res->IsLoaded();
    p += need.res->GetDownLoadProcess();
  }
  // The mean goes by number, not by bytes: three resources at 1, 0.5 and 0 give 0.5 whatever their
  // sizes.
  p /= m_TotleDownLoadResNumber;
  bool done = m_DownLoadedResNumber == m_TotleDownLoadResNumber;

  // Two sub-processes at 1 and 0.5 beside resources at 0.5 give 0.015 + 0.98 * 0.5 + 0.00001 =
  // 0.50501.
  if (const auto s = double(m_lstSubProcess.size()); s > 0) {
    double sum = 0;
    for (const auto& sub : m_lstSubProcess) {
      sum += sub->GetPercent();
      done = done && sub->IsDone();
    }
    // Each weighs a hundredth.
    p = 0.01 * sum + (1 - 0.01 * s) * p + 0.00001;
  }

  m_SimulatePercent += GlobalConfig::DTime() / 30;
  // The larger of the real and the simulated figure is shown, so the bar moves on while a download
  // stands still.
  m_Percent = std::clamp(std::max(float(p), m_SimulatePercent), 0.f, 1.f);
  m_CurDownLoadSize = truncate(double(m_Percent) * m_TotalDownLoadSize);
  // While unpacking is pending the table isn't in the map yet, so the resources counted so far
  // can't end the batch.
  m_bDone = done && !m_bNeedUnpack;
  if (m_bDone) LDebug::Log("依赖px资源下载完px成");
  return m_Percent;
}

// Asks for the end of loading, not for success. With no resources and no sub-processes it is true
// at once.
bool LoadProcess::IsOver() const {
  return m_bDone || (!m_bNeedUnpack &&
                     std::ranges::all_of(m_mapNeedDownLoadID,
                                         [](const auto& need) { return need.second.res->IsLoadEnd(); }) &&
                     std::ranges::all_of(m_lstSubProcess, &LoadProcessSub::IsDone));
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
  // Has to come before Clear, which empties the map without giving anything back.
  UnLoadResource();
  Clear();
}

void LoadProcess::Clear() {
  m_mapNeedDownLoadID.clear();
  m_lstSubProcess.clear();
  m_TotleDownLoadResNumber = m_DownLoadedResNumber = m_TotalDownLoadSize = m_CurDownLoadSize = 0;
  m_Percent = m_SimulatePercent = 0;
  m_bDone = m_bNeedUnpack = false;
  m_strDebug.clear();
}

}  // namespace client
