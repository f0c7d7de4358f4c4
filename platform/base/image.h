// Pictures in memory and their files.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/base/bytes.h"

namespace platform {

// Pixels as they lie in memory: RGBA, 4 bytes each, bottom row first.
struct Picture {
  int width = 0, height = 0;
  std::vector<uint8_t> pixels;
  bool empty() const { return pixels.empty(); }
};

inline constexpr int kMaxPictureSide = 8192;

// Reads a PNG or JPEG file, whichever it is. Throws BadData when it is damaged, cut short, of another kind or too
// large.
Picture decodePicture(ByteView file);
// The size alone, without decoding; false when it is no such file.
bool pictureSize(ByteView file, int& width, int& height);

// Both throw Error for a picture whose pixels do not fit its size.
Bytes encodePng(const Picture& picture);
Bytes encodeJpeg(const Picture& picture, int quality = 75);  // without alpha

}  // namespace platform
