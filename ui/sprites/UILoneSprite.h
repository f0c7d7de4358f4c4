// UILoneSprite: what the widgets share whose picture lies in no atlas: a shader and borders of their own, and the
// choice to keep the picture's proportions.
#pragma once

#include "ui/sprites/UIBasicSprite.h"

namespace client {

class UILoneSprite : public UIBasicSprite {
 public:
  // Leaves bars free beside or above the picture instead of stretching it.
  bool fixedAspect() const { return mFixedAspect; }
  void setFixedAspect(bool fixed);
  // In pixels of the picture.
  Vec4 GetBorder() override { return mBorder; }
  void SetBorder(Vec4 border) override { change(mBorder, border); }
  // Its material's; else its own, at first the default shader of the interface.
  Shader* GetShader() override;

  static void describe(ClassOf<UILoneSprite>& c);

 protected:
  // Fills with this rectangle of the texture, in pixels from the bottom left.
  void fillWith(UIGeometry& geometry, const Texture& texture, const Rect& pixels);
  // Sets the draw region for a picture of that size.
  void keepAspect(Vec2 pictureSize);

  Ref<Shader> mShader;
  Vec4 mBorder{0.0f};
  bool mFixedAspect = false;
};

}  // namespace client
