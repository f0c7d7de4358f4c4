/*
 * Links a rectangle to the nearest one above it and to the root, and turns its four anchors into a
 * place in the parent's space. onStarted, and later onEnabled, run OnInit, which enters the
 * rectangle in its parent's list. onUpdate goes through ResetAnchors, which looks up the camera
 * and the targets, to UpdateAnchorsInternal, which lets the targets move first and then calls
 * OnAnchor; a subclass can get its edges from anchoredEdges. mUpdateFrame and mUpdateAnchors tell
 * whether that pass is still due in this frame.
 */
#include "ui/panels/UIRect.h"

#include <algorithm>

#include "core/Records.h"
#include "platform/base/geometry.h"
#include "platform/base/log.h"
#include "platform/base/rounding.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "ui/base/PlumeTools.h"
#include "ui/base/Spaces.h"
#include "ui/panels/AnchorPoint.h"
#include "ui/panels/UICaches.h"
#include "ui/panels/UIRoot.h"

namespace client {

namespace {

// The anchors of a rectangle that covers its target: left, bottom, right, top.
const Vec4 kWholeTarget(0, 0, 1, 1);

Transform* transformOf(const SceneObject* go) { return go ? &go->transform() : nullptr; }

}  // namespace

// --- Its place among the others

UIRect* UIRect::findParent() {
  // The search starts one step up, so that the rectangle cannot find itself.
  const Transform* above = transform().parent();
  mParent = above ? above->object().getInParent<UIRect>(true) : nullptr;
  // Set even when there is none, so that parent() does not search again at each call.
  mParentFound = true;
  // Those above may have been moved without being told. Where what they remember leads back here, they look again.
  UIRect* at = mParent.get();
  while (at && at != this) at = at->mParent.get();
  // If the walk above ended at the top, `at` starts as this one and nothing is done. If it came
  // back here, those from mParent up to this one forget their parent, while this one keeps what it
  // has just found.
  for (at = at ? mParent.get() : this; at != this; at = std::exchange(at->mParent, nullptr).get())
    at->mParentFound = false;
  return mParent.get();
}

UIRoot* UIRect::root() {
  // Only a rectangle with none above it searches for the root and remembers it; the others pass
  // the question upwards and store nothing.
  if (UIRect* above = parent()) return above->root();
  if (!mRootSet) mRoot = object().getInParent<UIRoot>(true);
  mRootSet = true;
  return mRoot.get();
}

void UIRect::joinParent() {
  leaveParent();
  UIRect* above = parent();
  if (!above) return;
  // The same for the lists of children: no ring may close.
  for (UIRect* at = above; at; at = at->mJoined.get())
    if (at->mJoined && !at->transform().isChildOf(at->mJoined->transform())) {
      // `at` is still listed under one that is no longer above it, so it moves to its right list
      // before this one joins.
      at->findParent();
      at->joinParent();
    }
  // The storage comes from a pool, to which onDisabled gives it back. A list that is merely empty
  // still has its capacity and is kept.
  if (above->mChildren.capacity() == 0) above->mChildren = UIRectBetterListPool::GetCacheList();
  above->mChildren.push_back(this);
  mJoined = above;
}

void UIRect::leaveParent() {
  if (!mJoined) return;
  auto& siblings = mJoined->mChildren;
  // The entry can be missing: a parent that was disabled has given its list away while mJoined
  // here still points to it. Otherwise the last child fills the gap, so the order of the children
  // is not kept.
  if (const auto at = std::ranges::find(siblings, this, &Ref<UIRect>::get); at != siblings.end()) {
    *at = std::move(siblings.back());
    siblings.pop_back();
  }
  mJoined = nullptr;
}

void UIRect::ParentHasChanged() {
  // The root can be another one even where the nearest rectangle stays the same.
  mRootSet = false;
  // findParent stands first because it must run for a disabled rectangle too, to refresh mParent.
  // Joining the list is then left to OnInit when it is enabled again.
  if (findParent() == mJoined.get() || !activeAndEnabled()) return;
  joinParent();
  Invalidate(true);  // it takes another one's alpha
}

void UIRect::Invalidate(bool includeChildren) {
  mChanged = true;
  // Going by index, with the size read anew in each round, bears an override that changes the list
  // on the way.
  for (size_t i = 0; includeChildren && i < mChildren.size(); ++i)
    if (UIRect* child = mChildren[i].get()) child->Invalidate(true);
}

// --- The camera

Camera* UIRect::anchorCamera() {
  if (!mAnchorsCached) ResetAnchors();
  // ResetAnchors may have found no camera; then the search is repeated at each call until there is
  // one.
  if (!mCam) mCam = PlumeTools::FindCameraForLayer(object().layer());
  return mCam.get();
}

float UIRect::GetCameraRayDistance() {
  const Camera* cam = anchorCamera();
  if (!cam) return 0;
  const Ray view{cam->transform().position(), cam->transform().forward()};
  float distance = 0;
  // In perspective the distance is measured along the view direction to the plane in which the
  // rectangle lies.
  if (!cam->orthographic && raycast(planeThrough(transform().position(), -transform().forward()), view, distance))
    return distance;
  // An orthographic view looks the same at any depth, so the middle of its range will do: near 1
  // and far 9 give 5. A perspective ray that misses the plane ends here too.
  return (cam->nearPlane + cam->farPlane) / 2;
}

Sides UIRect::GetSides(const Transform* relativeTo) {
  if (const Camera* cam = anchorCamera())
    return PlumeTools::GetSidesDepthRelative(*cam, GetCameraRayDistance(), relativeTo);
  return moved(between(&transform(), relativeTo), {});
}

Vec3 UIRect::GetLocalPos(const AnchorPoint& anchor, const Transform* relativeTo) {
  const Camera* cam = anchorCamera();
  if (!cam || !anchor.targetCam || !anchor.target) return transform().localPosition();
  const Rect share = anchor.targetCam->viewport();
  const Vec3 seen = anchor.targetCam->worldToViewport(anchor.target->position());
  // The place within the target camera's view becomes a place on the screen, which this camera
  // takes as its own viewport. With a share that starts at 0.5 and is 0.5 wide, a target seen at
  // 0.5 comes to 0.5 * 0.5 + 0.5 = 0.75.
  Vec3 point = cam->viewportToWorld({seen.x * share.width + share.x, seen.y * share.height + share.y, seen.z});
  if (relativeTo) point = transformPoint(worldToHome(*relativeTo), point);
  // Only x and y go to whole units; z stays exact, as anchoredEdges tests its sign.
  return Vec3(roundHalfUp(point.x), roundHalfUp(point.y), point.z);
}

// --- Anchors

std::array<AnchorPoint*, 4> UIRect::anchors() {
  const auto made = [](std::shared_ptr<AnchorPoint>& anchor, float relative) {
    if (!anchor) anchor = std::make_shared<AnchorPoint>(relative);
    return anchor.get();
  };
  // This order is shared by kWholeTarget, the offsets in setAnchors and the edges in
  // anchoredEdges: even places are horizontal, odd ones vertical. A new anchor gets 0 or 1, so
  // that it sits on the same side of its target.
  return {made(leftAnchor, 0), made(bottomAnchor, 0), made(rightAnchor, 1), made(topAnchor, 1)};
}

bool UIRect::GetIsAnchoredHorizontally() const {
  return isFullyAnchored() && (hasTarget(leftAnchor) || hasTarget(rightAnchor));
}

bool UIRect::GetIsAnchoredVertically() const {
  return isFullyAnchored() && (hasTarget(bottomAnchor) || hasTarget(topAnchor));
}

void UIRect::UpdateAnchorPoint(AnchorType type) {
  if (type == mAnchorType) return;
  mAnchorType = type;
  // Called for any new type, as this also makes the anchors that are missing.
  const auto all = anchors();
  if (type == AnchorType::None)
    for (int i = 0; i < 4; ++i) all[size_t(i)]->SetRelative(nullptr, kWholeTarget[i], 0);
}

// Without `relative` the anchors keep their numbers.
void UIRect::setAnchors(Transform* target, const Vec4* relative, const std::array<int32_t, 4>& absolute) {
  // Only a free rectangle changes its type here; one that is already anchored keeps the type it
  // has.
  if (!isFullyAnchored()) UpdateAnchorPoint(AnchorType::Unified);
  const auto all = anchors();
  for (size_t i = 0; i < 4; ++i) {
    all[i]->target = target;
    if (!relative) continue;
    all[i]->relative = (*relative)[int(i)];
    all[i]->absolute = absolute[i];
  }
  // The anchors still hold the rectangle and camera of the former target, so these are looked up
  // before the new one is applied.
  ResetAndUpdateAnchors();
}

void UIRect::SetAnchorTransform(Transform* t) {
  // Unlike the other setters, this one also replaces an anchored type that is already set.
  UpdateAnchorPoint(AnchorType::Unified);
  setAnchors(t, nullptr, {});
}

void UIRect::SetAnchorGo(const SceneObject* go) { setAnchors(transformOf(go), nullptr, {}); }

void UIRect::SetAnchorGoAbs(const SceneObject* go, int32_t left, int32_t bottom, int32_t right, int32_t top) {
  setAnchors(transformOf(go), &kWholeTarget, {left, bottom, right, top});
}

void UIRect::SetAnchorGoRel(const SceneObject* go, float left, float bottom, float right, float top) {
  SetAnchorGoAbsRel(go, left, 0, bottom, 0, right, 0, top, 0);
}

void UIRect::SetAnchorGoAbsRel(const SceneObject* go, float left, int32_t leftOffset, float bottom,
                               int32_t bottomOffset, float right, int32_t rightOffset, float top, int32_t topOffset) {
  const Vec4 relative(left, bottom, right, top);
  setAnchors(transformOf(go), &relative, {leftOffset, bottomOffset, rightOffset, topOffset});
}

void UIRect::SetAnchorAbsRel(float left, int32_t leftOffset, float bottom, int32_t bottomOffset, float right,
                             int32_t rightOffset, float top, int32_t topOffset) {
  // Without a parent the target is null: the numbers are stored, but no edge is tied and OnAnchor
  // is not called.
  const Transform* above = transform().parent();
  SetAnchorGoAbsRel(above ? above->owner() : nullptr, left, leftOffset, bottom, bottomOffset, right, rightOffset, top,
                    topOffset);
}

void UIRect::SetScreenRect(int32_t left, int32_t top, int32_t width, int32_t height) {
  // Offsets count upwards from the parent's edges, so y changes its sign. Left 10, top 20 and a
  // size of 100 by 50 give left 0 + 10, bottom 1 - 70, right 0 + 110 and top 1 - 20.
  SetAnchorAbsRel(0, left, 1, -top - height, 0, left + width, 1, -top);
}

void UIRect::ResetAnchors() {
  mCam = PlumeTools::FindCameraForLayer(object().layer());
  mUpdateAnchors = mAnchorsCached = true;
  // Forgetting the frame lets the anchors be applied again even if they already were in this one.
  mUpdateFrame = -1;
  if (!isFullyAnchored()) return;
  for (AnchorPoint* anchor : anchors()) {
    const SceneObject* target = anchor->target ? anchor->target->owner() : nullptr;
    anchor->rect = target ? target->get<UIRect>() : nullptr;
    // A target with a rectangle is measured by its sides. Only one without needs a camera, through
    // which GetLocalPos finds where it is seen.
    anchor->targetCam = target && !anchor->rect ? cameraThatDraws(target->layer()) : nullptr;
  }
}

void UIRect::UpdateAnchors() {
  if (isAnchored()) UpdateAnchorsInternal(currentFrame());
}

void UIRect::ResetAndUpdateAnchors() {
  ResetAnchors();
  UpdateAnchors();
}

void UIRect::UpdateWindowsAnchors() {
  logInfo("UpdateWindowsAnchors");
  UpdateAnchorsInternal(currentFrame());
}

void UIRect::UpdateAnchorsInternal(int32_t frame) {
  if (!mAnchorsCached) ResetAnchors();
  // Noted before the targets are updated: two rectangles tied to each other would otherwise call
  // one another without end. It also has to follow ResetAnchors, which clears the number.
  mUpdateFrame = frame;
  // While it is hidden, those that are tied to it ask for its place each time.
  mUpdateAnchors = updateAnchors == eAnchorUpdate::eOnEnable && !object().activeInHierarchy();
  if (!isFullyAnchored()) return;
  bool anchored = false;
  for (const AnchorPoint* anchor : anchors()) {
    if (!anchor->target) continue;
    anchored = true;
    UIRect* rect = anchor->rect.get();
    if (!rect || rect->mUpdateFrame == frame) continue;
    // A target takes its own place first. Before the first frame it does so again: scripts may still change things.
    const bool staysDue = rect->mUpdateAnchors && !rect->mStarted && !mStarted;
    rect->onUpdate();
    rect->mUpdateAnchors |= staysDue;
  }
  if (anchored) OnAnchor();
}

UIRect::AnchoredEdges UIRect::anchoredEdges(Vec4 own) {
  const Transform* space = transform().parent();
  const auto all = anchors();
  AnchoredEdges result{own};
  // Neighbours mostly have the same target, which is asked once.
  const Transform* asked = nullptr;
  std::optional<Sides> sides;
  Vec3 point(0.0f);
  for (int i = 0; i < 4; ++i) {
    const AnchorPoint& anchor = *all[size_t(i)];
    if (!anchor.target) continue;
    if (anchor.target != asked) {
      asked = anchor.target.get();
      sides = anchor.GetSides(space);
      if (!sides) point = GetLocalPos(anchor, space);
    }
    // The index modulo 2 picks x or y. For a target without sides both opposite edges start from
    // its point: at x = 40, offsets of -10 and 10 give a left edge of 30 and a right edge of 50.
    result.edges[i] = (sides ? anchor.between(*sides, i % 2) : point[i % 2]) + float(anchor.absolute);
  }
  // `point` belongs to the last target asked, so its depth counts only if all four share that
  // target. With no target at all it is still zero, and the result is false.
  const bool oneTarget = std::ranges::all_of(all, [&](const AnchorPoint* a) { return a->target == asked; });
  result.behindCamera = oneTarget && !sides && point.z < 0;
  return result;
}

void UIRect::MoveAnchorsTo(float x, float y, float width, float height) {
  if (!isAnchored()) return;
  // The reverse of anchoredEdges: the edges are given and the anchors work out their numbers. For
  // that they need their targets' rectangles and cameras, which must be looked up first.
  if (!mAnchorsCached) ResetAnchors();
  const Transform* space = transform().parent();
  const auto [left, bottom, right, top] = anchors();
  left->SetHorizontal(space, x);
  right->SetHorizontal(space, x + width);
  bottom->SetVertical(space, y);
  top->SetVertical(space, y + height);
}

// --- Life

void UIRect::onCreated() {
  if (isFullyAnchored()) anchors();  // a view may store only some of them
}

void UIRect::onEnabled() {
  mUpdateFrame = -1;
  if (updateAnchors == eAnchorUpdate::eOnEnable) {
    // Targets may have changed while it was disabled, so the next update looks them up again.
    mAnchorsCached = false;
    mUpdateAnchors = true;
  }
  // The first time, onStarted is still to come and calls OnInit itself.
  if (mStarted) OnInit();
  // Cleared once more, as an override of OnInit may have applied the anchors and noted this frame.
  mUpdateFrame = -1;
}

void UIRect::onStarted() {
  mStarted = true;
  OnInit();
  OnStart();
}

void UIRect::OnInit() {
  mChanged = true;
  // Must come before joinParent, which would otherwise join the remembered parent.
  mParentFound = mRootSet = false;
  joinParent();
}

void UIRect::onUpdate() {
  if (!mAnchorsCached) ResetAnchors();
  const int32_t frame = currentFrame();
  // A rectangle tied to this one may already have had it updated in this frame; then its own turn
  // does nothing, unless the anchors have become due again.
  if (mUpdateFrame == frame && !mUpdateAnchors) return;
  if (updateAnchors == eAnchorUpdate::eOnUpdate || mUpdateAnchors) UpdateAnchorsInternal(frame);
  OnUpdate();
}

void UIRect::onDisabled() {
  // When it comes back, others may ask for its place before it is told.
  mUpdateFrame = -1;
  mUpdateAnchors |= updateAnchors == eAnchorUpdate::eOnEnable;
  leaveParent();
  // The children are not told. Their mJoined still points here, which leaveParent allows for.
  UIRectBetterListPool::PushCacheList(std::exchange(mChildren, {}));
  mParentFound = mRootSet = false;
  mRoot = nullptr;
  mParent = nullptr;
}

void UIRect::describe(ClassOf<UIRect>& c) {
  c.name("Varnel.CommonSystem.UICommon.Internal.UIRect").base<StreamDataBehaviour>();
  c.save("mAnchorType", &UIRect::mAnchorType).open("updateAnchors", &UIRect::updateAnchors);
  c.open("leftAnchor", &UIRect::leftAnchor).open("rightAnchor", &UIRect::rightAnchor);
  c.open("bottomAnchor", &UIRect::bottomAnchor).open("topAnchor", &UIRect::topAnchor);
  c.open("alpha", &UIRect::GetAlpha, &UIRect::SetAlpha).open("isAnchored", &UIRect::isAnchored);
  c.open("cachedGameObject", +[](UIRect& rect) { return &rect.object(); });
  c.open("cachedTransform", +[](UIRect& rect) { return &rect.transform(); });
  c.msg("UpdateAnchors", &UIRect::UpdateAnchors).msg("ResetAnchors", &UIRect::ResetAnchors);
  c.msg("ResetAndUpdateAnchors", &UIRect::ResetAndUpdateAnchors);
  c.msg("UpdateWindowsAnchors", &UIRect::UpdateWindowsAnchors).msg("ParentHasChanged", &UIRect::ParentHasChanged);
  FOR_SCRIPTS(parent, HasParent, root, finalAlpha, GetAlpha, SetAlpha, CalculateFinalAlpha, Invalidate, SetRect,
              UpdateAnchorPoint, isFullyAnchored, GetIsAnchoredHorizontally, GetIsAnchoredVertically, GetCanBeAnchored,
              SetAnchorTransform, SetAnchorGo, SetAnchorGoAbs, SetAnchorGoRel, SetAnchorGoAbsRel, SetAnchorAbsRel,
              SetScreenRect, anchorCamera, GetCameraRayDistance, GetLocalPos, GetLocalCorners, GetWorldCorners,
              GetSides);
}

}  // namespace client
