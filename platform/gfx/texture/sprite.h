// Sprite: a piece of a texture with its pivot and border.
#pragma once

#include "platform/gfx/texture/texture.h"

namespace platform {

class Sprite final : public Object {
 public:
  // Rectangles in pixels of the texture, from the bottom left.
  static Sprite* make(Texture* texture, const Rect& rect, Vec2 pivot = Vec2(0.5f, 0.5f), float pixelsPerUnit = 100,
                      Vec4 border = Vec4(0.0f));

  Ref<Texture> texture;
  Rect rect;               // as it was before packing
  Rect textureRect;        // what is left of it in the texture
  Vec2 textureRectOffset;  // where that lies inside `rect`
  Vec2 pivot{0.5f, 0.5f};  // share of the size
  float pixelsPerUnit = 100;
  Vec4 border;  // left, bottom, right, top in pixels

  static void describe(ClassOf<Sprite>& c);
};

}  // namespace platform
