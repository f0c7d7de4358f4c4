// Smooth edges: cameras with `msaa` draw with four samples a pixel, of which their target gets the mean.
//
//   if (const unsigned samples = takeSamples(target)) {   // a framebuffer of the target's size and format
//     ...draw into it...
//     resolveSamples(samples, target, GL_COLOR_BUFFER_BIT);
//     giveBackSamples(samples);
//   }
#pragma once

namespace platform {

class RenderTexture;

// For all cameras; off where drawing is slow.
void allowSamples(bool allowed);

// 0 when they are not allowed or the driver refuses. Their colours and depths have to be cleared.
unsigned takeSamples(RenderTexture& target);
// Copies the samples' colours or depths, by the driver's bits, and goes on drawing into them.
void resolveSamples(unsigned samples, RenderTexture& target, unsigned bits);
void giveBackSamples(unsigned samples);

}  // namespace platform
