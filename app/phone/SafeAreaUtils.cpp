/*
 * Works out how large a picture to render for the phone's display and keeps the notch's height and
 * the usable area. Measuring stores the display as landscape, the longer side first, in
 * Global::originalScreenSize; ResetResolution derives the resolution from that. The measurement is
 * kept until OnDisplayChanged marks it as outdated. All state is static and shared by the callers.
 */
#include "app/phone/SafeAreaUtils.h"

#include <algorithm>

#include "app/Global.h"
#include "app/phone/PhoneInterface.h"
#include "core/ShellHooks.h"
#include "core/log/CLog.h"
#include "platform/app/screen.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"

namespace client {
namespace {

std::string sizeText(Vec2 size) { return " w = " + toText(size.x) + "  h = " + toText(size.y); }
std::string screenText() { return toText(screenWidth()) + " " + toText(screenHeight()); }

}  // namespace

// The window is what a phone calls its display; the engine's own size is that of the picture.
int32_t SafeAreaUtils::GetDeviceScreenWidth() {
  // A size of 0 or less counts as not told, and the window's size stands in for it.
  const int32_t told = hasGetDeviceScreen ? PhoneInterface::GetScreenWidth() : 0;
  return told > 0 ? told : windowWidth();
}
int32_t SafeAreaUtils::GetDeviceScreenHeight() {
  const int32_t told = hasGetDeviceScreen ? PhoneInterface::GetScreenHeight() : 0;
  return told > 0 ? told : windowHeight();
}

void SafeAreaUtils::Measure() {
  // Has to be set first, as the two size getters below depend on it. The error is looked at after
  // the width has been asked for, so that it covers that call.
  hasGetDeviceScreen =
      PhoneInterface::isAndroid() && PhoneInterface::GetScreenWidth() > 0 && PhoneInterface::CurCallError().empty();
  // The braces matter: this form of minmax returns copies, while the one with two plain arguments
  // would return references to temporaries that are gone by the next line. A display of 1080 x
  // 2400 is stored as 2400 x 1080.
  const auto [small, large] = std::minmax({float(GetDeviceScreenWidth()), float(GetDeviceScreenHeight())});
  Global::originalScreenSize = {large, small};
  _initedOrigin = true;
  notchHeight = large / small < 1.2f ? 0 : float(PhoneInterface::GetScreenAdapationHeight());
}

void SafeAreaUtils::ResetResolution() {
  setFullScreen(!PhoneInterface::isWindows());
  if (!_initedOrigin) {
    Measure();
    CLog::Info("Origin Screen Size" + sizeText(Global::originalScreenSize) + " " + toText(notchHeight) + " " +
               screenText());
  }
  // Asked for anew on each call, even when the display wasn't measured again. This overwrites what
  // Measure or SetNotchHeight left, which is why the test for nearly square displays is repeated
  // below.
  notchHeight = float(PhoneInterface::GetScreenAdapationHeight());
  if (!PhoneInterface::isWindows()) {
    const float sx = Global::originalScreenSize.x, sy = Global::originalScreenSize.y;
    CLog::Info("Screen0" + sizeText({sx, sy}) + " " + toText(notchHeight) + " " + screenText());
    if (sx / sy < 1.2f) notchHeight = 0;
    // Without the 2, rounding would decide on displays of exactly 16:9.
    isUIFitWidth = (sx + 2 - notchHeight) / sy < UI_Fit_Scale;
    // Both branches keep the display's ratio. 2400 x 1080 with a notch of 80 gives 2322 / 1080 =
    // 2.15, so the height decides: 1600 x 720. 1600 x 1200 without a notch gives 1.34, so the
    // width decides: 1280 x 960. There a notch enlarges w and h alike and so doesn't change wt and
    // ht.
    float w = sx * UI_Fit_Height / sy, h = UI_Fit_Height;
    if (isUIFitWidth) {
      w = UI_Fit_Width + notchHeight * UI_Fit_Width / sx;
      h = sy * w / sx;
    }
    const float wt = isUIFitWidth ? TargetFitWidth : TargetFitHeight * w / h;
    const float ht = isUIFitWidth ? TargetFitWidth * h / w : TargetFitHeight;
    CLog::Info("SetResolution w=" + toText(w) + "  h=" + toText(h) + " wt=" + toText(wt) + " ht=" + toText(ht));
    setResolution(floorToInt(wt), floorToInt(ht), true);
    CLog::Info("Screen1" + sizeText(Vec2(screenWidth(), screenHeight())));
    CLog::Info("Screen2" + sizeText(Vec2(windowWidth(), windowHeight())));
    CLog::Info("DeviceScreen" + sizeText(Vec2(GetDeviceScreenWidth(), GetDeviceScreenHeight())) +
               " notchHeight=" + toText(notchHeight));
  }
  safeArea = {0, 0, float(screenWidth()), float(screenHeight())};
}

// Also marks the display as measured, so the next ResetResolution uses these values unless
// OnDisplayChanged comes in between.
void SafeAreaUtils::InitScreenInfoAfterResolutionChanged() {
  if (!PhoneInterface::isAndroid()) return;
  CLog::Info("InitScreenInfoAfterResolutionChanged");
  setFullScreen(true);
  Measure();
  CLog::Info("Origin Screen Size" + sizeText(Global::originalScreenSize) + "  " + toText(notchHeight) +
             " orientation:" + std::string(orientationName(screenOrientation())));
  safeArea = {0, 0, float(screenWidth()), float(screenHeight())};
}

// Holds only until the next measurement or ResetResolution, which ask the phone again.
void SafeAreaUtils::SetNotchHeight(float newHeight) {
  notchHeight = newHeight;
  shellHooks().needMoveAnchor();
}

// Gives 0 once the area is set, because both places that set it start it at x = 0.
float SafeAreaUtils::LiuHaiWidthRate() { return safeArea.x / float(screenWidth()); }

}  // namespace client
