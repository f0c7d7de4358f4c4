// Packs pictures as phones keep them in graphics memory: ETC2, a quarter of their size, or an eighth without alpha.
#pragma once

#include <span>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

// Appends a picture, or one of its smaller levels, as TextureFormat::ETC2_RGBA8 or without alpha as ETC2_RGB.
void AppendEtc2(std::vector<uint8_t>& out, std::span<const Color32> pixels, int width, int height, bool alpha);

}  // namespace client
