// Helpers of the interface that belong to no kind of widget: the screen, places, things that fly, guides.
//
// The component ids 0 and -1 are the root. Where a node is missing, that is logged and nothing happens.
#include "ui/views/UIUtilBridge.h"

#include <algorithm>

#include "app/Global.h"
#include "app/log/LogCatch.h"
#include "app/phone/SafeAreaUtils.h"
#include "app/sdk/SyloSDKInterface.h"
#include "components/picking/Collider2DQuick.h"
#include "luabridge/Widgets.h"
#include "platform/app/input.h"
#include "platform/base/geometry.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/gfx/render/camera.h"
#include "platform/phone/system.h"
#include "ui/base/PlumeTools.h"
#include "ui/events/UICamera.h"
#include "ui/lists/UIScrollView.h"
#include "ui/lists/dragging/UIDragDropItem.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIWidget.h"
#include "ui/text/printer/PlumeText.h"
#include "ui/tweens/TweenKinds.h"
#include "ui/views/AutoFit.h"
#include "ui/views/UIEffects.h"
#include "ui/views/UIResFacade.h"
#include "ui/views/UIShowFacade.h"
#include "ui/views/UIUtilsFacade.h"

namespace client {

// A parameter of two numbers: the node that they name. Without one the call ends quietly.
struct FoundNode : Node<> {
  // Kept beside the node because some calls need the whole instance later, as FlyToPosTween does
  // when it ends it.
  int32_t findId;
};

}  // namespace client

// Turns two script arguments into one parameter. find looks the node up and keeps it, and get
// hands out what find has kept, so find has to run and succeed first.
template <>
struct platform::LuaArg<client::FoundNode> : client::UiAddress {
  using UiAddress::UiAddress;
  SceneObject* found = nullptr;
  // The single equals sign is meant: the node is stored and then tested for null.
  bool find() { return (found = client::UIResFacade::GetObjByFindIdAndComponentID(findId, componentId)); }
  client::FoundNode get() { return {{found}, findId}; }
};

namespace client {

namespace {

using Id = int32_t;
using U = UIUtilBridge;
using Ease = eUITweenerMethod;

// Each successful screenToUI overwrites this, and scripts can reach it under the same name. A
// value that is needed later has to be copied before the next conversion.
Vec3 worldPos;  // the last place that was worked out
// Lives outside the functions because it is also bound as a variable for scripts.
// LayerIsShowInCamera replaces its contents on each call.
std::vector<int32_t> showLayersList;

SceneObject* nodeOf(Id fatherId, Id componentId) {
  return UIResFacade::GetObjByFindIdAndComponentID(fatherId, componentId);
}
UIShowFacade& show() { return UIShowFacade::inst(); }
std::tuple<float, float, float> numbers(Vec3 v) { return {v.x, v.y, v.z}; }

// --- The screen and places

void SetUseNotchView(bool use, bool editorTest) {
  U::UseNotchView = use;
  U::_EditorTestAnchor = editorTest;
  // Takes no arguments, so both flags have to be stored before it runs.
  UIShowFacade::SetUseNotchView();
}

void SetFitWidthHeight(float w, float h, float scale) {
  // Written as a negation so that NaN is refused as well as zero and negative sizes. It throws
  // before anything is stored, so the old fit stays whole.
  if (!(w > 0 && h > 0)) throw OutOfRange("the interface can't be fitted to " + toText(w) + " x " + toText(h));
  SafeAreaUtils::TargetFitWidth = w;
  SafeAreaUtils::TargetFitHeight = h;
  // A scale of 0 or below means that the present one is kept.
  if (scale > 0) SafeAreaUtils::UI_Fit_Scale = scale;
  // The targets and the scale have to be in place before the resolution is reset, and the notch
  // view follows after that.
  SafeAreaUtils::ResetResolution();
  UIShowFacade::SetUseNotchView();
}

Vec3 screenToUI(Vec3 pixels) {
  if (const Camera* camera = UICamera::mainCamera()) return worldPos = camera->screenToWorld(pixels);
  throw NullReference("the interface has no camera");
}

// Where the interface lies over a point of the world.
Vec3 worldToUI(Vec3 point) {
  // The point goes through two cameras: the world's turns it into pixels, and the interface's
  // turns these into a place of its own. The depth from the first is replaced by 0, so pixels
  // (400, 300, 12) go on as (400, 300, 0).
  if (const Camera* camera = Camera::main()) return screenToUI({Vec2(camera->worldToScreen(point)), 0});
  throw NullReference("the world has no camera");
}

Vec3 inLayer(Vec3 point, int32_t layer) {
  const Transform* node = show().GetLayer(layer);
  return node ? node->toLocal(point) : Vec3(0.f);
}

Vec3 GetMousePosition() { return {input::mousePosition(), 0}; }
// Works from the recorded click and not from where the pointer is now, unlike GetRelateMousePiont.
Vec3 GetMouseWorldPos() { return screenToUI(Global::lastClickPosition); }

// Answers in the coordinates of the node's parent, so the result can serve as the node's own local
// position. Without a node or a parent it answers the origin, and then neither the camera nor
// worldPos is touched.
Vec3 GetRelateMousePiont(Id fatherId, Id componentId) {
  const SceneObject* node = uiDirectory().node(fatherId, componentId);
  const Transform* parent = node ? node->transform().parent() : nullptr;
  return parent ? parent->toLocal(screenToUI(GetMousePosition())) : Vec3(0.f);
}

void describePlaces(LuaClass<U>& c) {
  c.var("UIScreenLeft", &U::UIScreenLeft).var("UIScreenRight", &U::UIScreenRight);
  c.var("UIScreenTop", &U::UIScreenTop).var("UIScreenBottom", &U::UIScreenBottom);
  c.var("UIScreenLeftWithNotch", &U::UIScreenLeftWithNotch).var("UIScreenRightWithNotch", &U::UIScreenRightWithNotch);
  c.var("UIScreenNotchWidth", &U::UIScreenNotchWidth).var("Pixel2Plume", &U::Pixel2Plume);
  c.var("UseNotchView", &U::UseNotchView).var("_EditorTestAnchor", &U::_EditorTestAnchor);
  c.var("worldPos", &worldPos).var("showLayersList", &showLayersList);
  c.fn("SetUseNotchView", &SetUseNotchView).fn("SetFitWidthHeight", &SetFitWidthHeight);
  c.fn("GetScreenWidth", &U::GetScreenWidth).fn("GetScreenHeight", &U::GetScreenHeight);
  c.fn("GetLeftAdpateAnchor", [] { return show().leftAdaptNode->transform().localPosition().x; });
  c.fn("GetRightAdpateAnchor", [] { return show().rightAdaptNode->transform().localPosition().x; });

  // The result is in the coordinates of space but is stored as a local position. It therefore
  // lands over the world point when space is the parent of moved, or shares that parent's frame.
  c.fn("WorldToUILocalPosByGo", [](std::array<float, 3> p, FoundNode space, FoundNode moved) {
    moved->transform().setLocalPosition(space->transform().toLocal(worldToUI({p[0], p[1], p[2]})));
  });
  c.fn("WorldToUILocalPosRelative",
       [](float x, float y, float z, FoundNode space) { return space->transform().toLocal(worldToUI({x, y, z})); });
  c.fn("WorldToUILocalPosByGoInHeadPanel", [](float x, float y, float z, FoundNode moved, int32_t layerType) {
    // Tested here so that a missing interface camera means no move; worldToUI would throw. It
    // still throws if the world's camera is missing.
    if (UICamera::mainCamera()) moved->transform().setLocalPosition(inLayer(worldToUI({x, y, z}), layerType));
  });
  c.fn("WorldPosToLayoutLocalPos", [](float x, float y, FoundNode space, int32_t layout) {
    // Despite the function's name, x and y are local to space. They go out to the world and from
    // there into the layer.
    return inLayer(space->transform().toWorld({x, y, 0}), layout);
  });
  // Skips the first of those steps: x and y must be world coordinates already.
  c.fn("WorldPosToLayoutLocalPosQuick", [](float x, float y, int32_t layout) { return inLayer({x, y, 0}, layout); });
  c.fn("GetRelateMousePiont", &GetRelateMousePiont);
  c.fn("GetRelateMousePiontXYZ", [](Id f, Id id, Skip, Skip, Skip) { return numbers(GetRelateMousePiont(f, id)); });
  c.fn("GetMouseWorldPos", &GetMouseWorldPos).fn("GetMousePosition", &GetMousePosition);
  c.fn("GetMouseWorldPosXYZ", [](Rest) { return numbers(GetMouseWorldPos()); });
  c.fn("GetMousePositionXYZ", [](Rest) { return numbers(GetMousePosition()); });
}

// --- Things that fly, above all views

Transform& sky() {
  // Looked up on each call, so the drag root is preferred as soon as there is one, and its layer
  // serves until then.
  return UIDragDropRoot::root ? *UIDragDropRoot::root : show().GetLayerDirectionTran(UIShowFacade::DragDrop, "");
}

// Starts a flight in world space and hands back the tween, so that a caller can still change its
// ease or delay.
TweenPosition& fly(SceneObject& object, Vec3 to, float seconds, Ease ease, EventCallback arrived) {
  TweenPosition& tween = TweenPosition::BeginWorldSpace(object, seconds, to, true);
  tween.method = ease;
  tween.SetOnFinished(std::move(arrived));
  return tween;
}

// None of a hidden thing: nobody would see it fly, nor would it ever arrive.
SceneObject* copyIntoSky(const SceneObject& source) {
  if (!source.active()) return nullptr;
  SceneObject& copy = *PlumeTools::AddChildPrefab(sky().owner(), &source);
  // The place is copied in world terms, so the copy starts exactly over its source. Turn and scale
  // are copied as local values, so they look the same as long as the sky's own turn and scale
  // match those of the source's parent.
  copy.transform().setPosition(source.transform().position());
  copy.transform().setLocalRotation(source.transform().localRotation());
  copy.transform().setLocalScale(source.transform().localScale());
  return &copy;
}

// The returned callback carries its own Ref, so it doesn't depend on the caller's variables, which
// are gone by the time a flight ends.
EventCallback destroying(Ref<SceneObject> object) {
  return [object](int32_t) { destroy(object); };
}

// From the screen's middle; then its whole instance ends.
void FlyToPosTween(FoundNode node, float toX, float toY) {
  UIUtilsFacade::SetTransformParent(node->transform(), sky(), false);
  node->transform().setPosition(Vec3(0.f));
  fly(*node, {toX, toY, 0}, 0.8f, Ease::eEaseInOut, [findId = node.findId, flown = Ref(node.object)](int32_t) {
    // This has to be worked out before DestroyObject, while the instance can still be looked up.
    // If the node is the instance's own object, ending the instance is enough; a part was moved
    // into the sky and needs its own destroy.
    const bool isPart = flown != UIResFacade::GetObjByFindId(findId);  // it has left the instance's tree
    UIResFacade::DestroyObject(findId);
    if (isPart) destroy(flown);
  });
}

void FlyToPosTweenClone(FoundNode source, FoundNode target) {
  if (SceneObject* copy = copyIntoSky(*source))
    fly(*copy, target->transform().position(), 0.8f, Ease::eEaseInOut, destroying(copy));
}

// Copies gather in the middle one after the other, wait, and fade on their way to the target.
void FlyToPosTweenArrClone(std::vector<Id> FatherId, std::vector<Id> ComponentId, FoundNode to) {
  // Checked before the first copy is made, so a bad call leaves nothing in the sky. Component ids
  // beyond the last find id are ignored.
  if (ComponentId.size() < FatherId.size()) throw OutOfRange("there are fewer component ids than find ids");
  // Each copy counts this wait from its own arrival. With three copies it is 0.8 s: they reach the
  // middle after 0.5, 0.6 and 0.7 s and leave at 1.3, 1.4 and 1.5 s, so the first doesn't leave
  // before the last has come.
  const float wait = 0.5f + 0.1f * float(FatherId.size());
  const Ref<Transform> target = &to->transform();
  for (size_t i = 0; i < FatherId.size(); ++i) {
    const SceneObject* source = nodeOf(FatherId[i], ComponentId[i]);
    const Ref<SceneObject> copy = source ? copyIntoSky(*source) : nullptr;
    // A missing or hidden source is passed over but keeps its turn: the later copies still fly as
    // if it were there.
    if (!copy) continue;
    fly(*copy, Vec3(0.f), 0.5f + 0.1f * float(i), Ease::eEaseIn, [=](int32_t) {
      // The target may have gone during the first flight. The copy then has nowhere to go and
      // would stay in the middle for good.
      if (!target) return destroy(copy);
      // Fading, shrinking and flying start together, so the loop can give all three the same ease
      // and delay. The first two take 0.9 s and the flight 1 s, so the copy is at its faintest
      // just before it arrives and is destroyed.
      for (UITweener* tween : std::initializer_list<UITweener*>{
               &TweenAlpha::Begin(*copy, 0.9f, 0.1f), &TweenScale::Begin(*copy, 0.9f, Vec3(0.8f)),
               &fly(*copy, target->position(), 1, Ease::eEaseOut, destroying(copy))}) {
        tween->method = Ease::eEaseOut;
        tween->delay = wait;
      }
    });
  }
}

// Swells to 1.3 in a fifth of the time and bounces back to 1 in the rest: a time of 2 gives 0.4 s
// and 1.6 s. It ends at scale 1, whatever scale the node had before.
void ShakeGo(FoundNode node, float time) {
  const Ref<SceneObject> object = node.object;
  TweenScale& grow = TweenScale::Begin(*object, 0.2f * time, Vec3(1.3f));
  grow.method = Ease::eLinear;
  const auto shrink = [=](int32_t) { TweenScale::Begin(*object, 0.8f * time, Vec3(1.f)).method = Ease::eBounceIn; };
  // Without a positive time there is no growing to wait for, so the way back to 1 starts at once.
  // The cast to void gives both branches the same type.
  time > 0 ? void(grow.SetOnFinished(shrink)) : shrink(0);
}

// --- Guides: views that point at something in another view

UIPanel* GetPanelInParent(Transform& node) { return node.object().getInParent<UIPanel>(true); }

// Gives the panels consecutive depths in the order of the list: three panels from 70 get 70, 71
// and 72. What depths they had before is lost.
void stackFrom(int32_t depth, const std::vector<UIPanel*>& panels) {
  for (UIPanel* panel : panels) panel->setDepth(depth++);
}

// Leaves the guide active in the end, even if it was hidden before.
void restart(SceneObject& guide) {
  guide.setActive(false);
  guide.setActive(true);
}

void SetGuidePanelParent(FoundNode guide, FoundNode target, bool useTargetPanel) {
  const std::vector<UIPanel*> panels = guide->getAllInChildren<UIPanel>();
  const UIPanel* panel = GetPanelInParent(target->transform());
  // Leaves before anything is changed, so the guide stays where it was.
  if (!panel) return logError("SetPanelDepthAboveParentPanel 目标gameobject的父节点中找不到UIPanel组件");
  Transform *parent = &target->transform(), *before = guide->transform().parent();
  // The guide hangs on the target itself unless its panel is asked for. A panel that clips would
  // cut the guide off, so its parent is taken instead; a panel without a parent leaves the choice
  // at the target.
  if (useTargetPanel && panel->transform().parent())
    parent = panel->clipping() != eClipping::eNone ? panel->transform().parent() : &panel->transform();
  UIUtilsFacade::SetTransformParent(guide->transform(), *parent, false);
  // The guide may hang on the panel or above it, so its place is taken from the target in world
  // terms, after the change of parent.
  guide->transform().setPosition(target->transform().position());
  // The depths start 50 above the target's panel: at depth 20 the guide's panels get 70, 71 and so
  // on.
  stackFrom(panel->depth() + 50, panels);
  // Calling this again for the same parent moves and stacks the guide but doesn't restart it.
  if (parent != before) restart(*guide);
  UIUtilsFacade::SetChildLayerByParentLayer(*guide, *target);
}

// Just below the layer above its target's.
void SetFunctionGuidePanelParent(FoundNode guide, bool resetPos, Id goFatherId, Id goComponentId) {
  const std::vector<UIPanel*> panels = guide->getAllInChildren<UIPanel>();
  const SceneObject* target = goFatherId != 0 ? nodeOf(goFatherId, goComponentId) : nullptr;
  // A find id of 0 means that there is no target, which is allowed. Any other id must lead to a
  // node, or the guide is left alone.
  if (goFatherId != 0 && !target) return;
  // A lower number is a higher layer here: a target in layer 4 makes this 3. The guide's parent is
  // the same layer in any case; the target decides just the depth.
  const int32_t above = target ? show().GetLayerByTf(U::GetLayerParent(target->transform())) - 1 : 0;
  UIUtilsFacade::SetTransformParent(guide->transform(), show().GetLayerDirectionTran(UIShowFacade::PhotoHide, ""),
                                    resetPos);
  // A target in layer 0 would give -1, so the number is held at 0. Of the depth found there 100 is
  // taken off: 500 would stack the panels from 400.
  stackFrom(UIShowFacade::LayerDepth().get(std::max(above, 0)) - 100, panels);
  restart(*guide);
}

void SetGuideAutoPositionState(FoundNode guide, Id goFatherId, Id goComponentId, bool isForce) {
  auto* follower = guide->get<AutoUpdatePosition>();
  if (!follower) return;
  // Without isForce, or if the node is missing, the target is null, and the lines below then end
  // the following instead of starting it.
  const SceneObject* target = isForce ? nodeOf(goFatherId, goComponentId) : nullptr;
  follower->isWorld = target != nullptr;
  follower->target = target ? &target->transform() : nullptr;
  // Puts the guide in place at once; with no target it stays where it last was.
  if (target) guide->transform().setPosition(target->transform().position());
}

void describeMoving(LuaClass<U>& c) {
  c.fn("FlyToPosTween", &FlyToPosTween).fn("FlyToPosTweenClone", &FlyToPosTweenClone);
  c.fn("FlyToPosTweenArrClone", &FlyToPosTweenArrClone).fn("ShakeGo", &ShakeGo);
  c.fn("SetGuidePanelParent", &SetGuidePanelParent).fn("SetFunctionGuidePanelParent", &SetFunctionGuidePanelParent);
  c.fn("SetGuideAutoPositionState", &SetGuideAutoPositionState);
  c.fn("SetGuideFixedPositionState", [](FoundNode guide, bool isFixed) {
    if (auto* follower = guide->get<AutoUpdatePosition>()) follower->setIsFixedPos(isFixed);
  });
}

// --- Objects that follow others; effects

// Wherever it goes, it is shown and hidden with its old parent.
void BindActiveAndChangeParent(FoundNode node, FoundNode parent, bool isResetPos) {
  // Has to be read before the node moves, since afterwards parent() gives the new one.
  const Transform* old = node->transform().parent();
  if (!old) throw NullReference(node->name() + " has no parent to follow");
  const auto all = old->object().getAll<UIActiveBinderComponent>();
  // An old parent can carry several binders, one for each node that left it. One without a target,
  // or with this node as its target, can be used again; the others still serve other nodes.
  const auto own = std::ranges::find_if(all, [&](const auto* b) { return !b->target || b->target == node.object; });
  auto& binder = own != all.end() ? **own : old->object().add<UIActiveBinderComponent>();
  UIUtilsFacade::SetGameObjectParent(*node, *parent, isResetPos);
  binder.SetTarget(node.object);
  // The binder sits on the old parent, where the node could no longer find it. This reference is
  // what BindActiveSetValue looks for.
  node->findOrAdd<UIActiveBinderComponentRef>().binder = &binder;
}

void UIEffectSortOrderUpdateRenderList(FoundNode node) {
  if (auto* order = node->get<UIEffectSortOrderBind>()) order->UpdateRenderList();
}

// Scrolls a list from its top until the item lies that far below where the panel's origin was.
void SetPanelOffsetByItem(FoundNode node, FoundNode item, float itemOffset) {
  auto* panel = node->get<UIPanel>();
  if (!panel) throw NullReference(node->name() + " has no panel");
  auto* view = node->get<UIScrollView>();
  // If the view takes the work for later, this call ends here. The stored function repeats the
  // whole call, and first tests whether both nodes still exist.
  if (view && view->LaterToo([=, list = Ref(node.object), shown = Ref(item.object)] {
        if (list && shown) SetPanelOffsetByItem(node, item, itemOffset);
      }))
    return;
  if (view) view->Halt();  // or it would go on to where it was sent before
  Transform& place = node->transform();
  // The item's height in the panel's own coordinates, so an item below the origin gives a negative
  // way.
  float way = place.toLocal(item->transform().position()).y + itemOffset;
  // As far as it is scrolled already it needn't go.
  const float scrolled = panel->clipOffset().y;
  // Covers a list at its top and one that has reached the item already. With scrolled at -200 and
  // way at -200.4 only -0.4 is left to go.
  if (view && (scrolled == 0 || std::abs(scrolled - way) < 1)) {
    way -= scrolled;  // it has kept the room above its first row
  } else if (view) {
    // The two centres may come in either order, and clamp needs the lower one first. The braces
    // matter: this form of minmax answers values, while the one with two arguments would leave
    // references to temporaries.
    const auto [low, high] =
        std::minmax({view->centreAt(view->bounds(), {0, 1}).y, view->centreAt(view->bounds(), {0, 0}).y});
    // Takes off how far the clip region is from its resting centre, held within the bounds. With a
    // final y of -300, a base of 0 and bounds from -1000 to -100, the rest is -100, so a way of
    // -500 becomes -300.
    way -= panel->finalClipRegion().y - std::clamp(panel->baseClipRegion().y, low, high);
  }
  // The clip region and the node move by opposite amounts, so in an unscaled panel the window
  // stays put while the contents slide. Changing one without the other would shift the window
  // itself.
  panel->setClipOffset(panel->clipOffset() + Vec2(0, way));
  place.setLocalPosition(place.localPosition() - Vec3(0, way, 0));
  // The scrollbars are updated here when RestrictWithinBounds answers false, that is when it had
  // nothing to do.
  if (view && !view->RestrictWithinBounds(true)) view->UpdateScrollbars(false);
}

void describeParts(LuaClass<U>& c) {
  c.fn("makeGoGrayByGO", &U::makeGoGrayByGO);
  c.fn("makeGoGray", [](FoundNode node, bool isGray, bool includeChild, bool includeLabel) {
    U::makeGoGrayByGO(node.object, isGray, includeChild, includeLabel);
  });
  c.fn("SetLayerVisible", [](int32_t layer, bool visible, bool isMovePos, bool isChangeAlpha) {
    show().SetLayerVisible(layer, visible, isMovePos, isChangeAlpha);
  });
  c.fn("LayerIsShowInCamera", [](int32_t layer, bool visible, std::optional<std::vector<int32_t>> showLayers) {
    // A call without a list empties the shared one, so no layers are carried over from the call
    // before.
    showLayersList = showLayers.value_or(std::vector<int32_t>());
    show().LayerIsShowInCamera(layer, visible, showLayersList);
  });
  c.fn("GameObjectIsShowInCamera", [](Id findId, bool visible) { show().GameObjectIsShowInCamera(findId, visible); });
  c.var("layerName", &U::layerName).fn("GetLayerParent", &U::GetLayerParent).fn("GetPanelInParent", &GetPanelInParent);

  c.fn("BindActiveAndChangeParent", &BindActiveAndChangeParent);
  c.fn("BindActiveSetValue", [](FoundNode node, bool value) {
    // Does nothing for a node that hasn't been through BindActiveAndChangeParent, as that is where
    // the reference is made.
    if (const auto* ref = node->get<UIActiveBinderComponentRef>(); ref && ref->binder) ref->binder->SetValue(value);
  });
  c.fn("AddUIEffectSortOrderBind",
       [](FoundNode node, bool isForce) { node->findOrAdd<UIEffectSortOrderBind>().isForce = isForce; });
  c.fn("UIEffectSortOrderUpdateRenderList", &UIEffectSortOrderUpdateRenderList);
  c.fn("UIEffectSortOrderAddChild", [](FoundNode parent, FoundNode child) {
    UIUtilsFacade::SetGameObjectParent(*child, *parent, true);
    // Has to follow the change of parent, so that the new child is in the tree when the list is
    // built.
    UIEffectSortOrderUpdateRenderList(parent);
  });
  c.fn("ResetParticleSystem", [](FoundNode node) {
    for (ParticleSystem* particles : node->getAllInChildren<ParticleSystem>(true)) {
      // Stopped before it is played, so that an effect that is still running is started again too.
      particles->stop(false);
      particles->play(false);
    }
  });

  c.fn("SetPanelOffsetByItem", &SetPanelOffsetByItem);
  c.fn("SetChildsSpriteDepth", [](FoundNode node, int32_t depth) {
    // All the widgets found get the same depth, so any order they had among themselves is lost.
    for (UIWidget* widget : node->getAllInChildren<UIWidget>()) widget->setDepth(depth);
  });
  c.fn("GetBoxCollider2DSize", [](Id f, Id id) {
    const SceneObject* node = nodeOf(f, id);
    const auto* box = node ? node->get<BoxCollider2DQuick>() : nullptr;
    // A missing node and a node without this collider both answer a size of 0 by 0.
    return box ? std::array{box->size.x, box->size.y} : std::array{0.f, 0.f};
  });
}

// --- The rest

void SetLogPlayerID(uint32_t low, uint32_t high) {
  // The high half is widened before the shift, as shifting 32 bits by 32 is undefined. High 1 and
  // low 5 give 4294967301.
  const std::string id = toText(uint64_t(high) << 32 | low);
  if (LogCatch::Instance) LogCatch::Instance->SetPlayerID(id);
  if (!SyloSDKInterface::IsKorea()) setCrashUser(id);
}

// The acute angle between two lines, were both turned above the x axis.
float AngleOffset(float x, float y, float x1, float y1) {
  // Taking y without its sign folds both lines above the axis, so each angle is between 0 and 180.
  // (1, 0) and (-1, 1) give 0 and 135, which differ by 135 and so answer 45; (1, -1) counts like
  // (1, 1).
  const float d = glm::degrees(std::abs(std::atan2(std::abs(y), x) - std::atan2(std::abs(y1), x1)));
  return d > 90 ? 180 - d : d;
}

}  // namespace

static void describe(LuaClass<UIUtilBridge>& c) {
  c.name("CCore.UI.UIUtilBridge");
  describePlaces(c);
  describeMoving(c);
  describeParts(c);
  c.fn("CalculateTextValidLength",
       [](std::string_view text) { return PlumeText::CalculateTextValidLength(toUtf16(text)); });
  c.fn("SetLogPlayerID", &SetLogPlayerID).fn("AngleOffset", &AngleOffset);
  c.fn("Vector3Rotate", [](float x, float y, float z, float axisX, float axisY, float axisZ, float angle) {
    return quatFromAxis(angle, {axisX, axisY, axisZ}) * Vec3(x, y, z);
  });
  c.fn("IsLocChange",
       [](float x, float y, float oldx, float oldy) { return std::abs(x - oldx) > 5 || std::abs(y - oldy) > 5; });
}

void bindUIUtilBridge(LuaState& lua) { bindLua<UIUtilBridge>(lua); }

}  // namespace client
