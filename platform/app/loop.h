// The frame loop. One frame: clocks, input and news from other threads → animations → fixed steps → updates → due
// routines → poses of newcomers → late updates → deferred destroys → sound and pictures → end-of-frame routines →
// present → memory of the dead is freed.
#pragma once

#include <string>

#include "platform/base/delegate.h"

namespace platform {

struct LoopOptions {
  bool headless = false;  // no window, no sound card
  double step = 0;        // seconds each frame advances the clocks by; 0: the real clock
  int frames = 0;         // ends after this many; 0: runs until quit
  std::string until;      // ends with 0 when a logged line contains this, with 1 when the frames run out first
  std::string shot;       // the last frame as PNG
  std::string log;        // also writes the console to this file
  std::string input;      // plays this file (tour.h), with pictures beside `shot`; ends with 1 when it fails
  std::string sound;      // what would be heard, as WAV
  int width = 1280, height = 720;
  std::string title;
};

// Places in the frame that other modules fill. What one handler throws is logged and the others go on.
struct FrameSlots {
  Event<void()> news;        // clocks and input are new, work from other threads is done
  Event<void()> animate;     // all running animations advance; then posted messages arrive
  Event<void()> newPoses;    // animations that started in this frame take their first pose
  Event<void()> media;       // sound and video clocks, after the destroys
  Event<void()> draw;        // cameras, interface, overlay
  Event<void()> endOfFrame;  // the picture is complete and can be read
  Event<void()> present;
  Event<void()> quitting;  // before any object is disabled or destroyed
  Event<void()> closing;   // after all objects ended and threads stopped: devices close
};
FrameSlots& frameSlots();

// Opens the console's file, the window and the manual clock. For programs that set up something before their first
// frame; else runLoop does it.
void prepareLoop(const LoopOptions& options);
// Runs frames until quit() or the options end it; returns the process's exit code.
int runLoop(const LoopOptions& options);
// One whole frame; for tests.
void runFrame();
// The current frame is finished, then everything ends in order.
void quit(int exitCode = 0);
bool quitting();

// 30 at least.
void setTargetFrameRate(int framesPerSecond);
// For so long the next frame doesn't wait for its turn: the player waits for the game. Fixed steps keep theirs.
void hurryFrames(double seconds);

}  // namespace platform
