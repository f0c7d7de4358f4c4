/*
 * Works out the place of a panel at which an item lies in the middle of its clipped region, and
 * hands that place to a SpringPanel, which does the moving. The item is the child nearest to the
 * middle after a drag, one that was clicked, or one that was selected, perhaps after a delay.
 * UICenterOnChild looks up its scroll view when first needed and holds back until the first layout
 * has called begin. It remembers the chosen item and the panel's place for it, so that a later
 * layout can bring back the same item.
 */
#include "ui/lists/Centring.h"

#include "core/Classes.h"
#include "core/config/PictureScale.h"
#include "platform/base/geometry.h"
#include "platform/base/log.h"
#include "platform/object/object.h"
#include "platform/object/transform.h"
#include "ui/base/PlumeMath.h"
#include "ui/base/Spaces.h"
#include "ui/controls/UIProgressBar.h"
#include "ui/events/UICamera.h"
#include "ui/lists/Describing.h"
#include "ui/lists/Springs.h"
#include "ui/lists/UIGrid.h"
#include "ui/lists/UIScrollView.h"
#include "ui/lists/UIWrapContent.h"
#include "ui/panels/FirstLayout.h"

namespace client {

namespace {

// These two lie in the panel's space.
Vec3 centreOf(UIPanel& panel) {
  // Corners 0 and 2 are diagonal opposites, so half their sum is the middle: (-100, -50) and (300,
  // 50) give (100, 0).
  const Corners corners = panel.GetLocalCorners();
  return (corners[0] + corners[2]) / 2.f;
}
Vec3 placeOf(const Transform& item, const UIPanel& panel) { return Vec3(between(&item, &panel.transform())[3]); }

// The place of a panel at which the item lies in the middle of its region.
Vec3 placeToShow(const Transform& item, UIPanel& panel) {
  // Moving the panel carries the item along by the same amount. With the panel at x = -50, the
  // region's middle at 100 and the item at 250, the panel must go to -50 + 100 - 250 = -200.
  return panel.transform().localPosition() + centreOf(panel) - placeOf(item, panel);
}
// The same as far as the list can be scrolled.
Vec3 placeToShow(const Transform& item, const UIScrollView& view) {
  const Vec3 now = view.transform().localPosition();
  // Just the way from here is cut down to the movable axes, so on the other axes the panel keeps
  // its present coordinate.
  return now + view.alongMovable(placeToShow(item, *view.panel()) - now);
}

// Whether anything shows when the list is there.
bool isFilledAt(Vec3 place, UIScrollView& view) {
  // The layout may have changed since the bounds were last taken, so they are dropped before they
  // are read below.
  view.InvalidateBounds();
  // The region stays where it is while the panel moves, so in the panel's space it shifts the
  // opposite way: going from 0 to -200 puts its middle 200 further on.
  const Vec3 middle = centreOf(*view.panel()) + view.transform().localPosition() - place;
  // Half the view size less 1, so content that merely touches the edge of the region does not
  // count as showing.
  return intersects(view.bounds(), {middle, Vec3(view.panel()->GetViewSize() / 2.f - 1.f, 1)});
}

}  // namespace

// --- UICenterOnChild

void UICenterOnChild::describe(ClassOf<UICenterOnChild>& c) {
  using Self = UICenterOnChild;
  c.name(INTERACTION "UICenterOnChild").base<StreamDataBehaviour>();
  c.OPEN(springStrength).OPEN(nextPageThreshold).OPEN(centeredObject).MSG(Recenter);
  FOR_SCRIPTS(CenterOnTranform, OnDragFinished);
}

// pagesSwiped compares with both the threshold and its negative and takes 0 as off, so a negative
// setting has to lose its sign first.
void UICenterOnChild::onCreated() { nextPageThreshold = std::abs(nextPageThreshold); }

// The first enabling comes before begin and picks nothing; a later one picks the nearest child
// again.
void UICenterOnChild::onEnabled() {
  if (mScrollView) mScrollView->centerOnChild = this;
  if (mBegun) Recenter();
}

void UICenterOnChild::onStarted() { LayOutLater(transform(), bind<&UICenterOnChild::begin>(this)); }

void UICenterOnChild::begin() {
  // Must be set first: Recenter returns early without it, and CenterOnTranform would merely note
  // the item again and set nothing moving.
  mBegun = true;
  if (mCenteredObject)
    CenterOnTranform(&mCenteredObject->transform());
  else if (activeAndEnabled())
    Recenter();
}

void UICenterOnChild::onDisabled() {
  // The drag notifications stay registered, which is why OnDragFinished asks whether the component
  // is enabled.
  if (mScrollView) mScrollView->centerOnChild = nullptr;
}

void UICenterOnChild::OnDragFinished(int32_t) {
  if (enabled()) Recenter();
}

// Callers come here while mScrollView is empty, so a view that was found is not registered with a
// second time. Without a view the component switches itself off and the caller gives up.
bool UICenterOnChild::joinScrollView() {
  mScrollView = object().getInParent<UIScrollView>(true);
  if (!mScrollView) {
    logWarning("UICenterOnChild requires " + classOf<UIScrollView>().name() +
               " on a parent System.Object in order to work UICenterOnChild");
    setEnabled(false);
    return false;
  }
  const OnDragNotification finished = bind<&UICenterOnChild::OnDragFinished>(this);
  mScrollView->centerOnChild = this;
  mScrollView->RegistonDragFinished(finished);
  // Dragging a bar scrolls the list too, so letting go of a bar also has to end with an item in
  // the middle.
  for (UIProgressBar* bar : {mScrollView->horizontalScrollBar.get(), mScrollView->verticalScrollBar.get()})
    if (bar) bar->RegistonDragFinished(finished);
  return true;
}

// Finds the active item nearest to the point that the momentum would bring to the middle, lets a
// swipe push the choice to a neighbour, and leaves the rest to CenterOnTranform. Without any
// children it returns silently, but if all of them are inactive it centres none and onCenter is
// told so.
void UICenterOnChild::Recenter() {
  if (!mBegun || (!mScrollView && !joinScrollView())) return;
  if (!mScrollView->panel() || transform().childCount() == 0) return;

  // It looks ahead, to where the momentum would carry the content.
  Vec3 momentum = mScrollView->currentMomentum() * mScrollView->momentumAmount;
  UIPanel& panel = *mScrollView->panel();
  const Vec3 onwards = PlumeMath::SpringDampenVec3(momentum, 9, 2) * 0.01f;
  // The movement still to come is subtracted: if the content would go 40 further to the left, the
  // item now 40 to the right of the middle is the one to aim at.
  const Vec3 aim = centreOf(panel) - transformDirection(panel.worldToLocal(), onwards);

  auto* grid = object().get<UIGrid>();
  TransformList items = grid ? grid->GetChildList() : transform().children();
  // Done before an index is taken, so that a swipe steps to the next active item and does not stop
  // at a hidden one.
  std::erase_if(items, [](const Transform* item) { return !item->object().activeInHierarchy(); });
  if (items.empty()) return CenterOnTranform(nullptr);
  const auto distance = [&](const Transform* item) { return lengthSquared(placeOf(*item, panel) - aim); };
  auto index = int32_t(std::ranges::min_element(items, {}, distance) - items.begin());

  // A swipe counts just when the nearest item is still the old one. If the drag itself has already
  // reached another, a further step would skip an item.
  if (mCenteredObject == items[size_t(index)]->owner()) {
    // Past the ends, wrapped content goes round and other lists stay: one step on from index 4 of
    // 5 items gives 0 or 4.
    const auto keep = object().get<UIWrapContent>() ? PlumeMath::RepeatIndex : PlumeMath::ClampIndex;
    index = keep(index + pagesSwiped(), int32_t(items.size()));
  }
  CenterOnTranform(items[size_t(index)]);
}

void UICenterOnChild::KeepCentred() {
  if (!mBegun || !activeAndEnabled()) return;
  if (!mCenteredObject || !mCenteredObject->activeInHierarchy()) return Recenter();
  auto* spring = mScrollView->object().get<SpringPanel>();
  const bool glides = spring && spring->enabled();
  // During a glide the spring's target counts, because the panel's momentary place would look as
  // if it had been moved away from mPlace.
  const Vec3 now = glides ? spring->target : mScrollView->transform().localPosition();
  if (glm::distance(now, mPlace) > 1 && isFilledAt(now, *mScrollView)) return;  // a script has sent it there since
  mPlace = placeToShow(mCenteredObject->transform(), *mScrollView);
  // A running spring is given the new target and keeps gliding; a resting list jumps there at
  // once, without a visible correction.
  if (glides)
    spring->target = mPlace;
  else
    mScrollView->MoveRelative(mPlace - now);
}

// Gives 1 for the next item, -1 for the previous one and 0 for no swipe, from the whole way of the
// current touch.
int32_t UICenterOnChild::pagesSwiped() const {
  if (!(nextPageThreshold > 0) || !UICamera::currentTouch) return 0;
  const Vec3 way = transform().rotation() * Vec3(UICamera::currentTouch->totalDelta, 0) / pixelsPerUnit();
  const eMovement movement = mScrollView->movement;
  // When the movement is neither purely horizontal nor purely vertical, the longer part of the way
  // decides.
  const bool across =
      movement == eMovement::eHorizontal || (movement != eMovement::eVertical && std::abs(way.x) > std::abs(way.y));
  // Items follow each other to the right or downwards, so a swipe to the left or upwards goes on.
  // With a threshold of 50, way.y = 80 gives back = -80 and the result 1.
  const float back = across ? way.x : -way.y;
  return (back < -nextPageThreshold) - (back > nextPageThreshold);
}

void UICenterOnChild::CenterOnTranform(const Transform* target) {
  UIPanel* panel = mScrollView || joinScrollView() ? mScrollView->panel() : nullptr;
  if (!panel) return;
  // Stored before the check of mBegun, so that begin can set out for an item that was named too
  // early.
  mCenteredObject = target ? target->owner() : nullptr;
  if (!mBegun) return;
  if (target) {
    mPlace = placeToShow(*target, *mScrollView);
    SpringPanel::Begin(panel->object(), mPlace, springStrength).onFinished = onFinished;
  }
  // A copy is called, so the callback may replace or clear onCenter while it runs.
  const OnCenterCallback callback = onCenter;
  callback(mCenteredObject.get());
}

// --- UICenterOnClick

void UICenterOnClick::describe(ClassOf<UICenterOnClick>& c) {
  c.name(INTERACTION "UICenterOnClick").base<StreamDataBehaviour>().msg("OnClick", &UICenterOnClick::OnClick);
}

void UICenterOnClick::OnClick() {
  // A UICenterOnChild above has the say even when it is disabled: then the click does nothing, and
  // the plain way below is not tried.
  if (auto* centring = object().getInParent<UICenterOnChild>()) {
    if (centring->enabled()) centring->CenterOnTranform(&transform());
    return;
  }
  auto* panel = object().getInParent<UIPanel>();
  // A panel that does not clip has no region in whose middle an item could be shown.
  auto* view = panel && panel->clipping() != eClipping::eNone ? panel->object().get<UIScrollView>() : nullptr;
  if (!view) return;
  SpringPanel::Begin(panel->object(), placeToShow(transform(), *view), 6);
}

// --- UICenterOnSelect

void UICenterOnSelect::describe(ClassOf<UICenterOnSelect>& c) {
  using Self = UICenterOnSelect;
  c.name("CCore.UI.UICenterOnSelect").base<StreamDataBehaviour>();
  c.OPEN(isAutoTrigger).OPEN(centerOffset).OPEN(delay).MSG(OnClick).MSG(OnItemSelect);
  FOR_SCRIPTS(StopSpring);
}

void UICenterOnSelect::OnClick() {
  if (isAutoTrigger) OnItemSelect();
}

void UICenterOnSelect::OnItemSelect() {
  // Selecting again during the delay starts the wait from zero.
  timer = 0;
  panel = object().getInParent<UIPanel>(true);
  startTimer = delay > 0.00001f;
  if (!startTimer) centre();
}

void UICenterOnSelect::onUpdate() {
  // Time is added just while a selection is waiting, since the first condition ends the test
  // otherwise.
  if (!startTimer || (timer += deltaTime()) < delay) return;
  startTimer = false;
  centre();
}

void UICenterOnSelect::centre() {
  auto* view = panel && panel->clipping() != eClipping::eNone ? panel->object().get<UIScrollView>() : nullptr;
  // If the view takes the call for later, this pass ends and centre runs afresh then. The Ref is
  // there because the component may be gone by that time.
  if (!view || view->Later([self = Ref(this)] {
        if (self) self->centre();
      }))
    return;
  const Bounds content = PlumeMath::CalculateRelativeWidgetBoundsTransform(&panel->transform());
  const Vec3 now = panel->transform().localPosition();
  // The panel's places at the two ends of the list.
  const Vec2 region = Vec2(panel->finalClipRegion()) + Vec2(now);
  const Vec2 atStart = region - view->centreAt(content, {0, 0}), atEnd = region - view->centreAt(content, {1, 1});

  Vec3 place = placeToShow(transform(), *panel);
  for (int axis : {1, 0}) {
    const int across = 1 - axis;
    // An axis is limited here if the other one cannot be scrolled; a list that moves along both
    // keeps the plain centred place.
    if (view->alongMovable(Vec3(1))[across] != 0) continue;
    place[across] = now[across];
    // Scrolling on moves the panel up but to the left, so the sign makes both count upwards from
    // the start. With atStart = -200 and atEnd = -800 across, length is 600; a place of -900 gives
    // wanted = 700, is cut to 600 and ends at -800.
    const float onwards = axis == 1 ? 1 : -1, length = (atEnd[axis] - atStart[axis]) * onwards;
    const float wanted = (place[axis] + centerOffset - atStart[axis]) * onwards;
    const bool fits = view->disableDragIfFits && panel->GetViewSize()[axis] >= 2 * content.extents[axis];
    // The list goes to its start when its content fits, when there is less than 2 to scroll, or
    // when the item lies too near the start to reach the middle.
    const bool stays = fits || std::abs(length) < 2 || wanted < 0;
    place[axis] = atStart[axis] + (stays ? 0 : std::min(wanted, length)) * onwards;
  }
  SpringPanel::Begin(panel->object(), place, 20);
}

void UICenterOnSelect::StopSpring(Object* obj) {
  const auto* view = as<UIScrollView>(obj);
  if (view && view->object().get<SpringPanel>())
    SpringPanel::Begin(view->object(), view->transform().localPosition(), 1000).AdvanceTowardsPosition();
}

}  // namespace client
