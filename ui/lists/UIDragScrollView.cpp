/*
 * Passes pointer input from an item on to a scroll view and keeps track of which view that is and
 * which pointer holds the item. The view is looked up at the start, after a release and, for
 * UIDragScrollView, on enabling; one set by hand stays.
 */
#include "ui/lists/UIDragScrollView.h"

#include "ui/events/UICamera.h"
#include "ui/lists/Describing.h"
#include "ui/lists/UIScrollView.h"
#include "ui/lists/UIWrapContent.h"

namespace client {

void ScrollViewHandle::describe(ClassOf<ScrollViewHandle>& c) {
  using Self = ScrollViewHandle;
  c.name(INTERACTION "ScrollViewHandle").base<StreamDataBehaviour>();
  c.OPEN(scrollView).SAVE(draggablePanel).MSG(OnPress).MSG(OnDrag).MSG(OnScroll).MSG(OnPan);
}

void ScrollViewHandle::onStarted() {
  mStarted = true;
  // The old field counts only where scrollView is none, and is emptied when it is taken over.
  if (!scrollView) scrollView = std::exchange(draggablePanel, nullptr);
  FindScrollView();
}

void ScrollViewHandle::FindScrollView() {
  UIScrollView* nearest = object().getInParent<UIScrollView>(true);
  // A view set by hand that is also the nearest one counts as found, so later searches may replace
  // it.
  if (!scrollView || mAutoFind || scrollView == nearest) {
    scrollView = nearest;
    mAutoFind = true;
  }
  mScroll = scrollView;
}

void ScrollViewHandle::OnPress(bool pressed) {
  // While one pointer holds the item, presses and releases of another are ignored.
  if (mPressed && UICamera::isHeldByAnother(mPointer)) return;
  mPressed = pressed;
  mPointer = UICamera::currentTouchID;
  if (mAutoFind && mScroll != scrollView) {  // somebody has set it by hand
    mScroll = scrollView;
    mAutoFind = false;
  }
  if (!scrollView || !activeAndEnabled()) return;
  scrollView->Press(pressed);
  // The release may run callbacks that destroy this object, hence hasObject().
  if (!pressed && mAutoFind && hasObject()) FindScrollView();
}

void ScrollViewHandle::OnDrag() {
  if (scrollView && handsOn()) scrollView->Drag();
}

void ScrollViewHandle::OnScroll(float delta) {
  if (scrollView && handsOn()) scrollView->Scroll(delta);
}

void ScrollViewHandle::OnPan(Vec2 delta) {
  if (scrollView && handsOn()) scrollView->OnPan(delta);
}

// Another pointer's notice may have switched it off.
void ScrollViewHandle::onDisabled() {
  // The flag is cleared first, so one press is let go here at most once.
  if (std::exchange(mPressed, false) && mScroll) mScroll->LetGo(mPointer);
}

void UIDragScrollView::describe(ClassOf<UIDragScrollView>& c) {
  c.name(INTERACTION "UIDragScrollView").base<ScrollViewHandle>();
}

void UIDragScrollView::onEnabled() {
  // Before the start there is nothing to do, as onStarted searches itself.
  if (mStarted && (mAutoFind || !mScroll)) FindScrollView();
}

// Wrapped content switches items off while the drag goes on.
void UIDragScrollView::onDisabled() {
  if (isPressed() && mScroll && !mScroll->object().getInChildren<UIWrapContent>()) ScrollViewHandle::onDisabled();
}

void MyUIDragScrollView::describe(ClassOf<MyUIDragScrollView>& c) {
  c.name(LIST "MyUIDragScrollView").base<ScrollViewHandle>();
}

}  // namespace client
