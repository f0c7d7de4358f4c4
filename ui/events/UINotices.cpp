/*
 * Turns the state of one pointer into messages. ProcessPress begins a press or, while one lasts,
 * turns movement into a drag; ProcessRelease ends it in a click, a drop or neither; ProcessGone
 * closes a drag whose pressed object has vanished. What they hand on lies in the pointer: pressed,
 * dragged, last, totalDelta, dragStarted and clickNotification. Hooks and receivers run between
 * the steps and may change that state, so the order of resets and messages matters.
 */
#include "ui/events/UINotices.h"

#include "components/picking/Collider2DQuick.h"
#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/base/log.h"
#include "platform/object/message.h"
#include "ui/base/RealTime.h"
#include "ui/controls/UIPopupList.h"
#include "ui/events/UICamera.h"
#include "ui/events/UIEventListener.h"

namespace client {

namespace {

using Ids = StreamDataBehaviour;
using enum eClickNotification;

int32_t mNotifying = 0;

// One receiver's failure must not leave a finger pressing for ever.
void deliver(SceneObject& to, std::string_view name, const Value& value) {
  // A failure let out here would also skip the --mNotifying in Notify and leave the count raised.
  try {
    send(to, name, value);
  } catch (const std::exception& e) {
    logException(name, e);
  }
}

}  // namespace

void UINotices::Notify(SceneObject* go, std::string_view funcName, const Value& obj) {
  if (mNotifying > 10) return;
  // A controller player's notices to the source of the open popup list go to the list instead; the
  // check for an active object then applies to the list.
  if (UIKeys::currentScheme() == eControlScheme::eController && UIPopupList::isOpen() &&
      UIPopupList::current->source == go)
    go = UIPopupList::current->owner();
  if (!go || !go->activeInHierarchy()) return;
  ++mNotifying;
  deliver(*go, funcName, obj);
  if (genericEventHandler && genericEventHandler != go) deliver(*genericEventHandler, funcName, obj);
  --mNotifying;
}

void UINotices::ProcessPress(UICameraMouseOrTouch& t, bool pressed, const Limits& limits) {
  // A pointer at rest counts as moving too when the object under it has changed.
  if (pressed)
    press(t, limits);
  else if (t.pressed && (t.delta != Vec2() || t.current != t.last))
    move(t, limits);
  UIPointers::notePressed(t);
}

void UINotices::press(UICameraMouseOrTouch& t, const Limits& limits) {
  UIFocus::HideTooltip();
  UIFocus::mTooltipTime = unscaledTime() + limits.tooltipDelay;

  if (t.pressed) tell(onPress, Ids::s_DicPressID, t.pressed, t.pressed.get(), false);
  Notify(t.pressed.get(), "OnPress", false);
  // Set before the calls below run other code: a ProcessRelease among them clears it, and the new
  // press is dropped.
  t.pressStarted = true;
  UIRaycast::notePress(t);
  UIRaycast::CallThroughOnPress(t, false);
  if (UIKeys::currentScheme() == eControlScheme::eMouse && !UIFocus::hoveredObject() && t.current)
    UIFocus::setHoveredObject(t.current.get());
  if (!t.pressStarted) return;  // who heard of it has ended it

  t.pressed = t.dragged = t.current;
  // Reset ahead of OnPress(true), so that a receiver can set clickNotification for this press.
  t.clickNotification = eBasedOnDelta;
  t.totalDelta = {};
  t.dragStarted = t.longPressTold = false;
  tell(onPress, Ids::s_DicPressID, t.pressed, t.pressed.get(), true);
  Notify(t.pressed.get(), "OnPress", true);
  UIRaycast::CallThroughOnPress(t, true);
  UIFocus::selectPressed(t.pressed);
}

void UINotices::move(UICameraMouseOrTouch& t, const Limits& limits) {
  t.totalDelta += t.delta;
  // The squared net way since the press: steps of (3, 0) and (0, 4) make 25, past a drag limit of
  // 16 but not one of 36.
  const float way = lengthSquared(t.totalDelta);
  // Leaving the object starts a drag, however short the way.
  const bool leftEarly = !t.dragStarted && t.last != t.current;
  const bool farEnough = !t.dragStarted && !leftEarly && way > limits.drag;
  if (leftEarly || farEnough) {
    t.dragStarted = true;
    // The first OnDrag carries the whole way so far, so that the dragged object catches up with
    // the pointer.
    t.delta = t.totalDelta;
  }
  if (!t.dragStarted) return;

  UIPointers::isDragging = true;
  // Starts over the object just left; the branch below then takes the drag out of it and over the
  // new one.
  if (leftEarly) startDrag(t, t.last);
  UIFocus::HideTooltip();
  const bool noClick = t.clickNotification == eNone;
  if (farEnough) {
    startDrag(t, t.current);
  } else if (t.last != t.current) {
    dragOut(t, Ids::s_DicDragOut);
    dragOver(t, t.current);
  }
  tell(onDrag, Ids::s_DicDragID, t.dragged, t.delta, t.pos);
  Notify(t.dragged.get(), "OnDrag", t.delta);
  t.last = t.current;
  UIPointers::isDragging = false;
  if (noClick || (t.clickNotification == eBasedOnDelta && way > limits.click)) t.clickNotification = eNone;
}

void UINotices::startDrag(UICameraMouseOrTouch& t, const Ref<SceneObject>& over) {
  tell(onDragStart, Ids::s_DicDragStart, t.dragged, t.dragged.get());
  Notify(t.dragged.get(), "OnDragStart");
  dragOver(t, over);
}

void UINotices::dragOver(UICameraMouseOrTouch& t, const Ref<SceneObject>& over) {
  tell(onDragOver, Ids::s_DicDragOver, t.last, t.last.get(), t.dragged.get());
  Notify(over.get(), "OnDragOver", t.dragged);
}

void UINotices::dragOut(UICameraMouseOrTouch& t, const CallbackIds& ids) {
  tell(onDragOut, ids, t.last, t.last.get(), t.dragged.get());
  Notify(t.last.get(), "OnDragOut", t.dragged);
}

void UINotices::ProcessRelease(UICameraMouseOrTouch& t, bool isMouse, const Limits& limits) {
  t.pressStarted = false;
  if (t.pressed) {
    if (t.dragStarted) {
      dragOut(t, Ids::s_DicTouch);
      tell(onDragEnd, Ids::s_DicTouchDragged, t.dragged, t.dragged.get());
      Notify(t.dragged.get(), "OnDragEnd");
    }
    tell(onPress, Ids::s_DicTouchPress, t.pressed, t.pressed.get(), false);
    UIPointers::mLastClickPos = t.pos;
    Notify(t.pressed.get(), "OnPress", false);
    UIRaycast::CallThroughOnPress(t, false);

    const float way = lengthSquared(t.totalDelta);
    const bool stayed =
        UIKeys::currentScheme() != eControlScheme::eController && way < limits.drag && t.clickNotification != eNone;
    if (isMouse && hasEnabledCollider(t.pressed.get())) UIFocus::hoverAgain(t.current);  // may rule a click out
    // A short way that fails the tests for a click ends here with neither click nor drop.
    if (way < limits.click && (t.dragged == t.current || stayed)) {
      // Time lost to a stall doesn't count: 0.5 s held with 0.4 s of stall passes a limit of 0.3
      // s.
      const bool brief = t.deltaTime() - RealTime::stall() < limits.clickTime;
      if (t.clickNotification != eNone && t.pressed == t.current && brief) click(t, limits);
    } else if (t.dragStarted) {
      tell(onDrop, Ids::s_DicTouchDragged, t.dragged, t.current.get(), t.dragged.get());
      Notify(t.current.get(), "OnDrop", t.dragged);
    }
  } else {
    UIRaycast::CallThroughOnPress(t, false);  // what it pressed has gone, what lies below hasn't
  }
  t.through.clear();
  UIPointers::noteReleased(t);
  t.dragStarted = false;
  // Cleared last, so that the object still counts as pressed while the messages of the release go
  // out.
  t.pressed = t.dragged = nullptr;
}

void UINotices::ProcessGone(UICameraMouseOrTouch& t) {
  if (!t.pressed && std::exchange(t.dragStarted, false)) dragOut(t, Ids::s_DicDragOut);
}

void UINotices::click(UICameraMouseOrTouch& t, const Limits& limits) {
  UIFocus::HideTooltip();
  tell(onClick, Ids::s_DicTouchPress, t.pressed, t.pressed.get());
  UIEventListener::clicked = hasEnabledCollider(t.pressed.get()) ? t.pressed.get() : nullptr;
  Notify(t.pressed.get(), "OnClick");
  UIEventListener::clicked = nullptr;
  UIRaycast::CallThroughClick(t);
  // The device counts taps at one place, whatever lies there by now: the first may have been another thing's.
  const double now = unscaledTime();
  // With a limit of 0.3 s, a click on A at 10.0 s and one on B at 10.2 s make no double click for
  // B. A third quick click on the same object does give a second OnDoubleClick, since clickTime
  // moves on with each.
  const bool isOthers = std::exchange(UIPointers::mLastClicked, t.pressed) != t.pressed &&
                        now < UIPointers::mLastClickTime + limits.doubleClickTime;
  UIPointers::mLastClickTime = now;
  if (!isOthers && now < t.clickTime + limits.doubleClickTime) {
    tell(onDoubleClick, Ids::s_DicTouchPress, t.pressed, t.pressed.get());
    Notify(t.pressed.get(), "OnDoubleClick");
  }
  t.clickTime = now;
}

}  // namespace client
