/*
 * Keeps a few children around the centre of a scroll view's region by moving them whole list
 * lengths along one axis. Sorting finds the panel and view, takes the children into mChildren and
 * lines them up from the origin. From then on each move of the panel's clip runs WrapContent,
 * which shifts the items left behind, has them filled through UpdateItem, hides the far ones and
 * tells the view whether an end is reached. Without a view that moves just horizontally or
 * vertically, none of this happens.
 */
#include "ui/lists/UIWrapContent.h"

#include "platform/base/rounding.h"
#include "ui/base/Spaces.h"
#include "ui/events/UICamera.h"
#include "ui/lists/Describing.h"
#include "ui/lists/UIScrollView.h"

namespace client {

void UIWrapContent::describe(ClassOf<UIWrapContent>& c) {
  using Self = UIWrapContent;
  c.name(INTERACTION "UIWrapContent").base<StreamDataBehaviour>();
  c.OPEN(itemSize).OPEN(minIndex).OPEN(maxIndex).OPEN(cullContent).OPEN(hideInactive);
  c.MSG(SortBasedOnScrollMovement).MSG(SortAlphabetically).MSG(WrapContent);
}

// mFirstTime stays set until the end: it keeps lineUp from wrapping by itself, and makes
// WrapContent fill also the items that needn't move.
void UIWrapContent::onStarted() {
  SortBasedOnScrollMovement();
  WrapContent();
  if (mScroll) mPanel->onClipMove.addOnce(bind<&UIWrapContent::OnMove>(this));
  mFirstTime = false;
}

// The view has to be on the same object as the nearest panel. Other movements leave mScroll empty,
// since items wrap along one axis only.
bool UIWrapContent::CacheScrollView() {
  mPanel = object().getInParent<UIPanel>(true);
  auto* view = mPanel ? mPanel->object().get<UIScrollView>() : nullptr;
  mHorizontal = view && view->movement == eMovement::eHorizontal;
  mScroll = mHorizontal || (view && view->movement == eMovement::eVertical) ? view : nullptr;
  return bool(mScroll);
}

void UIWrapContent::SortBasedOnScrollMovement() {
  if (!CacheScrollView()) return;
  lineUp(mHorizontal ? &ChildLayout::SortHorizontal : &ChildLayout::SortVertical);
}

void UIWrapContent::SortAlphabetically() {
  if (CacheScrollView()) lineUp(&ChildLayout::SortByName);
}

void UIWrapContent::lineUp(const ComparisonTransform& order) {
  for (const Ref<Transform>& child : std::exchange(mCulled, {}))
    if (child) child->object().setActive(true);  // only what others have hidden counts as such
  TransformList children = transform().children();
  if (hideInactive) std::erase_if(children, [](const Transform* t) { return !t->object().active(); });
  ChildLayout::SortBy(children, order);
  mChildren.assign(children.begin(), children.end());
  ResetChildPositions();
  if (!mFirstTime) WrapContent();
}

// Callbacks may change the list, so it is walked by number.
void UIWrapContent::ResetChildPositions() {
  for (int32_t i = 0; i < std::ssize(mChildren); ++i) {
    Transform* child = mChildren[size_t(i)].get();
    if (!child) continue;
    // With itemSize 100 the third child stands at x = 200, or at y = -200 in a vertical list,
    // where its real index is thus -2.
    child->setLocalPosition((mHorizontal ? Vec3(i, 0, 0) : Vec3(0, -i, 0)) * float(itemSize));
    UpdateItem(*child, i);
  }
}

void UIWrapContent::WrapContent() {
  if (!mScroll || !mPanel) return;
  // The region is brought into this object's space, where the items' local positions can be
  // compared with it.
  const Corners corners = moved(between(&mPanel->transform(), &transform()), mPanel->GetLocalCorners());
  const float low = corners[0][axis()], high = corners[2][axis()], centre = (low + high) / 2;
  const float length = float(itemSize) * float(mChildren.size());

  bool isAtAnEnd = false;
  for (int32_t i = 0; i < std::ssize(mChildren); ++i) {
    // A copy, as the callback in UpdateItem may replace the list's entries.
    const Ref<Transform> child = mChildren[size_t(i)];
    if (!child) continue;
    const float from = child->localPosition()[axis()], distance = from - centre;
    if (length > 0 && std::abs(distance) > length / 2) {
      // A jump may have left it several lengths behind. At the list's ends it comes as near as they let it.
      float lengths = std::max(std::ceil(std::abs(distance) / length - 0.5f), 1.f);
      const auto place = [&] { return from - std::copysign(lengths * length, distance); };
      if (minIndex != maxIndex) {
        // The limit lies half an item beyond the last index, so an item may land on that index
        // itself. With minIndex 0 and a length of 600, an item at 600 has room for floor(650 /
        // 600) = 1 length, but one at 500 for none, and stays.
        const float end = (distance > 0 ? float(minIndex) - 0.5f : float(maxIndex) + 0.5f) * float(itemSize);
        const float room = std::floor(std::copysign(1.f, distance) * (from - end) / length);
        isAtAnEnd |= room < lengths;
        lengths = std::min(lengths, room);
        if (const int32_t index = realIndexAt(place()); index < minIndex || index > maxIndex) {
          isAtAnEnd = true;
          lengths = 0;
        }
      }
      if (lengths > 0) {
        Vec3 position = child->localPosition();
        position[axis()] = place();
        child->setLocalPosition(position);
        UpdateItem(*child, i);
      }
    } else if (mFirstTime) {
      UpdateItem(*child, i);
    }
  }
  // Positions must be final here, as culling goes by them. For a region of 400 and items of 100
  // the reach is 300 from the centre.
  if (cullContent) cull(centre, (high - low) / 2 + float(itemSize));
  // Asked again, because callbacks have run since the first check.
  if (!mScroll) return;
  // The view knows just these few children as its content, so holding it within them is right only
  // at an end; elsewhere it would stop a list that still goes on.
  mScroll->restrictWithinPanel = isAtAnEnd;
  mScroll->InvalidateBounds();
}

// The nearest one stays, or a list that was flung past its end wouldn't find back.
void UIWrapContent::cull(float centre, float reach) {
  const auto distance = [&](const Ref<Transform>& child) {
    return child ? std::abs(child->localPosition()[axis()] - centre) : INFINITY;
  };
  float nearest = INFINITY;
  for (const Ref<Transform>& child : mChildren) nearest = std::min(nearest, distance(child));
  mCulled.clear();
  for (size_t i = 0; i < mChildren.size(); ++i) {
    const Ref<Transform> child = mChildren[i];
    // An item under a press keeps its state, so that the object being dragged isn't deactivated in
    // the middle of it.
    if (!child || UICamera::isPressedWithin(child->owner())) continue;
    const bool isNear = distance(child) < reach || distance(child) == nearest;
    // lineUp wakes these again before it looks for inactive children; otherwise hideInactive would
    // drop them from the list.
    if (!isNear) mCulled.push_back(child);
    child->object().setActive(isNear);
  }
}

// Rounds to the nearest index: -230 with itemSize 100 gives -2. An itemSize of 0 gives 0 instead
// of a division by zero.
int32_t UIWrapContent::realIndexAt(float place) const {
  return itemSize == 0 ? 0 : roundHalfEven(place / float(itemSize));
}

// The index is the item's number in mChildren and stays the same when it wraps; the real index
// follows from its place. The callback is copied first, so a handler may set onInitializeItem anew
// while it runs.
void UIWrapContent::UpdateItem(Transform& item, int32_t index) {
  const OnInitializeItem callback = onInitializeItem;
  callback(item.owner(), index, realIndexAt(item.localPosition()[axis()]));
}

}  // namespace client
