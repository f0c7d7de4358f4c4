// UISprite: a widget that draws one picture of an atlas.
//
//   sprite.setAtlas(common);
//   sprite.setSpriteName("button");
//   sprite.setSpriteType(eUISpriteType::eSliced);
//
// Without an atlas, or with a name that it doesn't have, nothing is drawn.
#pragma once

#include <memory>
#include <string>

#include "ui/sprites/UIAtlas.h"
#include "ui/sprites/UIBasicSprite.h"

namespace client {

class UISprite : public UIBasicSprite {
 public:
  int32_t nAtlasId = -1;

  UIAtlas* atlas() const { return mAtlas.get(); }
  // A sprite without a name takes the first picture.
  void setAtlas(UIAtlas* atlas);
  const std::string& spriteName() const { return mSpriteName; }
  void setSpriteName(const std::string& name);
  // The atlas's own record of its picture, or none.
  const std::shared_ptr<UISpriteData>& GetAtlasSprite();
  void SetAtlasSprite(std::shared_ptr<UISpriteData> sprite);
  bool isValid() { return GetAtlasSprite() != nullptr; }

  bool fillCenter() const { return centerType != eAdvancedType::eAT_Invisible; }
  void setFillCenter(bool fill);
  // Notes whether the atlas's shader lets light flow over its pictures.
  void CheckUVFlowAtlas();

  Material* GetMaterial() override;
  void SetMaterial(Material*) override {}
  Texture* GetMainTexture() override;
  Texture* GetAlphaTexture() override;
  bool GetPremultipliedAlpha() override { return mAtlas && mAtlas->premultipliedAlpha(); }
  float GetPixelSize() override { return mAtlas ? mAtlas->pixelSize() : 1; }
  Vec4 GetBorder() override;
  int32_t GetMinWidth() override;
  int32_t GetMinHeight() override;
  Vec4 GetDrawingDimensions() override;
  void MakePixelPerfect() override;

  void onCreated() override;
  static void describe(ClassOf<UISprite>& c);

 protected:
  void OnInit() override;
  void OnUpdate() override;
  void OnFill(UIGeometry& geometry) override;

 private:
  const UISpriteData* picture();

  Ref<UIAtlas> mAtlas;
  std::string mSpriteName;
  std::shared_ptr<UISpriteData> mSprite;  // none until it is looked up
  bool mFillCenter = true;                // as views of old stored the type of the centre
};

// A sprite above an object of the world, whose size follows the camera: see UIScale.
class VrnSprite : public UISprite {
 public:
  VrnSprite() { m_uiscale = std::make_unique<UIScale>(); }
  static void describe(ClassOf<VrnSprite>& c);

 protected:
  void _UseInfo(const VrnAttachFontInfo& info) override;
};

}  // namespace client
