// Where the main thread's time goes. It is the processor's time, so other programs on the machine hardly change it.
//
//   const TimedPart part("drawing");      // until the scope ends; without the parts that lie within it
//
// A tour measures with `time N`. While nobody measures, a part costs next to nothing.
#pragma once

#include <string>

namespace platform {

class TimedPart {
 public:
  // The name lasts as long as the program. It may be that of a `typeid`.
  explicit TimedPart(const char* name) : outer_(enter(name)) {}
  ~TimedPart() { enter(outer_); }
  TimedPart(const TimedPart&) = delete;

  // The scope goes on as another part.
  void next(const char* name) { enter(name); }

 private:
  static const char* enter(const char* name);  // answers the part that is left
  const char* outer_;
};

// Both between two frames. The end answers a table of the milliseconds in one of so many frames, the largest first.
void beginTiming();
std::string endTiming(int frames);

// Finds frames that cost the main thread more than so many milliseconds. What seems long is compared with work of a
// known cost that is done right behind it, so a busy or slow machine finds no others.
class LongFrames {
 public:
  explicit LongFrames(double most) : most_(most) { beginTiming(); }
  // Between two frames. Where the time of a too long one went, else "".
  std::string next();
  int count() const { return count_; }
  double longest() const { return longest_; }  // of all frames

 private:
  const double most_;
  int count_ = 0;
  double longest_ = 0;
};

}  // namespace platform
