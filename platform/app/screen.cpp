#include "platform/app/screen.h"

#include <SDL.h>

#include <algorithm>
#include <string>

#include "platform/app/settings.h"
#include "platform/app/window.h"
#include "platform/base/error.h"

namespace platform {

namespace {

constexpr int largest = 16384;  // no driver draws into a larger picture

struct Screen {
  int width = 1280, height = 720;
  int windowWidth = 1280, windowHeight = 720;
  bool followsWindow = true;  // until a resolution was set
  bool full = false;
  RotationRights rotation;
  SDL_Window* window = nullptr;
} screen;

void applyFullScreen() {
  if (screen.window && settingFlag("fullScreen"))
    SDL_SetWindowFullscreen(screen.window, screen.full ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

}  // namespace

int screenWidth() { return screen.width; }
int screenHeight() { return screen.height; }

void setResolution(int width, int height, bool fullScreen) {
  if (width < 1 || height < 1 || width > largest || height > largest) return;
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
  if (screen.window && SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(screen.window), &dpi, nullptr, nullptr) != 0)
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

void openWindow(int width, int height, bool headless, const std::string& title) {
  closeWindow();
  screen.followsWindow = true;
  setWindowSize(width, height);
  if (headless) return;
  // The frame loop handles signals itself.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
    throw Error(std::string("there is no window system (--headless runs without one): ") + SDL_GetError());
  for (const auto [attribute, value] : {std::pair{SDL_GL_CONTEXT_PROFILE_MASK, int(SDL_GL_CONTEXT_PROFILE_ES)},
                                        {SDL_GL_CONTEXT_MAJOR_VERSION, 3},
                                        {SDL_GL_CONTEXT_MINOR_VERSION, 0},
                                        {SDL_GL_DOUBLEBUFFER, 1},
                                        {SDL_GL_DEPTH_SIZE, 0}})
    SDL_GL_SetAttribute(attribute, value);
  screen.window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                   SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
  if (!screen.window) {
    const std::string why = SDL_GetError();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw Error("the window can't be opened: " + why);
  }
  // A small display may have given less.
  SDL_GetWindowSize(screen.window, &width, &height);
  setWindowSize(width, height);
  applyFullScreen();
}

void closeWindow() {
  if (!screen.window) return;
  SDL_DestroyWindow(screen.window);
  screen.window = nullptr;
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool headless() { return !screen.window; }
SDL_Window* nativeWindow() { return screen.window; }

}  // namespace platform
