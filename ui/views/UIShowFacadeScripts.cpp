// What scripts see of UIShowFacade, with the small operations that only they call.
#include "components/picking/Collider2DQuick.h"
#include "core/Classes.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/events/UICamera.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIRoot.h"
#include "ui/tweens/TweenKinds.h"
#include "ui/views/AutoFit.h"
#include "ui/views/PrefabBinder.h"
#include "ui/views/UIPanelTweenExpand.h"
#include "ui/views/UIResFacade.h"
#include "ui/views/UIShowFacade.h"
#include "ui/views/UIUtilsFacade.h"

namespace client {

namespace {

using F = UIShowFacade;

F& show() { return F::inst(); }

// The calls about tweens go through here, so a script that comes too early, before the root is
// taken, gets this error instead of a null pointer.
UIPanelTweenExpand& furniture() {
  if (!show().panelTween) throw NullReference("the interface has no root yet");
  return *show().panelTween;
}

// Never the root; the same but for the component id 0.
SceneObject* boundObject(int32_t findId, int32_t componentId) {
  const PrefabBinder* binder = UIResFacade::GetBinderByFindId(findId);
  return binder ? binder->GetGameObj(componentId, true) : nullptr;
}
SceneObject* rootOrBound(int32_t findId, int32_t componentId) {
  return componentId == 0 ? UIResFacade::GetObjByFindId(findId) : boundObject(findId, componentId);
}

void moveToLayer(SceneObject* object, int32_t layer, bool resetPos) {
  // The empty direction asks for the layer itself. An unknown layer throws, but just when there is
  // an object to move.
  if (object) UIUtilsFacade::SetTransformParent(object->transform(), show().GetLayerDirectionTran(layer, ""), resetPos);
}

void setActive(const Ref<SceneObject>& object, bool active) {
  // The objects of the root are null until it is taken, so an early call does nothing.
  if (object) object->setActive(active);
}

// Views

void OpenView(int32_t uid, int32_t findId, int32_t layerType, int32_t positionType, float posX, float posY,
              bool isLocalPos, bool isShowMask, const std::string& aniDir, bool mIsSelfTween, bool mIsCloseCamera,
              bool mIsInitActive, bool mIsSetActiveClose, bool mIsDefaultUITween, float maskAlpha,
              int32_t noTweenDirIndex, int32_t eventLayerCallId, bool isExistGuide) {
  // The settings are filled by position, so this order has to match the fields of ViewSettings.
  // Many neighbours have the same type, and a swap of two would still compile.
  show().OpenView(uid, findId,
                  {layerType, positionType, posX, posY, isLocalPos, isShowMask, aniDir, mIsSelfTween, mIsCloseCamera,
                   mIsInitActive, mIsSetActiveClose, mIsDefaultUITween, maskAlpha, noTweenDirIndex},
                  eventLayerCallId, isExistGuide);
}

template <class Restack>
void withChild(int32_t parentFindid, int32_t childFindid, Restack restack) {
  // The parent must have been opened as a view, while for the child an instance is enough. When
  // either is missing nothing is restacked.
  UIToSceneComponent* view = show().GetView(parentFindid);
  SceneObject* child = UIResFacade::GetObjByFindId(childFindid);
  if (view && view->obj && child) return restack(*view, *child);
  logError("The depths of " + toText(childFindid) + " in the view " + toText(parentFindid) +
           " can't be set: one of them doesn't exist");
}
void SetChildDepth(int32_t parentFindid, int32_t childFindid) {
  // Through PutOnTop, so that the layer is stacked anew if the child's panels reach into those of
  // another view.
  withChild(parentFindid, childFindid, [](auto& view, SceneObject& child) { show().PutOnTop(view, child); });
}
void SetChildDepthByOffset(int32_t parentFindid, int32_t childFindid, int32_t depthOffset) {
  // Goes to the record directly, without the keepApart that PutOnTop adds.
  withChild(parentFindid, childFindid,
            [=](auto& view, SceneObject& child) { view.SetChildDepthByOffset(child, depthOffset); });
}

UIPanel* rootPanel(int32_t findId) {
  const SceneObject* root = UIResFacade::GetObjByFindId(findId);
  return root ? root->get<UIPanel>() : nullptr;
}
int32_t GetObjRootPanelDepth(int32_t fatherId) {
  const UIPanel* panel = rootPanel(fatherId);
  return panel ? panel->depth() : 0;
}

void ChangeDepthValue(int32_t parentFindid, int32_t childFindid, int32_t value) {
  const PrefabBinder* binder = UIResFacade::GetBinderByFindId(parentFindid);
  // Below 1, childFindid means the root's own panel; from 1 on it is a component id in the
  // parent's binder, not a find id.
  UIPanel* panel = childFindid < 1 ? rootPanel(parentFindid)
                   : binder        ? as<UIPanel>(binder->GetComponent(childFindid, true))
                                   : nullptr;
  // For an opened view the record makes the change, and it is called even when no panel was found.
  // An instance that never was opened has no record, so its panel is moved directly: 10 with a
  // value of 5 becomes 15.
  if (UIToSceneComponent* view = show().GetView(parentFindid))
    view->ChangeDepthValue(panel, value);
  else if (panel)
    panel->setDepth(panel->depth() + value);
}

int32_t GetUIParentId(int32_t fatherId, int32_t componentId, bool containself) {
  const SceneObject* object = UIResFacade::GetObjByFindIdAndComponentID(fatherId, componentId);
  // 0 means that the object doesn't exist, -1 from GetUIParentIdByObj that it lies in no view.
  return object ? show().GetUIParentIdByObj(*object, containself) : 0;
}

// Objects on layers

void SetParentTran(int32_t fatherId, int32_t componentId, int32_t layerType, const std::string& aniDir, bool addPanel,
                   bool adjustPos, int32_t depth) {
  // A component id of 0 finds nothing here: the root of an instance isn't moved this way.
  SceneObject* object = boundObject(fatherId, componentId);
  if (!object) return;
  Transform& parent = show().GetLayerDirectionTran(layerType, aniDir);
  // The panel goes on the whole layer, even when aniDir names one of its nodes. For other layers
  // depth isn't used.
  if (addPanel && layerType == F::DefaultUI) show().GetLayer(layerType)->object().findOrAdd<UIPanel>().setDepth(depth);
  // Read before the move. With adjustPos the same numbers are set again below the new parent, so
  // an object at (100, 0) lies at (100, 0) from there, wherever that is on the screen.
  const Vec3 before = object->transform().localPosition();
  UIUtilsFacade::SetTransformParent(object->transform(), parent, false);
  if (adjustPos) object->transform().setLocalPosition(before);
  if (!addPanel || !object->active()) return;
  // Off and on again, so that its components are disabled and enabled once below the new parent.
  // One that was off has left above and stays off.
  object->setActive(false);
  object->setActive(true);
}

void SetHideLayerEnable(bool enable) {
  Transform* pool = show().GetLayer(F::HidePool);
  if (!pool) return;
  // Moved away before it is switched on, so that what lies in the pool doesn't show up on the
  // screen.
  if (enable) pool->setLocalPosition({5000, 5000, 0});
  pool->object().setActive(enable);
}

void SetBoxColliderThrough(int32_t fatherId, int32_t componentId, bool isThrough) {
  const SceneObject* object = rootOrBound(fatherId, componentId);
  if (!object) return;
  // The two are set independently, as an object may have either of them, both or none.
  if (auto* fitted = object->get<AutoBoxCollider>()) fitted->setIsThrough(isThrough);
  if (auto* box = object->get<BoxCollider2DQuick>()) box->isThrough = isThrough;
}

void SetFullScreenColliderMask(int32_t fatherId, int32_t componentId, bool isShowMask) {
  const SceneObject* object = rootOrBound(fatherId, componentId);
  if (auto* fitted = object ? object->get<AutoBoxCollider>() : nullptr) fitted->SetBg(isShowMask);
}

void fadeScreen(float seconds, float from, float to) {
  // Begin gets the end value; the start is set afterwards, so the fade begins at the given alpha,
  // whatever the screen had before.
  if (SceneObject* screen = show().screenTween.get()) TweenAlpha::Begin(*screen, seconds, to).from = from;
}

void SetUICameraLocalPosition(float x, float y, float z) {
  if (const Camera* camera = UICamera::mainCamera()) camera->transform().setLocalPosition({x, y, z});
}

// The names under which scripts read the layers; describe goes through the table. A new layer
// needs an entry here as well as in kLayers. The pointers stay valid because the constants are
// static members.
constexpr std::pair<const char*, const int32_t*> kLayerNames[] = {
    {"UpAlert", &F::UpAlert},
    {"Effect", &F::Effect},
    {"Msg", &F::Msg},
    {"Tip", &F::Tip},
    {"Alert", &F::Alert},
    {"Story", &F::Story},
    {"MainUI", &F::MainUI},
    {"Photograph", &F::Photograph},
    {"NpcTalkUI", &F::NpcTalkUI},
    {"DefaultUI", &F::DefaultUI},
    {"Head", &F::Head},
    {"ZephonUIEffect", &F::ZephonUIEffect},
    {"PhotoHide", &F::PhotoHide},
    {"DragDrop", &F::DragDrop},
    {"HidePool", &F::HidePool},
};

}  // namespace

// A line a function.
// clang-format off
void UIShowFacade::describe(ClassOf<UIShowFacade>& c) {
  using Id = int32_t;
  // Below, fn is given functions that need no object, so methods are wrapped in lambdas that go
  // through show(), while msg is given the methods themselves. The + makes a function pointer of a
  // lambda.
  c.name("CCore.UI.UIShowFacade").open("inst", &F::Inst);
  for (const auto& [name, number] : kLayerNames) c.var(name, number);

  c.fn("InitRoot", &InitRoot).fn("SetUseNotchView", &SetUseNotchView);
  c.open("uirootComponent", &F::uirootComponent).open("panelTween", +[] { return show().panelTween; });
  c.open("screenTween", &F::screenTween).open("globalCollider", &F::globalCollider);
  c.open("leftAdaptNode", &F::leftAdaptNode).open("rightAdaptNode", &F::rightAdaptNode);
  c.msg("ResetScreenInitInfo", &F::ResetScreenInitInfo).msg("CanOpAnchors", &F::CanOpAnchors);
  c.msg("MoveAnchors", &F::MoveAnchors).msg("ResetAdaptNode", &F::ResetAdaptNode);
  c.msg("UpdateAnchorsWhenFocus", &F::UpdateAnchorsWhenFocus);
  // This and the next two need the root to be there, as they go through uirootComponent directly.
  c.fn("rootManualWidth", +[] { return show().uirootComponent->manualWidth; });
  c.fn("rootManualHeight", +[] { return show().uirootComponent->manualHeight; });
  c.fn("GetUIRootPosition", +[] { return show().uirootComponent->transform().position(); });
  c.fn("SetUICameraLocalPosition", &SetUICameraLocalPosition);
  // In means that the cover comes in: its alpha goes from 0 to 1, and ScreenFadeOut takes it back
  // to 0.
  c.fn("ScreenFadeIn", +[](float d) { fadeScreen(d, 0, 1); });
  c.fn("ScreenFadeOut", +[](float d) { fadeScreen(d, 1, 0); });
  c.fn("ShowGlobalCollider", +[] { setActive(show().globalCollider, true); });
  c.fn("HideGlobalCollider", +[] { setActive(show().globalCollider, false); });
  // m_rocker is private: a lambda inside this method may use it, the free helpers above may not.
  c.fn("SetRockerVisible", +[](bool visible) { setActive(show().m_rocker, visible); });

  // Inside this method the bare name would mean the member function, so the free one is named with
  // its namespace.
  c.fn("OpenView", &client::OpenView);
  c.fn("HideView", +[](Id findId) { show().HideView(findId); });
  c.fn("ReShowView", +[](Id findId, bool) { show().ReShowView(findId); });
  c.fn("CloseView", +[](Id findId, bool hide, bool killed) { show().CloseView(findId, hide, killed); });
  c.msg("DestoryComp", &F::DestoryComp).msg("RemoveFakeCloseUI", &F::RemoveFakeCloseUI);
  c.fn("CancelAlertClick", +[] { show().CancelAlertClick(); });
  c.fn("GetCurMaskState", +[] { return show().GetCurMaskState(); });
  c.fn("GetMaskChangeState", +[] { return show().GetMaskChangeState(); });
  c.fn("GetUIParentId", &GetUIParentId);
  c.fn("GetUIParentIdByObj", +[](SceneObject& obj, bool self) { return show().GetUIParentIdByObj(obj, self); });
  c.fn("SetBoxColliderThrough", &SetBoxColliderThrough).fn("SetFullScreenColliderMask", &SetFullScreenColliderMask);

  c.fn("SetPanelToTopDepth", +[](Id findId) { show().SetPanelToTopDepth(findId); });
  c.fn("SetChildDepth", &SetChildDepth).fn("SetChildDepthByOffset", &SetChildDepthByOffset);
  c.fn("ChangeDepthValue", &ChangeDepthValue).fn("GetObjRootPanelDepth", &GetObjRootPanelDepth);
  c.fn("GetLayerMaxDepth", +[](Id layer) { return show().GetLayerMaxDepth(layer); });
  c.msg("GetAllMaxDepth", &F::GetAllMaxDepth);

  c.msg("GetLayer", &F::GetLayer).msg("GetLayerByTf", &F::GetLayerByTf).msg("SetLayerVisible", &F::SetLayerVisible);
  c.msg("LayerIsShowInCamera", &F::LayerIsShowInCamera).msg("GameObjectIsShowInCamera", &F::GameObjectIsShowInCamera);
  c.fn("SetParentTran", &SetParentTran).fn("SetHideLayerEnable", &SetHideLayerEnable);
  // Passes false for resetPos, where SetHeadPanelParent and HideGameObject ask for the position to
  // be reset.
  c.fn("SetParentToLayer", +[](Id findId, Id componentId, Id layer) {
    moveToLayer(UIResFacade::GetObjByFindIdAndComponentID(findId, componentId), layer, false);
  });
  // A hidden head panel isn't switched off itself: it is put into HidePool, and a later call
  // without isHide brings it back to Head.
  c.fn("SetHeadPanelParent", +[](Id findId, bool, bool isHide) {
    moveToLayer(UIResFacade::GetObjByFindId(findId), isHide ? HidePool : Head, true);
  });
  c.fn("HideGameObject", +[](Id findId, Id componentId) { moveToLayer(rootOrBound(findId, componentId), HidePool, true); });

  // From here to RemoveAllSingleDirectionAnim the calls need the root, or furniture() throws.
  c.fn("IsPlayingTween", +[] { return furniture().IsPlayingTween(); });
  c.fn("PlayMainUIAnim", +[](bool playout) { furniture().PlayAnim(playout, -1); });
  c.fn("IsMainUIPlayOut", +[] { return furniture().isOut(); });
  c.fn("IsAllDefaultUIHide", +[] { return furniture().IsAllDefaultUIHide(); });
  c.fn("IsAnyDefaultUIHide", +[] { return furniture().IsAnyDefaultUIHide(); });
  c.fn("IsSingleDirectionHide", +[](Id dir) { return furniture().IsSingleDirectionHide(dir); });
  c.fn("GetAllHideUIDirection", +[] { return furniture().GetAllHideUIDirection(); });
  c.fn("SetDirVisible", +[](Id dir, bool visible) { furniture().SetDirVisible(dir, visible); });
  c.fn("PlaySingleDirectionAnim", +[](Id dir, bool isHide) { furniture().PlaySingleDirectionAnim(dir, isHide); });
  c.fn("RemoveSingleDirectionAnim", +[](Id dir) { furniture().RemoveSingleDirectionAnim(dir); });
  c.fn("RemoveAllSingleDirectionAnim", +[] { furniture().RemoveAllSingleDirectionAnim(); });
FOR_SCRIPTS(GetLayerDirectionTran);
}
// clang-format on

}  // namespace client
