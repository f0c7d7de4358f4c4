/*
 * Keeps quads by id and hands a limited number of slots to them, with the vertices of the slots in
 * one list ready for drawing. CreateCombineBase takes a free slot or queues the id; RemoveObject
 * passes a freed slot to the id that has waited longest. Ids wait only while no slot is free.
 */
#include "objects/quads/CombinePlaneInfoLimitPool.h"

#include <utility>

#include "core/LDebug.h"

namespace client {

CombinePlaneInfoLimitPool::CombinePlaneInfoLimitPool(int32_t slots) : m_vData(size_t(slots), Vec4(0)) {
  for (int32_t slot = 0; slot < slots; ++slot) m_vWait.push_back(slot);
}

int32_t CombinePlaneInfoLimitPool::CreateCombineBase() {
  if (m_vWaitId.empty()) {
    m_vWaitId.push_back(int32_t(m_dAllData.size()));
    m_dAllData.emplace_back();
  }
  const int32_t id = m_vWaitId.back();
  m_vWaitId.pop_back();
  m_dAllData[id].m_iIndex = m_vWait.empty() ? kWaiting : m_vWait.front();
  if (m_vWait.empty())
    m_vOutUse.push_back(id);
  else
    m_vWait.pop_front();
  return id;
}

CombinePlaneInfoLimitPool::CombinePlaneInfo* CombinePlaneInfoLimitPool::find(int32_t id, const char* complaint) {
  // A negative id becomes a huge size_t and so fails the range check too.
  if (size_t(id) < m_dAllData.size() && m_dAllData[id].m_iIndex != kFree) return &m_dAllData[id];
  LDebug::Warning(complaint, id);
  return nullptr;
}

bool CombinePlaneInfoLimitPool::SetVertex(int32_t id, Vec4 vertex) {
  CombinePlaneInfo* info = find(id, "找不到px对应ID:的数据");
  if (!info) return false;
  info->m_vertex = vertex;
  // A waiting quad has no slot to write to; its vertex stays in the record until RemoveObject
  // copies it into one.
  if (info->m_iIndex != kWaiting) m_vData[info->m_iIndex] = vertex;
  return true;
}

bool CombinePlaneInfoLimitPool::RemoveObject(int32_t id) {
  CombinePlaneInfo* info = find(id, "找不到对应影ID:的数据");
  if (!info) return false;
  const int32_t slot = std::exchange(*info, {}).m_iIndex;
  m_vWaitId.push_back(id);
  if (slot == kWaiting) {
    std::erase(m_vOutUse, id);
  } else if (m_vOutUse.empty()) {
    m_vData[slot] = Vec4(0);
    m_vWait.push_back(slot);
  } else {
    // With two slots and ids 0, 1 and 2, id 2 waits. Removing 0 gives slot 0 to id 2.
    CombinePlaneInfo& next = m_dAllData[m_vOutUse.front()];
    m_vOutUse.erase(m_vOutUse.begin());
    next.m_iIndex = slot;
    m_vData[slot] = next.m_vertex;
  }
  return true;
}

}  // namespace client
