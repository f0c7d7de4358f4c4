// What the rest of the platform needs of the graphics: pictures and texts drawn straight to the screen before and after
// all cameras, textures from pixels, and the finished frame. Everything counts from the bottom left, y up, in pixels.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/app/screen.h"
#include "platform/base/image.h"
#include "platform/base/math.h"
#include "platform/object/object.h"

namespace platform {

class Texture;

namespace overlay {

// Drawn in the order of the calls, over everything else of this frame.
void quad(const Rect& at, const Color& tint, Texture* texture = nullptr, const Rect& uv = {0, 0, 1, 1});
// Any four corners, in the order around; a triangle gives its last one twice.
struct Corner {
  Vec2 at, uv;
  Color32 color;
};
void quad(const Corner (&corners)[4], Texture* texture = nullptr);
// Only what lies inside is drawn until the matching popClip().
void pushClip(const Rect& area);
void popClip();

struct TextStyle {
  float size = 24;
  Color color = Color::white();
  int alignX = 0, alignY = 0;  // -1 left/bottom, 0 centre, 1 right/top
  bool wrap = true;
};
// Lays the text out in the rectangle: "\n", <color=#rrggbb>...</color>, wrapping; Chinese included.
void text(const Rect& in, std::string_view utf8, const TextStyle& style);
Vec2 textSize(std::string_view utf8, const TextStyle& style, float maxWidth = 0);

}  // namespace overlay

// At the end of a frame: the picture that is shown.
Picture readScreen();

}  // namespace platform
