/*
 * Hands out attach requests and takes them back through a pool that keeps at most two. Destroy
 * empties a request before it returns, so Create gives one with default values whether it is new
 * or reused.
 */
#include "objects/displays/DisplayAttachInfo.h"

#include <utility>

#include "objects/displays/DisplayObjectVx.h"

namespace client {

void DisplayPoolData::Destroy() {
  // A second Destroy does nothing until Initialize clears the flag; otherwise two unique_ptrs
  // could own one record. The push may delete this object, so nothing may follow it.
  if (!std::exchange(m_bDestroy, true)) DisplayAttachInfoPool::s_pool().PushToPool(this);
}

DisplayAttachInfo* DisplayAttachInfo::NewEmpty(eBoneName bone, const std::string& name, bool bDisplay, uint32_t rov,
                                               int32_t id) {
  DisplayAttachInfo* info =
      NewEmpty_Engine(bone, bDisplay ? id : DisplayObjectVx::GetFeatureIDByName(name), bDisplay, rov);
  info->strResName = name;
  return info;
}

DisplayAttachInfo* DisplayAttachInfo::NewEmpty_Engine(eBoneName bone, int32_t id, bool bDisplay, uint32_t rov) {
  DisplayAttachInfo* info = DisplayAttachInfoPool::s_pool().Create();
  info->ebone = bone;
  info->uResID = id;
  info->bIsDisplay = bDisplay;
  info->uRov = rov;
  return info;
}

DisplayAttachInfo* DisplayAttachInfo::Clone() const {
  DisplayAttachInfo* copy = DisplayAttachInfoPool::s_pool().Create();
  // Assigns only the request part, so the copy keeps its own pool flag.
  static_cast<AttachRequest&>(*copy) = *this;
  return copy;
}

// The target's bone, id, name and kind are put into a temporary copy first, so the final
// assignment leaves them unchanged.
void DisplayAttachInfo::CloneTo(DisplayAttachInfo& other) const {
  AttachRequest copy = *this;
  copy.ebone = other.ebone;
  copy.uResID = other.uResID;
  copy.strResName = other.strResName;
  copy.bIsDisplay = other.bIsDisplay;
  static_cast<AttachRequest&>(other) = std::move(copy);
}

void DisplayAttachInfo::Destroy() {
  static_cast<AttachRequest&>(*this) = {};
  DisplayPoolData::Destroy();
}

DisplayAttachInfoPool& DisplayAttachInfoPool::s_pool() {
  static DisplayAttachInfoPool pool;
  return pool;
}

DisplayAttachInfo* DisplayAttachInfoPool::Create() {
  if (m_datas.empty()) return new DisplayAttachInfo();
  auto* info = static_cast<DisplayAttachInfo*>(m_datas.back().release());
  m_datas.pop_back();
  info->Initialize();
  return info;
}

void DisplayAttachInfoPool::PushToPool(DisplayPoolData* data) {
  std::unique_ptr<DisplayPoolData> kept(data);
  // When the pool is full, kept still owns the record and deletes it on return.
  if (m_datas.size() < m_maxNum) m_datas.push_back(std::move(kept));
}

}  // namespace client
