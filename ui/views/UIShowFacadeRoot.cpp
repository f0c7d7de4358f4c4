// The root of the interface, its layers, and how it fits the screen.
#include <algorithm>

#include "app/Global.h"
#include "app/phone/SafeAreaUtils.h"
#include "core/ShellHooks.h"
#include "core/config/Enumerations.h"
#include "core/log/CLog.h"
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "objects/UIObjectSingleton.h"
#include "platform/app/screen.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/object/message.h"
#include "ui/base/PlumeTools.h"
#include "ui/base/Spaces.h"
#include "ui/events/UICamera.h"
#include "ui/events/UIEventListener.h"
#include "ui/lists/dragging/UIDragDropItem.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIRoot.h"
#include "ui/sprites/UISprite.h"
#include "ui/views/AutoFit.h"
#include "ui/views/UIPanelTweenExpand.h"
#include "ui/views/UIShowFacade.h"
#include "ui/views/UIUtilBridge.h"
#include "ui/views/UIUtilsFacade.h"

namespace client {

namespace {

using F = UIShowFacade;
// Marks a layer that LayerDepth leaves out, so that OpenView refuses it.
constexpr int32_t kNoViews = -1;
// Views are stacked upwards from their layer's depth, so the room up to the next start keeps the
// layers apart: MainUI has 6000 to 6999, below Story at 7000.
constexpr struct {
  int32_t id;
  const char* node;
  int32_t depth;
  bool hiddenForPhotos;  // it is moved below PhotoHide
} kLayers[] = {
    {F::UpAlert, "upalertlayer", 13000},
    {F::Effect, "effectlayer", 11000},
    {F::Msg, "msglayer", 10000, true},
    {F::Tip, "tiplayer", 9000, true},
    {F::Alert, "alertlayer", 8000, true},
    {F::Story, "storylayer", 7000, true},
    {F::MainUI, "mainlayer", 6000, true},
    {F::Photograph, "photographlayer", 5000},
    {F::NpcTalkUI, "npctalklayer", 4000, true},
    {F::DefaultUI, "defaultlayer", 3000, true},
    {F::Head, "headlayer", 2000},
    {F::ZephonUIEffect, "zephonuieffectlayer", 1000},
    {F::PhotoHide, "photohidelayer", 0},
    {F::DragDrop, "dragdroplayer", kNoViews},
    {F::HidePool, "hidelayer", kNoViews},
};

const Vec3 HIDE_POS(5000, 5000, 0), HIDE_S(0.00001f);
// One below the start of ZephonUIEffect, the lowest layer that isn't PhotoHide.
constexpr int32_t kRockerDepth = 999;
constexpr const char* kRoot = "uiroot";

int32_t renderLayer(bool visible) { return visible ? int32_t(eCullLayerDefine::eCL_UI) : F::kUnseenLayer; }

// The display's long side, in pixels.
float displayWidth() { return Global::originalScreenSize.x > 0 ? Global::originalScreenSize.x : float(screenWidth()); }

}  // namespace

// The root

void UIShowFacade::InitRoot(int32_t callId) {
  UIShowFacade& self = inst();
  UIObjectSingleton* objects = UIObjectSingleton::Inst();
  if (!objects) throw Error("the interface can't be used before the engine has started");
  // Set before the checks: a second call while the root is loading returns without an answer of
  // its own, and the pending one goes to this newer id.
  self.m_rootCallId = callId;
  if (self.uirootComponent) return CallBackManager::CallOnLoadComplete(callId, LoadCompleteVo{.value0 = {callId}});
  if (objects->IsAwaited(kRoot)) return;
  const bool known = objects->GetUIResourece(kRoot) != nullptr;  // then it doesn't call back
  SceneObject* root = objects->CreateUIByName(kRoot, 1, {}, bind<&UIShowFacade::UIRootLoadOver>(&self), 0);
  // A root from a known resource is passed on here, since no callback will come. With no root and
  // nothing awaited the loading has failed, which is passed on as well; while it is still awaited,
  // the callback does it later.
  if (root ? known : !objects->IsAwaited(kRoot)) self.UIRootLoadOver(root, 1, {});
}

void UIShowFacade::UIRootLoadOver(const Value& loaded, int32_t, const Value&) {
  SceneObject* root = InstanceAs<SceneObject>(loaded);
  if (root && root->get<UIRoot>())
    takeRoot(*root);
  else
    logError("The interface has no root: \"uiroot\" can't be loaded, or lacks a UIRoot");
  if (m_rootCallId)  // or else it was a story that needed it
    CallBackManager::CallOnLoadComplete(m_rootCallId, LoadCompleteVo{.value0 = {uirootComponent ? m_rootCallId : -1}});
  MoveAnchors();
}

void UIShowFacade::takeRoot(SceneObject& root) {
  // The paths start at the root, so the lookups have to come before the layers are moved below
  // PhotoHide: after that "alertlayer/eventLayer/coliderWidget" would not be found. A missing node
  // is logged and the rest goes on without it.
  const auto node = [&root](const char* path) -> SceneObject* {
    const Transform* found = root.transform().find(path);
    if (!found) logError(std::string("The interface's root lacks the node ") + path);
    return found ? found->owner() : nullptr;
  };
  uirootComponent = root.get<UIRoot>();
  ResetScreenInitInfo();
  for (const auto& layer : kLayers)
    if (const SceneObject* found = node(layer.node)) m_layerDic.set(layer.id, &found->transform());
  UIDragDropRoot::root = GetLayer(DragDrop);
  screenTween = node("effectlayer/screenTween");
  leftAdaptNode = node("photohidelayer/leftAdaptNode");
  rightAdaptNode = node("photohidelayer/rightAdaptNode");
  if ((globalCollider = node("effectlayer/globalCollider"))) globalCollider->setActive(false);
  if ((m_rocker = node("joysticklayer"))) m_rocker->findOrAdd<UIPanel>().setDepth(kRockerDepth);
  if (SceneObject* widget = node("alertlayer/eventLayer/coliderWidget")) {
    widget->findOrAdd<AutoFullScreenBG>().isUpdateAdjust = true;
    // The listener sits on the widget's parent, while the widget is fitted to the whole screen.
    // CancelAlertClick switches it off until OpenView wants a click.
    m_aleryClicklistener = &UIEventListener::Get(widget->transform().parent()->object());
    CancelAlertClick();
  }
  const SceneObject* mask = node("reduceDWLayer");
  if (mask) {
    m_maskPanel = mask->get<UIPanel>();
    m_maskSpt = mask->getInChildren<UISprite>(true);
    if (m_maskSpt) m_maskSpt->object().setActive(false);
  }
  if (Transform* photoHide = GetLayer(PhotoHide)) {
    // From here on, moving PhotoHide or switching it off takes these layers and the mask along.
    // Keeping the world position leaves them where they were on the screen.
    for (const auto& layer : kLayers)
      if (Transform* moved = GetLayer(layer.id); moved && layer.hiddenForPhotos)
        moved->setParent(photoHide, Transform::Keep::World);
    if (mask) mask->transform().setParent(photoHide, Transform::Keep::World);
    PlumeTools::MarkParentAsChanged(photoHide->object());
  }
  for (const auto& [id, layer] : m_layerDic) comesBack(*layer);
  // Made after the moves, when the layers have their final parents. CanOpAnchors says no until it
  // exists.
  panelTween = std::make_shared<UIPanelTweenExpand>(*uirootComponent, m_layerDic);

  ShellHooks& shell = shellHooks();
  shell.canOpAnchors = bind<&UIShowFacade::CanOpAnchors>(this);
  shell.moveAnchors = bind<&UIShowFacade::MoveAnchors>(this);
  shell.updateAnchors = bind<&UIShowFacade::UpdateAnchorsWhenFocus>(this);
  shell.refitInterface = bind<&UIShowFacade::SetUseNotchView>();
  UIObjectSingleton::Inst()->ending.add(bind<&UIShowFacade::forgetRoot>(this));
}

// At exit: nobody is told any more.
void UIShowFacade::forgetRoot() {
  // Kept here because the next line clears uirootComponent. The views are forgotten before the
  // objects are destroyed, so nothing that runs during that finds one.
  const Ref<SceneObject> root = uirootComponent ? uirootComponent->owner() : nullptr;
  *this = {};
  UIObjectSingleton::Inst()->DestroyUIByName(kRoot, root.get(), false);
  destroyNow(root);
}

// The screen

void UIShowFacade::ResetScreenInitInfo() {
  if (!uirootComponent) return;
  UIRoot& root = *uirootComponent;
  root.fitWidth = SafeAreaUtils::isUIFitWidth;
  root.fitHeight = !root.fitWidth;
  // The share of the display's long side that the notch takes. At 100 of 2000 pixels it is 0.05,
  // and a UI_Fit_Width of 1280 becomes 1280 + 64 = 1344 units.
  const float notch = UIUtilBridge::UseNotchView ? SafeAreaUtils::NotchHeight() / displayWidth() : 0;
  if (root.fitWidth) root.manualWidth = floorToInt(SafeAreaUtils::UI_Fit_Width + notch * SafeAreaUtils::UI_Fit_Width);
  root.UpdateScale();
  if (auto* camera = root.object().getInChildren<UICamera>(true)) {
    // Grows with the width in pixels: 1280 gives 7.5, cut to 7, and 1920 gives 11.25, cut to 11.
    camera->touchFoucsRadius = std::trunc(float(screenWidth()) / 1280 * 5 * 1.5f);
    camera->fitFocusRadius();
  }
  CLog::Info("PixelAdapt " + toText(root.fitWidth) + " " + toText(root.manualWidth) + " " + toText(root.manualHeight));
}

void UIShowFacade::SetUseNotchView() {
  // First the scale, since MoveAnchors measures the screen with the root's manual size.
  inst().ResetScreenInitInfo();
  inst().MoveAnchors();
}

Vec2 UIShowFacade::screenInUnits() const {
  const UIRoot& root = *uirootComponent;
  // At least one pixel each way, so that nothing is divided by zero.
  const Vec2 pixels = glm::max(PlumeTools::GetScreenSize(), Vec2(1, 1));
  const Vec2 manual(root.manualWidth, root.manualHeight);
  // The fitted side has the manual size and the other follows the screen's shape: 2560 by 1440
  // pixels with a manual width of 1280 are 1280 by 720 units.
  return root.fitWidth ? Vec2(manual.x, pixels.y / (pixels.x / manual.x))
                       : Vec2(pixels.x / (pixels.y / manual.y), manual.y);
}

// Puts the nodes at the bare edges; MoveAnchors is what leaves room for the notch.
void UIShowFacade::ResetAdaptNode() {
  if (!leftAdaptNode || !rightAdaptNode) return;
  const Vec3 half(screenInUnits().x / 2, 0, 0);
  leftAdaptNode->transform().setLocalPosition(-half);
  rightAdaptNode->transform().setLocalPosition(half);
}

void UIShowFacade::MoveAnchors() {
  if (!leftAdaptNode || !rightAdaptNode) return;
  using U = UIUtilBridge;
  const Vec2 pixels = PlumeTools::GetScreenSize(), size = screenInUnits(), display = Global::originalScreenSize;
  // Units for a pixel of the display, as the notch is measured in those: 1280 units on 2560 pixels
  // give 0.5, so a notch of 90 pixels takes 45 units.
  U::Pixel2Plume = size.x / displayWidth();
  CLog::Info("MoveAnchors.GetScreenSize：" + toText(pixels.x) + "，" + toText(pixels.y) + "\n原分辨率为：" +
             toText(display.x) + "，" + toText(display.y) + "\n1像素等于：" + toText(U::Pixel2Plume) + "单位");
  U::UIScreenLeft = -(U::UIScreenRight = size.x / 2);
  U::UIScreenBottom = -(U::UIScreenTop = size.y / 2);
  const float notch = U::UIScreenNotchWidth = SafeAreaUtils::NotchHeight() * U::Pixel2Plume;
  // The notch takes its room on one side, the left in LandscapeLeft and the right otherwise. With
  // half a width of 640 and a notch of 45, the nodes lie at -595 and 640, or else at -640 and 595.
  // _EditorTestAnchor puts it on the left in the measures alone.
  const bool turnedLeft = screenOrientation() == Orientation::LandscapeLeft;
  const bool onLeft = turnedLeft || U::_EditorTestAnchor;
  U::UIScreenLeftWithNotch = U::UIScreenLeft + (onLeft ? notch : 0);
  U::UIScreenRightWithNotch = U::UIScreenRight - (onLeft ? 0 : notch);
  leftAdaptNode->transform().setLocalPosition({U::UIScreenLeft + (turnedLeft ? notch : 0), 0, 0});
  rightAdaptNode->transform().setLocalPosition({U::UIScreenRight - (turnedLeft ? 0 : notch), 0, 0});
  // Last, so that scripts find the new measures.
  CsCallLuaMgr::UpdateAnchors();
}

bool UIShowFacade::CanOpAnchors() const {
  return panelTween && !panelTween->IsPlayingTween() && CsCallLuaMgr::IsInitedTable() && !CsCallLuaMgr::GetIsStoryOut();
}

void UIShowFacade::UpdateAnchorsWhenFocus() {
  const std::optional<std::vector<int32_t>> shielded = CsCallLuaMgr::GetShieldUIDs();
  // No list at all means that nothing is done, while an empty one shields no view.
  if (!shielded) return;
  // Goes through a copy, since what the messages set off may open or destroy views. A view is
  // reset and then updated, and its object is tested before each step.
  for (const auto& [findId, view] : OrderedMap(m_findDic))
    for (const char* step : {"ResetAnchors", "UpdateAnchors"})
      if (view->obj && std::ranges::count(*shielded, view->uId) == 0) broadcast(*view->obj, step);
}

// Layers

const OrderedMap<int32_t, int32_t>& UIShowFacade::LayerDepth() {
  static const auto depths = [] {
    OrderedMap<int32_t, int32_t> all;
    for (const auto& layer : kLayers)
      if (layer.depth != kNoViews) all.set(layer.id, layer.depth);
    return all;
  }();
  return depths;
}

int32_t UIShowFacade::GetLayerByTf(const Transform* node) const {
  for (const auto& [id, layer] : m_layerDic)
    if (node && layer.get() == node) return id;
  return -1;
}

Transform& UIShowFacade::GetLayerDirectionTran(int32_t layerType, std::string_view aniDir) const {
  // Before the root is taken there are no layers, so this also keeps a missing panelTween from
  // being used.
  if (!GetLayer(layerType)) throw OutOfRange("the interface has no layer " + toText(layerType));
  return *panelTween->GetLayerDirectionTran(layerType, aniDir);
}

void UIShowFacade::SetLayerVisible(int32_t layer, bool visible, bool isMovePos, bool isChangeAlpha) {
  Transform* node = GetLayer(layer);
  if (!node) return;
  // The first flag wins: isChangeAlpha counts just when isMovePos is false. A layer that is moved
  // away or made faint stays switched on; without a UIPanel the alpha way does nothing.
  if (isMovePos) {
    node->setLocalPosition(visible ? Vec3(0.f) : HIDE_POS);
    node->setLocalScale(visible ? Vec3(1.f) : HIDE_S);
  } else if (!isChangeAlpha) {
    node->object().setActive(visible);
  } else if (auto* panel = node->object().get<UIPanel>()) {
    panel->SetAlpha(visible ? 1 : 0.002f);
  }
}

void UIShowFacade::LayerIsShowInCamera(int32_t layer, bool visible, const std::vector<int32_t>& showLayers) {
  if (const Transform* node = GetLayer(layer)) node->object().setLayerOfAll(renderLayer(visible));
  // Comes second, so a layer named in both places ends up shown. The empty list ends the recursion
  // after one step.
  for (const int32_t shown : showLayers) LayerIsShowInCamera(shown, true, {});
}

void UIShowFacade::GameObjectIsShowInCamera(int32_t findId, bool visible) {
  if (const UIToSceneComponent* view = GetView(findId)) UIUtilsFacade::SetLayer(view->obj.get(), renderLayer(visible));
}

}  // namespace client
