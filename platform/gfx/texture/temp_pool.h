// The frame's side of the pool of temporary targets; render_texture.h takes and gives back.
#pragma once

namespace platform {

// Destroys targets that nobody took for 60 frames. Once a frame.
void trimTemporaries();

}  // namespace platform
