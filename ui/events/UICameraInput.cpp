// How UICamera reads fingers, mouse, keys and axes, and hands each pointer on to the notices.
#include <algorithm>

#include "core/config/PictureScale.h"
#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "ui/controls/UIPopupList.h"
#include "ui/events/UICamera.h"

namespace client {

using enum eControlScheme;

static bool hasEnded(const UICameraTouch& touch) {
  return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
}

// Ends and begins the press of the current pointer, which the caller must have set up with its
// place, its target and its camera. The order of the two halves depends on whether a press is
// already under way.
void UICamera::ProcessTouch(bool pressed, bool released) {
  if (!currentTouch) return;
  UICameraMouseOrTouch& t = *currentTouch;
  if (released) mTooltipTime = 0;
  const bool isMouse = currentScheme() == eMouse;
  // The limits are squared to be compared with squared lengths. With pixelsPerUnit() at 2, a touch
  // threshold of 40 becomes 80 and the limit 6400. Whatever isn't the mouse, the controller
  // included, uses the touch values.
  const float click = (isMouse ? mouseClickThreshold : touchClickThreshold) * pixelsPerUnit();
  const float drag = (isMouse ? mouseDragThreshold : touchDragThreshold) * pixelsPerUnit();
  const Limits limits{click * click, drag * drag, clickStationaryMaxTime, doubleClickInterval, tooltipDelay};

  ProcessGone(t);
  // An old press is ended before a new one may begin.
  if (t.pressed) {
    if (released) ProcessRelease(t, isMouse, limits);
    ProcessPress(t, pressed, limits);
    // Told once for a press, and only while the pointer is still over the object it pressed and
    // hasn't begun to drag. Clearing the tooltip's time first drops one that was waiting.
    if (t.deltaTime() > tooltipDelay && t.pressed == t.current && !t.longPressTold && !t.dragStarted) {
      t.longPressTold = true;
      mTooltipTime = 0;
      if (longPressTooltip) ShowTooltip(t.pressed.get());
      Notify(t.current.get(), "OnLongPress");
    }
  } else if (isMouse || pressed || released) {
    // Here the press comes first, so a finger that lands and lifts within one frame gets both. The
    // mouse passes in each frame, a finger only when something has happened.
    ProcessPress(t, pressed, limits);
    if (released) ProcessRelease(t, isMouse, limits);
  }
}

// --- Fingers

int32_t UICamera::fingerCount() const {
  const int32_t count = GetInputTouchCount ? GetInputTouchCount() : input::touchCount();
  // With one finger allowed, the first in the list counts and the others are not read.
  return allowMultiTouch ? count : std::min(count, 1);
}

UICameraTouch UICamera::fingerAt(int32_t index) const {
  UICameraTouch touch = GetInputTouch ? GetInputTouch(index) : input::touch(index);
  // The fixed id lets the press go on under the same pointer, whatever number the device gives the
  // finger.
  if (!allowMultiTouch) touch.finger = 1;
  return touch;
}

Vec2 UICamera::placeOf(int32_t id) {
  const UICamera* events = eventHandler();
  // The source is asked first, because a stored pointer keeps the place of the last frame until
  // processFinger has run. Negative ids go straight to the mouse.
  for (int32_t i = 0; events && id >= 0 && i < events->fingerCount(); ++i)
    if (const UICameraTouch touch = events->fingerAt(i); touch.finger == id) return touch.position;
  const UICameraMouseOrTouch* finger = id >= 0 ? GetTouch(id) : nullptr;
  return finger ? finger->pos : input::mousePosition();
}

void UICamera::ProcessTouches() {
  bool hasTouches = false;
  for (int32_t i = 0, count = fingerCount(); i < count; ++i) {
    const UICameraTouch touch = fingerAt(i);
    // A touch that merely mirrors the mouse is left to ProcessMouse, unless the mouse is to act as
    // a finger.
    if (touch.isMouse && !input::mouseIsFinger()) continue;
    hasTouches = true;
    processFinger(touch);
  }
  // In the frame after the last finger the mouse still echoes it.
  const bool hadTouches = std::exchange(mUsingTouchEvents, hasTouches);
  // With the last touch in frame 10, frame 11 still skips the mouse and frame 12 reads it.
  if (!hasTouches && !hadTouches && useMouse) ProcessMouse();
}

void UICamera::processFinger(const UICameraTouch& touch) {
  const int32_t id = touch.finger;
  UICameraMouseOrTouch& t = *GetTouch(id, true);
  const Processing processing(t, id);
  // A pointer may be new although its touch is past the first phase, as when the start was missed.
  // touchBegan makes that a press as well.
  const bool pressed = touch.phase == TouchPhase::Began || t.touchBegan;
  const bool released = hasEnded(touch);
  t.fingerID = id;
  t.delta = touch.position - t.pos;
  t.pos = touch.position;
  setCurrentKey(Key::None);

  Raycast(t);
  // Raycast has just set currentCamera to the one under the finger now. A press remembers it, and
  // a press under way goes back to its own, so a drag across another camera's area keeps its
  // measure.
  if (pressed)
    t.pressedCam = currentCamera;
  else if (t.pressed)
    currentCamera = t.pressedCam;
  // The device has already recognised a repeated tap. Setting the time of the last click to now
  // leaves no interval that could be too long.
  if (touch.taps > 1) t.clickTime = unscaledTime();
  ProcessTouch(pressed, released);

  // Must follow ProcessTouch, which still needs the pointer for the release.
  if (released) RemoveTouch(id);
  t.touchBegan = false;
  t.last = nullptr;
}

// Fingers have other numbers once a script lets only one count, and a handler may have switched the camera off in the
// middle of its work.
void UICamera::releaseLost() {
  for (const int32_t id : fingers()) {
    bool isThere = false;
    // A known id in its first phase is a new touch that reuses the number, so the old press is
    // ended before the new one is processed.
    for (int32_t i = 0; i < fingerCount(); ++i)
      if (const UICameraTouch touch = fingerAt(i); touch.finger == id) isThere = touch.phase != TouchPhase::Began;
    if (!isThere) lift(id);
  }
  for (int32_t button = 0; button < 3; ++button) {
    const Key key = input::mouseButton(button);
    // A button that came up in this very frame is left to the normal way, where it can still be a
    // click. One that is neither held nor just released has been missed.
    if (!input::held(key) && !input::released(key)) release(GetMouse(button), -1 - button);
  }
}

// --- While events are ignored

// A press that is under way still ends, or its object would stay pressed.
void UICamera::processReleases() {
  for (int32_t i = 0; i < fingerCount(); ++i) {
    const UICameraTouch touch = fingerAt(i);
    if (hasEnded(touch)) lift(touch.finger);
  }
  // Runs in each frame, which costs little: release returns at once for a button that has no
  // press.
  for (int32_t button = 0; button < 3; ++button)
    if (!input::held(input::mouseButton(button))) release(GetMouse(button), -1 - button);
  if (!submitKey(GetKey)) release(controller, kNoTouch);
}

void UICamera::lift(int32_t finger) {
  // The release comes before the removal, since its notices are about this pointer.
  if (UICameraMouseOrTouch* pointer = GetTouch(finger)) release(*pointer, finger);
  RemoveTouch(finger);
}

// It is no click, and drops nothing on anything.
void UICamera::release(UICameraMouseOrTouch& pointer, int32_t id) {
  // Without a press there is nothing to end. This also lets callers release any pointer without
  // asking first.
  if (!pointer.pressStarted) return;
  const AsCurrent<UICamera> atWork(current, this);
  const Processing processing(pointer, id);
  currentCamera = pointer.pressedCam;
  pointer.clickNotification = eClickNotification::eNone;
  // The pointer is put over the fall-through object before the release is processed, so what
  // really lies under it isn't taken for the target.
  pointer.last = std::exchange(pointer.current, fallThrough);
  ProcessTouch(false, true);
}

// --- The mouse

void UICamera::ProcessMouse() {
  bool isPressed = false, justPressed = false;
  // Naming the key may change the control scheme, so the scheme is tested only after this loop: a
  // click can bring the mouse back after touches, while a mere move can't.
  for (int32_t button = 0; button < 3; ++button) {
    const Key key = input::mouseButton(button);
    if (!input::pressed(key) && !input::held(key)) continue;
    setCurrentKey(key);
    isPressed = true;
    justPressed |= input::pressed(key);
  }
  if (currentScheme() == eTouch) return;

  UICameraMouseOrTouch &mouse = GetMouse(0), &right = GetMouse(1), &middle = GetMouse(2);
  const Processing processing(mouse, -1);
  // For ignoreDelta frames the move counts as zero, while the place is still followed. With a
  // value of 2, two frames are skipped and the third measures from the second, without a jump.
  mouse.delta = mouse.ignoreDelta == 0 ? input::mousePosition() - mouse.pos : Vec2();
  if (mouse.ignoreDelta > 0) --mouse.ignoreDelta;
  mouse.pos = mLastPos = input::mousePosition();
  // The limit is for a squared length, so anything above about 0.03 pixels is a move.
  const bool moved = lengthSquared(mouse.delta) > 0.001f;
  // From the controller, the mouse takes over once it moves. Resting on the table, it changes
  // nothing.
  if (currentScheme() != eMouse) {
    if (!moved) return;
    setCurrentKey(Key::Mouse0);
  }
  right.pos = middle.pos = mouse.pos;
  right.delta = middle.delta = mouse.delta;

  // A resting mouse is picked again too, since things may move under it, but at most every 0.02
  // seconds. At 60 frames a second that is every second frame.
  if (isPressed || moved || mNextRaycast < unscaledTime()) {
    mNextRaycast = unscaledTime() + 0.02;
    Raycast(mouse);
    right.current = middle.current = mouse.current;
  }
  // Taken before the buttons are processed, which may end the press. last is the object from the
  // previous frame.
  const bool overAnother = mouse.last != mouse.current, wasPressed = bool(mouse.pressed);
  if (!wasPressed) setHoveredObject(mouse.current.get());
  if (overAnother) setCurrentKey(Key::Mouse0);

  // A tooltip that is still waiting starts its delay anew: moved at second 10 with a delay of 1,
  // it is due at 11. With none waiting, the one that shows is hidden.
  if (!isPressed && moved && (overAnother || !stickyTooltip)) {
    if (mTooltipTime != 0)
      mTooltipTime = unscaledTime() + tooltipDelay;
    else
      HideTooltip();
  }
  if (moved) onMouseMove(mouse.delta);
  // The old object loses its hover before the buttons tell of the press or release.
  if (overAnother && (justPressed || (wasPressed && !isPressed))) setHoveredObject(nullptr);

  processMouseButtons();

  // The new object is hovered after the buttons, so the end of a press is told before the hover
  // that follows it.
  if (!isPressed && overAnother) {
    mTooltipTime = unscaledTime() + tooltipDelay;
    setCurrentKey(Key::Mouse0);
    setHoveredObject(mouse.current.get());
  }
  // This is what the next frame compares with to find out whether the mouse has changed objects.
  mouse.last = right.last = middle.last = mouse.current;
  if (input::held(Key::Mouse1)) setCurrentKey(Key::Mouse1);  // which holds the tooltip as it is
}

void UICamera::processMouseButtons() {
  for (int32_t button = 0; button < 3; ++button) {
    const Key key = input::mouseButton(button);
    UICameraMouseOrTouch& t = GetMouse(button);
    const Processing processing(t, -1 - button);
    // Each button names its own key first, so handlers can tell from currentKey() which one it
    // was.
    setCurrentKey(key);
    if (input::pressed(key)) {
      t.pressedCam = currentCamera;
      t.pressTime = unscaledTime();
      t.fingerID = 0;
    } else if (t.pressed) {
      currentCamera = t.pressedCam;
    }
    ProcessTouch(input::pressed(key), input::released(key));
  }
}

// The wheel and the tooltip.
void UICamera::processHovered() {
  // The wheel works under any control scheme; what follows is for tooltips, which need the mouse.
  // Listeners hear of it before the object itself.
  if (const float scroll = GetAxis(scrollAxisName); scroll != 0) {
    tell(onScroll, s_DicScroll, mHover, mHover.get(), scroll);
    Notify(mHover.get(), "OnScroll", scroll);
  }
  if (currentScheme() != eMouse || !showTooltips || mTooltipTime == 0 || GetMouse(0).dragged) return;
  if (UIPopupList::isOpen()) return;
  // Shift shows the tooltip at once, without the rest of the delay. A time of 0 means that none is
  // waiting, and was ruled out above.
  if (mTooltipTime < unscaledTime() || shiftIsHeld()) {
    const Processing processing(GetMouse(0), -1);
    ShowTooltip(mHover.get());
  }
}

// --- Keys and controller

void UICamera::ProcessOthers() {
  const Processing processing(controller, kNoTouch);
  // Both are asked each time, since a key may go down and up within one frame.
  const bool down = submitKey(GetKeyDown), up = submitKey(GetKeyUp);
  if (down) controller.pressTime = unscaledTime();
  if ((down || up) && currentScheme() == eController) {
    // No ray picks for the controller: its target is the navigation object, and it must be set
    // before the press is processed.
    controller.current = controllerNavigationObject();
    ProcessTouch(down, up);
    controller.last = controller.current;
  }
  // Asked again although ProcessEvents has tested it, because a handler of the press may have
  // switched the controller off just now.
  if (useController && !ignoreControllerInput) processAxes();
  GetAnyKeyDown();
}

// The key that it happened to becomes the current one.
bool UICamera::submitKey(bool (*happened)(Key)) {
  for (const Key key : {submitKey0, submitKey1})
    if (key != Key::None && happened(key)) return setCurrentKey(key), true;
  // The keypad's Enter stands in for Return if either submit key is Return. It is reported as
  // submitKey0, even where submitKey1 is the one set to Return.
  if ((submitKey0 != Key::Return && submitKey1 != Key::Return) || !happened(Key::KeypadEnter)) return false;
  setCurrentKey(submitKey0);
  return true;
}

void UICamera::processAxes() {
  if (!disableController() && currentScheme() == eController) controller.current = controllerNavigationObject();
  // The first sign of navigation or panning makes the controller the current scheme. With no
  // object to navigate from, the result is empty and the caller tells nobody.
  const auto takeOver = [] {
    HideTooltip();
    setCurrentScheme(eController);
    return controller.current = controllerNavigationObject();
  };
  const auto navigate = [&](const std::string& axis, Key positive, Key negative) {
    // A new key press clears the wait that slows down repeats, so tapping quickly moves once for
    // each tap.
    if (GetKeyDown(positive) || GetKeyDown(negative)) mNextEvent = 0;  // only what is held waits
    const int32_t step = GetDirection(axis);
    const Ref<SceneObject> at = step == 0 ? nullptr : takeOver();
    if (!at) return;
    const Key key = step > 0 ? positive : negative;
    tell(onNavigate, s_DicTouch, at, at.get(), key);
    Notify(at.get(), "OnNavigate", int32_t(key));
  };
  navigate(verticalAxisName, Key::Up, Key::Down);
  // Both axes may act in one frame. The navigation object is read anew here, so this step starts
  // from wherever the vertical one has led.
  navigate(horizontalAxisName, Key::Right, Key::Left);

  // Panning is scaled by the frame's time, so its speed doesn't depend on the frame rate: a
  // deflection of 0.5 over 0.02 seconds gives 0.01.
  const Vec2 pan(GetAxis(horizontalPanAxisName), GetAxis(verticalPanAxisName));
  if (const Ref<SceneObject> at = pan == Vec2() ? nullptr : takeOver()) {
    tell(onPan, s_DicTouch, at, at.get(), pan * unscaledDeltaTime());
    Notify(at.get(), "OnPan", pan * unscaledDeltaTime());
  }
}

}  // namespace client
