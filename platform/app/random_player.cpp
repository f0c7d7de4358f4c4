#include "platform/app/random_player.h"

#include <algorithm>

#include "platform/app/input.h"
#include "platform/app/lifecycle.h"
#include "platform/app/screen.h"
#include "platform/app/window.h"
#include "platform/base/log.h"

namespace platform {

RandomPlayer::RandomPlayer(uint64_t seed) : random_{seed}, width_(windowWidth()), height_(windowHeight()) {}

void RandomPlayer::play(const std::vector<Vec2>& aims) {
  goOn();
  // What it has begun needs time to come about, so it slows down between its bursts.
  if (away_ > 0) return;
  if (resting_ > 0) return rest(aims);
  if (busy_-- == 0) busy_ = below(150), resting_ = below(onceIn(4) ? 200 : 30);

  if (onceIn(7)) {
    const Vec2 at = place(aims);
    for (int taps = onceIn(8) ? 2 + below(2) : 1; taps > 0; --taps) touch(at, at, onceIn(20) ? below(40) : below(3));
  }
  if (onceIn(30)) {
    for (int fingers = onceIn(4) ? 2 + below(onceIn(5) ? 10 : 2) : 1; fingers > 0; --fingers) {
      const Vec2 from = place(aims), to = place(aims);
      touch(from, to, 1 + below(40));
    }
  }
  if (onceIn(25)) press();
  if (onceIn(20)) type();
  if (onceIn(100)) input::feedMouse(place(aims));
  if (onceIn(100)) input::feedWheel(random_.nextFloat(-5, 5));
  if (onceIn(300)) {
    const int width = std::max(width_ - below(width_), 16), height = std::max(height_ - below(height_), 16);
    onceIn(2) ? resizeWindow(width, height) : resizeWindow(width_, height_);
  }
  if (onceIn(300)) goAway();
  if (onceIn(1000)) fireAll("low memory", lowMemory());
}

// Now and then it does one thing undisturbed: it carries something from aim to aim, or taps one, writes and sends.
void RandomPlayer::rest(const std::vector<Vec2>& aims) {
  const int step = --resting_ % 20;
  if (aims.empty() || !fingers_.empty()) return;
  if (step == 19) {
    const Vec2 from = aim(aims), to = aim(aims);
    onceIn(2) ? touch(from, to, 12) : touch(from, from, 0);
  }
  if (step == 12) type();
  if (step == 8) hold(Key::Return, 0);
}

void RandomPlayer::finish() {
  letGo();
  comeBack();
  resizeWindow(width_, height_);
}

// A little may lie outside the screen.
Vec2 RandomPlayer::place(const std::vector<Vec2>& aims) {
  if (!aims.empty() && onceIn(2)) return aim(aims);
  const float x = random_.nextFloat(-0.02f, 1.02f), y = random_.nextFloat(-0.02f, 1.02f);
  return {x * float(screenWidth()), y * float(screenHeight())};
}

void RandomPlayer::touch(Vec2 at, Vec2 to, int frames) {
  fingers_.push_back({++lastFinger_, at, to, frames});
  input::feedTouch(lastFinger_, TouchPhase::Began, at);
}

void RandomPlayer::press() {
  using enum Key;
  static constexpr Key usual[] = {Return, Return, Return, Escape, Backspace, Delete,      Tab, Left,  Right,
                                  Up,     Down,   Home,   End,    LeftShift, LeftControl, V,   Mouse0};
#define KEY(name, number) name,
  static constexpr Key all[] = {CLIENT_KEYS(KEY)};
#undef KEY
  const Key key = onceIn(4) ? all[below(std::size(all))] : usual[below(std::size(usual))];
  hold(key, onceIn(3) ? below(40) : 0);
}

void RandomPlayer::hold(Key key, int frames) {
  keys_.push_back({key, frames});
  input::feedKey(key, true);
}

void RandomPlayer::type() {
  static constexpr const char* pieces[] = {"a",        "Hello ",  " ",       "0",  "-1.5", "你好",
                                           "😀",       "e\u0301", "שלום",    "#",  "#f02", "#f99",
                                           "[ff0000]", "[-]",     "[url=x]", "%s", "\\n",  "\xff"};
  std::string text;
  for (int count = 1 + below(onceIn(20) ? 300 : 4); count > 0; --count) text += pieces[below(std::size(pieces))];
  if (onceIn(10)) input::setClipboard(text + "\n" + text);
  onceIn(8) ? input::feedComposition(text) : input::feedText(text);
}

void RandomPlayer::goAway() {
  away_ = 1 + below(30);
  letGo();
  setFocused(false);
  if (onceIn(2)) setPaused(true);
}

void RandomPlayer::letGo() {
  input::feedFocusLost();
  fingers_.clear();
  keys_.clear();
}

void RandomPlayer::comeBack() {
  setPaused(false);
  setFocused(true);
}

void RandomPlayer::goOn() {
  if (away_ > 0 && --away_ == 0) comeBack();
  std::erase_if(fingers_, [&](Finger& finger) {
    const bool isOver = finger.frames == 0;
    if (!isOver) finger.at += (finger.to - finger.at) / float(finger.frames--);
    input::feedTouch(finger.id,
                     !isOver      ? TouchPhase::Moved
                     : onceIn(30) ? TouchPhase::Cancelled
                                  : TouchPhase::Ended,
                     finger.at);
    return isOver;
  });
  std::erase_if(keys_, [](HeldKey& held) {
    const bool isOver = held.frames-- == 0;
    input::feedKey(held.key, !isOver, !isOver);
    return isOver;
  });
}

}  // namespace platform
