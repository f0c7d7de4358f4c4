// Clocks. The values of a frame stay the same from its start to its end.
#pragma once

#include <cstdint>

namespace platform {

// Seconds since the program started; monotonic, any thread, also between frames. Follows the manual clock of tests.
double secondsSinceStart();
// The same by the clock on the wall, whatever the manual one does.
double realSeconds();

// Game time in seconds, and how much of it the last frame took. It runs timeScale() times as fast as real time; at 0
// the game stands still.
double gameTime();
float deltaTime();  // inside fixed steps: the fixed step
float timeScale();
void setTimeScale(float scale);
// The same in real time: secondsSinceStart() at the beginning of the frame.
double unscaledTime();
float unscaledDeltaTime();

int64_t frameCount();

// Tests and --step: every frame advances the clocks by exactly this; 0 goes back to the real clock.
void setManualStep(double seconds);
// Whether they do. Then frames may wait for work beside the game, so that every run is the same.
bool manualClock();

// The loop's side.
void beginFrameTime();  // samples the clocks, counts the frame
int takeFixedSteps();   // how many fixed steps are due; at most 0.33 s of them
void setInFixedStep(bool inside);

}  // namespace platform
