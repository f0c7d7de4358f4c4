/*
 * Keeps the state, position and listeners of an engine object, and holds its record until the
 * destructor gives it back. Positions go into the record first, and __InnerSetPos then brings the
 * node after them. OnDestroy tells of a deletion, Destroy of the final end.
 */
#include "objects/engine/EngineObject.h"

#include <algorithm>
#include <utility>

#include "platform/base/error.h"
#include "platform/base/number.h"

namespace client {

EngineObject::EngineObject(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify, std::string name)
    : LeakTracker(std::move(name)),
      m_ObjectInfo(info),
      m_uHandle(handle),
      m_world(info->m_worldType),
      m_ObjectType(type),
      m_InitNotify(std::move(notify)) {}

EngineObject::~EngineObject() { ObjectBaseInfo::GiveBack(m_ObjectInfo); }

void EngineObject::enter(ObjectState next) {
  using enum ObjectState;
  // Failed leads only to Ended, and a revived object has to become Ready before it can sleep
  // again.
  static constexpr std::pair<ObjectState, ObjectState> kSteps[] = {
      {Wanted, Loading}, {Loading, Ready}, {Loading, Failed}, {Ready, Sleeping}, {Sleeping, Revived}, {Revived, Ready}};
  // Ended may follow each state but itself, so ending twice throws.
  const bool allowed = next == Ended || std::ranges::find(kSteps, std::pair(m_nObjectState, next)) != std::end(kSteps);
  if (!allowed || IsDestroyed())
    throw Error(name() + " can't go from the state " + toText(int32_t(m_nObjectState)) + " to " +
                toText(int32_t(next)));
  m_nObjectState = next;
}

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

// The list is emptied before the calls, so a listener added by one of them isn't called in this
// round.
void EngineObject::OnDestroy() { std::exchange(m_evtDestroy, {})(*this); }

void EngineObject::Destroy() {
  m_InitNotify = nullptr;
  // These are dropped unheard; OnDestroy has to run first if they are to know.
  m_evtDestroy.clear();
  std::exchange(m_evtRealDestroy, {})(*this);
  m_ObjectInfo->Destroy();
}

}  // namespace client
