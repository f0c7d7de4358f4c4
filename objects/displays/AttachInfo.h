// AttachInfo: one object on a bone of a display, from the request until it is taken off. The display's AttachFeature
// leads it through its life:
//
//   requested (NeedCreate) -> CreateAttach: loading -> loaded (IsNeedAttach) -> SetParent: attached -> Destroy
#pragma once

#include <memory>
#include <optional>

#include "core/LeakTracker.h"
#include "objects/displays/DisplayAttachInfo.h"
#include "objects/tables/DISPLAYCONFIG.h"

namespace platform {
class Transform;
}

namespace client {

class AnimationObject;
class DynamicObject;
class EngineObject;
class GameObjectOption;

class AttachInfo : public LeakTracker {
 public:
  AttachInfo(const AttachRequest& attInfo, float fSize, const BoneOffsets& offsets);

  // --- What was asked for

  eBoneName m_bone;
  int32_t m_uResId;
  std::string m_strResName;
  eObjectType m_eObject;
  float m_fSize, m_fPlaySpeed;
  Vec3 m_fDeltaScale;
  uint32_t m_nROV;
  int32_t m_iSortingOrder;
  bool m_bShares, m_bShow, m_bNeedFlash, m_bNeedRotation, m_bSyncAnimation, m_bUseAbsSize;

  // How it sits and looks, for one that was asked for just now.
  void CopyLookTo(AttachInfo& copy) const;

  // --- What its carrier gives it

  eCullLayerDefine m_cullLayer = eCullLayerDefine::eCL_Default;
  int32_t m_treeId = 0;
  bool m_bNeedShield = false;

  // --- Its object; none until it is requested, and no node until that is loaded

  std::shared_ptr<DynamicObject> m_obj;
  AnimationObject* m_aobj = nullptr;  // the same, when it is animated
  Ref<SceneObject> m_ent;
  GameObjectOption* option() const;
  bool m_bNeedDettach = false;  // the object went away: the carrier takes the record off

  virtual bool NeedCreate() const { return !m_obj && m_uResId != 0 && !m_bRefused; }
  virtual void CreateAttach();
  // Its object will never come, so nobody should wait for it.
  bool HasFailed() const;
  bool IsNeedAttach() const { return m_ent && !m_isAttach; }
  bool IsAttached() const { return m_isAttach; }
  void SetAttached(bool val) { m_isAttach = val; }
  // None takes it off.
  void SetParent(Transform* tf, float fAbsScale);
  // The first time it hangs: whoever asked for it may change it or take it off again.
  void TellCreated();
  // Deletes the object.
  void Destroy() override;

  // --- Whether it is seen

  virtual void SetAttachVisible(bool boo);
  // On its renderers, whatever else the object was told.
  void SetAttachVisible_Force(bool boo);
  void UpdateAttachVisible() { SetAttachVisible(m_visible); }
  // A story shows or hides it, whatever it is told; none ends that.
  void ShowMeanwhile(std::optional<bool> boo);
  bool GetVisiable() const { return m_shownMeanwhile.value_or(m_visible); }
  void SetAttachShow(bool boo);
  void SetAttachShield(bool boo);
  virtual void SetWorldType(eWorldType eWorld);

  // --- Its colour, which is its own until one is set

  void SetColor(Vec3 color);
  void ResetColor();
  // Puts it on the object again.
  void UpdateColor();

  // --- Its animation

  void SetAttachSyn(bool boo) { m_bSyncAnimation = boo; }
  void SetAttachAnimTree(int32_t treeID) { m_treeId = treeID != 0 ? treeID : m_treeId; }
  void SetAnimationTree();

  // --- How it sits on the bone

  void SetPositionOffset(Vec3 v);
  void SetScaleOffset(Vec3 v);
  Vec3 GetScaleOnBone() const { return m_scale.value_or(Vec3(m_fSize)); }
  void SetRotationOffset(Vec3 v);
  void UpdateAbsScale(Vec3 absScale);
  virtual void UpdateAbsSize(Vec3 vAbsSize) {}

 protected:
  void _OnModelLoaded(EngineObject& obj, uint32_t uExr, const Value& uExrObj);

  Vec3 m_vAbsScale;
  bool m_visible;
  bool m_bJustLoaded = false;  // it has never hung on its bone

 private:
  std::optional<bool> m_shownMeanwhile;
  std::optional<Vec3> m_color, m_scale;
  BoneOffsets m_offsets;
  OnObjectCreated m_onCreated;
  OnGameObjectCreated m_ongobj;
  Value m_ongobjData;
  bool m_isAttach = false, m_bVisibleUpdated = false, m_bRefused = false;
};

// Stays larger than its carrier by a fixed amount while that grows and shrinks, like a shield around a ball.
class AttachScaleOffsetInfo final : public AttachInfo {
 public:
  using AttachInfo::AttachInfo;
  void UpdateAbsSize(Vec3 absSize) override;
};

}  // namespace client
