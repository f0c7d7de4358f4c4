/*
 * Holds one task per model handle and a queue of the handles that have a merge to begin. Requests
 * fill the task and queue its handle. The frame update then takes at most one due handle from the
 * queue, and DoTask gives the task's data to its own merger. While that merger runs, new requests
 * may queue the handle again, but it isn't picked until done has cleared m_bCombining. A queued
 * handle must have its task in the map, so removal clears both.
 */
#include "objects/equipment/EquipmentCombineManager.h"

#include <algorithm>
#include <utility>

#include "core/Classes.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "objects/engine/EngineObject.h"
#include "platform/registry/registry.h"

namespace client {

void EquipmentCombineManager::CombineInitSuit(uint32_t handle, EquipParts parts, std::vector<std::string> lisBoneName,
                                              std::vector<Ref<Transform>> lisBone, OnCombineEquipDone done,
                                              eEquipmentCombineTaskPriority priority, bool bWaitChange,
                                              int32_t uvMode) {
  // A handle stands in the queue once. A repeated request keeps its old place, which decides among
  // equal priorities.
  if (!IsWaiting(handle)) m_waiting.push_back(handle);
  EquipmentCombineTask& task = m_mapCombineTask[handle];
  task.m_state = EquipmentCombineTask::READY_INIT;
  task.m_listObject = std::move(parts);
  // Otherwise changes meant for the former suit would go out with the next CombineChangeSuit.
  task.m_mapChangeSuit.clear();
  task.m_lisBoneName = std::move(lisBoneName);
  task.m_lisBone = std::move(lisBone);
  task.m_callback = std::move(done);
  using enum eEquipmentCombineTaskPriority;
  // Any value but eMiddle and eHigh counts as eLow, so 7 becomes 1.
  task.m_nPriority = priority == eMiddle || priority == eHigh ? priority : eLow;
  task.m_iModeUV = uvMode;
  if (bWaitChange) task.m_fDelay = MAX_WAIT_TIME;
  task.m_fReadyTime = GlobalConfig::Time() + task.m_fDelay;
}

void EquipmentCombineManager::CombineChangeSuit(uint32_t handle, const EquipChanges& changes, OnCombineEquipDone done) {
  const auto found = m_mapCombineTask.find(handle);
  if (found == m_mapCombineTask.end())
    return LDebug::Warning("主角 handle:", handle, " 请求合并px套装失败, 因找不到骨px骼信息");
  EquipmentCombineTask& task = found->second;
  task.m_fReadyTime = GlobalConfig::Time();
  // The first merge hasn't begun, so the changes are written straight into its part list. Numbers
  // beyond the list are skipped.
  if (task.m_state == EquipmentCombineTask::READY_INIT) {
    for (const auto& [n, part] : changes)
      if (size_t(n) < task.m_listObject.size()) task.m_listObject[size_t(n)] = part;
    return;
  }
  if (!IsWaiting(handle)) m_waiting.push_back(handle);
  task.m_state = EquipmentCombineTask::READY_CHANGE;
  // Changes of different parts add up until the merge begins; for the same part the last one wins.
  // Only the last callback is kept.
  for (const auto& [n, part] : changes) task.m_mapChangeSuit[n] = part;
  task.m_callback = std::move(done);
}

bool EquipmentCombineManager::IsWaiting(uint32_t handle) const {
  return std::ranges::find(m_waiting, handle) != m_waiting.end();
}

void EquipmentCombineManager::SingletonUpdate(float fTime, float fDTime) {
  auto next = m_waiting.end();
  for (auto one = m_waiting.begin(); one != m_waiting.end(); ++one) {
    const EquipmentCombineTask& task = m_mapCombineTask.at(*one);
    if (task.m_bCombining || task.m_fReadyTime > fTime) continue;
    // The strict comparison leaves the earliest of equals in front: with priorities 5, 9, 9 in the
    // queue, the second is taken.
    if (next == m_waiting.end() || task.m_nPriority > m_mapCombineTask.at(*next).m_nPriority) next = one;
  }
  if (next == m_waiting.end()) return;
  const uint32_t handle = *next;
  // It leaves the queue before DoTask, because a callback may ask IsWaiting or queue the handle
  // anew.
  m_waiting.erase(next);
  DoTask(handle);
}

void EquipmentCombineManager::DoTask(uint32_t handle) {
  EquipmentCombineTask& task = m_mapCombineTask.at(handle);
  if (!task.m_merge) task.m_merge = std::make_shared<DisplayEquipmentMerge>();
  const auto merger = task.m_merge;  // the callback may remove the task
  task.m_bCombining = true;
  // A merger that has ended with its task calls nobody.
  const auto done = [&task, callback = std::exchange(task.m_callback, {})](SceneObject* obj) {
    // Cleared before the callback, which may remove the task and leave this reference dangling.
    // Until then the reference holds, as std::map doesn't move its elements.
    task.m_bCombining = false;
    callback(obj);
  };
  // The state goes to IDLE before the merger starts, so that a request made from the callback
  // isn't overwritten afterwards.
  if (std::exchange(task.m_state, EquipmentCombineTask::IDLE) == EquipmentCombineTask::READY_INIT)
    merger->MergeEquipments(std::exchange(task.m_listObject, {}), std::move(task.m_lisBoneName),
                            std::move(task.m_lisBone), done, task.m_iModeUV);
  else
    merger->CombinePartialEquipments(std::exchange(task.m_mapChangeSuit, {}), done);
}

void EquipmentCombineManager::ResetMaterialByID(uint32_t handle) {
  const auto found = m_mapCombineTask.find(handle);
  if (found != m_mapCombineTask.end() && found->second.m_merge) found->second.m_merge->ResetMaterial();
}

void EquipmentCombineManager::RemoveTaskByHandle(uint32_t handle) {
  if (m_bReleased) LDebug::Warning("缓存已px释放, 不需再去去除引用");
  std::erase(m_waiting, handle);
  m_mapCombineTask.erase(handle);
}

void EquipmentCombineManager::AddRealDestroyNotify(EngineObject& obj) {
  obj.AddRealDestroyNotify(bind<&EquipmentCombineManager::OnEngineObjectDestroyeNotify>(this));
}

void EquipmentCombineManager::OnEngineObjectDestroyeNotify(EngineObject& obj) {
  RemoveTaskByHandle(obj.GetObjectHandle());
}

void EquipmentCombineManager::UnInitSingleton() {
  m_waiting.clear();
  m_mapCombineTask.clear();
  m_bReleased = true;
}

void EquipmentCombineManager::describe(ClassOf<EquipmentCombineManager>& c) {
  c.name("EquipmentCombineManager").open("Inst", &Inst).var("s_bUseParallel", &DisplayEquipmentMerge::s_bUseParallel);
  FOR_SCRIPTS(MAX_WAIT_TIME, ResetMaterialByID, RemoveTaskByHandle);
}

}  // namespace client
