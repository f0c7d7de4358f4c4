/*
 * Serves sprites that draw straight from a texture: it turns pixel rectangles into texture
 * coordinates for FillRange, picks the shader, and keeps proportions through the draw region.
 */
#include "ui/sprites/UILoneSprite.h"

#include "platform/gfx/material/material.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "ui/base/PlumeHelper.h"

namespace client {

void UILoneSprite::setFixedAspect(bool fixed) {
  if (std::exchange(mFixedAspect, fixed) == fixed) return;
  // Opens the whole area again, so that bars set by keepAspect don't outlive the choice.
  setDrawRegion({0, 0, 1, 1});
  MarkAsChanged();
}

Shader* UILoneSprite::GetShader() {
  if (mMat) return &mMat->shader();
  // The default is stored in mShader, a saved field, and so becomes the sprite's own.
  if (!mShader) mShader = PlumeHelper::DefaultShader();
  return mShader.get();
}

void UILoneSprite::fillWith(UIGeometry& filled, const Texture& texture, const Rect& pixels) {
  const float w = float(texture.width()), h = float(texture.height());
  // An empty texture draws nothing, which also avoids dividing by 0.
  if (w == 0 || h == 0) return;
  const Vec4 b = mBorder;
  FillRange(
      filled, {pixels.x / w, pixels.y / h, pixels.width / w, pixels.height / h},
      {(pixels.x + b.x) / w, (pixels.y + b.y) / h, (pixels.width - b.x - b.z) / w, (pixels.height - b.y - b.w) / h});
}

void UILoneSprite::keepAspect(Vec2 pictureSize) {
  if (pictureSize.x <= 0 || pictureSize.y <= 0 || mWidth <= 0 || mHeight <= 0) return;
  const Vec2 stretch = Vec2(mWidth, mHeight) / pictureSize;
  // A 100 by 100 picture in a 200 by 100 widget stretches by 2 and 1; the bars are 0.25 and 0, so
  // it fills 0.25 to 0.75 across.
  const Vec2 bar = (1.0f - std::min(stretch.x, stretch.y) / stretch) / 2.0f;
  setDrawRegion({bar, 1.0f - bar});
}

void UILoneSprite::describe(ClassOf<UILoneSprite>& c) {
  c.name("Varnel.CommonSystem.UICommon.Internal.UILoneSprite").base<UIBasicSprite>();
  c.save("mShader", &UILoneSprite::mShader).save("mBorder", &UILoneSprite::mBorder);
  c.save("mFixedAspect", &UILoneSprite::mFixedAspect);
  c.open("fixedAspect", &UILoneSprite::fixedAspect, &UILoneSprite::setFixedAspect);
  c.open("premultipliedAlpha", +[](UILoneSprite& sprite) { return sprite.GetPremultipliedAlpha(); });
}

}  // namespace client
