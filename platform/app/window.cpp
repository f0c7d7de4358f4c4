/*
 * Owns the one SDL window and turns what SDL reports about it into calls to the input, the
 * lifecycle and the screen. Once a frame pumpWindow() empties SDL's queue through take(), which
 * hands each kind of event to a small translator for keys, touches, mouse, controllers or the
 * window itself. Positions go through toScreen(), which uses the same rectangle from
 * screenInWindow() that says where the picture lies. Being headless is simply having no window, so
 * the functions that need one return early or do only their part for the screen. Before a restart
 * closeWindow() leaves the window's place in the environment, and the next openWindow() picks it
 * up.
 */
#include "platform/app/window.h"

#include <SDL.h>

#include <cstdlib>
#include <sstream>
#include <unordered_map>
#include <utility>

#include "platform/app/input.h"
#include "platform/app/lifecycle.h"
#include "platform/app/loop.h"
#include "platform/app/screen.h"
#include "platform/base/error.h"
#include "platform/base/image.h"
#include "platform/base/log.h"
#include "platform/base/number.h"

namespace platform {

namespace {

constexpr const char* handedOn = "CLIENT_WINDOW";   // "X Y WIDTH HEIGHT", from a program that restarts
constexpr int leastWidth = 480, leastHeight = 270;  // to which the player can drag it

SDL_Window* window = nullptr;
bool isCovered = false;

// Codes that are characters are their own key numbers; these are the others.
Key keyOf(SDL_Keycode code) {
  // Built at the first call and kept, as SDL's codes for these keys are too large and scattered
  // for an array.
  static const std::unordered_map<SDL_Keycode, Key> others = [] {
    std::unordered_map<SDL_Keycode, Key> map{
        {SDLK_CLEAR, Key::Clear},
        {SDLK_PAUSE, Key::Pause},
        {SDLK_KP_0, Key::Keypad0},
        {SDLK_KP_PERIOD, Key::KeypadPeriod},
        {SDLK_KP_DIVIDE, Key::KeypadDivide},
        {SDLK_KP_MULTIPLY, Key::KeypadMultiply},
        {SDLK_KP_MINUS, Key::KeypadMinus},
        {SDLK_KP_PLUS, Key::KeypadPlus},
        {SDLK_KP_ENTER, Key::KeypadEnter},
        {SDLK_KP_EQUALS, Key::KeypadEquals},
        {SDLK_UP, Key::Up},
        {SDLK_DOWN, Key::Down},
        {SDLK_RIGHT, Key::Right},
        {SDLK_LEFT, Key::Left},
        {SDLK_INSERT, Key::Insert},
        {SDLK_HOME, Key::Home},
        {SDLK_END, Key::End},
        {SDLK_PAGEUP, Key::PageUp},
        {SDLK_PAGEDOWN, Key::PageDown},
        {SDLK_NUMLOCKCLEAR, Key::NumLock},
        {SDLK_CAPSLOCK, Key::CapsLock},
        {SDLK_SCROLLLOCK, Key::ScrollLock},
        {SDLK_RSHIFT, Key::RightShift},
        {SDLK_LSHIFT, Key::LeftShift},
        {SDLK_RCTRL, Key::RightControl},
        {SDLK_LCTRL, Key::LeftControl},
        {SDLK_RALT, Key::RightAlt},
        {SDLK_LALT, Key::LeftAlt},
        {SDLK_LGUI, Key::LeftSuper},
        {SDLK_RGUI, Key::RightSuper},
        {SDLK_MODE, Key::Mode},
        {SDLK_HELP, Key::Help},
        {SDLK_PRINTSCREEN, Key::Print},
        {SDLK_SYSREQ, Key::SysReq},
        {SDLK_APPLICATION, Key::Menu},
        {SDLK_AC_BACK, Key::Escape},
    };
    // SDL numbers keypad 1 to 9 in a row with 0 behind them, so 0 has its own entry above. F13
    // doesn't follow F12 in its numbering, hence a loop of its own. The loops also need these runs
    // unbroken in Key.
    for (int i = 0; i < 9; ++i) map[SDLK_KP_1 + i] = Key(int(Key::Keypad1) + i);
    for (int i = 0; i < 12; ++i) map[SDLK_F1 + i] = Key(int(Key::F1) + i);
    for (int i = 0; i < 3; ++i) map[SDLK_F13 + i] = Key(int(Key::F13) + i);
    return map;
  }();
  // Return, Escape, Tab and Delete come through here too, with their ASCII numbers. A code from
  // 128 on that the table lacks becomes None, which takeKey() drops.
  if (code >= 0 && code < 128) return Key(code);
  const auto found = others.find(code);
  return found != others.end() ? found->second : Key::None;
}

// Window points count from the top left; those on the bars beside the picture lie outside the screen. The picture's
// upmost and lowest row both lie inside.
Vec2 toScreen(float x, float y) {
  // Flips y as well: with a window of 1280x720 and a screen of 640x360 the factor is 0.5, so the
  // top row 0 becomes 359.5 and the bottom row 719 becomes 0.
  const Rect shown = screenInWindow(windowWidth(), windowHeight());
  const float perX = float(screenWidth()) / shown.width, perY = float(screenHeight()) / shown.height;
  return {(x - shown.x) * perX, (float(windowHeight()) - 1 - y - shown.y) * perY};
}

void takeTouch(const SDL_TouchFingerEvent& e, TouchPhase phase) {
  // A finger's numbers are shares of the window.
  input::feedTouch(e.fingerId, phase, toScreen(e.x * float(windowWidth() - 1), e.y * float(windowHeight() - 1)));
}

// Layouts without Latin letters have them by their usual places, as for Control+C.
Key keyOf(const SDL_Keysym& k) {
  // From 0x370 on come Greek, Cyrillic and further scripts; accented Latin letters lie below and
  // keep their own code. On a Russian layout the key at C's place gives 0x441, and with scancode A
  // + 2 it becomes 'c'. Codes with the scancode bit are no characters and go to the table.
  const bool letter = k.scancode >= SDL_SCANCODE_A && k.scancode <= SDL_SCANCODE_Z;
  return letter && k.sym >= 0x370 && !(k.sym & SDLK_SCANCODE_MASK) ? Key('a' + k.scancode - SDL_SCANCODE_A)
                                                                   : keyOf(k.sym);
}

bool isCommand = false;  // the last key was pressed beside Control, so the text that it gives doesn't count

void takeKey(const SDL_KeyboardEvent& e) {
  // isCommand is set anew by each key event, before the text that a press brings. Control together
  // with Alt is no command, since AltGr can arrive that way and types characters. The comparison
  // with RightShift relies on the order of Key.
  const Key key = keyOf(e.keysym);
  const bool down = e.type == SDL_KEYDOWN;
  // Behind Control alone comes what an input method has composed.
  isCommand = down && key < Key::RightShift && e.keysym.mod & KMOD_CTRL && !(e.keysym.mod & KMOD_ALT);
  // Tries out the program's answer to short memory by hand, as SDL_APP_LOWMEMORY would call for
  // it. A held key fires only once, and the stroke still reaches the input below.
  if (down && !e.repeat && key == Key::F12 && (e.keysym.mod & KMOD_CTRL)) fireAll("low memory", lowMemory());
  if (key != Key::None) input::feedKey(key, down, e.repeat);
}

void takeButton(const SDL_MouseButtonEvent& e) {
  if (e.which == SDL_TOUCH_MOUSEID) return;        // the finger itself is reported
  // SDL counts buttons from 1 with the middle one second: the right button is 3, so order[2] gives
  // mouse button 1.
  static constexpr int order[] = {0, 2, 1, 3, 4};  // left, middle, right, and two at the side
  if (e.button < 1 || e.button > std::size(order)) return;
  // The position goes first, so that the press counts where it happened, even if no motion was
  // reported before.
  input::feedMouse(toScreen(float(e.x), float(e.y)));
  input::feedKey(input::mouseButton(order[e.button - 1]), e.type == SDL_MOUSEBUTTONDOWN);
}

// A controller's cross is the arrow keys; its other buttons are Joystick0 (confirm), Joystick1 (back) and so on.
void takePadButton(const SDL_ControllerButtonEvent& e) {
  static constexpr Key cross[] = {Key::Up, Key::Down, Key::Left, Key::Right};
  // Buttons before the cross wrap round to a huge number and fail the test below: button 0 minus
  // 11 is no arm, so it becomes Joystick0. The table needs SDL's order of up, down, left, right.
  const size_t arm = size_t(e.button - SDL_CONTROLLER_BUTTON_DPAD_UP);
  const Key key = arm < std::size(cross) ? cross[arm] : Key(int(Key::Joystick0) + e.button);
  if (key <= Key::Joystick19) input::feedKey(key, e.state == SDL_PRESSED);
}

// So is its left stick. That lets go later than it takes hold, so that it doesn't flutter at the border.
void takePadStick(const SDL_ControllerAxisEvent& e) {
  // An axis runs from -32768 to 32767. A value of 15,000 doesn't press an arrow that is up, but
  // keeps one that is down.
  constexpr int hold = 16'000, letGo = 12'000;
  struct Side {
    int axis, sign;
    Key key;
    bool held = false;
  };
  // Static, because what is held must last from one event to the next.
  static Side sides[] = {{SDL_CONTROLLER_AXIS_LEFTX, -1, Key::Left},
                         {SDL_CONTROLLER_AXIS_LEFTX, 1, Key::Right},
                         {SDL_CONTROLLER_AXIS_LEFTY, -1, Key::Up},
                         {SDL_CONTROLLER_AXIS_LEFTY, 1, Key::Down}};
  for (Side& side : sides) {
    // The sign lets one comparison serve both directions: -20,000 on the X axis gives 20,000 for
    // Left, which is pressed, and -20,000 for Right, which is let go if it was held. Only changes
    // are fed, though the stick reports often.
    const bool held = e.value * side.sign > (side.held ? letGo : hold);
    if (side.axis == e.axis && held != side.held) input::feedKey(side.key, side.held = held);
  }
}

void takeWindowNews(const SDL_WindowEvent& e) {
  switch (e.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      setWindowSize(e.data1, e.data2);
      break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      setFocused(true);
      break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
      input::feedFocusLost();
      setFocused(false);
      break;
    // windowHidden() relies on this pause to tell that drawing would be in vain.
    case SDL_WINDOWEVENT_MINIMIZED:
      setPaused(true);
      break;
    // A minimised window can come back in either state, so both end the pause.
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
      setPaused(false);
      break;
    default:
      break;
  }
}

void take(const SDL_Event& e) {
  switch (e.type) {
    case SDL_QUIT:
      quit();
      break;
    case SDL_APP_LOWMEMORY:
      fireAll("low memory", lowMemory());
      break;
    case SDL_WINDOWEVENT:
      takeWindowNews(e.window);
      break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      takeKey(e.key);
      break;
    // Taking the mark back as it is read means that only one text is dropped for one command; what
    // follows without a key, as from an input method, counts again.
    case SDL_TEXTINPUT:
      // Control with a letter that isn't Latin gives that letter, too.
      if (!std::exchange(isCommand, false)) input::feedText(e.text.text);
      break;
    case SDL_TEXTEDITING:
      input::feedComposition(e.edit.text);
      break;
    case SDL_TEXTEDITING_EXT:  // a long one
      input::feedComposition(e.editExt.text);
      // For this kind of event the text belongs to whoever takes the event, unlike the short one
      // above.
      SDL_free(e.editExt.text);
      break;
    case SDL_MOUSEMOTION:
      if (e.motion.which != SDL_TOUCH_MOUSEID) input::feedMouse(toScreen(float(e.motion.x), float(e.motion.y)));
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      takeButton(e.button);
      break;
    case SDL_MOUSEWHEEL:
      // May be a fraction of a notch, from touchpads and smooth wheels.
      input::feedWheel(e.wheel.preciseY);
      break;
    case SDL_FINGERDOWN:
      takeTouch(e.tfinger, TouchPhase::Began);
      break;
    case SDL_FINGERMOTION:
      takeTouch(e.tfinger, TouchPhase::Moved);
      break;
    case SDL_FINGERUP:
      takeTouch(e.tfinger, TouchPhase::Ended);
      break;
    case SDL_CONTROLLERDEVICEADDED:
      // SDL reports buttons and sticks only of controllers that were opened. Here `which` is a
      // device index, while at removal it is an instance id, hence the lookup there.
      SDL_GameControllerOpen(e.cdevice.which);
      break;
    case SDL_CONTROLLERDEVICEREMOVED:
      SDL_GameControllerClose(SDL_GameControllerFromInstanceID(e.cdevice.which));
      break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
      takePadButton(e.cbutton);
      break;
    case SDL_CONTROLLERAXISMOTION:
      takePadStick(e.caxis);
      break;
    default:
      break;
  }
}

}  // namespace

void setWindowIcon(const Picture& icon) {
  // The icon needs the window, so this has an effect only after openWindow().
  if (!window) return;
  // The window system counts rows from the top.
  const size_t row = size_t(icon.width) * 4;
  // Filled with whole rows from the last to the first: three rows of 8 bytes are copied from 16, 8
  // and then 0. The test for an empty row keeps a width of 0 from looping for ever.
  Bytes pixels;
  for (size_t end = icon.pixels.size(); end >= row && row > 0; end -= row)
    pixels.insert(pixels.end(), icon.pixels.begin() + ptrdiff_t(end - row), icon.pixels.begin() + ptrdiff_t(end));
  // The surface only borrows the bytes, so `pixels` must outlive it. SDL copies the icon when it
  // is set, and both may go afterwards.
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), icon.width, icon.height, 32, int(row), SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

void openWindow(int width, int height, bool headless, const std::string& title) {
  // Makes a second call a fresh start. Where this throws further down, the video system is shut
  // again and `window` stays null.
  closeWindow();
  // Before the return below, since the screen needs a size without a window, too.
  setWindowSize(width, height);
  if (headless) return;
  // The frame loop handles signals itself.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
    throw Error(std::string("there is no window system (--headless runs without one): ") + SDL_GetError());
  // Left to itself, SDL falls back to a driver that shows nothing.
  if (const std::string_view driver = SDL_GetCurrentVideoDriver();
      (driver == "offscreen" || driver == "dummy" || driver == "evdev") && !SDL_getenv("SDL_VIDEODRIVER")) {
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw Error("there is no window system (--headless runs without one)");
  }
  // These must be set before the window is made, because SDL chooses its pixel format by them.
  // They ask for OpenGL ES 3.0 with two buffers and no depth in the window's own.
  for (const auto [attribute, value] : {std::pair{SDL_GL_CONTEXT_PROFILE_MASK, int(SDL_GL_CONTEXT_PROFILE_ES)},
                                        {SDL_GL_CONTEXT_MAJOR_VERSION, 3},
                                        {SDL_GL_CONTEXT_MINOR_VERSION, 0},
                                        {SDL_GL_DOUBLEBUFFER, 1},
                                        {SDL_GL_DEPTH_SIZE, 0}})
    SDL_GL_SetAttribute(attribute, value);
  int x = SDL_WINDOWPOS_CENTERED, y = SDL_WINDOWPOS_CENTERED;
  // The former window's place and size win over the size that was asked for. The variable is
  // removed so that a later window, or a program started from here, doesn't take it as well.
  if (const char* former = std::getenv(handedOn)) {
    std::istringstream(former) >> x >> y >> width >> height;
    unsetenv(handedOn);
  }
  window = SDL_CreateWindow(title.c_str(), x, y, width, height,
                            SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_HIDDEN);  // until it has a picture
  if (!window) {
    // Kept before the shutdown, which could change SDL's last error.
    const std::string why = SDL_GetError();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw Error("the window can't be opened: " + why);
  }
  // A window that is opened smaller than the limit may stay so: 320x200 gets itself as its
  // minimum, 1280x720 gets 480x270.
  SDL_SetWindowMinimumSize(window, std::min(width, leastWidth), std::min(height, leastHeight));
  // A small display may have given less.
  SDL_GetWindowSize(window, &width, &height);
  setWindowSize(width, height);
  // SDL may switch text input on with the video system; pumpWindow() switches it on when somebody
  // wants text.
  SDL_StopTextInput();
  SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);  // the game goes on without
}

void showFault(const std::string& title, const std::string& text) {
  // Needs no parent window, so it also works after openWindow() has thrown.
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

void closeWindow() {
  if (!window) return;
  // A full or maximised window is not handed on, because its size would become the ordinary size
  // of the next one.
  if (restarting() && !(SDL_GetWindowFlags(window) & (SDL_WINDOW_FULLSCREEN | SDL_WINDOW_MAXIMIZED))) {
    // A new window's place is that of its frame.
    int x, y, width, height, top = 0, left = 0;
    SDL_GetWindowPosition(window, &x, &y);
    SDL_GetWindowSize(window, &width, &height);
    SDL_GetWindowBordersSize(window, &top, &left, nullptr, nullptr);
    std::ostringstream place;
    // With the content at 110, 130 and borders of 10 and 30 this writes 100 100. The borders stay
    // 0 where the window system doesn't tell them.
    place << x - left << ' ' << y - top << ' ' << width << ' ' << height;
    setenv(handedOn, place.str().c_str(), 1);
  }
  SDL_DestroyWindow(window);
  window = nullptr;
  SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void resizeWindow(int width, int height) {
  if (window) SDL_SetWindowSize(window, width, height);
  // Told at once instead of by SDL's event, which doesn't come when headless.
  setWindowSize(width, height);
}

std::optional<std::pair<int, int>> parseWindowSize(std::string_view text) {
  constexpr int least = 16, most = 8192;
  const size_t x = text.find('x');
  if (x == text.npos) return {};
  // What can't be read becomes 0 and so fails the lower limit, as does "12x720" with 12 below 16.
  const int width = parseInt32(text.substr(0, x)).value_or(0), height = parseInt32(text.substr(x + 1)).value_or(0);
  if (std::min(width, height) < least || std::max(width, height) > most) return {};
  return std::pair{width, height};
}

bool headless() { return !window; }
SDL_Window* nativeWindow() { return window; }
// The pause counts only with a window; a headless program is hidden only when it is covered.
bool windowHidden() { return isCovered || (window && paused()); }
void setWindowCovered(bool covered) { isCovered = covered; }

Rect screenInWindow(int width, int height) {
  // At least 1, so that an empty window doesn't give a picture without size, by which toScreen()
  // would divide.
  const Vec2 whole(std::max(width, 1), std::max(height, 1)), screen(screenWidth(), screenHeight());
  const Vec2 size = glm::max(glm::round(screen * std::min(whole.x / screen.x, whole.y / screen.y)), 1.f);
  // Resolutions are rounded: no bars for that.
  if (size.x >= 0.98f * whole.x && size.y >= 0.98f * whole.y) return {0, 0, whole.x, whole.y};
  // A screen of 1280x720 in a window of 1280x1024 keeps its size and gets bars of 152 above and
  // below.
  const Vec2 corner = glm::floor((whole - size) / 2.f);
  return {corner.x, corner.y, size.x, size.y};
}

void pumpWindow() {
  if (!window) return;
  SDL_Event event;
  while (SDL_PollEvent(&event)) take(event);
  // Switched only when wish and state differ, and after the events, which may have changed the
  // wish.
  if (input::wantsText() == bool(SDL_IsTextInputActive())) return;
  if (input::wantsText())
    SDL_StartTextInput();
  else
    SDL_StopTextInput();
}

}  // namespace platform
