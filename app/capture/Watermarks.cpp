#include "app/capture/Watermarks.h"

#include <algorithm>
#include <cstring>

#include "core/math/MathEx.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "ui/views/UIResFacade.h"

namespace client {

namespace {

bool liesInside(int64_t x, int64_t y, int64_t width, int64_t height, int64_t roomWidth, int64_t roomHeight) {
  return x >= 0 && y >= 0 && width > 0 && height > 0 && x + width <= roomWidth && y + height <= roomHeight;
}

size_t offset(const Picture& picture, int64_t x, int64_t y) { return size_t(y * picture.width + x) * 4; }

// Empty when the texture is smaller, or compressed.
std::vector<Color32> upperLeft(const Texture2D& texture, int32_t width, int32_t height) {
  if (!liesInside(0, 0, width, height, texture.width(), texture.height())) return {};
  try {
    return texture.getPixels32(0, texture.height() - height, width, height);
  } catch (const Error&) {
    return {};
  }
}

// The last column and row of the area are left out.
Picture cutToSafeArea(Picture screen, const Rect& area) {
  const int32_t x = MathEx::CeilToInt(area.x), y = MathEx::CeilToInt(area.y);
  Picture cut = CutPicture(screen, x, y, std::min(MathEx::FloorToInt(area.width) - 1, screen.width - x),
                           std::min(MathEx::FloorToInt(area.height) - 1, screen.height - y));
  return std::move(cut.empty() ? screen : cut);
}

}  // namespace

Picture CutPicture(const Picture& from, int32_t x, int32_t y, int32_t width, int32_t height) {
  if (!liesInside(x, y, width, height, from.width, from.height)) return {};
  Picture cut{width, height, Bytes(size_t(width) * size_t(height) * 4)};
  for (int32_t row = 0; row < height; ++row)
    std::memcpy(&cut.pixels[offset(cut, 0, row)], &from.pixels[offset(from, x, y + row)], size_t(width) * 4);
  return cut;
}

bool Watermark::stamp(Picture& into, const Texture2D& colours, const Texture2D& alphas) const {
  const int64_t left = anchor == TopLeft || anchor == BottomLeft ? x : int64_t(into.width) - width - x;
  const int64_t bottom = anchor == BottomLeft || anchor == BottomRight ? y : int64_t(into.height) - height - y;
  if (anchor < TopLeft || anchor > BottomRight || !liesInside(left, bottom, width, height, into.width, into.height))
    return false;
  const std::vector<Color32> rgb = upperLeft(colours, width, height), alpha = upperLeft(alphas, width, height);
  if (rgb.empty() || alpha.empty()) return false;

  for (size_t i = 0; i < rgb.size(); ++i) {
    uint8_t* under = &into.pixels[offset(into, left + int64_t(i) % width, bottom + int64_t(i) / width)];
    const uint8_t a = alpha[i].a;
    for (const uint8_t over : {rgb[i].r, rgb[i].g, rgb[i].b, a}) {
      *under = uint8_t((over * a + *under * (255 - a) + 127) / 255);
      ++under;
    }
  }
  return true;
}

Picture Watermarked(Picture screen, const Rect& safeArea, const Watermarks& marks) {
  if (!marks) return screen;
  Picture picture = cutToSafeArea(std::move(screen), safeArea);
  for (const Watermark& mark : *marks) {
    const auto* colours = as<Texture2D>(UIResFacade::GetTextureByFindId(mark.rgbId));
    const auto* alphas = as<Texture2D>(UIResFacade::GetTextureByFindId(mark.alphaId));
    if (!colours || !alphas || !mark.stamp(picture, *colours, *alphas))
      logError("The watermark " + toText(mark.rgbId) + " is left out: it isn't loaded, or doesn't fit");
  }
  return picture;
}

}  // namespace client
