// Drawing into whole targets, without scene objects.
#pragma once

#include "platform/gfx/texture/render_texture.h"

namespace platform {

class Material;

// Copies the source over the whole destination (none: the screen). With a material: the source is its _MainTex, and the
// given pass draws, or all passes in order for -1. Source and destination may be the same: then no source is bound.
void blit(Texture* source, RenderTexture* destination, Material* material = nullptr, int pass = -1);

// Fills the colour of a target (none: the screen) and leaves its depth.
void clearColor(RenderTexture* target, const Color& color);

// A plain copy of _MainTex.
Material& copyMaterial();

// Pixel by pixel between targets of one size and format: any of the driver's COLOR, DEPTH and STENCIL bits.
void blitPixels(RenderTexture& from, RenderTexture& to, unsigned bits);

}  // namespace platform
