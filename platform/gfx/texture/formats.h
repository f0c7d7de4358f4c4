// Numbers of pixel formats, filters and wraps. Packer, loaders and this layer share them: stored files hold them, so a
// number never changes its meaning.
#pragma once

#include <cstdint>

namespace platform {

enum class TextureFormat : int32_t {
  R8 = 1,
  RGB24 = 2,
  RGBA32 = 3,
  ETC2_RGB = 4,
  ETC2_RGBA8 = 5,
  ASTC_4x4 = 6,
  ASTC_6x6 = 7,
  ASTC_8x8 = 8,
};
enum class FilterMode : int32_t { Point = 0, Bilinear = 1, Trilinear = 2 };
enum class TextureWrap : int32_t { Repeat = 0, Clamp = 1 };

enum class TargetFormat : int32_t { Default = 0, ARGB32 = 1, DefaultHDR = 2, HalfFloat4 = 3, Depth = 4 };

constexpr int kMaxTextureSide = 8192;

// Bytes of one level; 0 for sizes and formats that cannot be.
uint64_t levelBytes(TextureFormat format, int width, int height);
// Bytes of a picture with all its smaller levels down to 1 x 1.
uint64_t chainBytes(TextureFormat format, int width, int height);
bool isCompressed(TextureFormat format);

// Whether the driver can sample textures of this format, and draw into targets of that one.
bool supports(TextureFormat format);
bool supports(TargetFormat format);

}  // namespace platform
