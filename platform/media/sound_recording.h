// What would be heard, as a WAV file instead of from the loudspeakers. It grows with the game's frames, so a slow or a
// fixed step changes nothing in it.
#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>

#include "platform/base/math.h"

namespace platform::soundRecording {

inline constexpr int rate = 44100;

// Before the first sound. The file is written when the program ends.
void start(const std::string& file);
// Drops what it holds so far, and goes on.
void forget();
bool running();
// How loud the last seconds were, left and right: 1 for a tone of full height.
Vec2 level(double seconds);

// The output's side: what fills the next stretch. Without one it is silence.
void setSource(std::function<void(std::span<int16_t>)> source);

}  // namespace platform::soundRecording
