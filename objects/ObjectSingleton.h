// ObjectSingleton: the manager of all displays (figures), empty displays (anchors) and engine objects (one instantiated
// resource each). Everybody else holds their handles, and asks again each time:
//
//   ObjectSingleton& objects = *ObjectSingleton::Inst();
//   const uint32_t hero = objects.CreateDisplayObject(request, 0, {}, onReady, {}, onArrived);
//   if (DisplayObjectVx* display = objects.GetDisplayObject(hero)) ...
//   objects.DeleteDisplayObject(hero);
//
// 0 is no handle. A handle that stands for nothing finds none and deletes nothing; but that of a deleted display or
// anchor is soon given again. Which pools, tables, resources and factories there are stands in
// manager/Registrations.cpp.
//
// Main thread only.
#pragma once

#include <memory>
#include <vector>

#include "core/frame/Singleton.h"
#include "objects/manager/DisplayDestroyQueue.h"
#include "objects/manager/EngineObjectRegistry.h"
#include "objects/manager/HandleTable.h"
#include "objects/manager/ObjectPicking.h"
#include "objects/manager/ShieldPolicy.h"

namespace client {

class DisplayObjectInfo;
class EmptyDisplayObject;
class EquipData;

class ObjectSingleton : public SingletonOf<ObjectSingleton> {
 public:
  using Displays = HandleTable<DisplayObjectVx, 2048>;

  ObjectSingleton();
  ~ObjectSingleton() override;

  // --- Displays. When its row or resource is missing, with a log line, the handle stands for none, until it is deleted.
  // It is 0 when all are taken.

  // Takes the request.
  uint32_t CreateDisplayObject(DisplayObjectInfo* createinfo, int32_t useID, const Value& userData,
                               const OnInitedDisplayObject& okcallback, const OnDestroyDisplayObject& destoryCallBack,
                               const OnMoveEnd& moveEnd);
  // One to be hung on another. The request stays the caller's.
  uint32_t CreateDisplayObjectToEquip(const DisplayObjectInfo& createinfo, const OnInitedDisplayObject& okcallback,
                                      const OnDestroyDisplayObject& destoryCallBack, const OnMoveEnd& moveEnd);
  // The handle is free at once; the display ends in this or a later frame.
  void DeleteDisplayObject(uint32_t uHandle);
  DisplayObjectVx* GetDisplayObject(uint32_t uHandle) const { return m_displays.Get(uHandle); }
  const Displays& displays() const { return m_displays; }
  const Displays::Slots& GetAllDisplayObject() const { return m_displays.All(); }
  // The lowest handle of a display of that row; 2048 when there is none.
  uint32_t LookUpObjectWithDisplayId(int32_t displayId) const;

  // A display like that one, for a role.
  uint32_t CloneCutSceneObject(uint32_t uTempHandle, bool isTrueWorld, const OnInitedDisplayObject& okcallback);
  // Such a copy goes to the cutscene's own world unless that plays in the main one, and ends with the next call.
  void AddCopyForCutScene(uint32_t uHandle, bool isTrueWorld);
  void DeleteCopyForCutScene();

  // The suits that displays take their parts from.
  EquipData& EquipCache();

  // --- Anchors

  uint32_t CreateEmptyDisplayObject(eWorldType world, Vec3 vPos, Vec3 vDir, float fSize);
  EmptyDisplayObject* GetEmptyDisplayObject(uint32_t uHandle) const { return m_emptyDisplays.Get(uHandle); }
  void DeleteEmptyDisplayObject(uint32_t uHandle);

  // --- Engine objects; `bStatic` as in their records

  // Takes the record; see CreationRecords.h. 0 for none, and when no factory makes such an object.
  uint32_t _CreateBaseObject(const OnCreated& notify, ObjectBaseInfo* info) { return m_objects.Create(notify, info); }
  ObjectWrapper* _GetObject(uint32_t uHandle, bool bStatic) const { return m_objects.Find(uHandle, bStatic); }
  // None also when it is of another class.
  template <class T>
  T* _GetObject(uint32_t uHandle, bool bStatic) const {
    return dynamic_cast<T*>(_GetObject(uHandle, bStatic));
  }
  // For its owner, which must let go when it deletes it.
  template <class T>
  std::shared_ptr<T> Share(uint32_t uHandle, bool bStatic) const {
    T* object = _GetObject<T>(uHandle, bStatic);
    return object ? std::static_pointer_cast<T>(object->shared_from_this()) : nullptr;
  }
  // With `bCache` it may sleep for the next one. While the objects are updated it stays until the frame's destroy
  // phase, and ends for good.
  void _DeleteObject(uint32_t uHandle, bool bStatic, bool bCache) { m_objects.Delete(uHandle, bStatic, bCache); }
  const EngineObjectRegistry::Map& _GetObjectMap(bool bStatic) const { return m_objects.Objects(bStatic); }

  // For its own type, or for another one.
  void AddObjectFactory(std::unique_ptr<ObjectFactory> ef);
  void AddObjectFactory(eObjectType eType, std::unique_ptr<ObjectFactory> ef) {
    m_objects.AddFactory(eType, std::move(ef));
  }
  ObjectFactory* GetObjectFactory(eObjectType eType) const { return m_objects.Factory(eType); }
  void RemoveObjectFactory(eObjectType eType) { m_objects.RemoveFactory(eType); }

  // --- Crowds, picking and the camera

  ShieldPolicy& shield() { return m_shield; }
  static inline bool s_bUseShieldStrategy = true, s_bAutoUnshield = true;
  static inline bool sForceShowShadowWhenShield = true;  // a shielded display leaves its blob on the ground
  ObjectPicking& picking() { return m_picking; }

  // --- News for all

  // Displays, or engine objects, are to be placed anew: on another map, or at another scale.
  void DisplayObjectPosDirty();
  void OnMapScaleChange();
  // Where shadows fall, with the floor's height in w, and whether there are any in the main world.
  void ApplyShadowSetting(Vec4 dir, bool trueWorldShadow);
  // Everything is being ended.
  static inline bool m_bgameExit = false;

  // --- Counts

  int32_t GetStaticObjectsNums() const { return int32_t(_GetObjectMap(true).size()); }
  int32_t GetDynamicObjectsNums() const { return int32_t(_GetObjectMap(false).size()); }
  int32_t GetObjectsNum() const { return GetStaticObjectsNums() + GetDynamicObjectsNums(); }
  int32_t ObjectCacheNums() const { return m_objects.CacheCount(); }
  int32_t DisplayObjectVxNums() const { return m_displays.Count(); }
  int32_t EmptyDisplayNums() const { return m_emptyDisplays.Count(); }
  int32_t ShieldCount() const { return m_shield.ShieldCount(); }
  int32_t DestroyQueueNums() const { return m_destroyQueue.Count(); }

  void InitSingleton() override;
  void UnInitSingleton() override;
  bool IsNeedCleanup() override { return false; }
  void SingletonUpdate(float fTime, float fDTime) override;
  void UpdateForDestroy(float fTime, float fDTime) override;
  void PrepareRender() override;
  void OnRestTime(float fRestTime) override;
  void OnEngineQualityLevelChange(int32_t uNewLevel) override;
  void OnEngineInitedAndProLoadResLoaded() override;
  void FocusSingleton(bool hasFocus) override;
  void OnLowMemoryCallback() override { m_objects.ReleaseCaches(); }
  static void describe(ClassOf<ObjectSingleton>& c);

 private:
  uint32_t issueHandle();
  DisplayObjectVx* addDisplay(ObjectBaseInfo* info, const OnInitedDisplayObject& ready,
                              const OnDestroyDisplayObject& destroyed, const OnMoveEnd& moveEnd);
  void DeleteAllObject();

  EngineObjectRegistry m_objects;
  Displays m_displays;
  HandleTable<EmptyDisplayObject, 128> m_emptyDisplays;
  DisplayDestroyQueue m_destroyQueue;
  ShieldPolicy m_shield;
  ObjectPicking m_picking;
  std::unique_ptr<EquipData> m_equipCache;
  std::vector<std::weak_ptr<DisplayObjectVx>> m_CopyForCutScene;
  std::bitset<2048> m_maskedOut;  // by handle: its category hides it in this frame
};

}  // namespace client
