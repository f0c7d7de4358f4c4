/*
 * Cuts sprites out of textures as checked rectangles, and names their fields for the class
 * registry.
 */
#include "platform/gfx/texture/sprite.h"

#include "platform/registry/registry.h"

namespace platform {

Sprite* Sprite::make(Texture* texture, const Rect& rect, Vec2 pivot, float pixelsPerUnit, Vec4 border) {
  constexpr float rounding = 0.01f;
  // Rounding may push an edge out by 0.01 pixel: in a texture 64 wide, an xMax of 64.005 passes
  // and 64.02 throws. Without a texture there is no upper bound to check.
  const bool inside = rect.x >= -rounding && rect.y >= -rounding && rect.width >= 0 && rect.height >= 0 &&
                      (!texture || (rect.xMax() <= float(texture->width()) + rounding &&
                                    rect.yMax() <= float(texture->height()) + rounding));
  if (!inside) throw OutOfRange("A sprite reaches beyond its texture");
  Sprite* sprite = create<Sprite>();
  sprite->texture = texture;
  sprite->rect = sprite->textureRect = rect;
  sprite->pivot = pivot;
  // Zero, a negative number and NaN all fail this test and become 100.
  sprite->pixelsPerUnit = pixelsPerUnit > 0 ? pixelsPerUnit : 100;
  sprite->border = border;
  return sprite;
}

void Sprite::describe(ClassOf<Sprite>& c) {
  c.name("Sprite").base<Object>();
  c.open("texture", &Sprite::texture);
  c.open("rect", &Sprite::rect);
  c.open("textureRect", &Sprite::textureRect);
  c.open("textureRectOffset", &Sprite::textureRectOffset);
  c.open("pivot", &Sprite::pivot);
  c.open("pixelsPerUnit", &Sprite::pixelsPerUnit);
  c.open("border", &Sprite::border);
}

}  // namespace platform
