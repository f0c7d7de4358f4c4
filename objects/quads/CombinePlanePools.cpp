/*
 * Implements the setters shared by the pools and the two ways of keeping records. The setters look
 * a record up through the virtual GetDataById and change it in place. The free pool keeps records
 * in a map beside a list in order of creation. The limited pool links ids and slots in both
 * directions and queues the ids that find no slot; a freed slot goes straight to the queue.
 */
#include "objects/quads/CombinePlanePools.h"

#include <algorithm>
#include <utility>

#include "core/LDebug.h"

namespace client {

// --- Both

static constexpr const char *kNoPlace = "找不到px对应ID:的数据", *kNoData = "找不到对应ID:的数据";

template <class Change, class T>
static bool change(CombinePlaneInfo* info, Change how, T value) {
  // The pointer returned below turns into the setters' result: true if there was a record to
  // change.
  if (info) (info->*how)(value);
  return info;
}

CombinePlaneInfo* CombinePlaneInfoBasePool::find(int32_t id, const char* complaint) {
  CombinePlaneInfo* info = GetDataById(id);
  if (!info) LDebug::Warning(complaint, id);
  return info;
}

bool CombinePlaneInfoBasePool::ResetObjectByID(int32_t id) {
  CombinePlaneInfo* info = find(id, "找不到px对应影ID:的数据");
  // Only the record is reset; the id stays in use and keeps its slot or its place in the queue.
  if (info) *info = {};
  return info;
}

bool CombinePlaneInfoBasePool::SetVertex(int32_t id, Vec4 vertex) {
  return change(find(id, kNoPlace), &CombinePlaneInfo::SetVertex, vertex);
}
bool CombinePlaneInfoBasePool::SetOffsetXY(int32_t id, Vec2 place) {
  return change(find(id, kNoData), &CombinePlaneInfo::SetOffsetXY, place);
}
bool CombinePlaneInfoBasePool::SetScaleXY(int32_t id, Vec2 size) {
  return change(find(id, kNoPlace), &CombinePlaneInfo::SetScaleXY, size);
}
bool CombinePlaneInfoBasePool::SetUV(int32_t id, Vec4 uv) {
  return change(find(id, kNoData), &CombinePlaneInfo::SetUV, uv);
}
bool CombinePlaneInfoBasePool::SetRGBA(int32_t id, Vec4 color) {
  return change(find(id, kNoData), &CombinePlaneInfo::SetRGBA, color);
}

// --- Any number

int32_t CombinePlaneInfoFreePool::CreateCombineBase() {
  while (m_dAllData.contains(m_iMaxId)) m_iMaxId = (m_iMaxId + 1) % S_MAX_ID_LIMIT;
  // A map node left by a removed quad is given the new key and put back, which saves an
  // allocation.
  if (!m_vfreeData.empty()) {
    m_vfreeData.back().key() = m_iMaxId;
    m_dAllData.insert(std::move(m_vfreeData.back()));
    m_vfreeData.pop_back();
  }
  // The assignment clears what a reused node still holds. Pointers to map elements survive
  // rehashing, so the list may keep them.
  m_vData.push_back(&(m_dAllData[m_iMaxId] = {}));
  return m_iMaxId;
}

bool CombinePlaneInfoFreePool::RemoveObject(int32_t id) {
  if (const CombinePlaneInfo* info = GetDataById(id)) {
    // The pointer must leave the list before its node is set aside for reuse, or the removed quad
    // would still be listed.
    std::erase(m_vData, info);
    m_vfreeData.push_back(m_dAllData.extract(id));
  }
  return true;
}

CombinePlaneInfo* CombinePlaneInfoFreePool::GetDataById(int32_t id) {
  const auto found = m_dAllData.find(id);
  return found == m_dAllData.end() ? nullptr : &found->second;
}

// --- So many

CombinePlaneInfoLimitPool::CombinePlaneInfoLimitPool(int32_t slots) : m_vData(size_t(slots), kFree) {
  for (int32_t slot = 0; slot < slots; ++slot) m_vWait.push_back(slot);
}

void CombinePlaneInfoLimitPool::place(int32_t id, int32_t slot) {
  m_dAllData[id].slot = slot;
  m_vData[slot] = id;
}

int32_t CombinePlaneInfoLimitPool::CreateCombineBase() {
  if (m_vWaitId.empty()) {
    m_vWaitId.push_back(int32_t(m_dAllData.size()));
    m_dAllData.emplace_back();
  }
  const int32_t id = m_vWaitId.back();
  m_vWaitId.pop_back();
  if (m_vWait.empty()) {
    m_dAllData[id].slot = kWaiting;
    // Places that were left are used again, the last one first. If ids 5, 6 and 7 wait and 5 gets
    // a slot, a new id 8 takes place 0 and is served before 6.
    if (m_vOutWait.empty()) {
      m_vOutWait.push_back(int32_t(m_vOutUse.size()));
      m_vOutUse.push_back(kFree);
    }
    m_vOutUse[m_vOutWait.back()] = id;
    m_vOutWait.pop_back();
  } else {
    place(id, m_vWait.front());
    m_vWait.pop_front();
  }
  return id;
}

bool CombinePlaneInfoLimitPool::RemoveObject(int32_t id) {
  if (!find(id, "找不到对应影ID:的数据")) return false;
  // This marks the id as free and clears its record, so its next user starts from the defaults.
  const int32_t slot = std::exchange(m_dAllData[id], {}).slot;
  m_vWaitId.push_back(id);
  // Who waits no longer: this one, or the first in the row, which gets the slot.
  const auto next = std::ranges::find_if(
      m_vOutUse, [&](int32_t waiting) { return slot == kWaiting ? waiting == id : waiting != kFree; });
  // A waiting id is sure to be found in the row, so reaching the end means that the removed quad
  // had a real slot and nobody wants it.
  if (next == m_vOutUse.end()) {
    m_vData[slot] = kFree;
    m_vWait.push_back(slot);
    return true;
  }
  if (slot != kWaiting) place(*next, slot);
  *next = kFree;
  // The row keeps its length and the place is only marked free, so the indices in m_vOutWait stay
  // valid.
  m_vOutWait.push_back(int32_t(next - m_vOutUse.begin()));
  return true;
}

CombinePlaneInfo* CombinePlaneInfoLimitPool::GetDataById(int32_t id) {
  return size_t(id) < m_dAllData.size() && m_dAllData[id].slot != kFree ? &m_dAllData[id].info : nullptr;
}

CombinePlaneInfo CombinePlaneInfoLimitPool::InSlot(int32_t slot) const {
  return m_vData[slot] == kFree ? CombinePlaneInfo() : m_dAllData[m_vData[slot]].info;
}

}  // namespace client
