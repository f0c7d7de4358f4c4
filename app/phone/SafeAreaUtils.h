// SafeAreaUtils: the resolution that the game renders at, and the room that a phone's notch takes. Main thread.
//
// The interface is designed for 1280 x 720. On a wider display the picture is 720 high, on a narrower one 1280 wide.
#pragma once

#include <cstdint>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

class SafeAreaUtils {
 public:
  // Measures the display if it hasn't been, and sets the resolution; when the game starts, and when the display or one
  // of the targets has changed.
  static void ResetResolution();
  // The display was turned or resized: the next ResetResolution measures it anew.
  static void OnDisplayChanged() { _initedOrigin = false; }
  // Measures it now, without a new resolution. Phones only.
  static void InitScreenInfoAfterResolutionChanged();

  // The display in pixels, by the phone if that tells.
  static int32_t GetDeviceScreenWidth();
  static int32_t GetDeviceScreenHeight();

  // The notch in pixels of the display; 0 on displays that are nearly square. Setting it moves the interface's anchors.
  static float NotchHeight() { return notchHeight; }
  static void SetNotchHeight(float newHeight);

  // The part of the picture that can be used: all of it.
  static const Rect& Get() { return safeArea; }
  static float LiuHaiWidthRate();  // where it begins, as a share of the width

  // No notch is ever pretended.
  static bool Simulate_X() { return false; }
  static float Simulate_iPhoneXScale() { return 1; }

  // Up to this ratio of width to height, less the notch, the picture has the target's width, beyond it its height.
  static inline float UI_Fit_Scale = 1.7777778f;
  static inline float TargetFitWidth = 1280, TargetFitHeight = 720;
  static inline bool isUIFitWidth = false;
  static constexpr float UI_Fit_Width = 1280, UI_Fit_Height = 720;
  static inline bool hasGetDeviceScreen = false;  // the phone tells the display's size

 private:
  static void Measure();

  static inline Rect safeArea{0, 0, 0, 0};
  static inline float notchHeight = 0;
  static inline bool _initedOrigin = false;
};

}  // namespace client
