#include "objects/engine/EngineObject.h"

#include <utility>

namespace client {

EngineObject::EngineObject(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify, std::string name)
    : LeakTracker(std::move(name)),
      m_ObjectInfo(info),
      m_uHandle(handle),
      m_world(info->m_worldType),
      m_ObjectType(type),
      m_InitNotify(std::move(notify)) {}

EngineObject::~EngineObject() { ObjectBaseInfo::GiveBack(m_ObjectInfo); }

void EngineObject::SetPos(Vec3 pos) {
  m_ObjectInfo->m_vPos = pos;
  __InnerSetPos();
}

void EngineObject::SetHeightOffset(float h) {
  m_fHeightOffset = h;
  __InnerSetPos();
}

static void removeOrClear(Event<void(EngineObject&)>& listeners, const OnDestroy& listener) {
  if (listener)
    listeners.remove(listener);
  else
    listeners.clear();
}
void EngineObject::RemoveDestroyNotify(const client::OnDestroy& listener) { removeOrClear(m_evtDestroy, listener); }
void EngineObject::RemoveRealDestroyNotify(const client::OnDestroy& listener) {
  removeOrClear(m_evtRealDestroy, listener);
}

void EngineObject::OnDestroy() { std::exchange(m_evtDestroy, {})(*this); }

void EngineObject::Destroy() {
  m_bDestroyed = true;
  m_InitNotify = nullptr;
  m_evtDestroy.clear();
  std::exchange(m_evtRealDestroy, {})(*this);
  m_ObjectInfo->Destroy();
}

}  // namespace client
