/*
 * Finds a picture in the atlas by name and hands its rectangles, borders and paddings to the base
 * class for measuring and filling. The name is the lasting state, while mSprite is a cached record
 * that is dropped when atlas or name changes and looked up again on demand. Measuring and filling
 * go through picture(), which leaves an empty name empty, whereas GetAtlasSprite would take the
 * first picture and its name. VrnSprite adds scaling and placing from the info it is given.
 */
#include "ui/sprites/UISprite.h"

#include <glm/common.hpp>

#include "core/Classes.h"
#include "platform/base/rounding.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "ui/base/PlumeHelper.h"
#include "ui/sprites/UIAtlas.h"
#include "ui/sprites/UISpriteData.h"

namespace client {

namespace {

Vec4 paddingOf(const UISpriteData& s) { return Vec4(s.paddingLeft, s.paddingBottom, s.paddingRight, s.paddingTop); }

// The size before the margins were cut off: 30 pixels with paddings of 2 and 4 make 36.
Vec2 sizeWith(const UISpriteData& s, Vec4 padding) {
  return Vec2(s.width, s.height) + Vec2(padding.x + padding.z, padding.y + padding.w);
}

}  // namespace

// --- Atlas and picture

void UISprite::setAtlas(UIAtlas* atlas) {
  if (mAtlas == atlas) return;
  RemoveFromPanel();
  mAtlas = atlas;
  CheckUVFlowAtlas();
  // Run for its side effect: it stores the name of the new atlas's first picture. The record is
  // dropped next and found again by that name.
  if (mSpriteName.empty()) GetAtlasSprite();
  mSprite = nullptr;
  if (!mSpriteName.empty()) UpdateLocationImg();
  MarkAsChanged();
}

void UISprite::setSpriteName(const std::string& name) {
  if (name.empty() && mSpriteName.empty()) return;
  if (name != mSpriteName) {
    mSpriteName = name;
    mSprite = nullptr;
    mChanged = true;
  }
  // Runs for an unchanged name too, so setting it again refreshes the localised texts.
  UpdateLocationImg();
}

void UISprite::SetAtlasSprite(std::shared_ptr<UISpriteData> sprite) {
  mChanged = true;
  // Given none, it falls back to the name of the record held so far, so a later lookup can find
  // that picture again. The name is read before the record is moved from.
  mSpriteName = sprite ? sprite->name : mSprite ? mSprite->name : "";
  mSprite = std::move(sprite);
}

// A failed lookup isn't remembered, so an unknown name is searched for at each call. A successful
// one passes through SetAtlasSprite and so sets mChanged. The result refers to the member itself:
// copy it to hold the record beyond the next change.
const std::shared_ptr<UISpriteData>& UISprite::GetAtlasSprite() {
  if (mSprite || !mAtlas) return mSprite;
  std::shared_ptr<UISpriteData> found;
  if (!mSpriteName.empty())
    found = mAtlas->GetSprite(mSpriteName);
  else if (!mAtlas->spriteList().empty())
    found = mAtlas->spriteList().front();
  if (found) SetAtlasSprite(std::move(found));
  return mSprite;
}

void UISprite::setFillCenter(bool fill) {
  // A centre that is visible in another way, such as tiled, keeps its type when asked to be
  // filled.
  if (fill != fillCenter()) change(centerType, fill ? eAdvancedType::eAT_Sliced : eAdvancedType::eAT_Invisible);
}

void UISprite::CheckUVFlowAtlas() {
  const Material* material = mAtlas ? mAtlas->spriteMaterial() : nullptr;
  isUVScrollWidget = material && material->shader().name().ends_with(" UV EX");
}

// --- What it is drawn with

Material* UISprite::GetMaterial() { return mMat ? mMat.get() : mAtlas ? mAtlas->spriteMaterial() : nullptr; }

Texture* UISprite::GetMainTexture() { return mAtlas ? mAtlas->texture() : nullptr; }

Texture* UISprite::GetAlphaTexture() {
  return PlumeHelper::alphaTextureOf(mAtlas ? mAtlas->spriteMaterial() : nullptr);
}

// --- Size. A sprite whose name was emptied stays empty when it is measured.

const UISpriteData* UISprite::picture() { return mSpriteName.empty() ? nullptr : GetAtlasSprite().get(); }

Vec4 UISprite::GetBorder() {
  const UISpriteData* s = picture();
  return s ? Vec4(s->borderLeft, s->borderBottom, s->borderRight, s->borderTop) : Vec4(0.0f);
}

int32_t UISprite::GetMinWidth() {
  const UISpriteData* s = picture();
  // Paddings of 3 and 4 pixels at pixel size 0.5 make 3.5, rounded to 4. The base ignores them
  // unless the type is sliced or advanced.
  return minLength(0, s ? roundHalfEven(GetPixelSize() * float(s->paddingLeft + s->paddingRight)) : 0);
}

int32_t UISprite::GetMinHeight() {
  const UISpriteData* s = picture();
  return minLength(1, s ? roundHalfEven(GetPixelSize() * float(s->paddingBottom + s->paddingTop)) : 0);
}

Vec4 UISprite::GetDrawingDimensions() {
  const UISpriteData* s = picture();
  if (!s) return paddedDimensions(Vec2(0.0f), Vec4(0.0f), Vec4(0.0f));
  const float pixelSize = GetPixelSize();
  Vec4 padding = paddingOf(*s);
  // Sliced sprites get a scale of 1 in paddedDimensions, so their paddings must become widget
  // units here: 5 pixels at 0.5 give 2.5, rounded to 2. Simple ones stay in pixels, as they are
  // scaled there by widget over picture.
  if (mType != eUISpriteType::eSimple && pixelSize != 1) padding = glm::roundEven(padding * pixelSize);
  return paddedDimensions(sizeWith(*s, padding), padding, GetBorder() * pixelSize);
}

void UISprite::MakePixelPerfect() {
  const UISpriteData* s = picture();
  if (!s) return;
  UIWidget::MakePixelPerfect();
  // Comes after the base call so that the picture's size has the last word.
  takePictureSize(sizeWith(*s, paddingOf(*s)) * GetPixelSize());
}

void UISprite::OnFill(UIGeometry& filled) {
  const Texture* texture = GetMainTexture();
  const UISpriteData* s = picture();
  if (!texture || !s) return;
  // Must precede FillRange, which reads the flag; the atlas's material may have changed since
  // setAtlas.
  CheckUVFlowAtlas();
  FillRange(filled, PlumeMath::ConvertToTexCoords(s->outer(), texture->width(), texture->height()),
            PlumeMath::ConvertToTexCoords(s->inner(), texture->width(), texture->height()));
}

// --- Life

void UISprite::onCreated() {
  UIBasicSprite::onCreated();
  // mAtlas is saved as a plain field, so a loaded sprite needs its flag worked out here rather
  // than by setAtlas.
  CheckUVFlowAtlas();
}

void UISprite::OnInit() {
  // The exchange converts the stored flag once, so that a further init can't hide a centre that
  // was made visible since.
  if (!std::exchange(mFillCenter, true)) centerType = eAdvancedType::eAT_Invisible;
  UIBasicSprite::OnInit();
  UpdateLocationImg();
}

void UISprite::OnUpdate() {
  UIBasicSprite::OnUpdate();
  if (mChanged) mSprite = nullptr;  // the atlas may hold another record by now
}

void UISprite::describe(ClassOf<UISprite>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UISprite").base<UIBasicSprite>();
  c.save("mAtlas", &UISprite::mAtlas).open("nAtlasId", &UISprite::nAtlasId);
  c.save("mSpriteName", &UISprite::mSpriteName).save("mFillCenter", &UISprite::mFillCenter);
  c.open("atlas", &UISprite::atlas, &UISprite::setAtlas);
  c.open("spriteName", &UISprite::spriteName, &UISprite::setSpriteName);
  c.open("fillCenter", &UISprite::fillCenter, &UISprite::setFillCenter);
  FOR_SCRIPTS(setAtlas, GetAtlasSprite, SetAtlasSprite, isValid, CheckUVFlowAtlas);
}

// --- VrnSprite

void VrnSprite::_UseInfo(const VrnAttachFontInfo& info) {
  object().setActive(info.bShow);
  const float toScale = _FontSizeToScale(), size = toScale * info.fFontSize;
  Transform& t = transform();
  // Dividing by the widget's own size makes the result square: with a size of 32, a width of 64
  // scales by 0.5 and a height of 16 by 2.
  t.setLocalScale({size / float(width()), size / float(height()), size});
  t.setLocalPosition({t.localPosition().x, toScale * info.fDis + m_uiscale->m_fRadius, t.localPosition().z});
}

void VrnSprite::describe(ClassOf<VrnSprite>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.VrnSprite").base<UISprite>();
}

}  // namespace client
