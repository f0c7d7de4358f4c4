// Drawing for developers: lines, boxes, pictures and words over the finished picture, each for one frame.
// Nothing of it happens until it is switched on.
#pragma once

#include <string_view>

#include "platform/base/math.h"

namespace platform {

class Mesh;
class Texture;

namespace debug {

bool drawing();
void setDrawing(bool on);

// Places are in the world. They show in every camera that draws this layer on the screen, also through walls.
void line(Vec3 from, Vec3 to, const Color& color, int layer = 0);
void box(const Bounds& bounds, const Color& color, int layer = 0);
void box(const Mat4& place, const Color& color, int layer = 0);  // the cube of size 1 around the origin, put there
void wire(const Mesh& mesh, const Mat4& place, const Color& color, int layer = 0);
void icon(Vec3 at, Texture& picture, const Color& tint = Color::white(), int layer = 0);  // 32 pixels wide

// One line below the other, at the top left of the screen.
void print(std::string_view text, const Color& color = Color::white());

}  // namespace debug
}  // namespace platform
