// PictureScale: distances that are given in pixels (how far a finger moves before it drags, how large a floating digit
// is) mean those of a picture of 1280 x 720. A display that is drawn finer has several pixels for one of them.
#pragma once

#include <algorithm>

#include "core/Platform.h"
#include "platform/app/screen.h"

namespace client {

inline float pixelsPerUnit() {
  return std::max(1.f, std::min(float(screenWidth()) / 1280, float(screenHeight()) / 720));
}

}  // namespace client
