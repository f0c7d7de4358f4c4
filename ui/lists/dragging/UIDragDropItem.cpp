/*
 * Lifts an object out of its list with the pointer, carries it below a shared drag root and puts
 * it down in a container or back where it came from. A press records the touch that holds the
 * item; OnDragStart or, for press and hold, the update of a later frame then begins the drag, of
 * the item itself or of a fresh copy. The start of a drag stores parent, siblings and position,
 * and the release uses them to undo the move. A release runs once per drag, guarded by mDragging,
 * while an item that is being destroyed just leaves draggedItems.
 */
#include "ui/lists/dragging/UIDragDropItem.h"

#include <ranges>

#include "components/picking/Collider2DQuick.h"
#include "core/Records.h"
#include "core/config/GlobalConfig.h"
#include "platform/object/collider.h"
#include "platform/object/message.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "ui/base/PlumeTools.h"
#include "ui/controls/UIButton.h"
#include "ui/controls/UIToggle.h"
#include "ui/events/UICamera.h"
#include "ui/lists/Describing.h"
#include "ui/lists/Gliding.h"
#include "ui/lists/Springs.h"
#include "ui/lists/UIDragScrollView.h"
#include "ui/lists/UIGrid.h"
#include "ui/lists/UIScrollView.h"
#include "ui/lists/UITable.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIRoot.h"
#include "ui/tweens/TweenKinds.h"

namespace client {

void UIDragDropContainer::describe(ClassOf<UIDragDropContainer>& c) {
  using Self = UIDragDropContainer;
  c.name(INTERACTION "UIDragDropContainer").base<StreamDataBehaviour>().OPEN(reparentTarget);
}

void UIDragDropContainer::onStarted() {
  // OnDragDropRelease() falls back to the same transform, so a container takes drops even before
  // it has started.
  if (!reparentTarget) reparentTarget = &transform();
}

void UIDragDropRoot::describe(ClassOf<UIDragDropRoot>& c) {
  c.name(INTERACTION "UIDragDropRoot").base<StreamDataBehaviour>();
  FOR_SCRIPTS(root);
}

void UIDragDropRoot::onEnabled() {
  // Roots form a chain through mBefore: with A enabled and then B, root is B and B remembers A, so
  // that disabling B gives the place back to A.
  mBefore = std::exchange(root, &transform());
  list.push_back(this);
}

void UIDragDropRoot::onDisabled() {
  std::erase(list, this);
  // A root that leaves from the middle is cut out of the chain. With A, B and C enabled in turn,
  // disabling B makes C remember A, and C later restores A instead of a root that is off.
  for (UIDragDropRoot* later : list)
    if (later->mBefore == &transform()) later->mBefore = mBefore;
  if (root == &transform()) root = mBefore;
}

void UIDragDropItem::describe(ClassOf<UIDragDropItem>& c) {
  using Self = UIDragDropItem;
  c.name(INTERACTION "UIDragDropItem").base<StreamDataBehaviour>();
  c.OPEN(restriction).OPEN(pressAndHoldDelay).OPEN(cloneOnDrag).OPEN(interactable);
  c.MSG(OnPress).MSG(OnDragStart).MSG(OnDrag).MSG(OnDragEnd).MSG(EnableDragScrollView);
  FOR_SCRIPTS(StartDragging, StopDragging, draggedItems);
}

// --- Input

UICameraMouseOrTouch* UIDragDropItem::touch() const {
  if (!mTouch) return nullptr;
  // kNoTouch is a holder too, the controller; an empty mTouch is what says that nothing has
  // pressed the item.
  return *mTouch == UICamera::kNoTouch ? &UICamera::controller : UICamera::GetTouch(*mTouch);
}

bool UIDragDropItem::isOwnTouch() const { return UICamera::currentTouch && mTouch == UICamera::currentTouchID; }

void UIDragDropItem::OnPress(bool pressed) {
  if (pressed) {
    // A second finger is turned away while the first still presses, so mTouch keeps naming the one
    // that came first.
    if (!interactable || mPressed || isSideButton() || !UICamera::currentTouch) return;
    mTouch = UICamera::currentTouchID;
    // With the default delay of 1, a press at 10.0 s can become a drag once the unscaled clock has
    // passed 11.0 s.
    mDragStartTime = unscaledTime() + pressAndHoldDelay;
    mPressed = true;
  } else if (isOwnTouch()) {
    // With mTouch gone followsTouch() is false, so a drop on a container needs OnDragEnd() to come
    // before this release.
    mPressed = false;
    mTouch.reset();
    // One that was picked up by holding, and never moved, hears of no end of a drag.
    StopDragging(nullptr);
  }
}

bool UIDragDropItem::isHeldLongEnough() const {
  return restriction == eRestriction::ePressAndHold && mPressed && !mDragging && unscaledTime() > mDragStartTime;
}

void UIDragDropItem::onUpdate() {
  if (isOrphaned())
    StopDragging(nullptr);
  else if (isHeldLongEnough())
    StartDragging();
}

// The view that it was taken from has closed meanwhile.
bool UIDragDropItem::isOrphaned() const {
  // A copy goes by the parent of its original. A reference that was set and is empty now stands
  // for a destroyed parent; everSet() tells that from an item that had none.
  const Ref<Transform>& home = mSource.everSet() ? mSource : mParent;
  return mDragging && home.everSet() && !(home && home->object().activeInHierarchy());
}

void UIDragDropItem::OnDragStart() {
  if (!followsTouch()) return;
  const Vec2 way = glm::abs(UICamera::currentTouch->totalDelta);
  if (restriction == eRestriction::ePressAndHold) {
    // In a list that can move vertically, a way of (2, 10) before the delay is over gives up the
    // press, so the drag can't start in the middle of scrolling. After the delay the press stands,
    // and onUpdate() starts the drag.
    if (unscaledTime() <= mDragStartTime && isScrolledBy(way)) mPressed = false;  // that is no holding
    return;
  }
  // A way of (3, 8) is refused by eHorizontal and accepted by eVertical; equal parts such as (5,
  // 5) pass both tests.
  if (restriction == eRestriction::eHorizontal && way.x < way.y) return;
  if (restriction == eRestriction::eVertical && way.y < way.x) return;
  StartDragging();
}

bool UIDragDropItem::isScrolledBy(Vec2 way) const {
  const auto* handle = object().get<ScrollViewHandle>();
  UIScrollView* view = handle ? handle->scrollView.get() : nullptr;
  return view && view->shouldMove() && (way.x > way.y ? view->canMoveHorizontally() : view->canMoveVertically());
}

void UIDragDropItem::OnDrag(Vec2 delta) {
  if (mDragging && followsTouch()) OnDragDropMove(mRoot ? delta * mRoot->pixelSizeAdjustment() : delta);
}

void UIDragDropItem::OnDragEnd() {
  if (followsTouch()) StopDragging(UICamera::hoveredObject());
}

void UIDragDropItem::onFocus(bool focused) {
  if (!focused) StopDragging(nullptr);
}

void UIDragDropItem::onDisabled() {
  mPressed = false;
  mTouch.reset();
  // Still enabled in an active object means that the object itself is going away. Then it must not
  // be given a new parent or a delayed call, so the release is skipped and just the end of the
  // drag is recorded. A copy takes the ordinary way, which destroys it anyway.
  const bool isBeingDestroyed = enabled() && object().activeInHierarchy();
  if (isBeingDestroyed && !cloneOnDrag && std::exchange(mDragging, false)) return OnDragDropEnd();
  StopDragging(nullptr);
}

// --- Picking it up

void UIDragDropItem::StartDragging() {
  if (!interactable || mDragging) return;
  if (!cloneOnDrag) return dragItself();
  const Transform& own = transform();
  SceneObject* copy = PlumeTools::AddChildPrefab(own.parent() ? own.parent()->owner() : nullptr, owner());
  if (!copy) return;
  // The copy has to start exactly over the original, because a drag adds steps to its position and
  // doesn't set it to the pointer's.
  copy->transform().setLocalPosition(own.localPosition());
  copy->transform().setLocalRotation(own.localRotation());
  copy->transform().setLocalScale(own.localScale());
  handOverTo(*copy->get<UIDragDropItem>());
}

void UIDragDropItem::dragItself() {
  mDragging = true;
  OnDragDropStart();
}

void UIDragDropItem::moveOwnPanels(const SceneObject& item, const Transform* from, const Transform* to) {
  const auto depthOf = [](const Transform* place) {
    const UIPanel* panel = place ? UIPanel::Find(*place) : nullptr;
    return panel ? panel->depth() : 0;
  };
  // From a panel of depth 10 to one of depth 100, up is 90 and a panel of the item's own at 12
  // ends at 102. A place without a panel counts as depth 0.
  const int32_t up = depthOf(to) - depthOf(from);
  for (UIPanel* panel : item.getAllInChildren<UIPanel>(true)) panel->setDepth(panel->depth() + up);
}

void UIDragDropItem::handOverTo(UIDragDropItem& copy) {
  auto *colour = object().get<UIButtonColor>(), *copysColour = copy.object().get<UIButtonColor>();
  if (colour && copysColour) copysColour->setDefaultColor(colour->defaultColor());
  // As it starts, it would uncheck the others of its group.
  for (UIToggle* toggle : copy.object().getAllInChildren<UIToggle>(true)) destroyNow(toggle);

  UICameraMouseOrTouch* pointer = touch();
  // The touch must take the copy for what it has pressed and drags, or the rest of the gesture
  // would still belong to the original.
  if (pointer && pointer->pressed == owner())
    pointer->current = pointer->pressed = pointer->dragged = pointer->last = copy.owner();
  mPressed = false;
  copy.mSource = transform().parent();
  copy.mTouch = std::exchange(mTouch, std::nullopt);
  copy.mPressed = true;
  // OnClone() comes before the drag starts, so an override still finds the copy under the parent
  // it was created in.
  copy.OnClone(object());
  copy.dragItself();

  // Holding starts a drag between the notices, when no pointer is the current one.
  UICameraMouseOrTouch* const before = UICamera::currentTouch;
  const int32_t idBefore = UICamera::currentTouchID;
  if (!before && pointer) {
    UICamera::currentTouch = pointer;
    UICamera::currentTouchID = *copy.mTouch;
  }
  // The touch has passed to the copy, so this item's own OnPress() ignores the release; the two
  // notices are for the other components of the object.
  UICamera::Notify(owner(), "OnPress", false);
  UICamera::Notify(owner(), "OnHover", false);
  UICamera::currentTouch = before;
  UICamera::currentTouchID = idBefore;
}

void UIDragDropItem::OnDragDropStart() {
  if (std::ranges::find(draggedItems, this) == draggedItems.end()) draggedItems.push_back(this);
  if (auto* handle = object().get<ScrollViewHandle>()) handle->setEnabled(false);
  setInputEnabled(false);  // so that the pointer finds what lies below it

  Transform& own = transform();
  // Taken before setParent() below, while the item is still in its old place; takePlaceBack()
  // searches from its own slot in mSiblings.
  mParent = own.parent();
  mSiblings.clear();
  if (mParent) mSiblings.assign(mParent->children().begin(), mParent->children().end());
  mPositionInParent = own.localPosition();
  mRoot = object().getInParent<UIRoot>();
  if (UIDragDropRoot::root) {
    // The panels go first, since the depth of the old place is read through own.parent(), which
    // setParent() changes.
    moveOwnPanels(object(), own.parent(), UIDragDropRoot::root.get());
    own.setParent(UIDragDropRoot::root.get(), Transform::Keep::World);
  }
  own.setLocalPosition({Vec2(own.localPosition()), 0});
  // A running tween or spring would write the position too and pull against the pointer.
  if (auto* tween = object().get<TweenPosition>()) tween->setEnabled(false);
  SpringPosition::Stop(object());
  PlumeTools::MarkParentAsChanged(object());
  requestLayout();
}

// By units of the root, which are others than its parent's in a window that is scaled.
void UIDragDropItem::OnDragDropMove(Vec2 delta) {
  Vec3 way(delta, 0);
  // A step goes from the root's space to the world and from there into the parent's. With a root
  // scaled by 0.5 and a parent by 0.25 in the world, 10 units become 5 and then 20.
  if (mRoot) way = transformDirection(mRoot->transform().localToWorld(), way);
  if (const Transform* parent = mRoot ? transform().parent() : nullptr)
    way = transformDirection(parent->worldToLocal(), way);
  transform().setLocalPosition(transform().localPosition() + way);
}

// --- Putting it down

void UIDragDropItem::sendHome(const Transform& parent) {
  // Goes through a snapshot, since a release takes items out of draggedItems. Each is looked up
  // again before use, because the release of one may have ended another.
  for (UIDragDropItem* item : std::vector(draggedItems))
    if (std::ranges::find(draggedItems, item) != draggedItems.end() && !item->cloneOnDrag && item->mParent == &parent)
      item->StopDragging(nullptr);
}

void UIDragDropItem::StopDragging(SceneObject* surface) {
  // The flag is cleared before the release runs, so OnDragEnd() followed by the end of the press
  // puts the item down once.
  if (std::exchange(mDragging, false)) OnDragDropRelease(surface);
}

void UIDragDropItem::OnDragDropRelease(SceneObject* surface) {
  auto* container = surface ? surface->getInParent<UIDragDropContainer>() : nullptr;
  const bool isHomeless = !container && mParent.everSet() && !mParent;  // its view was destroyed meanwhile
  // mDragging is false by now, so the onDisabled() that comes with the destruction releases
  // nothing a second time.
  if (cloneOnDrag || isHomeless) {
    destroy(owner());
    return OnDragDropEnd();
  }
  // The handles let go of the old list's view; EnableDragScrollView() has them look for the one at
  // the new place.
  for (auto* handle : object().getAllInChildren<ScrollViewHandle>()) handle->scrollView = nullptr;
  setInputEnabled(true);

  Transform& own = transform();
  // Kept because a container overwrites mParent. Comparing the two tells a return from a move,
  // also when the container leads back to the old parent.
  const Ref<Transform> home = mParent;
  if (container) mParent = container->reparentTarget ? container->reparentTarget.get() : &container->transform();
  if (own.parent() != mParent.get()) {
    moveOwnPanels(object(), own.parent(), mParent.get());
    own.setParent(mParent.get(), Transform::Keep::World);
    if (mParent == home) takePlaceBack();
  }
  if (container) own.setLocalPosition({Vec2(own.localPosition()), 0});
  // Not yet: the release that follows is nothing to the scroll view that it now lies in.
  if (object().getInChildren<ScrollViewHandle>(true)) invokeAfter(*this, "EnableDragScrollView", 0.001f);
  const bool isLaidOut = mParent && (mParent->object().get<UIGrid>() || mParent->object().get<UITable>());
  // A grid or table places its children itself, and a drop on a container stays where it was let
  // go, so the stored position is just for a return to a free place.
  if (!container && !isLaidOut) own.setLocalPosition(mPositionInParent);
  PlumeTools::MarkParentAsChanged(object());
  requestLayout();
  OnDragDropEnd();
}

// Grids go by the order of the children, and others may have come or gone meanwhile.
void UIDragDropItem::takePlaceBack() {
  // With siblings A, B, X, C and X coming back last, X takes C's index 2 and pushes C behind it.
  // Without C it goes behind B, without B behind A, and with none of them left to index 0.
  Transform& own = transform();
  const auto itself = std::ranges::find(mSiblings, &own);
  const auto isThere = [&](const Ref<Transform>& one) { return one && one->parent() == mParent; };
  const auto later =
      std::find_if(itself, mSiblings.end(), [&](const auto& one) { return one != &own && isThere(one); });
  if (later != mSiblings.end()) return own.setSiblingIndex((*later)->siblingIndex());
  // Those behind it have gone, or are dragged themselves.
  const auto before = std::find_if(std::reverse_iterator(itself), mSiblings.rend(), isThere);
  own.setSiblingIndex(before != mSiblings.rend() ? (*before)->siblingIndex() + 1 : 0);
}

void UIDragDropItem::OnDragDropEnd() { std::erase(draggedItems, this); }

void UIDragDropItem::EnableDragScrollView() {
  // Picked up again within the delay, the item must keep its handle off; the next release asks for
  // this call anew.
  if (mDragging) return;
  if (auto* handle = object().get<ScrollViewHandle>()) handle->setEnabled(true);
  for (auto* handle : object().getAllInChildren<ScrollViewHandle>()) handle->FindScrollView();
}

void UIDragDropItem::setInputEnabled(bool on) {
  // The first match wins: a button is left to switch its own input, and the quick collider counts
  // just where the setting allows it.
  if (auto* button = object().get<UIButton>()) return button->SetIsEnabled(on);
  Component* collider = object().get<Collider>();
  if (!collider) collider = object().get<Collider2D>();
  if (!collider && GlobalConfig::s_bUIUseSelfBoxCollider) collider = object().get<Collider2DQuick>();
  if (collider) collider->setEnabled(on);
}

void UIDragDropItem::requestLayout() const {
  // Goes by mParent, not by the current parent: at the start of a drag that is the list left
  // behind, at the release the one it lands in.
  if (!mParent) return;
  if (auto* table = mParent->object().getInParent<UITable>(true)) table->setRepositionNow(true);
  if (auto* grid = mParent->object().getInParent<UIGrid>(true)) grid->setRepositionNow(true);
}

}  // namespace client
