// ObjectWrapper: the engine object with its node. It asks for its resource, waits for its turn to be instantiated, and
// tells its owner; deleted, it may sleep in its factory's cache and be revived for the next one.
//
//   object.SetPos({10, 0, 20});            // at any time: what is set while it loads counts once it is there
//   object.SetVecColor(1, 0, 0);
//   if (SceneObject* head = object.GetBone(eBoneName::eHead)) ...
//
// Its life is in ObjectWrapper.cpp, place and bones in ObjectWrapperPlace.cpp, its look in ObjectWrapperLook.cpp.
#pragma once

#include <array>
#include <optional>
#include <utility>

#include "components/picking/PickResult.h"
#include "objects/engine/BoneOffsets.h"
#include "objects/engine/EngineObject.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"

namespace platform {
class Renderer;
class Shader;
}  // namespace platform

namespace client {

class GameObjectOption;
class Resource;
class UseEventData;
using ResourcePtr = std::shared_ptr<Resource>;

class ObjectWrapper : public EngineObject {
 public:
  ObjectWrapper(uint32_t handle, OnCreated notify, eObjectType type, ObjectBaseInfo* info);

  // --- How far it is

  // Nothing is to be waited for: its resource is missing or damaged. It may still come, and is shown then.
  bool IsLoadFailed() const;
  float GetProcess() const { return m_fObjectInitProcess; }  // 0 to 1
  // Its node and the option on it; none until it is instantiated.
  SceneObject* GetObject() const { return m_Object.get(); }
  GameObjectOption* GetOption() const;
  void SetOption(GameObjectOption& option);                     // after the node has got another
  const std::string& GetName() const { return m_strOrigName; }  // of its resource, once it is instantiated
  int32_t GetResID() const { return m_nResID; }                 // once that is asked for
  const ResourcePtr& GetRes() const { return m_res; }
  // An important one begins to load at once, however many others do in this frame.
  bool ImportObjectWrapper() const { return m_ImportObjectWrapper; }
  void SetImportObjectWrapper(bool important);
  // Shows that loaded model until its own is there.
  void UseDefaultResource(const ResourcePtr& res);

  // --- Place, turn and size. Angles are degrees.

  Vec3 GetPos() const { return m_ObjectInfo->m_vPos; }
  void GetPosValue(Vec3& v) const { v = GetPos(); }
  Vec3 GetWorldPos();
  void GetWorldPosValue(Vec3& v) { v = GetWorldPos(); }
  bool UpdateHeight(float y) {
    SetPos({GetPos().x, y, GetPos().z});
    return true;
  }
  // Its node stands that far beside its place, within its parent, while something shakes it.
  Vec3 GetShake() const { return m_vShake; }
  void SetShake(Vec3 offset);
  // A story shows it elsewhere: its node stands there, within its parent, until it is let go. It goes on unseen with
  // what it is told.
  struct Pose {
    Vec3 position, turn;
  };
  void Lead(const Pose& pose);
  void LetGo();
  // None unless it is led.
  const std::optional<Pose>& LedPose() const { return m_led; }
  Vec3 nodeTurn() const { return m_led ? m_led->turn : GetVecRotate(); }
  // The node is as large as the product of these two.
  Vec3 GetScale() const { return m_ObjectInfo->m_vScale; }
  void SetScale(Vec3 scale);
  void SetScaleXYZ(float x, float y, float z) { SetScale({x, y, z}); }
  Vec3 GetLogicSize() const { return m_vLogicSize; }
  void SetLogicSize(Vec3 size);
  void SetLogicSizeXYZ(float x, float y, float z) { SetLogicSize({x, y, z}); }
  float GetRotate() const { return m_ObjectInfo->m_vRotate.y; }  // the yaw
  virtual void SetRot(float yaw);
  Vec3 GetVecRotate() const { return m_ObjectInfo->m_vRotate; }
  void SetEuler(float x, float y, float z);
  // Turns it towards a point of the map.
  virtual void SetDirection(float x, float y, float z);
  // A yaw, and its own, as the map sees them; its own as a direction.
  float UpdateAngle(float yaw) const;
  float GetYDirection() const { return UpdateAngle(GetRotate()); }
  Vec3 GetDirectionXYZ() const;

  // --- World and layers

  void SetWorldType(eWorldType world);
  bool IsCopyObject() const { return m_ObjectInfo->m_worldType != eWorldType::eTrueWorld; }
  void SetLayer(eLayerDefine layer) { m_ObjectInfo->m_elayer = layer; }
  void SetCullLayer(eCullLayerDefine layer);
  void SetSortingOrder(int32_t order);

  // --- Whether it is seen: when it is active, shown by its owner, visible by the system, and not shielded, and so is
  // what it hangs on; and while its category isn't hidden

  bool IsActive() const { return m_ObjectInfo->m_bActive; }
  void SetActive(bool active);
  bool IsNeedShow() const { return m_ObjectInfo->m_bNeedShow; }
  virtual void SetNeedShow(bool show) { setShown(m_ObjectInfo->m_bNeedShow, show); }
  bool IsVisible() const { return m_ObjectInfo->m_bVisbile; }
  virtual void SetVisible(bool visible) { setShown(m_ObjectInfo->m_bVisbile, visible); }
  bool IsShield() const { return m_ObjectInfo->m_bShield; }
  void SetShield(bool shield) { setShown(m_ObjectInfo->m_bShield, shield); }
  bool IsCarrierHidden() const { return m_bCarrierHidden; }
  void SetCarrierHidden(bool hidden) { setShown(m_bCarrierHidden, hidden); }
  bool IsCategoryHidden() const { return m_bCategoryHidden; }
  void SetCategoryHidden(bool hidden) {
    if (std::exchange(m_bCategoryHidden, hidden) != hidden) _Show();
  }
  // Whether RenderObjectVisiableMask hides it now. Ask once a frame: a limit counts who asks, unless it wouldn't be
  // seen anyway or hangs on another.
  bool AskCategory();
  void UpdateShowState() { _Show(); }
  // Its first renderer is switched on.
  bool IsShowing() const;
  // Its category, see RenderObjectVisiableMask; 0 without a node.
  uint32_t ROVMask() const;
  void setROVMask(uint32_t mask);
  // Inactive for a random time between these milliseconds.
  void SetDelay(float min, float max);

  // --- Its look

  // Its colour is the first times the red of the second.
  void SetVecColor(float r, float g, float b);
  void SetVecColorScale(float r, float g, float b, float a);
  void UseDefaultColorScale();
  Vec4 GetColorScale() const { return m_ObjectInfo->m_vColorScale; }
  void ResetColor();
  // Both colour and alpha once more, after its materials were changed.
  void UpdateColor();
  void ForceSetAlpha(float alpha);
  bool GetCastShadow() const { return m_ObjectInfo->m_bCastShadow; }
  void SetCastShadow(bool cast) { m_ObjectInfo->m_bCastShadow = cast; }
  virtual void SetXRayColor(uint32_t color) {}  // of 2D objects
  // These need its node, and do nothing before.
  void SetFlashLevel(float level);
  bool GetCastGray() const;
  void SetCastGray(bool gray);
  bool GetCastDistortion() const;
  void SetCastDistortion(bool distortion);
  void SetCastOutline(bool on, const Color& color1, const Color& color2, float width);
  bool SetMaterialProperty(std::string_view node, std::string_view property, float x, float y, float z, float w);
  int32_t GetVertexNum() const;
  int32_t GetFaceNum() const;

  // --- Bones. Numbers that are no bone have no node.

  using Bones = std::array<Ref<SceneObject>, eBoneName::eBoneCount>;
  SceneObject* GetBone(int32_t bone) const {
    return uint32_t(bone) < m_arrBone.size() ? m_arrBone[bone].get() : nullptr;
  }
  const Bones& GetBoneMap() const { return m_arrBone; }
  // Its node, made below `parent` if the model has none. None until the object has a node.
  SceneObject* AddBone(eBoneName bone, Transform* parent, const BoneOffsets& offsets = {});
  // Another node, or none, stands for it from now on.
  void SetBone(eBoneName bone, SceneObject* node) { m_arrBone.at(size_t(bone)) = node; }
  // Forgets the node and leaves it alone.
  void RemoveBone(eBoneName bone);
  // In the world or within its parent; false when it has no node. The second makes one, and answers as the map sees it.
  bool GetBonePos(eBoneName bone, bool world, Vec3& pos) const;
  bool GetModelWorldBonePos(eBoneName bone, bool world, Vec3& pos);

  // --- Picking

  bool GetPick() const { return m_ObjectInfo->m_bCanPick; }
  void SetPick(bool pick) { m_ObjectInfo->m_bCanPick = pick; }
  virtual void SetCollider(bool need) { m_ObjectInfo->m_bNeedCollider = need; }
  void SetColliderSize(Vec3 center, Vec3 size);
  virtual bool Ray(const platform::Ray& ray) const { return false; }
  const PickResultPtr& GetPickResult() const { return m_oPickResult; }
  int32_t PickWeight() const { return m_oPickResult->_PickWeight; }
  void setPickWeight(int32_t weight) { m_oPickResult->_PickWeight = weight; }
  const Value& PickResultObj() const { return m_oPickResult->_oCustom; }
  void setPickResultObj(Value custom) { m_oPickResult->_oCustom = std::move(custom); }
  bool m_bDeepPick = false;

  // --- Playing

  // How fast an effect runs.
  float UpdateScale() const { return m_fUpdateScale; }
  virtual void setUpdateScale(float scale);
  // For animated objects; true when the object took the request, else it stays the caller's.
  virtual bool PassEvent(UseEventData* request) { return false; }
  virtual bool PassFullEvent(int32_t treeId, UseEventData* request) { return false; }

  // --- For its factory and the manager

  // False while it sleeps or waits for its turn.
  bool Update(float fTime, float fDTime) override;
  virtual void SetDeepSleep();
  // Its node hasn't ended with somebody else's, and lacks nothing that a new one would have.
  bool CanRevive() const;
  // Takes the record.
  virtual void Revive(uint32_t handle, ObjectBaseInfo* info, OnCreated notify);
  // Puts that into effect, as its next update would.
  void InitReadyObject();
  void Destroy() override;
  // Each frame: so many may begin to load again, and so many be instantiated.
  static void ResetInitNum();
  // Takes one of the second.
  static bool CanInst();

 protected:
  // --- Becoming ready

  virtual void requestResource();
  // Subclasses that want to be called with the resource, in place of a look at it each frame, set this before.
  Delegate<void(const ResourcePtr&)> m_onResourceLoaded;
  // Calls the next four in their order.
  virtual void ResourceLoaded(const ResourcePtr& res);
  // False when nothing can be made of it.
  virtual bool _GetGameObjectByRes(const ResourcePtr& res);
  virtual void _SyncBone() {}
  virtual void _UpdateObjectInfo(const ResourcePtr& res);
  virtual void OnInited();
  // After a revival this takes the place of the three before OnInited.
  virtual void _ReSetResInfo(const ResourcePtr& res);

  // --- Steps of reviving and ending

  virtual void SetReviveHandle(uint32_t handle);
  virtual void RealRevive() {}
  void SetReviveMatProperty();
  virtual void UpdateCollider();
  virtual void _DestroyInnerObject();

  // --- From the record to the node

  // None unless it is ready.
  Transform* readyTransform() const { return IsInited() && m_Object ? &m_Object->transform() : nullptr; }
  void __InnerSetPos() override;
  Vec3 nodePosition() const { return (m_led ? m_led->position : GetPos() + Vec3(0, m_fHeightOffset, 0)) + m_vShake; }
  virtual void __InnerSetScale();
  virtual void __InnerSetRot();
  virtual void __InnerSetEuler();
  virtual void _SetActive() = 0;
  virtual void _SetSleep() = 0;
  virtual void _Show();
  virtual void _SetColor();
  void _SetShader();
  void _SetAlpha();
  // For the node and those below it, but not for bones.
  virtual void ChangeOutlineShaderWithoutBouns(SceneObject& node, bool on, const Color& color1, const Color& color2,
                                               float width);

  float m_fObjectInitProcess = 0;
  bool m_ImportObjectWrapper = false;
  ResourcePtr m_res;
  int32_t m_nResID = 0;
  std::string m_strOrigName;
  Ref<SceneObject> m_Object;
  Ref<GameObjectOption> m_goo;
  Bones m_arrBone;
  bool m_bHasBones = false;
  Vec3 m_vLogicSize{1, 1, 1}, m_vShake;
  std::optional<Pose> m_led;
  float m_fUpdateScale = 1;
  bool m_bUpdateScaleChanged = true;  // and not yet put into effect
  bool m_bCarrierHidden = false, m_bCategoryHidden = false;
  bool m_bAdmitted = false;  // its category has counted it, in this frame or the last

 private:
  bool CanInited() const;
  void UpdateDelay();
  void releaseResource();
  void applyRecord();
  void removeDefaultModel();
  void setShown(bool& flag, bool value);
  void colorChanged();
  void setOutline(SceneObject& node, bool on, const Color& color1, const Color& color2, float width);
  void restoreLook();

  static int32_t s_nFrameObjectInitNums, s_nFrameObjectInstan;  // what is left of this frame's shares

  PickResultPtr m_oPickResult = std::make_shared<PickResult>();
  Ref<SceneObject> m_DefaultObject;
  ResourcePtr m_defaultRes;  // which made it
  bool m_needDelay = false;
  float m_delay = 0, m_delayMax = 0;
  // What its owner has changed, and the next one must not find.
  std::vector<std::pair<Ref<Renderer>, Ref<Shader>>> m_vObjectShaderId;  // before the outline
  std::vector<std::pair<Ref<Renderer>, int32_t>> m_vOrigSortingOrder;
  bool m_bColored = false;
};

}  // namespace client
