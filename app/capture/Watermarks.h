// Watermarks: signs that are stamped into screenshots, and the cutting of pictures. Places and sizes come from scripts;
// nothing is ever read or written outside a picture.
#pragma once

#include <optional>
#include <vector>

#include "core/Platform.h"
#include "platform/base/image.h"
#include "platform/base/math.h"

namespace platform {
class Texture2D;
}

namespace client {

struct Watermark {
  enum Anchor : int32_t { TopLeft = 1, BottomLeft, TopRight, BottomRight };

  int32_t rgbId, alphaId;  // find ids of UIResFacade; of both pictures the upper left part is taken
  int32_t width, height;
  int32_t x, y;  // from the edges that meet at the anchor
  int32_t anchor;

  // False, and the picture stays, when it doesn't lie inside all three pictures or has no such anchor.
  bool stamp(Picture& into, const Texture2D& colours, const Texture2D& alphas) const;
};

// None: the whole screen as it is. With a list, even an empty one, the picture is cut to the safe area.
using Watermarks = std::optional<std::vector<Watermark>>;

// That block, from the lower left; an empty picture when it doesn't lie inside.
Picture CutPicture(const Picture& from, int32_t x, int32_t y, int32_t width, int32_t height);

// The screen's picture cut and stamped; a watermark that can't be stamped is logged and left out.
Picture Watermarked(Picture screen, const Rect& safeArea, const Watermarks& marks);

}  // namespace client
