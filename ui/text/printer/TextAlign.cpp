/*
 * Moves the vertices of one finished line sideways, in place, to use the room left beside it.
 * Centred and right-aligned lines shift as one block; a justified line is spread part by part up
 * to the region's far edge. A line wider than the region stays where it is.
 */
#include "ui/text/printer/TextAlign.h"

#include <algorithm>
#include <vector>

#include "platform/base/geometry.h"

namespace client {
namespace {

constexpr float kLeastJustified = 0.65f;  // of the width; shorter lines would fall apart

void justify(std::span<Vec3> line, float scale, std::span<const TextPart> parts) {
  // The first part stays put. A line of one part never enters the loop, so the division by size -
  // 1 below cannot meet a zero.
  for (size_t k = 1; k < parts.size(); ++k) {
    const size_t end = k + 1 < parts.size() ? parts[k + 1].start : line.size();
    const std::span<Vec3> character = line.subspan(parts[k].start, end - parts[k].start);
    if (parts[k].grows) {
      for (Vec3& v : character) v.x *= scale;
      continue;
    }
    const auto [left, right] = std::ranges::minmax(character, {}, &Vec3::x);
    // t goes from the scaled left edge to the scaled right one. With 80 printed of 100, a last
    // character from 70 to 80 is shifted by 20 and ends exactly at 100.
    const float width = right.x - left.x, t = float(k) / float(parts.size() - 1);
    // By whole pixels, so that it keeps its shape.
    const int shift = roundHalfEven(lerp(left.x * scale, right.x * scale - width, t)) - roundHalfEven(left.x);
    for (Vec3& v : character) v.x += float(shift);
  }
}

}  // namespace

void Align(const TextSettings& settings, std::span<Vec3> line, float printedWidth, std::span<const TextPart> parts) {
  const float width = float(settings.rectWidth);
  float padding = width - printedWidth;
  if (padding < 0) return;
  switch (settings.alignment) {
    case eAlignment::eA_Center: {
      // With 81 printed of 100, 19 are left; the parities differ, so at font scale 1 the line
      // moves by 9.5 + 0.5 = 10.
      const bool betweenPixels = (roundHalfEven(padding) ^ settings.rectWidth) & 1;
      padding = padding * 0.5f + (betweenPixels ? 0.5f * settings.fontScale : 0);
      [[fallthrough]];
    }
    case eAlignment::eA_Right:
      for (Vec3& v : line) v.x += padding;
      break;
    case eAlignment::eA_Justified:
      if (printedWidth >= kLeastJustified * width && padding >= 2) justify(line, width / printedWidth, parts);
      break;
    default:
      break;
  }
}

void Align(const TextSettings& settings, std::span<Vec3> line, float printedWidth, size_t verticesPerCharacter) {
  std::vector<TextPart> parts;
  if (settings.alignment == eAlignment::eA_Justified)
    for (size_t i = 0; i < line.size(); i += verticesPerCharacter) parts.push_back({i});
  Align(settings, line, printedWidth, parts);
}

}  // namespace client
