#include "platform/app/loop.h"

#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "platform/app/frame_times.h"
#include "platform/app/input.h"
#include "platform/app/keyboard.h"
#include "platform/app/lifecycle.h"
#include "platform/app/prefs.h"
#include "platform/app/program.h"
#include "platform/app/time.h"
#include "platform/app/tour.h"
#include "platform/app/window.h"
#include "platform/base/image.h"
#include "platform/base/log.h"
#include "platform/gfx/services.h"
#include "platform/io/file.h"
#include "platform/io/main_queue.h"
#include "platform/io/thread.h"
#include "platform/media/sound_recording.h"
#include "platform/object/message.h"
#include "platform/object/phases.h"
#include "platform/phone/plugin.h"

namespace platform {

namespace {

constexpr int slowestRate = 30;
constexpr double longestEnd = 10;  // seconds; a program that hangs while it ends is cut off

struct State {
  bool prepared = false, quitting = false;
  int exitCode = 0;
  int rate = 45;
  double nextFrame = 0;  // when the frame after this one is due
  double hurryEnd = 0;
} state;

std::unique_ptr<Tour> tour;
volatile std::sig_atomic_t stopSignal = 0;

// Waits until the frame's share of a second is used up. One that took too long moves the following ones.
void keepRate(double frameSeconds) {
  const double now = realSeconds();
  state.nextFrame = std::max(state.nextFrame + frameSeconds, now);
  std::this_thread::sleep_for(std::chrono::duration<double>(state.nextFrame - now));
}

// Ends the process when its orderly end takes too long.
class Watchdog {
 public:
  explicit Watchdog(int exitCode)
      : thread_([this, exitCode] {
          std::unique_lock lock(mutex_);
          if (over_.wait_for(lock, std::chrono::duration<double>(longestEnd), [this] { return done_; })) return;
          std::fputs("the program did not end by itself\n", stderr);
          _exit(exitCode ? exitCode : 1);
        }) {}
  ~Watchdog() {
    {
      const std::lock_guard lock(mutex_);
      done_ = true;
    }
    over_.notify_all();
    thread_.join();
  }

 private:
  std::mutex mutex_;
  std::condition_variable over_;
  bool done_ = false;
  std::thread thread_;
};

bool saveShot(const std::string& path) {
  try {
    replaceFile(path, encodePng(readScreen()));
    return true;
  } catch (const std::exception& e) {
    logException("picture of the last frame", e);
    return false;
  }
}

void endEverything() {
  const Watchdog watchdog(state.exitCode);
  fireAll("quitting", frameSlots().quitting);
  tellQuit();
  destroyEverything();
  freeDeadMemory();
  prefs::saveOrLog();
  const bool allStopped = stopAllThreads(longestEnd / 2);
  fireAll("closing", frameSlots().closing);
  closeWindow();
  retryReplacement();
  if (allStopped) return;
  // Threads that still run must never see the statics go.
  std::fflush(nullptr);
  if (!restarting()) _exit(state.exitCode);
}

// Starts the same program with the same arguments in this process's place; returns only when that fails.
void startAgain() {
  std::ifstream file("/proc/self/cmdline", std::ios::binary);
  const std::string line{std::istreambuf_iterator<char>(file), {}};
  std::vector<char*> arguments;
  for (size_t at = 0; at < line.size(); at = line.find('\0', at) + 1)
    arguments.push_back(const_cast<char*>(line.c_str() + at));
  arguments.push_back(nullptr);
  std::fflush(nullptr);
  close_range(3, ~0u, 0);  // the new program opens its own files and sockets
  runInstalled(arguments.data());
  std::perror("the program can't be started again");
  state.exitCode = 1;
}

}  // namespace

FrameSlots& frameSlots() {
  static auto* slots = new FrameSlots;  // statics may still leave it when the program has ended
  return *slots;
}

void prepareLoop(const LoopOptions& options) {
  if (!options.log.empty()) setLogFile(options.log);
  setManualStep(options.step);
  openWindow(options.width, options.height, options.headless, options.title);
  if (!options.sound.empty()) soundRecording::start(options.sound);
  if (!options.input.empty())
    tour = std::make_unique<Tour>(options.input, readText(options.input), parentFolder(options.shot));
  state.prepared = true;
}

void runFrame() {
  FrameSlots& slots = frameSlots();
  TimedPart part("input and news");
  beginFrameTime();
  pumpWindow();
  input::beginFrame();
  runMainQueue();
  deliverWorkerLogs();
  plugin::sendDueMessages();
  fireAll("news", slots.news);
  part.next("animations");
  fireAll("animations", slots.animate);
  deliverPosts();  // those of the animations too, while their clips still play

  part.next("updates of components");
  for (int steps = takeFixedSteps(); steps > 0; --steps) {
    setInFixedStep(true);
    runFixedPhase();
    setInFixedStep(false);
  }
  runUpdatePhase();
  runDueWork();
  part.next("animations");
  fireAll("first poses", slots.newPoses);
  part.next("late updates of components (panels, particles)");
  runLatePhase();
  sweepDestroyed();

  part.next("sound and video");
  fireAll("media", slots.media);
  part.next("drawing");
  runGuiPhase();
  ScreenKeyboard::draw();
  fireAll("drawing", slots.draw);
  part.next("the end of the frame");
  runEndOfFrameRoutines();
  fireAll("end of frame", slots.endOfFrame);
  sweepDestroyed();
  part.next("presenting");
  fireAll("presenting", slots.present);
  freeDeadMemory();
}

int runLoop(const LoopOptions& options) {
  if (!state.prepared) prepareLoop(options);

  bool found = options.until.empty();
  const LogEvent::Handler listener = [&](const std::string& text, const std::string&, LogKind) {
    if (!found && text.find(options.until) != std::string::npos) {
      found = true;
      quit();
    }
  };
  if (!found) logged().add(listener);

  // A second signal ends the program at once.
  struct sigaction onStop = {};
  onStop.sa_handler = [](int number) { stopSignal = number; };
  onStop.sa_flags = int(SA_RESETHAND);
  sigaction(SIGINT, &onStop, nullptr);
  sigaction(SIGTERM, &onStop, nullptr);

  state.nextFrame = realSeconds();
  for (int frame = 1; !state.quitting; ++frame) {
    runFrame();
    prefs::saveInTime();
    if (stopSignal || (options.frames > 0 && frame >= options.frames)) quit(state.exitCode);
    if (tour) {
      tour->advance();
      if (tour->over()) quit();
    }
    // A fixed step runs as fast as it can, but a tour must not outrun who watches it, or the servers that it waits for.
    const bool paced = options.step == 0 || (tour && ((tour->waiting() && !tour->hurries()) || !options.headless));
    if (options.step == 0 && realSeconds() < state.hurryEnd) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));  // others may need the processor
      continue;
    }
    if (!state.quitting && paced) keepRate(options.step > 0 ? options.step : 1.0 / state.rate);
  }
  if (const std::string failure = tour ? std::exchange(tour, nullptr)->failure() : ""; !failure.empty()) {
    std::fprintf(stderr, "%s\n", failure.c_str());
    state.exitCode = std::max(state.exitCode, 1);
  }
  logged().remove(listener);
  if (!found) state.exitCode = std::max(state.exitCode, 1);
  if (!options.shot.empty() && !saveShot(options.shot)) state.exitCode = std::max(state.exitCode, 1);

  endEverything();
  if (restarting()) startAgain();
  return std::exchange(state, {}).exitCode;
}

void quit(int exitCode) {
  if (!state.quitting || exitCode) state.exitCode = exitCode;
  state.quitting = true;
}
bool quitting() { return state.quitting; }

void setTargetFrameRate(int framesPerSecond) { state.rate = std::max(framesPerSecond, slowestRate); }
void hurryFrames(double seconds) { state.hurryEnd = realSeconds() + seconds; }

}  // namespace platform
