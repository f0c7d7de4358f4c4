/*
 * Translates stored format numbers into the driver's constants and works out sizes in bytes. The
 * functions for textures go through glFormat() and treat its nullptr as a format that doesn't
 * exist. What depends on the driver is asked once, after graphics are open, and kept.
 */
#include "platform/gfx/texture/formats.h"

#include <algorithm>
#include <vector>

#include "platform/gfx/device/capabilities.h"
#include "platform/gfx/device/context.h"
#include "platform/gfx/texture/gl_formats.h"

namespace platform {

const GlFormat* glFormat(TextureFormat format) {
  static constexpr GlFormat table[] = {
      {GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1, 1},        {GL_RGB8, GL_RGB, GL_UNSIGNED_BYTE, 1, 3},
      {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, 1, 4},    {GL_COMPRESSED_RGB8_ETC2, 0, 0, 4, 8},
      {GL_COMPRESSED_RGBA8_ETC2_EAC, 0, 0, 4, 16},    {GL_COMPRESSED_RGBA_ASTC_4x4_KHR, 0, 0, 4, 16},
      {GL_COMPRESSED_RGBA_ASTC_6x6_KHR, 0, 0, 6, 16}, {GL_COMPRESSED_RGBA_ASTC_8x8_KHR, 0, 0, 8, 16},
  };
  // The numbers begin at 1 and the table follows their order: ETC2_RGB, number 4, is entry 3.
  const int index = int(format) - 1;
  return index >= 0 && index < int(std::size(table)) ? &table[index] : nullptr;
}

uint64_t levelBytes(TextureFormat format, int width, int height) {
  const GlFormat* f = glFormat(format);
  if (!f || width < 1 || height < 1 || width > kMaxTextureSide || height > kMaxTextureSide) return 0;
  // Begun blocks count as whole: 10 x 10 pixels in blocks of 4 are 3 x 3 blocks, in ETC2_RGB 9 * 8
  // = 72 bytes.
  const auto blocks = [f](int side) { return uint64_t((side + f->blockSide - 1) / f->blockSide); };
  return blocks(width) * blocks(height) * uint64_t(f->blockBytes);
}

uint64_t chainBytes(TextureFormat format, int width, int height) {
  // A first level of 0 bytes ends it at once with 0. For RGBA32, 4 x 2 gives 32 + 8 + 4 = 44.
  uint64_t sum = levelBytes(format, width, height);
  while (sum && (width > 1 || height > 1)) {
    width = std::max(width / 2, 1);
    height = std::max(height / 2, 1);
    sum += levelBytes(format, width, height);
  }
  return sum;
}

bool isCompressed(TextureFormat format) {
  const GlFormat* f = glFormat(format);
  return f && f->layout == 0;
}

bool supports(TextureFormat format) {
  const GlFormat* f = glFormat(format);
  // Uncompressed formats count as supported without asking, so only compressed ones need open
  // graphics.
  if (!f || f->layout) return f != nullptr;
  openGraphics();
  static const std::vector<GLint> compressed = [] {
    GLint count = 0;
    glGetIntegerv(GL_NUM_COMPRESSED_TEXTURE_FORMATS, &count);
    std::vector<GLint> list(size_t(count), 0);
    if (count) glGetIntegerv(GL_COMPRESSED_TEXTURE_FORMATS, list.data());
    return list;
  }();
  return std::find(compressed.begin(), compressed.end(), GLint(f->stored)) != compressed.end();
}

bool supports(TargetFormat format) {
  switch (format) {
    case TargetFormat::Default:
    case TargetFormat::ARGB32:
    case TargetFormat::Depth:
      return true;
    case TargetFormat::DefaultHDR:
    case TargetFormat::HalfFloat4: {
      openGraphics();
      // Either extension is enough.
      static const bool drawable =
          graphicsExtension("GL_EXT_color_buffer_half_float") || graphicsExtension("GL_EXT_color_buffer_float");
      return drawable;
    }
  }
  return false;
}

}  // namespace platform
