// What the player does: touches, mouse, keys and text of the current frame, the same from its start to its end.
// Positions are pixels of the render resolution, from the bottom left.
//
// The left mouse button is a finger, as on a phone. With the setting "input": "mouse" it is a mouse to the interface.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/app/key.h"
#include "platform/base/math.h"

namespace platform {

struct Stroke;

// The numbers are known to scripts.
enum class TouchPhase : int32_t { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
  int finger = 0;  // 0..9, the lowest free one when it began
  TouchPhase phase = TouchPhase::Began;
  Vec2 position;
  int taps = 1;  // 2 for the second of two quick taps at one place, and so on
  bool isMouse = false;
};

namespace input {

bool mouseIsFinger();

// A touch is still listed in the frame in which it ended.
int touchCount();
const Touch& touch(int index);  // throws OutOfRange

// Keys and mouse buttons alike.
bool held(Key key);
bool pressed(Key key);   // went down in this frame
bool released(Key key);  // went up in this frame
inline Key mouseButton(int number) { return Key(int(Key::Mouse0) + number); }

// Follows the first finger too.
Vec2 mousePosition();
// "Mouse ScrollWheel" (a tenth a notch, up is positive), "Horizontal" and "Vertical" (arrow keys); 0 for other names.
float axis(std::string_view name);

// Typed in this frame; Backspace is U+0008, Return a line feed.
const std::u16string& typedText();
// The same with all keys, in order, for fields that edit a text; text_edit.h tells what they do there.
const std::vector<Stroke>& strokes();
// What an input method is still composing.
const std::u16string& compositionText();
// Automatic: composing is possible while a text field of the debug interface or the on-screen keyboard wants text.
enum class Composition { Automatic, On, Off };
void setComposition(Composition mode);
// Whether somebody takes text now; the window switches input methods by it.
bool wantsText();
// Where the input method's window should open: pixels from the top left.
void setCompositionPlace(Vec2 yDown);

// Lives in this process when there is no window.
std::string clipboard();
void setClipboard(const std::string& text);

bool cursorVisible();
void setCursorVisible(bool visible);
bool cursorLocked();
void setCursorLocked(bool locked);

// Whether a control of the debug interface holds the mouse or the keys.
bool guiInUse();
void setGuiInUse(bool inUse);

// --- Where it all comes from. The window feeds these, and so may tests and scripted runs: each counts from the next
// frame. What would change a finger or key twice in one frame is spread over several, so that nobody misses a short
// tap.

// `id` tells simultaneous fingers apart and may be any number.
void feedTouch(int64_t id, TouchPhase phase, Vec2 position);
void feedMouse(Vec2 position);
void feedKey(Key key, bool down, bool repeated = false);  // mouse buttons too
void feedWheel(float notches);
void feedText(std::string_view utf8);
void feedComposition(std::string_view utf8);
// The player went elsewhere: keys go up, touches are cancelled.
void feedFocusLost();

// The frame loop's side: takes what was fed.
void beginFrame();

}  // namespace input
}  // namespace platform
