// Clocks. The values of a frame stay the same from its start to its end.
#pragma once

#include <cstdint>

namespace platform {

// Seconds since the program started; monotonic, any thread, also between frames. Follows the manual clock of tests.
double secondsSinceStart();

// Game time: scaled by timeScale().
double gameTime();
float deltaTime();  // inside fixed steps: the fixed step
double unscaledTime();
float unscaledDeltaTime();
float timeScale();
void setTimeScale(float scale);
float fixedStep();  // 0.02
void setFixedStep(float seconds);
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
