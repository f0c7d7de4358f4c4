// The pictures' part of a frame.
#pragma once

namespace platform {

// Draws all cameras in ascending depth, then forgets what drawMesh() gave for this frame. The frame loop calls it
// before the overlay.
void drawCameras();

}  // namespace platform
