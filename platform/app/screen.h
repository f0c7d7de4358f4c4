// The screen: a picture of the render resolution that is scaled into the window, and what is known about the display.
#pragma once

#include <cstdint>
#include <string_view>

namespace platform {

// The render resolution; the window's size until somebody sets another. Both answer a new one at once.
int screenWidth();
int screenHeight();
// The window keeps its own size. `fullScreen` is only remembered, unless the setting "fullScreen" lets the window
// follow.
void setResolution(int width, int height, bool fullScreen);
bool fullScreen();
void setFullScreen(bool full);

// What a phone would call its display: the window, in pixels. Changes when the player resizes it.
int windowWidth();
int windowHeight();
// Pixels per inch; 0 when unknown.
float screenDpi();

// The numbers are known to scripts.
enum class Orientation : int32_t {
  Undetermined,
  Portrait,
  PortraitUpsideDown,
  LandscapeLeft,
  LandscapeRight,
  Automatic
};
// Always LandscapeLeft: a window does not turn.
Orientation screenOrientation();
std::string_view orientationName(Orientation orientation);
// Which ways the program lets a display turn; remembered, nothing follows from it here.
struct RotationRights {
  bool portrait = false, portraitUpsideDown = false, landscapeLeft = true, landscapeRight = true;
};
RotationRights& rotationRights();

}  // namespace platform
