// UIKeys: keys and axes as the interface reads them, and the control scheme, which follows what the player used last.
#pragma once

#include <string_view>

#include "ui/base/UIEnum.h"
#include "ui/events/UIHandlers.h"

namespace client {

using OnSchemeChange = Delegate<void()>;

struct UIKeys {
  // Joystick buttons then read as up, and every axis as 0: the wheel too.
  static inline bool ignoreControllerInput = false;
  static bool GetKey(Key key);
  static bool GetKeyDown(Key key);
  static bool GetKeyUp(Key key);
  static float GetAxis(std::string_view name);
  static bool shiftIsHeld() { return GetKey(Key::LeftShift) || GetKey(Key::RightShift); }

  // Submit keys and navigation rest, but for an open popup list.
  static bool disableController();
  static void setDisableController(bool disable) { mDisableController = disable; }

  // None is a touch, a joystick button the controller, any other key the mouse.
  static Key currentKey() { return mCurrentKey; }
  static void setCurrentKey(Key key);
  static eControlScheme currentScheme();
  static void setCurrentScheme(eControlScheme scheme);
  static inline bool autoResetLockState = true;  // the cursor shows again when the mouse is back

  static void RegistOnSchemeChange(const OnSchemeChange& listener) { registHandler(m_onSchemeChange, listener); }
  static void RemoveOnSchemeChange(const OnSchemeChange& listener) { removeHandler(m_onSchemeChange, listener); }
  static void CallOnSchemeChange() { m_onSchemeChange(); }

 protected:
  // -1, 0 or 1; a stick that is held steps four times a second.
  static int32_t GetDirection(std::string_view axis);
  static inline double mNextEvent = 0;  // when it steps on

 private:
  static inline Key mCurrentKey = Key::Digit0;
  static inline eControlScheme mLastScheme = eControlScheme::eMouse;
  static inline bool mDisableController = false;
  static inline Event<void()> m_onSchemeChange;
};

}  // namespace client
