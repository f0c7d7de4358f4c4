#include "platform/app/screen.h"

#include <SDL.h>

#include <algorithm>

#include "platform/app/settings.h"
#include "platform/app/window.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/gfx/texture/formats.h"

namespace platform {

namespace {

constexpr int largest = kMaxTextureSide;  // the screen is drawn into a texture

struct Screen {
  int width = 1280, height = 720;
  int windowWidth = 1280, windowHeight = 720;
  bool followsWindow = true;  // until a resolution was set
  bool full = false;
  RotationRights rotation;
} screen;

void applyFullScreen() {
  if (nativeWindow() && settingFlag("fullScreen"))
    SDL_SetWindowFullscreen(nativeWindow(), screen.full ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

}  // namespace

int screenWidth() { return screen.width; }
int screenHeight() { return screen.height; }

void setResolution(int width, int height, bool fullScreen) {
  if (width < 1 || height < 1 || width > largest || height > largest) {
    logWarning("a resolution of " + toText(width) + " x " + toText(height) + " is not possible");
    return;
  }
  screen.width = width;
  screen.height = height;
  screen.followsWindow = false;
  setFullScreen(fullScreen);
}

bool fullScreen() { return screen.full; }
void setFullScreen(bool full) {
  if (full == screen.full) return;
  screen.full = full;
  applyFullScreen();
}

int windowWidth() { return screen.windowWidth; }
int windowHeight() { return screen.windowHeight; }

void setWindowSize(int width, int height) {
  screen.windowWidth = std::clamp(width, 1, largest);
  screen.windowHeight = std::clamp(height, 1, largest);
  if (!screen.followsWindow) return;
  screen.width = screen.windowWidth;
  screen.height = screen.windowHeight;
}

float screenDpi() {
  float dpi = 0;
  if (nativeWindow() && SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(nativeWindow()), &dpi, nullptr, nullptr) != 0)
    dpi = 0;
  return dpi;
}

Orientation screenOrientation() { return Orientation::LandscapeLeft; }
std::string_view orientationName(Orientation orientation) {
  static constexpr std::string_view names[] = {"Undetermined",  "Portrait",       "PortraitUpsideDown",
                                               "LandscapeLeft", "LandscapeRight", "Automatic"};
  const auto i = size_t(orientation);
  return i < std::size(names) ? names[i] : "";
}
RotationRights& rotationRights() { return screen.rotation; }

}  // namespace platform
