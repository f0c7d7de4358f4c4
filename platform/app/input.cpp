/*
 * Turns events that arrive at any time into a state that holds still for a frame. The feed
 * functions only queue events and note what is down; beginFrame clears what lasts one frame and
 * runs the queue through take, which spreads it to fingers, keys, mouse, wheel and text. An event
 * that would hide an earlier one, such as a release in the frame of its press, waits for the next
 * frame with those behind it from the same source. Touches and the left mouse button are joined:
 * the button feeds a finger, and the first finger presses the button.
 */
#include "platform/app/input.h"

#include <SDL.h>

#include <algorithm>
#include <bitset>
#include <cmath>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "platform/app/keyboard.h"
#include "platform/app/screen.h"
#include "platform/app/settings.h"
#include "platform/app/text_edit.h"
#include "platform/app/time.h"
#include "platform/app/window.h"
#include "platform/base/error.h"
#include "platform/base/text.h"

namespace platform::input {

namespace {

constexpr int mostFingers = 10;
constexpr int64_t mouseFinger = -1;  // what the left button feeds its touches as
constexpr double tapSeconds = 0.4;   // between the beginnings of two taps that belong together
constexpr float tapDistance = 20;    // pixels
constexpr float notch = 0.1f;        // what the wheel's axis reads for one
constexpr size_t keyCount = 512;

struct Fed {
  enum Kind { Finger, MouseMove, KeyChange, Wheel, Text, Composing } kind;
  int64_t id = 0;  // of the finger
  TouchPhase phase = TouchPhase::Moved;
  Vec2 position;
  Key key = Key::None;
  bool down = false, repeated = false;
  float notches = 0;
  std::u16string text;
};

struct Finger {
  int64_t id;
  Touch touch;
  Vec2 before = touch.position;  // in the last frame
};

struct State {
  std::vector<Fed> waiting;
  // What was fed as being down, whether or not a frame has seen it yet.
  std::set<int64_t> fedFingers;
  std::set<Key> fedKeys;
  Vec2 fedMouse;

  std::vector<Finger> fingers;
  std::optional<int64_t> primary;  // the finger that is also the left mouse button
  Vec2 lastTapPlace;
  double lastTapTime = -1e9;
  int lastTaps = 0;

  std::bitset<keyCount> held, pressed, released;
  std::bitset<keyCount> taken;  // went down in the on-screen keyboard, which keeps the release too
  bool shift = false, control = false;
  Vec2 mouse;
  float wheel = 0;
  std::u16string typed, composing;
  std::vector<Stroke> strokes;

  Composition composition = Composition::Automatic;
  std::string clipboard;
  bool cursorVisible = true, cursorLocked = false, guiInUse = false;
} state;

// Keys beyond the bitsets all land on 0, so no index leaves them.
size_t place(Key key) { return size_t(key) < keyCount ? size_t(key) : 0; }

void change(Key key, bool down) {
  const size_t k = place(key);
  // A state that doesn't change makes no edge, so a second press without a release isn't reported.
  if (state.held[k] == down) return;
  state.held[k] = down;
  (down ? state.pressed : state.released)[k] = true;
}

int countTap(Vec2 at) {
  // Measured against the tap before, not the first: touches at 0, 0.3 and 0.6 s in one place count
  // 1, 2, 3, though the last is 0.6 s behind the first.
  const bool again = unscaledTime() - state.lastTapTime < tapSeconds &&
                     std::hypot(at.x - state.lastTapPlace.x, at.y - state.lastTapPlace.y) < tapDistance;
  state.lastTaps = again ? state.lastTaps + 1 : 1;
  state.lastTapTime = unscaledTime();
  state.lastTapPlace = at;
  return state.lastTaps;
}

// With 0 and 2 in use the next finger is 1. One that has ended keeps its number until the next
// beginFrame.
int lowestFreeFinger() {
  for (int number = 0; number < mostFingers; ++number)
    if (std::none_of(state.fingers.begin(), state.fingers.end(),
                     [&](const Finger& f) { return f.touch.finger == number; }))
      return number;
  return -1;
}

bool isOver(TouchPhase phase) { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }

// False when this frame has seen too much of the finger already.
bool takeFinger(const Fed& e) {
  const auto found =
      std::find_if(state.fingers.begin(), state.fingers.end(), [&](const Finger& f) { return f.id == e.id; });
  if (e.phase == TouchPhase::Began) {
    // If the old touch ended in this frame, a new one with the same id waits until beginFrame has
    // removed it.
    if (found != state.fingers.end()) return !isOver(found->touch.phase);  // a second beginning means nothing
    const int number = lowestFreeFinger();
    // An eleventh finger is dropped; its later events find no entry and are passed over below.
    if (number < 0) return true;
    // Only a finger that comes down alone becomes the mouse button. A second one doesn't take over
    // when the first is lifted.
    if (state.fingers.empty()) {
      state.primary = e.id;
      change(Key::Mouse0, true);
    }
    state.fingers.push_back({e.id, {number, TouchPhase::Began, e.position, countTap(e.position), e.id == mouseFinger}});
    return true;
  }
  if (found == state.fingers.end()) return true;
  Touch& touch = found->touch;
  // A beginning stays visible for its whole frame, so a quick tap takes at least two.
  if (touch.phase == TouchPhase::Began) return false;
  if (isOver(touch.phase)) return true;
  // The last step of a quick swipe counts as one, and is often the longest. A finger that only trembles ends at once.
  constexpr float kStep = 10;
  // From 100 to 140 within the frame is 40 pixels, so the end waits; in the next frame `before` is
  // 140 and it passes.
  if (e.phase == TouchPhase::Ended && glm::distance(found->before, touch.position) > kStep) return false;
  if (isOver(e.phase) || touch.position != e.position) touch.phase = e.phase;
  touch.position = e.position;
  if (isOver(e.phase) && state.primary == e.id) change(Key::Mouse0, false);
  return true;
}

bool takeKey(const Fed& e) {
  const size_t k = place(e.key);
  const bool isMouse = e.key >= Key::Mouse0;
  if (e.key == Key::LeftShift || e.key == Key::RightShift) state.shift = e.down;
  if (e.key == Key::LeftControl || e.key == Key::RightControl) state.control = e.down;
  if (!isMouse && !e.down && state.taken[k]) {
    state.taken[k] = false;
    return true;
  }
  const Stroke stroke{.key = e.key, .shift = state.shift, .control = state.control};
  // Tab is the game's, which goes on to its next field; the others change what a click does.
  const bool isGames = isMouse || e.key == Key::Tab || (e.key >= Key::RightShift && e.key <= Key::RightSuper);
  // Only presses go to the keyboard. The release of a key that was down before it opened goes on
  // to the game, which would otherwise see it held for good.
  if (const auto& keyboard = ScreenKeyboard::current(); keyboard && !isGames && e.down) {
    state.taken[k] = true;
    keyboard->take(stroke);
    return true;
  }
  if (!e.repeated) {
    // A key changes once per frame: of a press and a release in one queue, the release waits.
    // Repeats change no state and needn't wait.
    if (state.pressed[k] || state.released[k]) return false;
    change(e.key, e.down);
  }
  // While text is being composed the keys belong to the input method, so they make no strokes.
  if (e.down && !isMouse && state.composing.empty()) state.strokes.push_back(stroke);
  if (e.down && e.key == Key::Backspace) state.typed += u'\b';
  if (e.down && (e.key == Key::Return || e.key == Key::KeypadEnter)) state.typed += u'\n';
  return true;
}

bool take(const Fed& e) {
  const auto& keyboard = ScreenKeyboard::current();
  switch (e.kind) {
    case Fed::Finger:
      return takeFinger(e);
    case Fed::KeyChange:
      return takeKey(e);
    case Fed::MouseMove:
      // The frame of a click keeps the position the mouse had at the click; a later move waits.
      for (int button = 0; button < 3; ++button)
        if (state.pressed[place(mouseButton(button))] || state.released[place(mouseButton(button))]) return false;
      state.mouse = e.position;
      return true;
    case Fed::Wheel:
      state.wheel += e.notches * notch;
      return true;
    case Fed::Text:
      state.composing.clear();
      if (keyboard) {
        keyboard->take({.text = e.text});
      } else {
        state.typed += e.text;
        state.strokes.push_back({.text = e.text});
      }
      return true;
    case Fed::Composing:
      if (keyboard)
        keyboard->compose(e.text);
      else
        state.composing = e.text;
      return true;
  }
  return true;
}

// Events of one source stay in order: once one waits for the next frame, so do all behind it.
int64_t sourceOf(const Fed& e) {
  if (e.kind == Fed::Finger) return e.id;
  // A mouse move shares its source with the buttons and the left button's finger, so it can't
  // overtake a click that waits.
  if (e.kind == Fed::MouseMove || (e.kind == Fed::KeyChange && e.key >= Key::Mouse0)) return mouseFinger;
  // Key codes below 512 fill INT64_MIN + 1 to + 512, and the other kinds start at Wheel with +
  // 515, so the two never meet.
  return e.kind == Fed::KeyChange ? INT64_MIN + 1 + int(e.key) : INT64_MIN + keyCount + e.kind;
}

// 1 or -1, and 0 when neither or both are held.
float arrows(Key positive, Key negative) { return float(held(positive)) - float(held(negative)); }

}  // namespace

bool mouseIsFinger() { return setting("input") != "mouse"; }

int touchCount() { return int(state.fingers.size()); }
const Touch& touch(int index) {
  if (index < 0 || index >= touchCount()) throw OutOfRange("there is no touch " + std::to_string(index));
  return state.fingers[size_t(index)].touch;
}

bool held(Key key) { return state.held[place(key)]; }
bool pressed(Key key) { return state.pressed[place(key)]; }
bool released(Key key) { return state.released[place(key)]; }
Vec2 mousePosition() { return state.mouse; }

float axis(std::string_view name) {
  if (name == "Mouse ScrollWheel") return state.wheel;
  if (name == "Horizontal") return arrows(Key::Right, Key::Left);
  if (name == "Vertical") return arrows(Key::Up, Key::Down);
  return 0;
}

const std::u16string& typedText() { return state.typed; }
const std::vector<Stroke>& strokes() { return state.strokes; }
const std::u16string& compositionText() { return state.composing; }
void setComposition(Composition mode) { state.composition = mode; }
bool wantsText() {
  if (ScreenKeyboard::current()) return true;
  return state.composition == Composition::On || (state.composition == Composition::Automatic && state.guiInUse);
}
void setCompositionPlace(Vec2 yDown) {
  if (headless()) return;
  const Rect shown = screenInWindow(windowWidth(), windowHeight());
  // Scales from the screen's pixels to the window: with a screen 1000 wide shown from 100 on in a
  // width of 500, x 200 becomes 100 + 200 * 500 / 1000 = 200.
  SDL_Rect place{int(shown.x + yDown.x * shown.width / float(screenWidth())),
                 int(shown.y + yDown.y * shown.height / float(screenHeight())), 1, 1};
  SDL_SetTextInputRect(&place);
}

std::string clipboard() {
  if (headless()) return state.clipboard;
  char* text = SDL_GetClipboardText();
  // SDL allocates the text and wants it back through SDL_free, hence the copy.
  const std::string copy = text ? text : "";
  SDL_free(text);
  return copy;
}
void setClipboard(const std::string& text) {
  if (headless())
    state.clipboard = text;
  else
    SDL_SetClipboardText(text.c_str());
}

bool cursorVisible() { return state.cursorVisible; }
bool cursorLocked() { return state.cursorLocked; }
// The interface hides and locks the cursor as soon as it sees a finger. A mouse that plays the finger needs it.
void setCursorVisible(bool visible) {
  // Noted in any case, so cursorVisible() answers what was asked for even where SDL isn't told.
  state.cursorVisible = visible;
  if (!headless() && !mouseIsFinger()) SDL_ShowCursor(visible ? SDL_ENABLE : SDL_DISABLE);
}
void setCursorLocked(bool locked) {
  state.cursorLocked = locked;
  if (!headless() && !mouseIsFinger()) SDL_SetRelativeMouseMode(locked ? SDL_TRUE : SDL_FALSE);
}

bool guiInUse() { return state.guiInUse; }
void setGuiInUse(bool inUse) { state.guiInUse = inUse; }

void feedTouch(int64_t id, TouchPhase phase, Vec2 position) {
  if (isOver(phase))
    state.fedFingers.erase(id);
  else
    state.fedFingers.insert(id);
  state.waiting.push_back({.kind = Fed::Finger, .id = id, .phase = phase, .position = position});
}
void feedMouse(Vec2 position) {
  state.fedMouse = position;
  if (state.fedFingers.count(mouseFinger)) feedTouch(mouseFinger, TouchPhase::Moved, position);
  state.waiting.push_back({.kind = Fed::MouseMove, .position = position});
}
void feedKey(Key key, bool down, bool repeated) {
  // The left button isn't queued as a key: takeFinger sets Mouse0 itself when this finger is the
  // primary one.
  if (key == Key::Mouse0)
    return feedTouch(mouseFinger, down ? TouchPhase::Began : TouchPhase::Ended, state.fedMouse);
  if (down)
    state.fedKeys.insert(key);
  else
    state.fedKeys.erase(key);
  state.waiting.push_back({.kind = Fed::KeyChange, .key = key, .down = down, .repeated = repeated});
}
void feedWheel(float notches) { state.waiting.push_back({.kind = Fed::Wheel, .notches = notches}); }
void feedText(std::string_view utf8) { state.waiting.push_back({.kind = Fed::Text, .text = toUtf16(utf8)}); }
void feedComposition(std::string_view utf8) {
  state.waiting.push_back({.kind = Fed::Composing, .text = toUtf16(utf8)});
}
void feedFocusLost() {
  // Copies, because feedKey and feedTouch erase from the very sets that would be walked.
  const std::set<Key> keys = state.fedKeys;
  for (const Key key : keys) feedKey(key, false);
  const std::set<int64_t> fingers = state.fedFingers;
  for (const int64_t id : fingers) {
    // The newest queued position counts first, then the one the finger has now, so it doesn't jump
    // when it is cancelled.
    const auto last = std::find_if(state.waiting.rbegin(), state.waiting.rend(),
                                   [&](const Fed& e) { return e.kind == Fed::Finger && e.id == id; });
    const auto now =
        std::find_if(state.fingers.begin(), state.fingers.end(), [&](const Finger& f) { return f.id == id; });
    feedTouch(id, TouchPhase::Cancelled,
              last != state.waiting.rend() ? last->position
              : now != state.fingers.end() ? now->touch.position
                                           : Vec2());
  }
}

void beginFrame() {
  // The primary finger is kept through the frame in which it ends, so the mouse still takes its
  // last position there.
  for (const Finger& f : state.fingers)
    if (isOver(f.touch.phase) && state.primary == f.id) state.primary.reset();
  std::erase_if(state.fingers, [](const Finger& f) { return isOver(f.touch.phase); });
  for (Finger& f : state.fingers) f.touch.phase = TouchPhase::Stationary, f.before = f.touch.position;
  state.pressed.reset();
  state.released.reset();
  state.wheel = 0;
  state.typed.clear();
  state.strokes.clear();

  std::vector<Fed> later;
  std::set<int64_t> blocked;
  // The queue is emptied first, so anything fed meanwhile lands in a new one; `later` goes in
  // front of that below, which keeps the order. Press, release and press of one key take three
  // frames this way.
  for (Fed& e : std::exchange(state.waiting, {}))
    if (blocked.count(sourceOf(e)) || !take(e)) {
      blocked.insert(sourceOf(e));
      later.push_back(std::move(e));
    }
  state.waiting.insert(state.waiting.begin(), std::make_move_iterator(later.begin()),
                       std::make_move_iterator(later.end()));

  // Comes last, so the primary finger overrides what mouse moves have set.
  for (const Finger& f : state.fingers)
    if (state.primary == f.id) state.mouse = f.touch.position;
}

}  // namespace platform::input
