// A fixture for tests with scene objects: frames on a manual clock, a trace of callbacks, and nothing left at the end.
#pragma once

#include <gtest/gtest.h>

#include "platform/app/time.h"
#include "platform/object/phases.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform {

class World : public testing::Test {
 protected:
  World() { setManualStep(0.1); }
  ~World() override {
    destroyEverything();
    freeDeadMemory();
    EXPECT_EQ(livingObjects(), "");
    setManualStep(0);
  }

  // The part of a frame that concerns objects; `within` runs at its start, as an update would.
  template <class F>
  static void frame(F within) {
    beginFrameTime();
    runUpdatePhase();
    within();
    runDueWork();
    runLatePhase();
    sweepDestroyed();
    runEndOfFrameRoutines();
    sweepDestroyed();
    freeDeadMemory();
  }
  static void frame() {
    frame([] {});
  }
};

}  // namespace platform
