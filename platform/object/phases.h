// The frame phases of components. Each phase walks a snapshot: components added meanwhile join the next phase, disabled
// and dead ones are skipped. Order: the class's number, then order of enabling. Called by the frame loop and by tests.
#pragma once

namespace platform {

void runFixedPhase();
void runUpdatePhase();
void runLatePhase();
void runGuiPhase();
void tellFocus(bool focused);
void tellPause(bool paused);
void tellQuit();

// Timed invokes, then routines whose wait is over.
void runDueWork();
void runEndOfFrameRoutines();

// Ends what destroy() and destroyAfter() marked.
void sweepDestroyed();
// Frees the memory of everything that ended; no raw pointer to an engine object survives this.
void freeDeadMemory();

// Ends every tree of scene objects, the latest root first, and then all assets; used at exit.
void destroyEverything();

}  // namespace platform
