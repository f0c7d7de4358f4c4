// The screen as the renderer sees it: a target of the render resolution that is scaled into the window once a frame.
// Its size is set in platform/app/screen.h, readScreen() of services.h reads it.
#pragma once

namespace platform {

class RenderTexture;

// What cameras and the overlay draw into, with depth and stencil. The first call in a frame clears it to black.
RenderTexture& screenTarget();

// Shows the finished frame in the window. The frame loop does it.
void presentScreen();

}  // namespace platform
