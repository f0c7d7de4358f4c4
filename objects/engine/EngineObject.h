// EngineObject: one thing in a camera world that is made of one resource: a model, an effect, a sound, a prop. Others
// know it by its handle, which is never given twice:
//
//   if (auto* effect = ObjectSingleton::Inst()->_GetObject<DynamicObject>(handle, false)) effect->SetPos(target);
//
// Keep the handle, not the object: a deleted one may come back from the cache as somebody else's. Every engine object
// is an ObjectWrapper. Main thread only.
#pragma once

#include <memory>

#include "objects/engine/ObjectBaseInfo.h"
#include "objects/engine/ObjectCallbacks.h"

namespace client {

// How far it is; enter has the steps from one to the next.
enum class ObjectState : uint8_t {
  Wanted,    // its resource isn't asked for yet
  Loading,   // and now it is
  Failed,    // there is none, or nothing can be made of it
  Ready,     // it has what is seen or heard of it
  Sleeping,  // deleted, it waits for the next one of its resource
  Revived,   // as that it has a new handle and record, which its next update puts into effect
  Ended
};

class EngineObject : public LeakTracker, public std::enable_shared_from_this<EngineObject> {
 public:
  // Takes the record.
  EngineObject(uint32_t handle, ObjectBaseInfo* info, eObjectType type, OnCreated notify, std::string name);
  ~EngineObject() override;
  EngineObject(const EngineObject&) = delete;

  // --- What it is

  uint32_t GetObjectHandle() const { return m_uHandle; }
  // Never none; it stays readable as long as the object, and is another one after a revival.
  ObjectBaseInfo* GetObjectBaseInfo() const { return m_ObjectInfo; }
  eObjectType GetObjectType() const { return m_ObjectInfo->m_eObjectType; }
  eResType GetResType() const { return m_ObjectInfo->m_eResType; }
  eWorldType GetWorldType() const { return m_world; }
  bool IsStaticObject() const { return m_ObjectInfo->m_bStatic; }
  bool IsShow() const { return m_ObjectInfo->m_bVisbile && m_ObjectInfo->m_bNeedShow; }
  bool IsNeedShowShadow() const { return m_ObjectInfo->m_bCastShadow && m_ObjectInfo->m_bActive && IsShow(); }
  ObjectState state() const { return m_nObjectState; }
  bool IsInited() const { return m_nObjectState == ObjectState::Ready; }
  bool IsDestroyed() const { return m_nObjectState == ObjectState::Ended; }

  // --- Where it is

  virtual void SetPos(Vec3 pos);
  void SetPosXY(float x, float y) { SetPos({x, y, m_ObjectInfo->m_vPos.z}); }
  void SetPosXZ(float x, float z) { SetPos({x, m_ObjectInfo->m_vPos.y, z}); }
  // Its node stands that much above its position.
  void SetHeightOffset(float h);
  void PositionDirty() { __InnerSetPos(); }

  // --- Who hears of it

  // Once, in the update in which it becomes ready. There is one; another takes its place.
  void AddNotify(OnCreated notify) { m_InitNotify = std::move(notify); }
  void RemoveNotify() { m_InitNotify = nullptr; }
  // Once, when it is deleted, into the cache or for good. Removing none removes all.
  void AddDestroyNotify(client::OnDestroy listener) { m_evtDestroy.add(std::move(listener)); }
  void RemoveDestroyNotify(const client::OnDestroy& listener);
  // Once, when it ends for good.
  void AddRealDestroyNotify(client::OnDestroy listener) { m_evtRealDestroy.add(std::move(listener)); }
  void RemoveRealDestroyNotify(const client::OnDestroy& listener);

  // --- For its factory

  bool NeedAutoUpdate() const { return m_ObjectInfo->m_bAutoUpdate && !IsDestroyed(); }
  virtual bool Update(float fTime, float fDTime) = 0;
  virtual bool LateUpdate(float fTime, float fDTime) { return true; }
  // It leaves the living ones.
  virtual void OnDestroy();
  void Destroy() override;

 protected:
  // The only place where its state changes. Throws for a step that isn't listed there.
  void enter(ObjectState next);
  // Places the node as the record says.
  virtual void __InnerSetPos() = 0;

  ObjectBaseInfo* m_ObjectInfo;
  uint32_t m_uHandle;
  eWorldType m_world;
  eObjectType m_ObjectType;
  float m_fHeightOffset = 0;
  OnCreated m_InitNotify;

 private:
  ObjectState m_nObjectState = ObjectState::Wanted;
  Event<void(EngineObject&)> m_evtDestroy, m_evtRealDestroy;
};

}  // namespace client
