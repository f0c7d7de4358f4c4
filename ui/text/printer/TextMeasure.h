// How much room a text takes, and how much of it fits.
#pragma once

#include <string_view>

#include "ui/text/printer/TextSettings.h"

namespace client {

// Width and height when lines break at the region's width; nothing for an empty text.
Vec2 CalculatePrintedSize(const TextSettings& settings, std::u16string_view text);

// Where the longest end of the text begins that fits into one line; tags count as the characters they are written with.
size_t CalculateOffsetToFit(const TextSettings& settings, std::u16string_view text);
// The same with tags that take no room and are not counted.
size_t CalculateOffsetToFitUrl(const TextSettings& settings, std::u16string_view text);
inline std::u16string_view GetEndOfLineThatFits(const TextSettings& settings, std::u16string_view text) {
  return text.substr(CalculateOffsetToFit(settings, text));
}

}  // namespace client
