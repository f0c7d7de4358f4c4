/*
 * Covers the widget's drawing area with a grid of cells, one quad for one atlas picture. OnFill
 * takes a cell's name and flip from the two lists by the same index, and skips the cell if the
 * atlas has no such picture. Flips and seam insets come from SpriteFillJob, so they follow the
 * same rules as the other fills.
 */
#include "ui/sprites/SplitSprite.h"

#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "ui/sprites/SpriteFills.h"

namespace client {

void SplitSprite::OnFill(UIGeometry& filled) {
  const Texture* texture = GetMainTexture();
  // The product is taken in 64 bits, so that two large grid sides can't overflow and pass the
  // check.
  if (!texture || gridX < 1 || gridY < 1 || int64_t(allSpriteNames.size()) < int64_t(gridX) * gridY) return;
  const int32_t offset = int32_t(filled.verts.size());
  const Vec4 area = GetDrawingDimensions();
  const Vec2 cell((area.z - area.x) / float(gridX), (area.w - area.y) / float(gridY));
  const Color color = drawingColor();
  const float grey = mGrayState ? GrayAddUVVal : 0, inset = SpriteFillJob::kSeamInset / float(texture->width());

  for (int32_t column = 0; column < gridX; ++column)
    for (int32_t row = 0; row < gridY; ++row) {
      const size_t index = size_t(column + gridX * row);
      const std::shared_ptr<UISpriteData> sprite = atlas()->GetSprite(allSpriteNames[index]);
      if (!sprite) continue;
      const eUISpriteFlip flip = index < allFlipType.size() ? allFlipType[index] : eUISpriteFlip::eNothing;
      const Rect rect = PlumeMath::ConvertToTexCoords(sprite->inner(), texture->width(), texture->height());
      // On a flipped axis the low and high coordinates are exchanged, so the way inwards changes
      // its sign too.
      const Vec2 inwards(SpriteFillJob::flipsX(flip) ? -inset : inset, SpriteFillJob::flipsY(flip) ? -inset : inset);
      // True counts as 1. With gridX 2, column 0 is cut at its right and column 1 at its left.
      const Vec4 isCut(cutPixelLeft || column > 0, cutPixelBottom || row < gridY - 1,
                       cutPixelRight || column < gridX - 1, cutPixelTop || row > 0);
      // Row 0 is at the top while y grows upwards, so rows are counted down from area.w.
      const Vec4 at(area.x + cell.x * float(column), area.w - cell.y * float(row + 1),
                    area.x + cell.x * float(column + 1), area.w - cell.y * float(row));
      filled.AddQuad(at, SpriteFillJob::flipped(rect, flip) + isCut * Vec4(inwards, -inwards) + Vec4(0, grey, 0, grey),
                     color);
    }
  CallOnPostFill(offset, filled);
}

void SplitSprite::describe(ClassOf<SplitSprite>& c) {
  using S = SplitSprite;
  c.name("Varnel.CommonSystem.UICommon.UI.SplitSprite").base<UISprite>();
  c.open("gridX", &S::gridX).open("gridY", &S::gridY);
  c.open("allSpriteNames", &S::allSpriteNames).open("allFlipType", &S::allFlipType);
  c.open("cutPixelLeft", &S::cutPixelLeft).open("cutPixelTop", &S::cutPixelTop);
  c.open("cutPixelRight", &S::cutPixelRight).open("cutPixelBottom", &S::cutPixelBottom);
}

}  // namespace client
