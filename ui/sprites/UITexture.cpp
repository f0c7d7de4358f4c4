/*
 * Draws a texture, or a part of it, and keeps the panel's draw call in step with changes. Each
 * setter of a texture or shader first offers the change to the draw call, if this widget has one
 * to itself, and otherwise leaves the panel. Then it stores the value and marks the widget as
 * changed. OnFill later turns the texture's size and mRect into geometry.
 */
#include "ui/sprites/UITexture.h"

#include "core/Classes.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/material/shader.h"
#include "platform/gfx/texture/render_texture.h"
#include "platform/registry/registry.h"
#include "ui/base/PlumeHelper.h"
#include "ui/panels/UIDrawCall.h"

namespace client {

namespace {

Vec2 sizeOf(const Texture* texture) { return texture ? Vec2(texture->width(), texture->height()) : Vec2(0.0f); }

}  // namespace

void UITexture::onCreated() {
  UILoneSprite::onCreated();
  if (!mTexture) mTexture = msaveTexture2D;
  if (!mAlphaTexture) mAlphaTexture = msaveAlphaTexture2D;
}

UIDrawCall* UITexture::ownDrawCall() const {
  UIDrawCall* dc = drawCall();
  // A shared draw call can't take the change, as it would alter the other widgets' pictures too. A
  // material of its own also rules this way out.
  return dc && dc->widgetCount == 1 && !dc->isDirty && !mMat ? dc : nullptr;
}

Texture* UITexture::GetMainTexture() { return mTexture ? mTexture.get() : mMat ? mMat->mainTexture() : nullptr; }

Texture* UITexture::GetAlphaTexture() { return mAlphaTexture.get(); }

void UITexture::SetMainTexture(Texture* texture) {
  if (mTexture == texture && (texture || !mTexture.everSet())) return;  // a destroyed one is still drawn, in white
  if (UIDrawCall* dc = ownDrawCall())
    dc->setMainTexture(texture);
  else
    RemoveFromPanel();
  mTexture = texture;
  // onCreated falls back on this one when mTexture is null, so a texture set by hand must clear
  // it.
  msaveTexture2D = nullptr;
  const bool wasPhoto = mShader && mShader == PlumeHelper::DefaultPhotoShader();
  // An ordinary picture that follows a photo goes back to the default shader. A render texture or
  // null keeps the photo shader.
  if (wasPhoto && texture && !as<RenderTexture>(texture)) SetShader(PlumeHelper::DefaultShader());
  MarkAsChanged();
  UpdateLocationImg();
}

void UITexture::SetAlphaTexture(Texture* texture) {
  if (mAlphaTexture == texture) return;
  if (UIDrawCall* dc = ownDrawCall())
    dc->setAlphaTexture(texture);
  else
    RemoveFromPanel();
  mAlphaTexture = texture;
  msaveAlphaTexture2D = nullptr;
  MarkAsChanged();
}

void UITexture::SetTexture(Texture* main, Texture* alpha) {
  SetMainTexture(main);
  SetAlphaTexture(alpha);
}

void UITexture::SetPhotoTexture(Texture* renderTarget) {
  // The texture goes first: if it is no render texture, SetMainTexture may put the default shader
  // in, and the next line must have the last word. A material stays, since SetShader would drop
  // it.
  SetMainTexture(renderTarget);
  if (!mMat) SetShader(PlumeHelper::DefaultPhotoShader());
}

void UITexture::SetMaterial(Material* material) {
  if (mMat == material) return;
  mShader = nullptr;
  UILoneSprite::SetMaterial(material);
}

void UITexture::SetShader(Shader* shader) {
  if (mShader == shader) return;
  // Taking the shader away always goes through the panel, and so does replacing a material,
  // because ownDrawCall still sees mMat here.
  if (UIDrawCall* dc = shader ? ownDrawCall() : nullptr)
    dc->setShader(shader);
  else
    RemoveFromPanel();
  mShader = shader;
  mMat = nullptr;
  MarkAsChanged();
}

bool UITexture::GetPremultipliedAlpha() { return PlumeHelper::isPremultiplied(mMat.get()); }

Vec4 UITexture::GetDrawingDimensions() {
  // With a fixed aspect the borders count as zero.
  return paddedDimensions(sizeOf(GetMainTexture()), Vec4(0.0f), mFixedAspect ? Vec4(0.0f) : mBorder);
}

void UITexture::MakePixelPerfect() {
  UIWidget::MakePixelPerfect();
  takePictureSize(sizeOf(GetMainTexture()));
}

void UITexture::OnInit() {
  UILoneSprite::OnInit();
  UpdateLocationImg();
}

void UITexture::fitAspect() {
  // Both sides are rounded up to even numbers, so 101 by 50 keeps the aspect of 102 by 50.
  if (mFixedAspect) keepAspect(glm::ceil(sizeOf(GetMainTexture()) / 2.0f) * 2.0f);
}

void UITexture::OnUpdate() {
  UILoneSprite::OnUpdate();
  fitAspect();
}

void UITexture::onLate() {
  // What was destroyed under it must not be left as a white field, not even for a frame.
  if (!mTexture && mTexture.everSet()) SetMainTexture(nullptr);
}

void UITexture::OnFill(UIGeometry& filled) {
  const Texture* texture = GetMainTexture();
  if (!texture) return;
  fitAspect();  // the texture may have come after this frame's update
  const Vec2 size = sizeOf(texture);
  // From texture coordinates to pixels: {0.5, 0, 0.5, 1} of a 200 by 100 texture becomes {100, 0,
  // 100, 100}.
  fillWith(filled, *texture, {mRect.x * size.x, mRect.y * size.y, mRect.width * size.x, mRect.height * size.y});
}

void UITexture::describe(ClassOf<UITexture>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UITexture").base<UILoneSprite>();
  c.save("mRect", &UITexture::mRect).save("mTexture", &UITexture::mTexture);
  c.save("mAlphaTexture", &UITexture::mAlphaTexture).open("uvRect", &UITexture::uvRect, &UITexture::setUvRect);
  c.save("msaveTexture2D", &UITexture::msaveTexture2D).save("msaveAlphaTexture2D", &UITexture::msaveAlphaTexture2D);
  c.msg("SetMainTexture", &UITexture::SetMainTexture);
  FOR_SCRIPTS(SetTexture, SetPhotoTexture);
}

void UIPhotoTexture::describe(ClassOf<UIPhotoTexture>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UIPhotoTexture").base<UITexture>();
}

}  // namespace client
