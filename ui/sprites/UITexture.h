// UITexture: a widget that draws a texture, or a rectangle of it: backdrops, downloaded pictures, what a camera filmed.
//
//   portrait.SetMainTexture(picture);
//   portrait.setFixedAspect(true);
#pragma once

#include "ui/sprites/UILoneSprite.h"

namespace client {

class UITexture : public UILoneSprite {
 public:
  // Its own, else its material's. Without one nothing is drawn.
  Texture* GetMainTexture() override;
  void SetMainTexture(Texture* texture) override;
  Texture* GetAlphaTexture() override;
  void SetAlphaTexture(Texture* texture) override;
  void SetTexture(Texture* main, Texture* alpha);
  // Shows the target of a photo stage.
  void SetPhotoTexture(Texture* renderTarget);
  // A material and a shader of its own exclude each other.
  void SetMaterial(Material* material) override;
  void SetShader(Shader* shader) override;
  bool GetPremultipliedAlpha() override;

  // What is drawn of the texture, in texture coordinates.
  Rect uvRect() const { return mRect; }
  void setUvRect(const Rect& rect) { change(mRect, rect); }

  Vec4 GetDrawingDimensions() override;
  void MakePixelPerfect() override;
  void onCreated() override;
  void onLate() override;
  static void describe(ClassOf<UITexture>& c);

 protected:
  void OnInit() override;
  void OnUpdate() override;
  void OnFill(UIGeometry& geometry) override;

 private:
  // The draw call that draws nothing but this widget, and can take another texture or shader without a rebuild.
  UIDrawCall* ownDrawCall() const;
  void fitAspect();

  Rect mRect{0, 0, 1, 1};
  Ref<Texture> mTexture, mAlphaTexture;
  // A view may store its textures under these names too; they count where it gives no other.
  Ref<Texture> msaveTexture2D, msaveAlphaTexture2D;
};

// The class by which scripts find the texture widget that is to show a photo stage.
class UIPhotoTexture : public UITexture {
 public:
  static void describe(ClassOf<UIPhotoTexture>& c);
};

}  // namespace client
