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

// Whether such targets are GL_RGBA16F. The default for bright images has whole numbers where the driver can't draw
// into others.
bool isHalfFloat(TargetFormat format);

}  // namespace platform
