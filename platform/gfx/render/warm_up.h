// Drivers compile a program when it first draws, which takes longer than a frame.
#pragma once

namespace platform {

class Shader;

// Draws a triangle with each of the shader's passes where nobody sees it; for figures' shaders a skinned one too.
void warmUp(Shader& shader);
// From now on warmUp() does nothing: where nobody watches, a stall costs less than compiling what is never drawn.
void skipWarmUps();

}  // namespace platform
