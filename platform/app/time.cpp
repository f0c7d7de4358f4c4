#include "platform/app/time.h"

#include <algorithm>
#include <atomic>
#include <chrono>

namespace platform {

namespace {

using Clock = std::chrono::steady_clock;

constexpr double longestCatchUp = 0.33;  // seconds of fixed steps after a stall; the rest is skipped

const Clock::time_point processStart = Clock::now();

// Read by any thread. The manual clock continues from where the real one was, and the other way round.
std::atomic<bool> manual{false};
std::atomic<double> manualNow{0};
std::atomic<double> realOffset{0};

struct FrameTime {
  double manualStep = 0;
  double lastSample = -1;
  double game = 0, unscaled = 0, unscaledDelta = 0, delta = 0;
  double fixedDebt = 0;  // game time that fixed steps have not covered yet
  float scale = 1, fixed = 0.02f;
  bool inFixedStep = false;
  int64_t frame = 0;
};
FrameTime now;

}  // namespace

double realSeconds() { return std::chrono::duration<double>(Clock::now() - processStart).count(); }
double secondsSinceStart() { return manual ? manualNow.load() : realSeconds() + realOffset; }

double gameTime() { return now.game; }
float deltaTime() { return now.inFixedStep ? now.fixed : float(now.delta); }
double unscaledTime() { return now.unscaled; }
float unscaledDeltaTime() { return now.inFixedStep ? now.fixed : float(now.unscaledDelta); }
float timeScale() { return now.scale; }
void setTimeScale(float scale) { now.scale = scale > 0 ? scale : 0; }
int64_t frameCount() { return now.frame; }

void setManualStep(double seconds) {
  const double at = secondsSinceStart();
  now.manualStep = seconds > 0 ? seconds : 0;
  if (now.manualStep > 0) {
    manualNow = at;
    manual = true;
  } else {
    realOffset = at - realSeconds();
    manual = false;
  }
}

bool manualClock() { return manual; }

void beginFrameTime() {
  if (now.manualStep > 0) manualNow = manualNow + now.manualStep;
  const double sample = secondsSinceStart();
  if (now.manualStep > 0)
    now.unscaledDelta = now.manualStep;
  else  // start-up is no frame: the first one counts as an ordinary step
    now.unscaledDelta = now.lastSample < 0 ? now.fixed : std::max(0.0, sample - now.lastSample);
  now.lastSample = sample;
  now.delta = now.unscaledDelta * now.scale;
  now.unscaled = sample;
  now.game += now.delta;
  now.fixedDebt += now.delta;
  ++now.frame;
}

int takeFixedSteps() {
  // The tolerance keeps a frame of exactly one step from losing it to rounding.
  int steps = int(std::min(now.fixedDebt, longestCatchUp) / now.fixed + 1e-4);
  now.fixedDebt = now.fixedDebt > longestCatchUp ? 0 : std::max(0.0, now.fixedDebt - steps * double(now.fixed));
  return steps;
}

void setInFixedStep(bool inside) { now.inFixedStep = inside; }

}  // namespace platform
