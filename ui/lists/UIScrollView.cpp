/*
 * Scrolls content by moving the object's transform and shifting the panel's clip offset the
 * opposite way, so that the visible region stays put on the screen. Press and Drag move it
 * directly and build up momentum, and the wheel adds to mScroll; onLate plays both out, restricts
 * the content to the region and finally reports the stop. mShouldMove has to be set for onLate to
 * move anything. Bounds are cached until InvalidateBounds, and layout requests made while the list
 * is hidden wait as wishes until it starts or is enabled again.
 */
#include "ui/lists/UIScrollView.h"

#include "core/Records.h"
#include "platform/base/geometry.h"
#include "platform/base/math.h"
#include "ui/base/PlumeMath.h"
#include "ui/base/PlumeTools.h"
#include "ui/base/RealTime.h"
#include "ui/controls/UIProgressBar.h"
#include "ui/events/UICamera.h"
#include "ui/lists/Centring.h"
#include "ui/lists/Describing.h"
#include "ui/lists/Gliding.h"
#include "ui/lists/Springs.h"
#include "ui/panels/FirstLayout.h"
#include "ui/panels/UIPanel.h"

namespace client {

namespace {
constexpr float kAtRest = 0.0001f;  // of the momentum and the wheel
// The share that is left of a drag step and of the momentum while the content is pulled past its
// end: a pull of 10 moves it by 2.
constexpr float kBeyondTheEnds = 0.2f;

bool isController() { return UICamera::currentScheme() == eControlScheme::eController; }
}  // namespace

void UIScrollView::describe(ClassOf<UIScrollView>& c) {
  using Self = UIScrollView;
  c.name(INTERACTION "UIScrollView").base<StreamDataBehaviour>();
  c.OPEN(movement).OPEN(customMovement).OPEN(dragEffect).OPEN(contentPivot).OPEN(restrictWithinPanel);
  c.OPEN(constrainOnDrag).OPEN(disableDragIfFits).OPEN(smoothDragStart).OPEN(iOSDragEmulation);
  c.OPEN(scrollWheelFactor).OPEN(momentumAmount).OPEN(dampenStrength);
  c.OPEN(horizontalScrollBar).OPEN(verticalScrollBar).OPEN(showScrollBars).SAVE(scale).SAVE(relativePositionOnReset);
  c.MSG(ResetPosition).MSG(UpdatePosition).MSG(InvalidateBounds).MSG(DisableSpring).MSG(OnPan);
  // The cast picks the overload with three flags.
  c.msg("RestrictWithinBounds",
        static_cast<bool (UIScrollView::*)(bool, bool, bool)>(&UIScrollView::RestrictWithinBounds));
  // Opened through its setter, because writing the momentum must also set mShouldMove.
  c.open("currentMomentum", &UIScrollView::currentMomentum, &UIScrollView::setCurrentMomentum);
  FOR_SCRIPTS(list, centerOnChild, panel, bounds, canMoveHorizontally, canMoveVertically, shouldMoveHorizontally,
              shouldMoveVertically, shouldMove, MoveRelative, MoveAbsolute, SetDragAmount, SetDragAmountOnlyView,
              SetDragAmountAndUpdate, Press, Drag, Scroll, isDragging, CheckScrollbars, UpdateScrollbars,
              CallonDragStarted, CallonDragFinished, CallonDragingMoving, CallonMomentumMove, CallonStoppedMoving,
              OnScrollBar);
}

// --- Life

void UIScrollView::onCreated() {
  if (UIPanel* own = panel()) {
    // Without clipping isRestricted() is false, and restrictWithinPanel would have no effect.
    if (own->clipping() == eClipping::eNone) own->setClipping(eClipping::eConstrainButDontClip);
    own->UpdateUIScrollViewInfo();
  }
  if (movement != eMovement::eCustom && lengthSquared(scale) > 0.001f) {
    // Weights from the old field choose the movement: (1, 0) is horizontal, while (0.5, 1) fits
    // none of the plain kinds and becomes the custom movement.
    const Vec2 weights(std::exchange(scale, {}));
    movement = weights == Vec2(1, 0)   ? eMovement::eHorizontal
               : weights == Vec2(0, 1) ? eMovement::eVertical
               : weights == Vec2(1, 1) ? eMovement::eUnrestricted
                                       : eMovement::eCustom;
    if (movement == eMovement::eCustom) customMovement = weights;
  }
  if (contentPivot == ePivot::eTopLeft && relativePositionOnReset != Vec2()) {
    const Vec2 share = std::exchange(relativePositionOnReset, {});
    // The old share counts y from the top, a pivot from the bottom: (0, 1) turns into (0, 0), the
    // lower left.
    contentPivot = PlumeMath::GetPivot({share.x, 1 - share.y});
  }
}

void UIScrollView::onEnabled() {
  list.push_back(this);
  // Evaluated from the right: a drag cut off by hiding sets mGoesBack, and that sets mShouldMove,
  // so onLate reaches comeToRest and can bring the content back. It must come before endDrag,
  // which clears mDragStarted.
  mShouldMove |= mGoesBack |= mDragStarted;
  endDrag();  // that hiding has cut off
  if (mStarted) onStarted();
}

void UIScrollView::onStarted() {
  mStarted = true;
  CheckScrollbars();
  if (mWish || mNextWish) LayOutLater(transform(), bind<&UIScrollView::layOutWish>(this));
}

void UIScrollView::onDisabled() {
  std::erase(list, this);
  // mDragStarted stays as it is; onEnabled needs it to end the drag.
  mPressed = false;
}

// --- The content

UIPanel* UIScrollView::panel() const {
  if (!mPanel) mPanel = object().get<UIPanel>();
  return mPanel.get();
}

const Bounds& UIScrollView::bounds() {
  if (!mCalculatedBounds) {
    mBounds = measure();
    mCalculatedBounds = object().activeInHierarchy();  // a hidden list has no size
    // Grows with each new measurement. KeepInSight compares with it and, at rest, sets it back to
    // the current bounds.
    if (mCalculatedBounds) mLaidOut = merged(mLaidOut, mBounds);
  }
  return mBounds;
}

Bounds UIScrollView::measure() { return PlumeMath::CalculateRelativeWidgetBoundsTransform(&transform()); }

Vec3 UIScrollView::axisWeights() const {
  switch (movement) {
    case eMovement::eHorizontal:
      return {1, 0, 0};
    case eMovement::eVertical:
      return {0, 1, 0};
    case eMovement::eUnrestricted:
      return {1, 1, 0};
    case eMovement::eCustom:
      return {customMovement, 0};
  }
  return {};
}

Vec2 UIScrollView::softBorder() const {
  return panel()->clipping() == eClipping::eSoftClip ? panel()->clipSoftness() : Vec2();
}

bool UIScrollView::overflows(int axis) {
  // Extents are half sizes: 300 with a soft border of 10 against a view of 600 gives 20, which
  // overflows. Rounding lets an excess of up to half a unit pass as fitting.
  return panel() && roundHalfEven(2 * (bounds().extents[axis] + softBorder()[axis]) - panel()->GetViewSize()[axis]) > 0;
}

bool UIScrollView::shouldMove() {
  if (!disableDragIfFits) return true;
  if (!panel()) return false;
  const Vec4 clip = panel()->finalClipRegion();
  for (int axis : {0, 1}) {
    // Position counts as well as size. A region 400 wide around 0 and content from -200 to 260
    // give 0 before and 60 behind, so it should move. A clip size of 0 takes the screen size to
    // either side of the centre instead.
    const double half = clip[axis + 2] != 0 ? clip[axis + 2] / 2 : PlumeTools::GetScreenSize()[axis];
    const double before = clip[axis] - half - bounds().min()[axis], behind = bounds().max()[axis] - clip[axis] - half;
    if (canMove(axis) && std::max(before, behind) > 0.0001) return true;
  }
  return false;
}

bool UIScrollView::isRestricted() const {
  return restrictWithinPanel && panel() && panel()->clipping() != eClipping::eNone;
}

// The way that would bring the content back into the region.
Vec3 UIScrollView::overshoot() {
  return panel() ? panel()->CalculateConstrainOffset(bounds().min(), bounds().max()) : Vec3();
}

// --- Moving it

void UIScrollView::MoveRelative(Vec3 relative) {
  transform().setLocalPosition(transform().localPosition() + relative);
  // Content moved up by 50 lowers the offset by 50. Changing one without the other would carry the
  // region along with the content. Nothing is limited here; that is left to RestrictWithinBounds.
  if (UIPanel* own = panel()) own->setClipOffset(own->clipOffset() - Vec2(relative));
  UpdateScrollbars(false);
}

void UIScrollView::MoveAbsolute(Vec3 absolute) {
  MoveRelative(transformDirection(transform().worldToLocal(), absolute));
}

Vec2 UIScrollView::centreAt(const Bounds& content, Vec2 amount) const {
  // Gives the region's centre for an amount, where 0 is left or top. Content from y = -1000 to 0
  // in a view 400 high, without a soft border, gives -200 for 0 and -800 for 1. A soft border
  // shortens the inset, so that at the ends it lies beyond the content. The caller must have made
  // sure of a panel.
  const Vec2 inset = panel()->GetViewSize() / 2.f - softBorder();
  const Vec2 low = Vec2(content.min()) + inset, high = Vec2(content.max()) - inset;
  return {PlumeMath::Lerp(low.x, high.x, amount.x), PlumeMath::Lerp(high.y, low.y, amount.y)};
}

// An enabled view that has not started yet counts as hidden too, a disabled one on an active
// object does not.
bool UIScrollView::isHidden() const { return !object().activeInHierarchy() || (!mStarted && enabled()); }

// True means that the call has been put off and the caller must return. The new wish replaces the
// earlier one and also drops the one that was to follow it.
bool UIScrollView::Later(Delegate<void()> go) {
  if (!isHidden()) return false;
  mWish = std::move(go);
  mNextWish = nullptr;
  return true;
}

// Keeps the first wish and sets what runs after it.
bool UIScrollView::LaterToo(Delegate<void()> go) {
  if (isHidden()) mNextWish = std::move(go);
  return isHidden();
}

void UIScrollView::layOutWish() {
  InvalidateBounds();
  // Both are taken out before they run, because the first may call SetDragAmount, which clears the
  // fields, or may leave a new wish.
  const auto first = std::exchange(mWish, nullptr), next = std::exchange(mNextWish, nullptr);
  first();
  next();
}

void UIScrollView::SetDragAmount(float x, float y, bool updateScrollbars) {
  // A position asked for now replaces those still waiting, except while mIgnoreCallbacks is set.
  if (!mIgnoreCallbacks) mWish = mNextWish = nullptr;
  Halt();
  UIPanel* own = panel();
  if (!own || bounds().extents.x == 0 || bounds().extents.y == 0) return;
  const Vec2 centre(own->finalClipRegion());
  // From a centre at y = -500 to a wanted one at -200 the way is -300: the content goes down by
  // 300 and the region's centre in content coordinates becomes -200. On an axis that cannot move
  // the way is 0.
  const Vec3 way = alongMovable(Vec3(centre - centreAt(bounds(), {x, y}), 0));
  // With updateScrollbars the transform stays, and only the clip offset changes.
  if (!updateScrollbars) transform().setLocalPosition(transform().localPosition() + way);
  own->setClipOffset(centre - Vec2(way) - Vec2(own->baseClipRegion()));
  if (updateScrollbars) UpdateScrollbars(!isDragging());
}

void UIScrollView::SetDragAmountAndUpdate(float x, float y) {
  if (Later([this, x, y] { SetDragAmountAndUpdate(x, y); })) return;
  SetDragAmount(x, y, false);
  UpdateScrollbars(!isDragging());
}

void UIScrollView::ResetPosition() {
  if (!enabled()) return;
  InvalidateBounds();
  const Vec2 share = PlumeMath::GetPivotOffset(contentPivot);
  // Pivot offsets count y from the bottom, drag amounts from the top.
  SetDragAmountAndUpdate(share.x, 1 - share.y);
}

bool UIScrollView::RestrictWithinBounds(bool instant, bool horizontal, bool vertical) {
  const Vec3 constraint = overshoot() * Vec3(horizontal, vertical, 0);
  // Written as a negation, so that a NaN ends here too instead of moving the content.
  if (!(lengthSquared(constraint) > 0.1f)) return false;
  if (!instant && dragEffect == eDragEffect::eMomentumAndSpring) {
    // The spring has only begun when this returns; true means that a correction was needed, not
    // that it is finished.
    SpringPanel::Begin(object(), onWholePixels(transform().localPosition() + constraint), 8);
    return mGoesBack = true;
  }
  const Bounds before = bounds();
  // Afterwards the momentum ends on the axes that were pushed back, while the other one may coast
  // on.
  MoveRelative(constraint);
  for (int axis : {0, 1})
    if (std::abs(constraint[axis]) > 0.01f) mMomentum[axis] = 0;
  mScroll = 0;
  // The last rows of an endless list come into the region one by one. Those that only change places may never fill it.
  if (lengthSquared(bounds().extents) > lengthSquared(before.extents)) RestrictWithinBounds(true, horizontal, vertical);
  return true;
}

void UIScrollView::KeepInSight() {
  // A waiting wish will lay the list out anyway. When hidden, this call becomes the wish itself.
  if (mWish || mNextWish || Later(bind<&UIScrollView::KeepInSight>(this))) return;
  if (isDragging()) return;
  if (centerOnChild) return centerOnChild->KeepCentred();
  if (!isRestricted()) return;
  const Bounds before = mLaidOut;  // measuring adds the new rows to it
  InvalidateBounds();
  const Vec2 way = glm::abs(Vec2(bounds().center) - Vec2(panel()->finalClipRegion()));
  const Vec2 reach = Vec2(bounds().extents) + panel()->GetViewSize() / 2.f;
  // Content with an extent of 300 and a region 400 high reach 500 together; with their centres
  // that far apart, they no longer overlap.
  const bool isGone = way.x >= reach.x || way.y >= reach.y;
  // At rest one sees as much room behind the new end as behind the old one: none, or that beside a clicked last item.
  // What still moves finds back by itself.
  const bool isAtRest = mMomentum == Vec3() && !isSpringing();
  // How much further the content must move back than with the old bounds. MoveRelative takes this
  // off the clip offset, so the positive product below admits only ways that lead back toward
  // offset zero.
  const Vec3 room = alongMovable(overshoot() - panel()->CalculateConstrainOffset(before.min(), before.max()));
  if (isGone && RestrictWithinBounds(true))
    Halt();
  else if (isAtRest && glm::dot(Vec2(room), panel()->clipOffset()) > 0)
    MoveRelative(room);
  if (isAtRest) mLaidOut = bounds();
  UpdateScrollbars(false);
}

void UIScrollView::DisableSpring() {
  if (auto* spring = object().get<SpringPanel>()) spring->setEnabled(false);
}

void UIScrollView::Halt() {
  mMomentum = {};
  mScroll = 0;
  DisableSpring();
}

void UIScrollView::setCurrentMomentum(Vec3 momentum) {
  mMomentum = momentum;
  mShouldMove = true;
}

// --- Input

void UIScrollView::Press(bool pressed) {
  const int32_t pointer = UICamera::currentTouchID;
  if (!pressed) return LetGo(pointer);
  // A second pointer cannot take over the list while the first still holds it.
  if (isController() || (mPressed && UICamera::isHeldByAnother(mDragID))) return;
  if (!activeAndEnabled()) return;
  mDragID = pointer;
  feel(true);
}

void UIScrollView::LetGo(int32_t pointer) {
  if (isController() || !activeAndEnabled() || (mPressed && UICamera::isHeldByAnother(mDragID, pointer))) return;
  feel(false);
}

void UIScrollView::feel(bool pressed) {
  InvalidateBounds();
  // Content that fits is not grabbed by a press. A release still counts if a drag had started,
  // even when the content has come to fit meanwhile.
  mShouldMove = shouldMove();
  mPressed = pressed && mShouldMove;
  if (mPressed)
    grab();
  else if (!pressed && (mShouldMove || mDragStarted))
    release();
}

void UIScrollView::grab() {
  Halt();
  mLastPos = UICamera::lastWorldPosition;
  mPlane = planeOfPress(transform().rotation());
  mDragStartOffset = {};
  if (UICamera::currentTouch) mStartPos = UICamera::currentTouch->pos;

  // Momentum or a spring may have stopped between pixels; content and offset are both rounded
  // before the drag goes on from there.
  if (UIPanel* own = panel()) own->setClipOffset(onWholePixels(Vec3(own->clipOffset(), 0)));
  transform().setLocalPosition(onWholePixels(transform().localPosition()));
  // With a smooth start the first Drag tells of the beginning, so a mere press does not count as a
  // drag.
  if (smoothDragStart) return;
  mDragStarted = true;
  CallonDragStarted();
}

void UIScrollView::endDrag() {
  // Cleared before the callback, so that one drag is reported as finished once.
  if (std::exchange(mDragStarted, false)) CallonDragFinished();
}

void UIScrollView::release() {
  if (centerOnChild) {
    mDragStarted = false;  // the centring tells what comes of it
    return centerOnChild->Recenter();
  }
  if (!mDragStarted) return;
  // Without a drag effect the content jumps back; with momentum and spring it glides.
  if (isRestricted()) RestrictWithinBounds(dragEffect == eDragEffect::eNone);
  endDrag();
}

void UIScrollView::Drag() {
  UICameraMouseOrTouch* touch = UICamera::currentTouch;
  if (!touch || !mPressed || !mShouldMove || isController() || !activeAndEnabled()) return;
  if (UICamera::isHeldByAnother(mDragID)) return;
  mDragID = UICamera::currentTouchID;  // a script may have pressed it
  touch->clickNotification = eClickNotification::eBasedOnDelta;
  if (smoothDragStart && !std::exchange(mDragStarted, true)) {
    // What the pointer has travelled before the first drag is taken off all later positions. After
    // 12 units the content starts from the press position instead of jumping by 12.
    mDragStartOffset = touch->totalDelta;
    mStartPos = touch->pos - mDragStartOffset;
    CallonDragStarted();
  }
  const std::optional<Vec3> hit = pointOn(mPlane, touch->pos - mDragStartOffset);
  if (!hit) return;
  // The step since the last hit on the plane of the press; the new hit is stored for the next one.
  Vec3 offset = *hit - std::exchange(mLastPos, *hit);
  CallonDragingMoving(touch->pos - mStartPos, touch->pos);
  if (!mPressed) return;  // a handler has ended it

  // The weights apply to the object's own axes, so the step goes to local space, is weighted
  // there, and comes back for MoveAbsolute.
  offset = transform().directionToWorld(transform().directionToLocal(offset) * axisWeights());
  mMomentum = dragEffect == eDragEffect::eNone ? Vec3() : withDragStep(mMomentum, offset, momentumAmount);
  const bool springs = dragEffect == eDragEffect::eMomentumAndSpring;
  if (springs && iOSDragEmulation && lengthSquared(overshoot() * axisWeights()) > 1) {
    offset *= kBeyondTheEnds;
    mMomentum *= kBeyondTheEnds;
  }
  MoveAbsolute(offset);
  if (constrainOnDrag && !springs && isRestricted()) RestrictWithinBounds(true);
}

void UIScrollView::Scroll(float delta) {
  if (activeAndEnabled()) turnWheel(delta);
}

void UIScrollView::turnWheel(float delta) {
  if (scrollWheelFactor == 0) return;
  if (object().activeInHierarchy()) InvalidateBounds();  // a hidden one keeps to what it had
  DisableSpring();
  mShouldMove = mShouldMove || shouldMove();
  // This only stores the turn; coast moves the content by it in the following updates.
  mScroll = withWheelTurn(mScroll, delta, scrollWheelFactor);
}

void UIScrollView::OnPan(Vec2 delta) {
  for (int axis : {0, 1})
    if (bar(axis)) bar(axis)->OnPan(delta);
  // Without bars one axis takes the pan, the horizontal one if both can move.
  if (!bar(0) && !bar(1) && (canMove(0) || canMove(1))) Scroll(canMove(0) ? delta.x : delta.y);
}

// --- After it is let go

void UIScrollView::onLate() {
  if (!mStarted) return;
  const float seconds = RealTime::deltaTime();
  fadeBars(seconds);
  if (!mShouldMove) return;
  if (mPressed) {
    mScroll = 0;
    // The content itself follows the pointer here. Damping the momentum meanwhile means that a
    // pointer held still before its release does not fling the list.
    PlumeMath::SpringDampenVec3(mMomentum, 9, seconds);
  } else if (lengthSquared(mMomentum) > kAtRest * kAtRest || std::abs(mScroll) > kAtRest) {
    coast(seconds);
  } else {
    comeToRest();
  }
}

void UIScrollView::coast(float seconds) {
  // The wheel feeds the momentum bit by bit: an mScroll of 2 takes 0.1 off the y momentum of a
  // vertical view, then mScroll itself fades toward 0.
  mMomentum -= axisWeights() * (mScroll * 0.05f);
  mScroll = PlumeMath::SpringLerpFloat(mScroll, 0, 20, seconds);
  MoveAbsolute(PlumeMath::SpringDampenVec3(mMomentum, dampenStrength, seconds));
  if (isRestricted()) {
    if (!centerOnChild || !centerOnChild->activeAndEnabled()) {
      RestrictWithinBounds(false);
    } else if (centerOnChild->nextPageThreshold == 0) {
      centerOnChild->Recenter();
    } else {
      // With a page threshold the list does not coast; the next onLate finds it at rest and goes
      // to comeToRest.
      mMomentum = {};
      mScroll = 0;
    }
  }
  CallonMomentumMove();
}

bool UIScrollView::isSpringing() const {
  const auto* spring = object().get<SpringPanel>();
  return spring && spring->enabled();
}

void UIScrollView::comeToRest() {
  mMomentum = {};
  mScroll = 0;
  // One that a press has held up goes on. One that has arrived may rest outside, as a centred first item does.
  const auto* spring = object().get<SpringPanel>();
  // Disabling a spring keeps its target, so a disabled one whose target differs from the current
  // position was stopped on its way.
  const bool isHeldUp = spring && !spring->enabled() && spring->target != transform().localPosition();
  const bool goesBack = std::exchange(mGoesBack, false) || isHeldUp;
  if (goesBack && centerOnChild && centerOnChild->activeAndEnabled())
    centerOnChild->Recenter();
  else if (goesBack && isRestricted() && lengthSquared(alongMovable(overshoot())) > 0.1f * 0.1f)
    RestrictWithinBounds(false);  // other rows of an endless list may show by now
  // mShouldMove stays set while a spring runs, so this method is called again until it has ended,
  // and the stop is reported after that.
  if (isSpringing()) return;
  mShouldMove = false;
  CallonStoppedMoving();
}

// --- Notifications

void UIScrollView::CallonDragStarted() {
  // The notification's argument is built only when there is a listener.
  if (!m_onDragStarted.empty()) m_onDragStarted(raiseUserId(s_DicDragStart, owner()));
}

void UIScrollView::CallonDragingMoving(Vec2 delta, Vec2 curVal) {
  if (!m_onDragingMoving.empty()) m_onDragingMoving(delta, curVal, raiseUserId(s_DicDragID, owner()));
}

void UIScrollView::CallonDragFinished() {
  if (!m_onDragFinished.empty()) m_onDragFinished(raiseUserId(s_DicProgressFiniish, owner()));
}

}  // namespace client
