// Drawing into targets without a camera; blit() itself stands in camera.h.
#pragma once

#include "platform/gfx/material/material.h"
#include "platform/gfx/texture/render_texture.h"

namespace platform {

// Fills the colour of a target (none: the screen) and leaves its depth.
void clearColor(RenderTexture* target, const Color& color);

// A plain copy of _MainTex.
Material& copyMaterial();

// Pixel by pixel between targets of one size and format: any of the driver's COLOR, DEPTH and STENCIL bits.
void blitPixels(RenderTexture& from, RenderTexture& to, unsigned bits);

}  // namespace platform
