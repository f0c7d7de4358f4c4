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

}  // namespace platform
