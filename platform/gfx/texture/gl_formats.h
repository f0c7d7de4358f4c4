// How our pixel formats are called by the driver and how they lie in memory.
#pragma once

#include "platform/gfx/device/gl.h"
#include "platform/gfx/texture/formats.h"

namespace platform {

struct GlFormat {
  GLenum stored, layout, type;  // layout and type are 0 for compressed formats
  int blockSide, blockBytes;    // compressed formats come in square blocks
};
// nullptr for numbers that are no format.
const GlFormat* glFormat(TextureFormat format);

}  // namespace platform
