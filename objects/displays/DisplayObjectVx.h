// DisplayObjectVx: a display: a character, monster, mount or any other figure as the game sees it. It is built from a
// row of the display table around one main object. ObjectSingleton makes, updates and ends displays; everybody else
// keeps a handle and looks it up each time.
//
//   DisplayObjectVx* hero = ObjectSingleton::Inst()->GetDisplayObject(handle);
//   hero->motion().Go({12, 0, 30}, 6, 0.2f);
//   hero->animation().FastPassEvent(attack, {}, onEnd, 0);
//   hero->look().SetGray(true);
//
// What it can do is sorted by concern; the operations that kinds of displays do differently are here. It stays hidden
// until its model and all that hangs on it are there. Main thread only.
#pragma once

#include <array>
#include <memory>

#include "core/frame/ConditionBase.h"
#include "objects/displays/DisplayAnimation.h"
#include "objects/displays/DisplayAttachments.h"
#include "objects/displays/DisplayEquipment.h"
#include "objects/displays/DisplayLook.h"
#include "objects/displays/DisplayMotion.h"
#include "objects/displays/DisplayVisibility.h"
#include "objects/engine/ObjectCallbacks.h"
#include "objects/features/Feature.h"
#include "render/CameraFrustumCuller.h"

namespace platform {
template <class T>
class ClassOf;
class Transform;
}  // namespace platform

namespace client {

class AnimationObject;
class AttachInfo;
class DisplayObjectInfo;
class EngineObject;
class ObjectBaseInfo;

class DisplayObjectVx : public LeakTracker, public std::enable_shared_from_this<DisplayObjectVx> {
 public:
  ~DisplayObjectVx() override;

  // --- What it can do

  DisplayMotion& motion() { return m_motion; }
  DisplayAnimation& animation() { return m_animation; }
  DisplayVisibility& visibility() { return m_visibility; }
  DisplayAttachments& attachments() { return m_attachments; }
  DisplayLook& look() { return m_look; }
  DisplayEquipment& equipment() { return m_equipment; }
  const DisplayMotion& motion() const { return m_motion; }
  const DisplayVisibility& visibility() const { return m_visibility; }

  // Its feature of that class, made when there is none.
  template <class T>
  T& feature() {
    if (!m_arrFeatures[T::kSlot]) install(T::kSlot, std::make_unique<T>(*this));
    return static_cast<T&>(*m_arrFeatures[T::kSlot]);
  }
  // None when it has none.
  template <class T>
  T* findFeature() const {
    return static_cast<T*>(m_arrFeatures[T::kSlot].get());
  }
  Feature* GetFeature(eFeatureType efea) const { return m_arrFeatures.at(size_t(efea)).get(); }
  void RemoveFeature(eFeatureType efea);

  // --- What it is

  uint32_t GetDisplayHandle() const { return m_uDisplayHandle; }
  int32_t GetDisplayID() const { return m_DisplayID; }
  DISPLAYCONFIG& DisplayConfig() const { return *m_display; }
  // Gives it the model of another row; false when there is no such row. What was attached to it stays.
  bool ChangeDisplayID(int32_t uDisplayID);
  // The resource of that name in the feature table; 0, and logged, when there is none.
  static int32_t GetFeatureIDByName(const std::string& strname);

  // The main object, its record, its node and the node's option; each may be none.
  DynamicObject* _GetInnerObject() const { return m_object.get(); }
  AnimationObject* GetAnimationObject() const { return m_animObj; }
  ObjectBaseInfo* objectInfo() const;
  SceneObject* node() const;
  GameObjectOption* option() const;
  // Of the main object; 0 without one.
  uint32_t GetObjectHandle() const { return m_uEntityHandle; }
  uint32_t GetEntityHandle() const { return m_uEntityHandle; }

  // The main object has its model.
  bool IsInited() const;
  // And has said so.
  bool IsCreated() const { return m_objCreated; }
  // It appears once all of these hold.
  ConditionBase& conditions() { return m_condition; }
  bool NeedWaitAnim() const { return m_bNeedWaitAnim; }

  // It is the player's own; a copy of that isn't.
  bool GetMVP() const;
  // False while its equipment is being merged; nothing is attached meanwhile.
  bool GetMergeOver() const { return m_bMergeOver; }
  void SetMergeOver(bool over) { m_bMergeOver = over; }
  bool m_bBindDisplay = false;     // it hangs on another display, and doesn't count as one of the crowd
  bool IsAttachEffectLOD = false;  // the effects in its model get simpler with the quality level
  bool m_dirty = false;            // its model's materials were changed for good, so nobody else may use it again

  // --- Who hears of it

  void AddCreatedCallBack(OnInitedDisplayObject callback) { m_onCreated.add(std::move(callback)); }
  void RemoveCreatedCallBack(const OnInitedDisplayObject& callback) { m_onCreated.remove(callback); }
  const Event<void(DisplayObjectVx&, int32_t, const Value&)>& GetOnCreated() const { return m_onCreated; }
  // Each one once.
  void AddDestoryNotify(OnDestroyDisplayObject notify);
  void RemoveDestoryNotify(const OnDestroyDisplayObject& notify) { m_onDestoryed.remove(notify); }

  // --- What kinds of displays do differently

  virtual void PlayAnim(int32_t animID, float fCrossTime, bool bImp, float fOffset);
  // On the ground.
  virtual void SetPos(float x, float y);
  // In a straight line; the height isn't used.
  virtual void MoveTo(Vec3 vPos, float fSpeed);
  // Its size in units of the world, for balls.
  virtual void SetAbsoluteSize(float x, float y, float z) { m_motion.m_vAbsSize = {x, y, z}; }
  virtual void SetAbsoluteSizeTo(float x, float y, float z, float fTime) {}
  virtual Vec3 GetAbsoluteScale() const { return {1, 1, 1}; }
  virtual eIntersection IsInFrustum() const { return eIntersection::None; }
  virtual void SetCastOutline(bool value, const Color& col1, const Color& col2, float size);
  // Gets off the display of that handle.
  virtual bool DetachFrom(uint32_t u);
  // Gives the model the material of that part of a suit; ePart_end for a suit of one piece.
  virtual void ChangeDisplayMaterial(const std::string& resName, eBoneName bone) {}
  // Lets that part of its suit flash.
  virtual void SetEquipmentFlash(eBoneName bone) {}
  // Makes a new display of the same row like this one.
  virtual void CloneSelf(DisplayObjectVx& clone, bool isTrueWorld);
  // The record to make that one from; false without one.
  bool CloneObjBaseInfo(ObjectBaseInfo* objInfo) const;

  // --- For its features

  virtual SceneObject* _GetBoneObject(eBoneName bone) const;
  virtual SceneObject* _GetAttachObject(eBoneName bone) const { return DisplayObjectVx::_GetBoneObject(bone); }
  virtual Transform* _GetAttachTransform(Transform* rootTransform) const { return rootTransform; }
  virtual void OnObjectAttached(AttachInfo& attInfo) {}
  virtual void OnObjectDettached(AttachInfo& attInfo) {}
  virtual void OnDisplayAttached(DisplayObjectVx& child, const DisplayObjectInfo& info) {}
  virtual void OnDisplayDettached(DisplayObjectVx& child) {}
  virtual void OnEquipmentChanged(SceneObject* equip, int32_t idx) {}

  // --- For the object manager

  // Each frame, before and after the engine objects; false without a model.
  virtual bool Update(float fTime, float fDTime);
  bool LateUpdate(float fTime, float fDTime);
  // Effects have moved it meanwhile: what lies on the ground below it or floats beside it follows.
  void PrepareRender();
  // It was deleted: it vanishes now, and is destroyed when there is time and bDelayDestroy is false.
  void WillDestroy();
  bool bWillDestroy() const { return m_WillDestroy; }
  bool bDelayDestroy = false;  // it still takes its equipment off
  void Destroy() override;

  // Scripts reach by reflection what their bridge has no function for.
  static void describe(ClassOf<DisplayObjectVx>& c);

 protected:
  // Takes the record over. The constructor of the subclass calls Build.
  DisplayObjectVx(uint32_t handle, ObjectBaseInfo* object1Info, OnMoveEnd moveend, OnInitedDisplayObject initedNotify,
                  OnDestroyDisplayObject destroyNotify);
  void Build(ObjectBaseInfo* object1Info);
  // Makes the features that this kind of display always has, unless they are there; again for each new model.
  virtual void _InitFeatures() = 0;

 private:
  void install(eFeatureType slot, std::unique_ptr<Feature> feature);
  void eachFeature(auto call);
  void createMainObject(ObjectBaseInfo* info);
  void createFeatures();
  void deleteMainObject();
  void undress(float fTime, float fDTime);
  void _OnObjectCreated(EngineObject& obj, uint32_t uExr, const Value& uExrObj);
  void _OnMoveEnd(Vec3 vEndPos, int32_t useID, const Value& userData);

  const uint32_t m_uDisplayHandle;
  int32_t m_DisplayID;
  std::shared_ptr<DISPLAYCONFIG> m_display;
  std::shared_ptr<DynamicObject> m_object;
  AnimationObject* m_animObj = nullptr;
  uint32_t m_uEntityHandle = 0;
  bool m_objCreated = false, m_WillDestroy = false, m_bDestroyed = false;
  bool m_bMergeOver = true;
  const bool m_bNeedWaitAnim;

  ConditionBase m_condition;
  std::array<std::unique_ptr<Feature>, eFeatureType::eFT_Max> m_arrFeatures;

  const int32_t m_userID;
  const Value m_userData;
  Event<void(DisplayObjectVx&, int32_t, const Value&)> m_onCreated;
  Event<void(DisplayObjectVx&)> m_onDestoryed;
  OnMoveEnd m_onMoveEnd;

  DisplayMotion m_motion{*this};
  DisplayAnimation m_animation{*this};
  DisplayVisibility m_visibility{*this};
  DisplayAttachments m_attachments{*this};
  DisplayLook m_look{*this};
  DisplayEquipment m_equipment{*this};
};

}  // namespace client
