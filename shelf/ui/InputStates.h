// Small records for tools that show or make up input.
#pragma once

#include <string_view>
#include <vector>

#include "core/Enum.h"
#include "core/Errors.h"
#include "core/Platform.h"
#include "platform/app/input.h"

namespace client {

CLIENT_ENUM(eInputKeyState, eKS_None = 1, eKS_Hold, eKS_Down, eKS_Up);
CLIENT_ENUM(eInputMouseState, eMS_None = 1, eMS_Hold, eMS_Down, eMS_Up);

// Both throw for a number that is no state.
struct InputKeyState {
  static std::string_view KeyStateToString(eInputKeyState state) {
    constexpr std::string_view names[] = {"None", "Hold", "Down", "Up"};
    if (state < eInputKeyState::eKS_None || state > eInputKeyState::eKS_Up) throw OutOfRanceError();
    return names[state - 1];
  }
};
struct InputMouseState {
  static std::string_view MouseStateToString(eInputMouseState state) {
    return InputKeyState::KeyStateToString(eInputKeyState(int32_t(state)));
  }
};

// A made-up touch for each mouse button; UICamera::GetInputTouch can read them in place of the device's.
struct ENGINE_EXT_INPUT {
  static constexpr int32_t MAX_MOUSE_NUM = 3;
  static inline bool touchSupported = true;
  static inline int32_t touchCount = 0;
  static inline std::vector<Touch> touches;

  static void Init() {
    while (touches.size() < MAX_MOUSE_NUM) touches.push_back({.finger = int(touches.size())});
  }
  static Touch GetTouch(int32_t index) { return touches.at(size_t(index)); }
};

}  // namespace client
