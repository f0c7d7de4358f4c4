/*
 * Works out from several independent switches whether a display is drawn, and passes the answer on
 * to its parts and riders. Some switches are kept here and some on the main object; a setter
 * changes one, tells the shield policy where the crowd is concerned, and runs takeAlong, which
 * hides or shows what hangs on the display. World and layer travel down to the riders in the same
 * way. The policy hears that a display leaves while the old state still stands, since count judges
 * by that state. While a story has the display, the setters for visibility, importance, world and
 * layer also note in m_told what is to hold once it is given back.
 */
#include "objects/displays/DisplayVisibility.h"

#include "components/GameObjectOption.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/features/AttachFeature.h"
#include "objects/features/PhysicsFeature.h"
#include "objects/features/ShadowFeature.h"
#include "objects/features/VPFeature.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {
namespace {

void eachPart(const DisplayObjectVx& display, auto call) {
  if (const auto* attach = display.findFeature<AttachFeature>()) attach->ForeachObject(call);
}
void eachRider(const DisplayObjectVx& display, auto call) {
  if (const auto* attach = display.findFeature<AttachFeature>()) attach->ForeachRider(call);
}

std::shared_ptr<DisplayObjectVx> carrierOf(const DisplayObjectVx& display) {
  const auto* attach = display.findFeature<AttachFeature>();
  return attach ? attach->GetCarrier() : nullptr;
}

ShieldPolicy& policy() { return ObjectSingleton::Inst()->shield(); }

}  // namespace

// Its switches

void DisplayVisibility::SetShow(bool bShow) {
  // An effect that holds the switch gets the new value as the one to return to; the display itself
  // still changes at once.
  if (const std::shared_ptr<bool> later = m_shownLater.lock()) *later = bShow;
  show(bShow);
  // The last word counts: a rider can be shown on a mount that nothing but its own switch hides.
  const auto carrier = bShow ? carrierOf(m_display) : nullptr;
  const DynamicObject* mount = carrier ? carrier->_GetInnerObject() : nullptr;
  // Each test rules out another reason for the mount to be unseen, so only its own show switch can
  // be left. The rider is then drawn alone, until a later takeAlong of the mount sets his flag
  // again.
  if (mount && mount->IsVisible() && !mount->IsShield() && !mount->IsCarrierHidden() && !mount->IsCategoryHidden())
    SetCarrierHidden(false);
}

std::shared_ptr<bool> DisplayVisibility::ShowMeanwhile(bool bShow) {
  // Only a weak pointer is kept, so the remembered value lives as long as some effect holds the
  // answer. The first effect stores the switch as it is now; a second one that overlaps it shares
  // that value and doesn't take the first one's temporary state for the real one. Nothing here
  // puts the switch back: the holder has to do that from the value.
  std::shared_ptr<bool> later = m_shownLater.lock();
  if (!later) m_shownLater = later = std::make_shared<bool>(IsNeedShow());
  show(bShow);
  return later;
}

bool DisplayVisibility::IsToBeShown() const {
  const std::shared_ptr<bool> later = m_shownLater.lock();
  return later ? *later : IsNeedShow();
}

void DisplayVisibility::show(bool bShow) {
  DynamicObject* object = m_display._GetInnerObject();
  if (!object) return;
  // Has to come before SetNeedShow, as it compares the old switch with the new one. An object that
  // isn't visible has no place in the crowd, so its switch changes nothing there.
  if (object->IsVisible() && object->IsNeedShow() != bShow) count(bShow);
  object->SetNeedShow(bShow);
  eachPart(m_display, [&](AttachInfo& part) { part.SetAttachShow(bShow); });
  takeAlong();
  if (auto* points = m_display.findFeature<VPFeature>()) points->SetShow(bShow);
  if (auto* shadow = m_display.findFeature<ShadowFeature>()) shadow->SetShow(bShow && !m_display.look().IsShadowOff());
}

void DisplayVisibility::SetVisible(bool bVisible) {
  // Noted here and not in makeVisible, so that an appearance by itself during a story isn't taken
  // for a script's word.
  if (m_told) m_told->visible = bVisible;
  makeVisible(bVisible);
}

void DisplayVisibility::makeVisible(bool bVisible) {
  DynamicObject* object = m_display._GetInnerObject();
  if (!object) return;
  if (!bVisible) m_appeared = true;  // it won't by itself
  // Compares with the visible flag still in the record, so it has to run before SetVisible.
  ShieldStrategySetVisible(bVisible);
  object->SetVisible(bVisible);
  takeAlong();
}

bool DisplayVisibility::IsToBeVisible() const {
  const DynamicObject* object = m_display._GetInnerObject();
  return object && (object->IsVisible() || !m_appeared);
}

// A rider whose flag changes runs takeAlong himself, so the state reaches the riders of riders;
// where the flag stays the same it stops. Without a main object the display counts as hidden.
void DisplayVisibility::takeAlong() {
  const bool hidden = !GetDisPlayVisible();
  eachPart(m_display, [&](AttachInfo& part) {
    if (part.m_obj) part.m_obj->SetCarrierHidden(hidden);
  });
  // What was attached while it wasn't seen appears with it.
  if (const auto* attach = m_display.findFeature<AttachFeature>(); attach && !hidden) attach->showPartsWithIt();
  eachRider(m_display, [&](DisplayObjectVx& rider) { rider.visibility().SetCarrierHidden(hidden); });
  m_display.look().SwitchHeadLight();
  if (auto* shadow = m_display.findFeature<ShadowFeature>()) shadow->PlaceBlob();
}

void DisplayVisibility::SetCarrierHidden(bool hidden) {
  DynamicObject* object = m_display._GetInnerObject();
  if (!object || object->IsCarrierHidden() == hidden) return;
  object->SetCarrierHidden(hidden);
  takeAlong();
}

void DisplayVisibility::SetCategoryHidden(bool hidden) {
  DynamicObject* object = m_display._GetInnerObject();
  if (!object) return;
  if (hidden) count(false);  // whom nobody can see takes no place in the crowd; his node may have known it first
  if (object->IsCategoryHidden() == hidden) return;
  object->SetCategoryHidden(hidden);
  // After hiding, IsVisibleAndShow is false, so this lets only a display join whose category is
  // seen again.
  if (IsVisibleAndShow()) count(true);
  takeAlong();
}

bool DisplayVisibility::IsShow() const {
  const auto carrier = carrierOf(m_display);
  // The carrier's switch is overruled while the carrier-hidden flag is off, which is how SetShow
  // leaves a rider who was shown on a hidden mount.
  return IsNeedShow() &&
         (!carrier || carrier->visibility().IsShow() || !m_display._GetInnerObject()->IsCarrierHidden());
}
bool DisplayVisibility::IsNeedShow() const {
  const ObjectBaseInfo* info = m_display.objectInfo();
  return info && info->m_bNeedShow;
}
bool DisplayVisibility::IsVisibleAndShow() const {
  // IsNeedShow is false without a record, so it has to stand first to guard what is dereferenced
  // after it. IsDisplayReallyShow leans on the same order.
  return IsNeedShow() && m_display.objectInfo()->m_bVisbile && !m_display._GetInnerObject()->IsCategoryHidden();
}
bool DisplayVisibility::IsDisplayReallyShow(bool ignore_mbVisible) const {
  return (ignore_mbVisible ? IsNeedShow() : IsVisibleAndShow()) && !m_display.objectInfo()->m_bShield &&
         !m_display._GetInnerObject()->IsCarrierHidden();
}
bool DisplayVisibility::IsShowing() const {
  const DynamicObject* object = m_display._GetInnerObject();
  return object && object->IsShowing();
}

void DisplayVisibility::ResetVisibleCondition() {
  // Cleared before the recheck, so that an Appear that follows from it takes effect.
  m_appeared = false;
  m_display.conditions().ReCheck();
}
void DisplayVisibility::Appear() {
  if (!std::exchange(m_appeared, true)) makeVisible(true);
}

// The crowd

bool DisplayVisibility::inPolicy() const {
  return m_world == eWorldType::eTrueWorld && !m_display.m_bBindDisplay && IsVisibleAndShow();
}

void DisplayVisibility::count(bool joins) {
  // A deleted display has left, and its handle may be another one's.
  if (m_world != eWorldType::eTrueWorld || m_display.m_bBindDisplay || m_display.bWillDestroy()) return;
  // Leaving is told whatever the category, since SetCategoryHidden may report it when the node has
  // the flag already; joining needs a category that is seen.
  if (!joins)
    policy().CheckUnShield(m_display.GetDisplayHandle(), m_display, true);
  else if (!m_display._GetInnerObject()->IsCategoryHidden())
    policy().CheckShield(m_display.GetDisplayHandle(), m_display, true);
}

void DisplayVisibility::ShieldStrategySetVisible(bool bVisible) {
  if (IsNeedShow() && m_display.objectInfo()->m_bVisbile != bVisible) count(bVisible);
}

void DisplayVisibility::SetBound(bool bound) {
  if (m_display.m_bBindDisplay == bound) return;
  // count ignores a bound display, so leaving is told before the flag is set, and joining after it
  // is cleared. Getting on also lifts a shield of the policy, while one set by a script stays.
  count(false);
  m_display.m_bBindDisplay = bound;
  if (IsShieldedForCrowd()) shield(false, true);
  if (inPolicy()) count(true);
}

bool DisplayVisibility::bShield() const {
  const auto carrier = carrierOf(m_display);
  return m_bShield || (carrier && carrier->visibility().bShield());
}

void DisplayVisibility::SetShield(bool bShield) {
  // A script's new word replaces the shield that was kept for the return to the main world.
  m_shieldedAtHome = false;
  shield(bShield, false);
  policy().OnSetShield(m_display.GetDisplayHandle());
}

void DisplayVisibility::SetShieldForCrowd(bool bShield) {
  if (bShield != m_bShield && !IsShieldedByScript()) shield(bShield, true);
}

// forCrowd says whose shield it is and means something only while the shield is on. takeAlong
// comes last, as it works from the shield just set.
void DisplayVisibility::shield(bool bShield, bool forCrowd) {
  m_bShield = bShield;
  m_shieldedForCrowd = forCrowd;
  if (DynamicObject* object = m_display._GetInnerObject()) object->SetShield(bShield);
  if (auto* shadow = m_display.findFeature<ShadowFeature>(); shadow && ObjectSingleton::sForceShowShadowWhenShield)
    shadow->ApplySetting();
  eachPart(m_display, [&](AttachInfo& part) { part.SetAttachShield(bShield); });
  takeAlong();
}

void DisplayVisibility::ForceUnShield() { policy().ForceUnShield(&m_display); }

void DisplayVisibility::setImportantDisplayObject(bool value) {
  if (m_told) m_told->important = value;
  // The new value is in place before the policy is asked, and setting the same value again asks
  // nothing.
  if (std::exchange(m_ImportantedObject, value) != value && inPolicy()) {
    if (value)
      policy().CheckUnShield(m_display.GetDisplayHandle(), m_display, false);
    else
      policy().CheckShield(m_display.GetDisplayHandle(), m_display, false);
  }
  if (DynamicObject* object = m_display._GetInnerObject()) object->SetImportObjectWrapper(value);
  SetImprotRenderObjectChild();
}

void DisplayVisibility::SetImprotRenderObjectChild() {
  DynamicObject* object = m_display._GetInnerObject();
  if (!object || !object->IsInited()) return;
  // Reaches only the direct children of the bones; empty slots and children without an option are
  // passed over.
  for (const Ref<SceneObject>& bone : object->GetBoneMap())
    if (bone)
      for (Transform* child : bone->transform().children())
        if (auto* option = child->object().get<GameObjectOption>()) option->_bImportRenderObject = m_ImportantedObject;
}

// Cameras

void DisplayVisibility::setWorldType(eWorldType value) {
  // A layer noted for the old world doesn't hold in the new one.
  if (m_told && std::exchange(m_told->world, value) != value) m_told->layer.reset();
  if (value != m_world) {
    m_layer.reset();
    // Told while m_world is still the old one, as count ignores displays outside the main world.
    count(false);
    // Only the main world has a crowd, and those who are hidden there are seen elsewhere.
    if (m_bShield && m_world == eWorldType::eTrueWorld &&
        (m_shieldedForCrowd || ObjectSingleton::s_bUseShieldStrategy)) {
      // Read before shield clears it. Example: a script's shield is on when the display goes to a
      // photo stage, so m_shieldedAtHome becomes true and m_bShield false; on the way back
      // shield(true, false) restores it. A shield of the policy leaves it false, and count lets
      // the policy decide again.
      m_shieldedAtHome = IsShieldedByScript();
      shield(false, true);
    }
    // The heights of a photo stage don't count on the map.
    if (auto* physics = m_display.findFeature<PhysicsFeature>();
        physics && value == eWorldType::eTrueWorld && m_world != eWorldType::eCutSceneWorld)
      physics->setPosDirty(true);
    m_world = value;
    if (!m_display.m_bBindDisplay) SetCarrierHidden(false);  // a photo stage had let go of him
    if (m_world == eWorldType::eTrueWorld && std::exchange(m_shieldedAtHome, false)) shield(true, false);
    if (IsVisibleAndShow()) count(true);
  }
  DynamicObject* object = m_display._GetInnerObject();
  if (object && object->GetWorldType() != value) object->SetWorldType(value);
  eachPart(m_display, [&](AttachInfo& part) {
    part.SetWorldType(value);
    if (part.m_ent) part.m_ent->setLayerOfAll(layer());
  });
  // Riders change world before applyLayer, because layer() takes the carrier's layer only when
  // both are in the same world.
  eachRider(m_display, [&](DisplayObjectVx& rider) { rider.visibility().setWorldType(value); });
  applyLayer();
  if (m_display.findFeature<ShadowFeature>()) m_display.look().ApplyShadowSetting();
}

void DisplayVisibility::SetLayer(eCullLayerDefine eLayer) {
  if (m_told) m_told->layer = eLayer;
  m_layer.reset();
  // A layer equal to the world's isn't kept as its own, so the display can go on following its
  // carrier.
  if (eLayer != CullLayerDefine::World2Layer(m_world)) m_layer = eLayer;
  applyLayer();
}
void DisplayVisibility::FollowLayer(std::optional<eCullLayerDefine> carriers) {
  m_carriersLayer = carriers;
  applyLayer();
}
eCullLayerDefine DisplayVisibility::layer() const {
  if (m_layer) return *m_layer;
  // A story may have the rider in its world, and not his mount.
  const auto carrier = carrierOf(m_display);
  const bool isWithIt = carrier && carrier->visibility().worldType() == m_world;
  return m_carriersLayer && isWithIt ? *m_carriersLayer : CullLayerDefine::World2Layer(m_world);
}
void DisplayVisibility::applyLayer() {
  if (DynamicObject* object = m_display._GetInnerObject()) object->SetCullLayer(layer());
  eachRider(m_display, [&](DisplayObjectVx& rider) { rider.visibility().FollowLayer(layer()); });
}

void DisplayVisibility::Lend(eWorldType world) {
  if (m_told) return;  // already: scenes may overlap
  // Taken before anything changes, but stored in m_told only at the end: the calls between are the
  // story's own and mustn't be noted as words of scripts. A display still waiting for its
  // conditions is noted as visible.
  const Told told{IsToBeVisible(), m_ImportantedObject, m_world, m_layer};
  SetVisible(true);
  setImportantDisplayObject(true);  // no crowd takes its place
  if (world == eWorldType::eCutSceneWorld) TakeToCutSceneWorld();
  m_told = told;
}

void DisplayVisibility::TakeBack(bool waits) {
  if (!m_told) return;
  // Emptied first, so that the setters below don't note their values again.
  const Told told = *std::exchange(m_told, std::nullopt);
  // With `waits`, SetVisible(false) sets m_appeared, which would keep the display from appearing;
  // ResetVisibleCondition therefore has to follow and clear it.
  SetVisible(told.visible && !waits);
  if (told.visible && waits) ResetVisibleCondition();
  setImportantDisplayObject(told.important);
  // World before layer, because a change of world drops the display's own layer.
  setWorldType(told.world);
  if (told.layer) SetLayer(*told.layer);
}

void DisplayVisibility::TakeToCutSceneWorld() {
  setWorldType(eWorldType::eCutSceneWorld);
  SetLayer(eCullLayerDefine::eCL_CutSceneWorld);
}

void DisplayVisibility::SetSortingOrder(int32_t order) {
  // Tests whether an order is stored, not its value: 0 is an order like others.
  if (m_orderOnFoot)
    m_orderOnFoot = order;
  else if (DynamicObject* object = m_display._GetInnerObject())
    object->SetSortingOrder(order);
}
int32_t DisplayVisibility::sortingOrder() const {
  if (const auto carrier = carrierOf(m_display)) return carrier->visibility().sortingOrder();
  const DynamicObject* object = m_display._GetInnerObject();
  return object ? object->GetObjectBaseInfo()->m_nSortingOrder : 0;
}
void DisplayVisibility::SortWithCarrier(bool rides) {
  DynamicObject* object = m_display._GetInnerObject();
  // Getting on or off twice changes nothing. Example: with order 5, getting on stores 5 and sets
  // the record to 0; SetSortingOrder(7) meanwhile changes only the stored one; getting off writes
  // 7 back.
  if (!object || rides == m_orderOnFoot.has_value()) return;
  int32_t& order = object->GetObjectBaseInfo()->m_nSortingOrder;
  if (rides)
    m_orderOnFoot = std::exchange(order, 0);
  else
    order = *std::exchange(m_orderOnFoot, std::nullopt);
}

bool DisplayVisibility::IsRoot() const { return m_display.option() && m_display.option()->IsRoot(); }
void DisplayVisibility::setIsRoot(bool root) {
  if (GameObjectOption* option = m_display.option()) option->setIsRoot(root);
}
uint32_t DisplayVisibility::ROVMask() const { return m_display.option() ? m_display.option()->op()._ROVMask : 0; }

// Picking

void DisplayVisibility::SetCanPick(bool bPick) {
  if (DynamicObject* object = m_display._GetInnerObject()) object->SetPick(bPick);
}

PickResult* DisplayVisibility::IsPick(const Ray& ray) {
  const auto* physics = m_display.findFeature<PhysicsFeature>();
  return physics ? physics->IsPick(ray) : nullptr;
}

Value DisplayVisibility::PickResultObj() const {
  const auto* physics = m_display.findFeature<PhysicsFeature>();
  return physics ? physics->PickResultObj() : Value();
}
void DisplayVisibility::setPickResultObj(const Value& custom) {
  // Without the feature the value is dropped, not kept for later; the same goes for setPickWeight.
  if (auto* physics = m_display.findFeature<PhysicsFeature>()) physics->setPickResultObj(custom);
}

int32_t DisplayVisibility::PickWeight() const {
  const auto* physics = m_display.findFeature<PhysicsFeature>();
  return physics ? physics->PickWeight() : 0;
}
void DisplayVisibility::setPickWeight(int32_t weight) {
  if (auto* physics = m_display.findFeature<PhysicsFeature>()) physics->setPickWeight(weight);
}

void DisplayVisibility::SetNeedCollider(bool bCollider) {
  // Turning the collider off doesn't make a feature just for that.
  if (bCollider || m_display.findFeature<PhysicsFeature>()) m_display.feature<PhysicsFeature>().SetCollider(bCollider);
}

void DisplayVisibility::EnablePhysicsFeature(bool bEnable) {
  // Asking for the feature is what makes it, so the answer isn't used.
  if (bEnable)
    m_display.feature<PhysicsFeature>();
  else
    m_display.RemoveFeature(PhysicsFeature::kSlot);
}

}  // namespace client
