/*
 * Filters the keys and axes of the input layer and derives the control scheme from the key used
 * last. setCurrentKey is where changes meet: it stores the key, works out the scheme, and only if
 * that differs adapts tooltip and cursor and then calls the listeners.
 */
#include "ui/events/UIKeys.h"

#include <cmath>

#include "platform/app/input.h"
#include "platform/app/time.h"
#include "ui/controls/UIPopupList.h"
#include "ui/events/UICamera.h"

namespace client {

namespace {

using enum eControlScheme;

bool isHeard(Key key) { return key < Key::Joystick0 || !UIKeys::ignoreControllerInput; }

}  // namespace

bool UIKeys::GetKey(Key key) { return isHeard(key) && input::held(key); }
bool UIKeys::GetKeyDown(Key key) { return isHeard(key) && input::pressed(key); }
bool UIKeys::GetKeyUp(Key key) { return isHeard(key) && input::released(key); }
float UIKeys::GetAxis(std::string_view name) { return ignoreControllerInput ? 0 : input::axis(name); }

bool UIKeys::disableController() { return mDisableController && !UIPopupList::isOpen(); }

int32_t UIKeys::GetDirection(std::string_view axis) {
  // All axes share mNextEvent: a stick at 0.9 gives 1 at 10.0 s, then every axis gives 0 until
  // after 10.25 s.
  const float value = unscaledTime() > mNextEvent ? GetAxis(axis) : 0;
  if (std::abs(value) <= 0.75f) return 0;
  setCurrentKey(Key::Joystick0);
  mNextEvent = unscaledTime() + 0.25;
  return value > 0 ? 1 : -1;
}

eControlScheme UIKeys::currentScheme() {
  if (mCurrentKey == Key::None) return eTouch;
  if (mCurrentKey >= Key::Joystick0) return eController;
  const UICamera* camera = UICamera::current;
  // A submit key doesn't turn a controller player into a mouse player: it keeps the controller
  // scheme if that was the last.
  const bool submits = camera && (mCurrentKey == camera->submitKey0 || mCurrentKey == camera->submitKey1);
  return submits && mLastScheme == eController ? eController : eMouse;
}

void UIKeys::setCurrentScheme(eControlScheme scheme) {
  if (scheme == mLastScheme) return;
  setCurrentKey(scheme == eController ? Key::Joystick0
                : scheme == eMouse    ? Key::Mouse0
                : scheme == eTouch    ? Key::None
                                      : Key::Digit0);
  // Needed when the key was current already, as setCurrentKey then leaves the scheme as it was.
  mLastScheme = scheme;
}

void UIKeys::setCurrentKey(Key key) {
  if (key == mCurrentKey) return;
  mCurrentKey = key;
  // currentScheme is worked out before the exchange writes, so it sees the new key with the old
  // scheme, as its submit test needs.
  const eControlScheme before = std::exchange(mLastScheme, currentScheme());
  if (mLastScheme == before) return;

  UIFocus::HideTooltip();
  if (mLastScheme == eMouse) {
    input::setCursorLocked(false);
    if (autoResetLockState) input::setCursorVisible(true);
  } else if (UICamera::current && UICamera::current->autoHideCursor) {
    // Where the mouse is the player's finger, its cursor is all there is to aim with.
    if (!input::mouseIsFinger()) {
      input::setCursorVisible(false);
      input::setCursorLocked(true);
    }
    UIPointers::GetMouse(0).ignoreDelta = 2;
  }
  CallOnSchemeChange();
}

}  // namespace client
