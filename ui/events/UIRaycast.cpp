/*
 * Finds the interface object under a screen point by trying the event cameras in list order and
 * stopping at the first that has a hit. For each camera the point becomes a ray, the ray a spot on
 * the interface plane, and the colliders at that spot a sorted list in mHits, whose front wins.
 * The same pass notes in s_throughCtrl what a press may reach below the winner, and in
 * s_logHitWidges which force-hit widgets were met. mHits and s_throughCtrl serve all pointers and
 * are overwritten by the next pick, so a press copies what it needs.
 */
#include "ui/events/UIRaycast.h"

#include <algorithm>

#include "components/picking/UPhysics.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "platform/base/geometry.h"
#include "platform/gfx/render/camera.h"
#include "ui/base/PlumeTools.h"
#include "ui/events/UICamera.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIWidget.h"

namespace client {

namespace {

// A candidate of one pick.
struct UIDepthEntry {
  int32_t depth;
  SceneObject* go;
  UIWidget* uiWidget;
  const Collider2DQuick* qCollider;
};

struct ForcedHit {
  Ref<UIWidget> widget;
  bool met;  // by the last pick
};

// A pick runs for every finger in every frame, so these keep their room.
std::vector<UIDepthEntry> mHits;
std::vector<ForcedHit> s_logHitWidges;
std::vector<Ref<SceneObject>> s_throughCtrl;

// The nearest on the object or above it.
template <class T>
T* above(const SceneObject& object) {
  for (const Transform* t = &object.transform(); t; t = t->parent())
    if (T* found = t->object().get<T>()) return found;
  return nullptr;
}

bool isCandidate(const SceneObject& go, UIWidget* widget, Vec3 point) {
  if (widget)
    return (widget->isVisible() || widget->isBlankWidgeNode) && (!widget->hitCheck || widget->hitCheck(point));
  const UIRect* rect = above<UIRect>(go);
  return !rect || rect->finalAlpha >= 0.001f;
}

// Without s_bOpenSpeCamreaRay equal depths compare as equal, and as upper_bound puts a newcomer
// behind its equals, the order in which the colliders were found decides.
bool comesFirst(const UIDepthEntry& a, const UIDepthEntry& b) {
  if (a.depth != b.depth || !GlobalConfig::s_bOpenSpeCamreaRay) return a.depth > b.depth;
  if (a.qCollider->isPriortyCollider != b.qCollider->isPriortyCollider) return a.qCollider->isPriortyCollider;
  return a.qCollider->colliderRadius < b.qCollider->colliderRadius;
}

// Fills mHits with those that can be seen, the winner first.
void collectHits(std::span<Collider2DQuick*> colliders, int32_t mask, Vec3 point) {
  mHits.clear();
  for (const Collider2DQuick* collider : colliders) {
    SceneObject& go = collider->object();
    UIWidget* widget = go.get<UIWidget>();
    if (!isCandidate(go, widget, point) || !UIRaycast::LayerIsEquail(mask, go) || !UIRaycast::IsVisible(point, go))
      continue;
    // A single collider has nothing to be ranked against, so its depth stays 0 and is not worked
    // out. Otherwise a depth of INT32_MAX keeps the object out of the list.
    const UIDepthEntry hit{colliders.size() > 1 ? PlumeTools::CalculateRaycastDepth(go) : 0, &go, widget, collider};
    if (hit.depth != INT32_MAX) mHits.insert(std::ranges::upper_bound(mHits, hit, comesFirst), hit);
  }
}

void JudgeThroughClick() {
  // Goes down the sorted hits for as long as the one above lets taps through. With A and B
  // through, C not, and D below them, it notes B and C: A is the winner itself, and C shuts off D.
  for (size_t i = 1; i < mHits.size() && mHits[i - 1].qCollider->isThrough; ++i) s_throughCtrl.push_back(mHits[i].go);
}

void ResetForceRayHit() {
  // Unmarks every entry and drops those that were unmarked already. A widget met by pick 1 is thus
  // still listed in pick 2, where JudgeForceRayHit can tell it OnHover false, and is gone in pick
  // 3 unless pick 2 met it again.
  std::erase_if(s_logHitWidges, [](ForcedHit& hit) { return !std::exchange(hit.met, false); });
}

void JudgeForceRayHit() {
  for (const UIDepthEntry& hit : mHits) {
    if (!hit.uiWidget || !hit.uiWidget->isForceRayHit) continue;
    const auto known =
        std::ranges::find_if(s_logHitWidges, [&](const ForcedHit& f) { return f.widget == hit.uiWidget; });
    if (known == s_logHitWidges.end())
      s_logHitWidges.push_back({hit.uiWidget, true});
    else
      known->met = true;
  }
  for (size_t i = 0; i < s_logHitWidges.size(); ++i) {
    // Goes by index and works on a copy, since an OnHover handler may run code that changes the
    // list and so invalidates references into it.
    const ForcedHit hit = s_logHitWidges[i];
    if (hit.widget && UIRaycast::mRayHitObject != hit.widget->owner())
      UINotices::Notify(hit.widget->owner(), "OnHover", hit.met);
  }
}

SceneObject* pickAt(Vec3 point, int32_t mask) {
  Collider2DQuick* found[UPhysics::s_maxRayCastHit];
  const int32_t count = GlobalConfig::s_bOpenSpeCamreaRay
                            ? UPhysics::OverlapCycleSqrDistance(point, UIRaycast::s_touchFoucsRadius, found)
                            : UPhysics::OverlapPointNonAlloc(point, found);
  collectHits({found, size_t(count)}, mask, point);
  SceneObject* winner = mHits.empty() ? nullptr : mHits.front().go;
  JudgeThroughClick();
  if (count > 1) JudgeForceRayHit();
  return winner;
}

void notifyThrough(const UICameraMouseOrTouch& touch, const char* message, const Value& value, const char* logged) {
  for (size_t i = 0; i < touch.through.size(); ++i) {
    SceneObject* go = touch.through[i].get();
    if (!go) continue;
    UINotices::Notify(go, message, value);
    LDebug::Log(logged, go->name());
  }
}

}  // namespace

bool UIRaycast::_Raycast(Vec3 screenPos) {
  ResetForceRayHit();
  s_throughCtrl.clear();
  for (size_t i = 0; i < UICamera::list.size(); ++i) {
    const UICamera& events = *UICamera::list[i];
    Camera* camera = events.cachedCamera();
    if (!camera) continue;
    currentCamera = camera;
    const Rect view = camera->pixelRect();
    const bool inView =
        screenPos.x >= view.x && screenPos.x <= view.xMax() && screenPos.y >= view.y && screenPos.y <= view.yMax();
    if (camera->targetDisplay != 0 || !inView) continue;

    // The interface lies in the plane z = 0.
    const Ray ray = camera->rayThrough(screenPos);
    float distance;
    if (!raycast(Plane{{0, 0, -1}, 0}, ray, distance)) continue;
    lastWorldPosition = ray.origin + distance * ray.direction;
    if (SceneObject* hit = pickAt(lastWorldPosition, int32_t(camera->cullingMask) & events.evtReceiverMask)) {
      mRayHitObject = hit;
      return true;
    }
  }
  return false;
}

void UIRaycast::Raycast(UICameraMouseOrTouch& touch) {
  // _Raycast leaves mRayHitObject as it was on a miss, so the old hit has to be replaced here, by
  // fallThrough or, when that is empty, by the generic handler.
  if (!_Raycast(Vec3(touch.pos, 0))) mRayHitObject = fallThrough;
  if (!mRayHitObject) mRayHitObject = UINotices::genericEventHandler;
  touch.last = std::exchange(touch.current, mRayHitObject);
  UIPointers::mLastPos = touch.pos;
}

Ray UIRaycast::currentRay() {
  return currentCamera && UIPointers::currentTouch ? currentCamera->rayThrough(UIPointers::currentTouch->pos) : Ray();
}

bool UIRaycast::IsVisible(Vec3 worldPoint, const SceneObject& go) {
  for (UIPanel* panel = above<UIPanel>(go); panel; panel = panel->parentPanel())
    if (!panel->IsVisibleWorldPos(worldPoint)) return false;
  return true;
}

bool UIRaycast::isCovered(const SceneObject& go) {
  const UIPanel* own = above<UIPanel>(go);
  if (!own) return false;
  UIWidget* widget = go.get<UIWidget>();
  const Vec3 middle = widget ? widget->worldCenter() : go.transform().position();
  Collider2DQuick* found[UPhysics::s_maxRayCastHit];
  // With -1 no camera's mask limits the search. This refills mHits but leaves s_throughCtrl to the
  // last real pick.
  collectHits({found, size_t(UPhysics::OverlapPointNonAlloc(middle, found))}, -1, middle);
  for (const UIDepthEntry& hit : mHits) {
    const UIPanel* panel = above<UIPanel>(*hit.go);
    // The topmost hit comes first. For an object on a panel of depth 5, a tap-through collider on
    // panel 10 is passed over and a solid one on panel 8 covers it. A hit on panel 5, or on a
    // child of the object, ends the search as not covered.
    if (!panel || panel->depth() <= own->depth() || hit.go->transform().isChildOf(go.transform())) return false;
    if (!hit.qCollider->isThrough) return true;
  }
  return false;
}

bool UIRaycast::LayerIsEquail(int32_t mask, const SceneObject& go) {
  return int32_t(1u << go.layer() & uint32_t(mask)) > 0;
}

void UIRaycast::notePress(UICameraMouseOrTouch& touch) {
  // s_throughCtrl belongs to whichever pointer picked last, so it is copied only if this pointer's
  // current object is the outcome of that pick.
  const bool isItsPick = touch.current && touch.current == mRayHitObject;  // the controller has none
  touch.through = isItsPick ? s_throughCtrl : std::vector<Ref<SceneObject>>();
}

void UIRaycast::CallThroughOnPress(const UICameraMouseOrTouch& touch, bool press) {
  notifyThrough(touch, "OnPress", press, "OnThroughPress:");
}

void UIRaycast::CallThroughClick(const UICameraMouseOrTouch& touch) {
  notifyThrough(touch, "OnClick", {}, "OnThroughClick:");
}

bool UIRaycast::isForcedHit(const SceneObject& go) {
  return std::ranges::any_of(s_logHitWidges, [&](const ForcedHit& f) { return f.widget && f.widget->owner() == &go; });
}

}  // namespace client
