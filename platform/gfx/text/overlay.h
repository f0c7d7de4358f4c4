// The overlay's side of the frame; services.h holds what callers draw with.
#pragma once

namespace platform::overlay {

// Draws everything collected since the last call over the screen.
void draw();
// Lets the frame loop call draw(), after everything that takes part in the drawing so far.
void joinFrame();

}  // namespace platform::overlay
