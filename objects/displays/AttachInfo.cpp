/*
 * Takes one attachment from its request to a live object on a bone and back again. CreateAttach
 * asks ObjectSingleton for the object and leaves _OnModelLoaded as the callback; until that has
 * run, m_ent is null and the setters mostly just store their values. SetParent then hangs the
 * node, TellCreated reports it once, and Destroy deletes the object and clears m_obj, m_aobj and
 * m_ent together.
 */
#include "objects/displays/AttachInfo.h"

#include <utility>

#include "components/GameObjectOption2D.h"
#include "core/config/GlobalConfig.h"
#include "objects/ObjectSingleton.h"
#include "objects/engine/CreationRecords.h"
#include "objects/engine/GameObjectHelper.h"
#include "objects/flat/AnimationObject2D.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "resources/Resource.h"

namespace client {
namespace {

template <class Option>
Option& addOption(SceneObject& node) {
  auto& option = node.add<Option>();
  option.CatchComponent(node.transform(), true);
  option.Optimize();
  return option;
}

// The option that this kind of game needs.
GameObjectOption& optionOf(SceneObject& node) {
  if (GlobalConfig::Is2DGame()) {
    if (auto* option = node.get<GameObjectOption2D>()) return *option;
    // A plain option goes before the 2D one is added, so the node doesn't carry both. A node that
    // already has the 2D option returned above and isn't caught again.
    destroyNow(node.get<GameObjectOption>());
    return addOption<GameObjectOption2D>(node);
  }
  GameObjectOption* option = node.get<GameObjectOption>();
  if (!option) option = &addOption<GameObjectOption>(node);
  option->SetCloseShadow();
  return *option;
}

}  // namespace

// Size and offsets come from the caller; the request's own fScale and vpos aren't read here.
// bDefaultShow is stored twice, and m_visible is the one that SetAttachVisible changes.
AttachInfo::AttachInfo(const AttachRequest& attInfo, float fSize, const BoneOffsets& offsets)
    : m_bone(attInfo.ebone),
      m_uResId(attInfo.uResID),
      m_strResName(attInfo.strResName),
      m_eObject(attInfo.eObject),
      m_fSize(fSize),
      m_fPlaySpeed(attInfo.fPlaySpeed),
      m_fDeltaScale(attInfo.fScaleDelta),
      m_nROV(attInfo.uRov),
      m_iSortingOrder(attInfo.iSortingOrder),
      m_bShares(attInfo.bShares),
      m_bShow(attInfo.bDefaultShow),
      m_bNeedFlash(attInfo.bNeedFlash),
      m_bNeedRotation(attInfo.bNeedRotation),
      m_bSyncAnimation(attInfo.bSyncAnimation),
      m_bUseAbsSize(attInfo.bFollowAbsoluteSize),
      m_visible(attInfo.bDefaultShow),
      m_offsets(offsets),
      m_onCreated(attInfo.onCreated),
      m_ongobj(attInfo.onGobjCreated),
      m_ongobjData(attInfo.gobjCreatedData) {}

// Stores values only and touches no node. Offsets and visibility reach the copy's node when
// _OnModelLoaded runs, while a copied colour needs UpdateColor.
void AttachInfo::CopyLookTo(AttachInfo& copy) const {
  copy.m_fSize = m_fSize;
  copy.m_offsets = m_offsets;
  copy.m_scale = m_scale;
  copy.m_visible = m_visible;
  copy.m_color = m_color;
}

// Its object

GameObjectOption* AttachInfo::option() const { return m_obj ? m_obj->GetOption() : nullptr; }

void AttachInfo::CreateAttach() {
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  // Set before the attempt and cleared only once the object is held, so either early return leaves
  // it set. NeedCreate then answers false, which stops further attempts, and HasFailed answers
  // true.
  m_bRefused = true;
  ObjectBaseInfo* info = _CreateBaseInfoByResID(m_uResId, eWorldType::eTrueWorld, false, {}, 0, 1);
  if (!info) return;
  info->m_bUseAnimTree = true;
  info->m_nAnimTree = m_treeId;
  info->m_eCulllayer = m_cullLayer;
  info->m_vPos = {};
  info->m_bShield = m_bNeedShield;
  info->m_uROV = m_nROV;
  if (m_eObject != eObjectType::eMaxObjectTypeNums) info->m_eObjectType = m_eObject;

  const uint32_t handle = objects._CreateBaseObject(bind<&AttachInfo::_OnModelLoaded>(this), info);
  m_obj = objects.Share<DynamicObject>(handle, false);
  // Without a share nobody would own the new object, so its handle is given back at once.
  if (!m_obj) return objects._DeleteObject(handle, false, false);
  m_bRefused = false;
  m_aobj = dynamic_cast<AnimationObject*>(m_obj.get());
  // A dynamic_cast of null gives null, so this test also covers an object that isn't animated.
  if (auto* flat = dynamic_cast<AnimationObject2D*>(m_aobj)) flat->setNeedRotation(m_bNeedRotation);
  m_obj->setUpdateScale(m_fPlaySpeed);
}

// With an object, it has failed only if the load did and no node came. Without one, it has failed
// when none will be requested: a resource id of 0 gives true at once.
bool AttachInfo::HasFailed() const { return m_obj ? !m_ent && m_obj->IsLoadFailed() : !NeedCreate(); }

void AttachInfo::_OnModelLoaded(EngineObject& obj, uint32_t uExr, const Value& uExrObj) {
  // A second call finds m_ent set and changes nothing; after Destroy, m_obj is null.
  if (m_ent || !m_obj || !m_obj->GetObject()) return;
  m_ent = m_obj->GetObject();
  GameObjectOption& option = optionOf(*m_ent);
  m_obj->SetOption(option);
  if (m_iSortingOrder != 0) m_obj->SetSortingOrder(m_iSortingOrder);

  // Stays inactive while it waits for its bone. SetAttachShow activates it, but only after
  // SetAttached(true).
  m_ent->setActive(false);
  SetPositionOffset(m_offsets.position);
  SetRotationOffset(m_offsets.rotation);
  // m_bVisibleUpdated stays false here, so the next SetAttachVisible gets through even with the
  // same value and brings in what ShowMeanwhile has set.
  m_obj->SetVisible(m_visible);
  m_bJustLoaded = true;
}

void AttachInfo::SetParent(Transform* tf, float fAbsScale) {
  if (!m_ent) return;
  // Keeping the local pose makes the offsets given at loading count from the bone.
  m_ent->transform().setParent(tf, Transform::Keep::Local);
  if (tf) UpdateAbsScale(Vec3(fAbsScale));
}

void AttachInfo::TellCreated() {
  if (!std::exchange(m_bJustLoaded, false)) return;
  if (m_obj) m_onCreated(m_obj->GetObjectHandle());
  if (m_ent) m_ongobj(*m_ent, m_ongobjData);  // the first may have taken it off
}

void AttachInfo::Destroy() {
  if (m_obj && !m_obj->IsDestroyed()) {
    m_obj->RemoveNotify();
    // Needs the option of m_obj, so it comes before the deletion. It also forgets m_color.
    if (m_color) ResetColor();  // the next one to use the object gets it as it was
    ObjectSingleton::Inst()->_DeleteObject(m_obj->GetObjectHandle(), false, true);
  }
  // Cleared even if the object was destroyed elsewhere. The resource id stays, so NeedCreate can
  // answer true again.
  m_obj = nullptr;
  m_aobj = nullptr;
  m_ent = nullptr;
  m_isAttach = m_bVisibleUpdated = false;
}

// Whether it is seen

void AttachInfo::SetAttachVisible(bool boo) {
  if (m_bVisibleUpdated && boo == m_visible) return;
  m_visible = boo;
  if (!option()) return;
  m_obj->SetVisible(GetVisiable());
  m_bVisibleUpdated = true;
}

void AttachInfo::ShowMeanwhile(std::optional<bool> boo) {
  m_shownMeanwhile = boo;
  // m_visible itself doesn't change, so without this SetAttachVisible would return early. With
  // m_visible true and boo false the object is hidden; none shows it again.
  m_bVisibleUpdated = false;
  UpdateAttachVisible();
}

// Applies boo itself, not GetVisiable(), so a value from ShowMeanwhile doesn't count here.
void AttachInfo::SetAttachVisible_Force(bool boo) {
  if (m_bVisibleUpdated && boo == m_visible) return;
  m_visible = boo;
  if (option())
    option()->setVisible(boo);
  else if (m_ent)
    GameObjectHelper::SetVisible(*m_ent, boo);
  else
    return;
  m_bVisibleUpdated = true;
}

void AttachInfo::SetAttachShow(bool boo) {
  if (!option() || !m_isAttach) return;  // it would show where it waits for its bone
  if (boo && m_ent) m_ent->setActive(true);
  m_obj->SetNeedShow(boo);
}

void AttachInfo::SetAttachShield(bool boo) {
  m_bNeedShield = boo;
  if (m_obj && !m_obj->IsDestroyed()) m_obj->SetShield(boo);
}

void AttachInfo::SetWorldType(eWorldType eWorld) {
  if (m_obj && !m_obj->IsDestroyed()) m_obj->SetWorldType(eWorld);
}

// Its colour

void AttachInfo::SetColor(Vec3 color) {
  m_color = color;
  UpdateColor();
}

void AttachInfo::ResetColor() {
  m_color.reset();
  if (option()) option()->ReSetAllColor();
}

void AttachInfo::UpdateColor() {
  if (m_color && option()) option()->SetColorV3(m_color->r, m_color->g, m_color->b);
}

// Its animation

void AttachInfo::SetAnimationTree() {
  if (m_aobj && m_treeId != 0) m_aobj->SetAnimationTree(m_treeId);
}

// How it sits on the bone

void AttachInfo::SetPositionOffset(Vec3 v) {
  m_offsets.position = v;
  // m_ent is set only while m_obj is, so one test covers both.
  if (m_ent) m_obj->SetShake(v);  // that stays, whoever places the object anew
}
void AttachInfo::SetScaleOffset(Vec3 v) {
  m_scale = v;
  if (m_ent) m_ent->transform().setLocalScale(v);
}
void AttachInfo::SetRotationOffset(Vec3 v) {
  m_offsets.rotation = v;
  if (m_ent) m_ent->transform().setLocalEuler(v);
}

void AttachInfo::UpdateAbsScale(Vec3 absScale) {
  m_vAbsScale = absScale;
  // Multiplies the scale that the node has now: 1.5 with an absScale of 2 becomes 3. A scale from
  // SetScaleOffset is left alone.
  if (m_bUseAbsSize && m_ent && !m_scale) m_ent->transform().setLocalScale(m_ent->transform().localScale() * absScale);
}

// Turns a fixed margin into a local scale. With absSize 2, m_fDeltaScale 0.5, and absolute scale
// and m_fSize both 1, it is 2.5 / 2 = 1.25; at absSize 4 it is 4.5 / 4 = 1.125, and the margin is
// still 0.5. A zero in absSize would divide by zero, so the old scale stays.
void AttachScaleOffsetInfo::UpdateAbsSize(Vec3 absSize) {
  if (!m_ent || absSize.x == 0 || absSize.y == 0 || absSize.z == 0) return;
  m_ent->transform().setLocalScale((absSize + m_fDeltaScale) * (m_vAbsScale / absSize) * m_fSize);
}

}  // namespace client
