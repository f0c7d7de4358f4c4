// Work that other threads hand to the main thread.
#pragma once

#include "platform/base/delegate.h"

namespace platform {

// Runs it on the main thread at the beginning of a later frame, in order. One that is equal to one already waiting is
// dropped. Any thread; a worker moves its delegate in.
void runOnMain(Delegate<void()> work);

// Takes back what hasn't run yet. Main thread.
void removeFromMain(const Delegate<void()>& work);

// The frame loop calls it once a frame. What is handed over meanwhile waits for the next frame; an exception is logged.
void runMainQueue();

}  // namespace platform
