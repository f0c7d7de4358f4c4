/*
 * Draws the bar with a handle of fixed size, switches its parts off while there is nothing to
 * scroll, and lets two buttons step the value. A click makes one step; a press starts a timer that
 * turns into a frame loop, and both share _intervalId, so at most one of them is pending.
 */
#include "ui/lists/MyUIScrollBar.h"

#include "core/Classes.h"
#include "core/frame/IntervalTimer.h"
#include "platform/object/scene_object.h"
#include "ui/controls/UIButton.h"
#include "ui/events/UIEventListener.h"
#include "ui/lists/Describing.h"
#include "ui/panels/UIWidget.h"

namespace client {

void MyUIScrollBar::describe(ClassOf<MyUIScrollBar>& c) {
  using Self = MyUIScrollBar;
  c.name(LIST "MyUIScrollBar").base<UIScrollBar>().OPEN(minusBtn).OPEN(addBtn).OPEN(btnStep);
  FOR_SCRIPTS(minusClickHandler, addClickHandler, minusPressHandler, addPressHandler);
}

void MyUIScrollBar::OnStart() {
  UIScrollBar::OnStart();
  if (minusBtn) {
    UIEventListener& listener = UIEventListener::Get(minusBtn->object());
    listener.RegistonClick(bind<&MyUIScrollBar::minusClickHandler>(this));
    listener.RegistOnPress(bind<&MyUIScrollBar::minusPressHandler>(this));
  }
  if (addBtn) {
    UIEventListener& listener = UIEventListener::Get(addBtn->object());
    listener.RegistonClick(bind<&MyUIScrollBar::addClickHandler>(this));
    listener.RegistOnPress(bind<&MyUIScrollBar::addPressHandler>(this));
  }
}

void MyUIScrollBar::ForceUpdate() {
  if (!mFG) return UIScrollBar::ForceUpdate();
  mIsDirty = false;
  const bool isNeeded = mSize < 0.99999f;
  // A foreground on the bar's own object is left alone, since switching that off would switch off
  // the bar itself.
  if (mFG->owner() != owner()) mFG->object().setActive(isNeeded);
  if (thumb) thumb->object().setActive(isNeeded);
  for (UIButton* button : {minusBtn.get(), addBtn.get()})
    if (button) button->SetIsEnabled(isNeeded);
  if (!isNeeded) return;
  // Comes after isNeeded has been taken from the real size: 0.4 means that the bar is needed, and
  // the handle is then drawn at 0.1.
  mSize = 0.1f;
  UIScrollBar::ForceUpdate();
}

void MyUIScrollBar::step(float sign) {
  const float wanted = Value() + sign * btnStep;
  // Going from 0.95 by 0.1 would pass the end, so the loop stops there and does not run on without
  // effect.
  if (wanted <= 0 || wanted >= 1) stopRepeating();
  Set(wanted, true);
}

void MyUIScrollBar::hold(float sign, bool pressed) {
  stopRepeating();
  m_heldSign = sign;
  // The loop does not start at once, so a short click gets just the one step of its click handler.
  if (pressed) _intervalId = IntervalTimer::Inst()->SetInterval(bind<&MyUIScrollBar::startRepeating>(this), 800, 1);
}

void MyUIScrollBar::startRepeating() {
  _intervalId = IntervalTimer::Inst()->SetFrameLoop(bind<&MyUIScrollBar::repeat>(this), 2, -1);
  // Must follow the assignment above: if this step reaches an end, stopRepeating needs the new id
  // to clear the loop.
  repeat();
}

void MyUIScrollBar::stopRepeating() { IntervalTimer::Inst()->ClearInterval(std::exchange(_intervalId, 0)); }

}  // namespace client
