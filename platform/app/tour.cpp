/*
 * Plays a script of text lines against the running program and checks what it shows, logs and
 * holds. Each advance() runs lines until one must wait, then moves the fingers that are on their
 * way and decides whether the frame is drawn. Meanwhile hear() gathers log lines for wait() and
 * named places for touches. A command that isn't finished returns false and is run again from its
 * first word on the next advance(), so its progress lives in members such as played_ and
 * waitingSince_. The first exception stops the script, and failure() gives the verdict.
 */
#include "platform/app/tour.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>

#include "platform/app/input.h"
#include "platform/app/lifecycle.h"
#include "platform/app/system_info.h"
#include "platform/app/time.h"
#include "platform/app/window.h"
#include "platform/base/error.h"
#include "platform/base/number.h"
#include "platform/base/random.h"
#include "platform/base/text.h"
#include "platform/gfx/services.h"
#include "platform/io/file.h"
#include "platform/media/sound_recording.h"
#include "platform/object/object.h"
#include "platform/registry/types.h"

namespace platform {

// On the console, whether that is quiet or not.
static void tell(const std::string& text) {
  std::puts(text.c_str());
  std::fflush(stdout);
}

static uint64_t seed() {
  const char* given = std::getenv("SEED");
  // Without SEED, or with one that is no number, it is 1, so that runs repeat.
  return uint64_t(parseInt32(given ? given : "").value_or(1));
}

// A line, read from left to right.
class Tour::Words {
 public:
  explicit Words(std::string_view line) : left_(trimmed(line)) {}

  std::string_view peek() const { return left_.substr(0, left_.find(' ')); }
  std::string word() {
    const std::string first(peek());
    if (first.empty()) throw Error("the line is too short");
    left_ = trimmed(left_.substr(first.size()));
    return first;
  }
  // Takes the word if it comes next.
  bool take(std::string_view wanted) { return peek() == wanted && !word().empty(); }
  std::string rest() {
    if (left_.empty()) throw Error("the line is too short");
    return std::string(std::exchange(left_, {}));
  }
  double number() {
    const std::string text = word();
    if (const auto value = parseDouble(text)) return *value;
    throw Error("\"" + text + "\" is no number");
  }
  // Negative numbers become 0 and fractions are cut; 1e9 still fits an int.
  int count() { return int(std::clamp(number(), 0.0, 1e9)); }
  // Takes the word only if it is a number, so that "&" or "within" may follow a left-out count.
  int countOr(int otherwise) { return parseDouble(peek()) ? count() : otherwise; }
  Key key() {
    const std::string name = word();
    if (const int64_t* found = enumOf<Key>().find(name)) return Key(*found);
    throw Error("there is no key \"" + name + "\"");
  }
  void end() const {
    // Refuses leftovers, so that a mistyped option fails instead of being ignored.
    if (!left_.empty()) throw Error("\"" + std::string(left_) + "\" is too much");
  }

 private:
  std::string_view left_;
};

Tour::Tour(std::string name, const std::string& text, std::string pictures, double patience)
    : name_(std::move(name)),
      pictures_(std::move(pictures)),
      patience_(patience),
      listener_([this](const std::string& line, const std::string&, LogKind kind) { hear(line, kind); }) {
  for (const std::string_view line : splitViews(text, "\n")) lines_.emplace_back(line);
  logged().add(listener_);
  seedRandom(seed());
}

Tour::~Tour() { logged().remove(listener_); }

void Tour::hear(const std::string& text, LogKind kind) {
  // tolerates_ counts at the moment of logging: errors from before the command stay errors.
  unread_.push_back({text, !tolerates_ && kind != LogKind::Info && kind != LogKind::Warning});
  const size_t at = text.find("place ");
  if (at == text.npos) return;
  const auto words = splitViews(trimmed(std::string_view(text).substr(at)), " ");
  // "place shop gone" removes the point that "place shop 120 340" stored under "shop"; other word
  // counts are ignored.
  if (words.size() == 3 && words[2] == "gone") places_.erase(std::string(words[1]));
  if (words.size() != 4) return;
  if (const auto x = parseDouble(words[2]), y = parseDouble(words[3]); x && y)
    places_[std::string(words[1])] = {*x, *y};
}

void Tour::advance() {
  // Counted down before the lines run: a rest of 1 lets the next line run on the following
  // advance().
  if (rest_ > 0) --rest_;
  if (hurries_) soundRecording::forget();
  if (const std::string parts = longFrames_ ? longFrames_->next() : ""; !parts.empty())
    tell("a long frame at line " + toText(uint64_t(next_ + 1)) + ", " + lines_[std::min(next_, lines_.size() - 1)] +
         parts);
  checkAlways();
  while (failure_.empty() && rest_ == 0 && next_ < lines_.size()) {
    try {
      Words words(lines_[next_]);
      if (!words.peek().empty() && !words.peek().starts_with('#')) {
        // next_ stays, so the same line is tried again in the next frame.
        if (!run(words)) break;
        words.end();
      }
      ++next_;
    } catch (const std::exception& e) {
      failure_ = name_ + ":" + toText(uint64_t(next_ + 1)) + ": " + e.what();
    }
  }
  // After the lines, so that a move takes its first step in the frame that starts it.
  moveFingers();
  // The exchange stands first so that || can't skip clearing the wish for a picture.
  drawn_ = std::exchange(wantsPicture_, false) || over() || frameCount() % drawnEvery_ == 0;
  setWindowCovered(!drawn_);
}

std::string Tour::failure() const {
  if (!failure_.empty()) return failure_;
  // The program's end is what waitexit waits for, so this line counts as done.
  const bool wasToEnd = next_ < lines_.size() && trimmed(lines_[next_]) == "waitexit";
  if (!over() && !wasToEnd)
    return name_ + ":" + toText(uint64_t(next_ + 1)) + ": the program ended before this line was done";
  // wait() puts the first error it passes into error_; those logged after the last wait are still
  // unread.
  const auto unread = std::ranges::find_if(unread_, &Logged::isError);
  if (!error_ && unread == unread_.end()) return "";
  return name_ + ": an error was logged: " + (error_ ? *error_ : unread->text);
}

bool Tour::run(Words& words) {
  constexpr int usualMove = 10, settling = 3;  // frames; after a touch or a key the program has some to answer in
  const std::string command = words.word();
  if (command == "wait") return wait(words.rest());
  if (command == "waitexit") return goOnWaiting("the program has not ended");
  if (command == "shake") return shake(words.count());
  if (command == "time") return time(words.count());
  // A picture is only read from a drawn frame. Nothing but the command is parsed yet; the wish
  // makes advance() draw this frame, and the line runs in the next.
  if ((command == "shot" || command == "pixel") && !drawn_) {
    wantsPicture_ = true;
    return false;
  }
  if (command == "frames") {
    rest_ = words.count();
  } else if (command == "tap") {
    const Vec2 at = place(words);
    touch(0, at);
    input::feedTouch(0, TouchPhase::Ended, at);
    fingers_.erase(0);
    rest_ = settling;
  } else if (command == "drag") {
    touch(0, place(words));
    // Braces evaluate from left to right, which keeps the words in order: place, then count.
    // move() sets the rest, by default 10, and the settling makes it 13.
    move({.finger = 0, .to = place(words), .frames = words.countOr(usualMove), .lift = true});
    rest_ += settling;
  } else if (command == "down") {
    const int finger = words.count();
    touch(finger, place(words));
    rest_ = 1;
  } else if (command == "move") {
    const Move how{.finger = words.count(), .to = place(words), .frames = words.countOr(usualMove)};
    // With "&" no rest is set, so the next line runs in the same frame and two fingers can move
    // together.
    move(how, words.take("&"));
  } else if (command == "up") {
    const int finger = words.count();
    if (!fingers_.count(finger)) throw Error("this finger doesn't touch");
    input::feedTouch(finger, TouchPhase::Ended, fingers_.extract(finger).mapped());
    rest_ = settling;
  } else if (command == "mouse") {
    input::feedMouse(place(words));
    rest_ = 1;
  } else if (command == "wheel") {
    input::feedWheel(float(words.number()));
    rest_ = 1;
  } else if (command == "key" || command == "hold" || command == "release") {
    const Key key = words.key();
    // "key" presses and lets go in one frame, "hold" only presses, "release" only lets go.
    if (command != "release") input::feedKey(key, true);
    if (command != "hold") input::feedKey(key, false);
    rest_ = settling;
  } else if (command == "type") {
    input::feedText(words.rest());
    rest_ = settling;
  } else if (command == "size") {
    const auto size = parseWindowSize(words.word());
    if (!size) throw Error("a size looks like 1280x720");
    resizeWindow(size->first, size->second);
    rest_ = settling;
  } else if (command == "shot") {
    replaceFile(joinPath(pictures_, words.rest()), encodePng(readScreen()));
  } else if (command == "pixel") {
    checkPixel(words);
  } else if (command == "always") {
    always_ = words.peek().empty() ? "" : words.rest();
    checkAlways();
  } else if (command == "objects") {
    // Without a number the limit is out of reach, and the line just sets the counts for the next
    // comparison.
    countObjects(words.countOr(INT32_MAX));
  } else if (command == "heap") {
    weighHeap(words.countOr(INT32_MAX));
  } else if (command == "lowmemory") {
    fireAll("low memory", lowMemory());
    rest_ = settling;
  } else if (command == "hitches") {
    watchFrames(words.peek().empty() ? 0 : words.number());
  } else if (command == "tolerate") {
    tolerates_ = true;
  } else if (command == "hurry") {
    hurries_ = true;
    patience_ = words.number();
    // At least 1, because advance() divides by it.
    drawnEvery_ = std::max(words.countOr(1), 1);
  } else if (command == "hear") {
    checkSound(words);
  } else {
    throw Error("there is no command \"" + command + "\"");
  }
  return true;
}

void Tour::countObjects(int tooMany) {
  Counts before = std::exchange(objects_, programsCounts ? programsCounts() : Counts());
  for (const std::string& line : split(livingObjects(), "\n", Empty::Drop))
    objects_[line.substr(line.find(' ') + 1)] = parseInt32(line.substr(0, line.find(' '))).value_or(0);
  std::vector<std::string> grown;
  // Names missing before count as 0. With a limit of 3, 12 after 9 fails and 11 passes.
  for (const auto& [name, count] : objects_)
    if (count - before[name] >= tooMany) grown.push_back(toText(count) + " " + name + ", not " + toText(before[name]));
  if (!grown.empty()) throw Error("there are " + join(grown, "; "));
}

// The sanitizers have a heap of their own, and this one stays empty.
void Tour::weighHeap(int percent) {
  const int64_t before = std::exchange(heap_, heapUsedBytes());
  tell("the heap has " + toText(heap_ / 1024) + " KB");
  // Compared with the previous weighing, not the first. At 10 percent, 50 MB may grow to 55 but
  // not to 56; an earlier value of 0 is not compared.
  if (before > 0 && 100 * (heap_ - before) > percent * before)
    throw Error("the heap has grown from " + toText(before / 1024) + " KB");
}

bool Tour::shake(int frames) {
  if (!shaker_) shaker_.emplace(seed());
  // With 100 frames it plays at calls 1 to 100 and finishes at the 101st.
  if (played_++ == frames) {
    shaker_->finish();
    played_ = 0;
    return true;
  }
  std::vector<Vec2> aims;
  for (const auto& [name, at] : places_) aims.push_back(at);
  shaker_->play(aims);
  return false;
}

bool Tour::time(int frames) {
  if (played_ == 0) beginTiming();
  if (played_++ < std::max(frames, 1)) return false;
  // For "time 3" three calls return false and the fourth gets here with played_ at 4; less 1 gives
  // the 3 frames.
  tell(endTiming(std::exchange(played_, 0) - 1));
  return true;
}

void Tour::watchFrames(double most) {
  if (most > 0) return void(longFrames_.emplace(most));
  if (!longFrames_) throw Error("it watches no frames");
  char longest[64];
  std::snprintf(longest, sizeof longest, "%d long frames; the longest took %.1f ms", longFrames_->count(),
                longFrames_->longest());
  const bool failed = longFrames_->count() > 0;
  // Ended before the throw, with the text already made, so the watch is over either way.
  longFrames_.reset();
  if (failed) throw Error(longest);
  tell(longest);
}

bool Tour::wait(const std::string& text) {
  while (!unread_.empty()) {
    const Logged line = std::move(unread_.front());
    unread_.pop_front();
    // Tested before the error check, so an error that the script waits for isn't held against it.
    // Lines after the match stay for the next wait.
    if (line.text.find(text) != std::string::npos) {
      waitingSince_ = -1;
      return true;
    }
    if (line.isError && hurries_) throw Error("an error was logged: " + line.text);
    if (line.isError && !error_) error_ = line.text;
  }
  return goOnWaiting("\"" + text + "\" was not logged");
}

// After an error the tour has failed, and what it waits for may never come.
bool Tour::goOnWaiting(const std::string& complaint) {
  constexpr double patienceAfterError = 10;
  if (!waiting()) waitingSince_ = realSeconds();
  // Real time, since a manual clock doesn't tell how long the wait has truly lasted.
  const double waited = realSeconds() - waitingSince_;
  if (waited > patience_) throw Error(complaint + " in time");
  if (error_ && waited > patienceAfterError) throw Error("an error was logged: " + *error_);
  return false;
}

Vec2 Tour::place(Words& words) const {
  if (parseDouble(words.peek())) {
    const double x = words.number(), y = words.number();
    // Shares from 0 to 1 count from the top left, pixels from the bottom: on a screen of 1281 by
    // 721, "0.5 0.25" gives 640, 540.
    return {x * (screenWidth() - 1), (1 - y) * (screenHeight() - 1)};
  }
  const std::string name = words.word();
  if (const auto found = places_.find(name); found != places_.end()) return found->second;
  throw Error("no place \"" + name + "\" was logged");
}

void Tour::touch(int finger, Vec2 at) {
  if (!fingers_.emplace(finger, at).second) throw Error("this finger touches already");
  input::feedTouch(finger, TouchPhase::Began, at);
}

void Tour::move(Move how, bool meanwhile) {
  if (!fingers_.count(how.finger)) throw Error("this finger doesn't touch");
  // At least one step, because moveFingers() divides by the frames left.
  how.frames = std::max(how.frames, 1);
  moves_.push_back(how);
  if (!meanwhile) rest_ = how.frames;
}

void Tour::moveFingers() {
  for (Move& how : moves_) {
    Vec2& at = fingers_[how.finger];
    // The rest of the way over the frames left: 100 in 4 frames gives 25 each, and the last step
    // divides by 1 and lands on the target.
    at += (how.to - at) / float(how.frames--);
    input::feedTouch(how.finger, TouchPhase::Moved, at);
    if (how.frames > 0 || !how.lift) continue;
    input::feedTouch(how.finger, TouchPhase::Ended, at);
    fingers_.erase(how.finger);
  }
  std::erase_if(moves_, [](const Move& how) { return how.frames == 0; });
}

void Tour::checkSound(Words& words) {
  const Vec2 wanted{words.number(), words.number()}, heard = soundRecording::level(0.2) * 100.0f;
  const Vec2 off = glm::abs(heard - wanted);
  // The tolerance is read before running() is asked, so without a recording the line passes but is
  // still parsed in full.
  if (std::max(off.x, off.y) > float(words.countOr(2)) && soundRecording::running())
    throw Error("it is heard at " + toText(int(heard.x + 0.5f)) + " and " + toText(int(heard.y + 0.5f)));
}

void Tour::checkAlways() {
  if (always_.empty() || !failure_.empty()) return;
  try {
    Words words(always_);
    checkPixel(words);
  } catch (const std::exception& e) {
    failure_ = name_ + ": frame " + toText(int64_t(frameCount())) + ", always " + always_ + ": " + e.what();
  }
}

void Tour::checkPixel(Words& words) {
  const Vec2 at = place(words);
  const bool unlike = words.take("not");
  const std::string wanted = words.word();
  if (wanted.size() != 6 || wanted.find_first_not_of("0123456789abcdefABCDEF") != wanted.npos)
    throw Error("a colour looks like ff8000");
  const int tolerance = words.countOr(24), reach = words.take("within") ? words.count() : 0;
  const int colour = std::stoi(wanted, nullptr, 16);

  const Picture picture = readScreen();
  // Written as a negation so that NaN is refused too.
  if (!(at.x >= 0 && at.x < float(picture.width) && at.y >= 0 && at.y < float(picture.height)))
    throw Error("the place is outside the picture");
  const auto pixelAt = [&](int x, int y) { return &picture.pixels[4 * size_t(y * picture.width + x)]; };
  const auto isAlike = [&](const uint8_t* pixel) {
    // Shifts of 16, 8 and 0 take ff, 80 and 00 out of ff8000; each may be off by the tolerance,
    // and the fourth byte doesn't count.
    return std::ranges::all_of(
        std::array{0, 1, 2}, [&](int i) { return std::abs(pixel[i] - (colour >> (16 - 8 * i) & 0xFF)) <= tolerance; });
  };
  const int atX = int(at.x), atY = int(at.y);
  const uint8_t* pixel = pixelAt(atX, atY);
  // Looks through a square cut at the picture's edges, 7 by 7 for a reach of 3. If nothing in it
  // is alike, the middle pixel stays and is the one reported.
  for (int y = std::max(atY - reach, 0); y <= std::min(atY + reach, picture.height - 1); ++y)
    for (int x = std::max(atX - reach, 0); x <= std::min(atX + reach, picture.width - 1); ++x)
      if (isAlike(pixelAt(x, y))) pixel = pixelAt(x, y);
  // Without "not" one alike pixel is enough; with it one such pixel fails the check.
  if (isAlike(pixel) != unlike) return;
  char found[7];
  std::snprintf(found, sizeof found, "%02x%02x%02x", pixel[0], pixel[1], pixel[2]);
  throw Error(std::string("the pixel is ") + found);
}

}  // namespace platform
