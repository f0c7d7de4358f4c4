// The window behind the screen. Without one (headless) nothing here touches the window system.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "platform/base/math.h"

struct SDL_Window;

namespace platform {

struct Picture;

// Opens the window, or only takes the size when headless. A program that restarts finds it where and as large as it
// was. Throws Error when there is no window system.
void openWindow(int width, int height, bool headless, const std::string& title = "");
void closeWindow();
bool headless();
// The graphics make their context on it; nullptr when headless.
SDL_Window* nativeWindow();
void setWindowIcon(const Picture& icon);

// It is minimised: drawing would be in vain.
bool windowHidden();
// Tours let it count as hidden for the frames that they don't want drawn.
void setWindowCovered(bool covered);
// Where the screen shows in a window of this size: in its middle, as large as its proportions allow.
Rect screenInWindow(int width, int height);

// Tells the player why there will be no game, in a box of the window system's own. Returns when it is closed.
void showFault(const std::string& title, const std::string& text);

// Hands the window's news to input.h, lifecycle.h and the screen; the frame loop calls it once a frame.
void pumpWindow();
// What a resized window tells the screen; tests call it too.
void setWindowSize(int width, int height);
// As if the player had dragged its corner.
void resizeWindow(int width, int height);
// Width and height of "1280x720"; nothing for what is no such size.
std::optional<std::pair<int, int>> parseWindowSize(std::string_view text);

}  // namespace platform
