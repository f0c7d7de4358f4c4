// The one OpenGL ES 3 context of the process. It draws into the window, or nowhere when there is none: then Mesa's
// software rasteriser makes the same pictures on every machine. Main thread only; it stays open until the process ends.
//
// Nobody restores the driver's state: whoever draws sets all that it needs when it begins.
#pragma once

#include <cstdint>

namespace platform {

// Whatever first needs graphics does this by itself. Throws Error when there is no usable driver.
void openGraphics();

// Bytes of textures and targets in graphics memory.
int64_t graphicsMemory();
void countGraphicsMemory(int64_t change);

}  // namespace platform
