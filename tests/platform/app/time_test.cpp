/*
 * Sets the frame clock by hand and checks game time, real time and fixed steps against each other.
 * beginFrameTime() moves the clocks, then takeFixedSteps() tells how many steps of 0.02 seconds
 * are due, so a frame always calls them in this order.
 */
#include "platform/app/time.h"

#include <gtest/gtest.h>

#include <thread>

using namespace platform;

namespace {
struct ManualClock : testing::Test {
  ~ManualClock() override {
    setTimeScale(1);
    setManualStep(0);
  }
  int frame() {
    beginFrameTime();
    return takeFixedSteps();
  }
};
}  // namespace

TEST_F(ManualClock, AdvancesEveryClockByExactlyItsStep) {
  setManualStep(0.05);
  frame();
  const double game = gameTime(), real = secondsSinceStart();
  const int64_t count = frameCount();
  setTimeScale(0.5f);
  EXPECT_FLOAT_EQ(deltaTime(), 0.05f) << "the values of a frame stay as they are";
  frame();
  EXPECT_FLOAT_EQ(deltaTime(), 0.025f);
  EXPECT_FLOAT_EQ(unscaledDeltaTime(), 0.05f);
  EXPECT_NEAR(gameTime() - game, 0.025, 1e-9);
  EXPECT_NEAR(secondsSinceStart() - real, 0.05, 1e-9);
  EXPECT_EQ(frameCount(), count + 1);
  setInFixedStep(true);
  // Inside a fixed step the delta is the step's own length, whatever the scale.
  EXPECT_EQ(deltaTime(), 0.02f);
  setInFixedStep(false);
}

TEST_F(ManualClock, FixedStepsFollowGameTimeAndDropALongStall) {
  setManualStep(1);
  frame();  // pays what is still owed from before
  setManualStep(0.02);
  for (int i = 0; i < 200; ++i) ASSERT_EQ(frame(), 1) << "frame " << i;
  setManualStep(0.01);
  int steps = 0;
  // A hundred frames make one second, or 50 steps; rounding may move one across the edge.
  for (int i = 0; i < 100; ++i) steps += frame();
  EXPECT_NEAR(steps, 50, 1);
  setManualStep(5);
  // Five seconds would be 250 steps; 16 are run and the rest is forgotten, as the next frame
  // shows.
  EXPECT_EQ(frame(), 16);
  setManualStep(0.02);
  EXPECT_EQ(frame(), 1);
}

TEST_F(ManualClock, TheRealClockGoesOnFromThere) {
  setManualStep(100);
  frame();
  const double before = secondsSinceStart();
  setManualStep(0);
  std::this_thread::sleep_for(std::chrono::milliseconds(2));
  EXPECT_GT(secondsSinceStart(), before);
  EXPECT_LT(secondsSinceStart(), before + 50);
}
