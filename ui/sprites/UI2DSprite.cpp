/*
 * Draws an engine sprite as a widget and plays lists of them. The animation picks a frame in its
 * own update and leaves it in nextSprite; the widget's OnUpdate takes it from there through
 * setSprite2D, which renews the panel membership if the texture differs. Sizes are worked out from
 * the sprite before packing, and the cut margins become padding. If the object has a
 * SpriteRenderer, the animation writes to that instead.
 */
#include "ui/sprites/UI2DSprite.h"

#include <cmath>
#include <glm/common.hpp>

#include "core/Classes.h"
#include "platform/gfx/material/shader.h"
#include "platform/gfx/sprite/sprite_renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "ui/base/PlumeHelper.h"

namespace client {

void UI2DSprite::setSprite2D(Sprite* sprite) {
  if (mSprite == sprite) return;
  // The frames of an animation mostly lie on one texture, and need no other draw call.
  if (!mSprite || !sprite || mSprite->texture != sprite->texture) RemoveFromPanel();
  mSprite = sprite;
  // A frame still waiting would otherwise replace this sprite at the next update.
  nextSprite = nullptr;
  MarkAsChanged();
  CreatePanel();
}

Texture* UI2DSprite::GetMainTexture() { return mSprite ? mSprite->texture.get() : UILoneSprite::GetMainTexture(); }

void UI2DSprite::SetShader(Shader* shader) {
  if (mShader == shader) return;
  RemoveFromPanel();
  mShader = shader;
  MarkAsChanged();
}

bool UI2DSprite::GetPremultipliedAlpha() { return PlumeHelper::isPremultiplied(GetShader()); }

Vec2 UI2DSprite::fullSize() const { return mSprite ? Vec2(mSprite->rect.width, mSprite->rect.height) : Vec2(0.0f); }

Vec4 UI2DSprite::padding() const {
  if (!mSprite) return Vec4(0.0f);
  // Left and bottom are the offset, right and top are what remains. A sprite of 64 by 64 packed as
  // 50 by 40 at offset (6, 10) has the padding (6, 10, 8, 14).
  const Vec2 offset = mSprite->textureRectOffset, packed(mSprite->textureRect.width, mSprite->textureRect.height);
  return glm::roundEven(Vec4(offset, fullSize() - packed - offset));
}

Vec4 UI2DSprite::GetDrawingDimensions() {
  return paddedDimensions(glm::roundEven(fullSize()), padding(), mFixedAspect ? Vec4(0.0f) : mBorder * mPixelSize);
}

void UI2DSprite::MakePixelPerfect() {
  UIWidget::MakePixelPerfect();
  if (mSprite) takePictureSize(fullSize() * mPixelSize);
}

void UI2DSprite::OnUpdate() {
  // Comes before the base's update, so that it already works with the new sprite. The exchange
  // empties nextSprite, and a frame is taken once.
  if (Sprite* next = std::exchange(nextSprite, nullptr).get()) setSprite2D(next);
  UILoneSprite::OnUpdate();
  if (!mFixedAspect || !GetMainTexture()) return;
  const Vec4 cut = padding();
  keepAspect(glm::roundEven(fullSize()) + Vec2(cut.x + cut.z, cut.y + cut.w));
}

void UI2DSprite::OnFill(UIGeometry& filled) {
  if (const Texture* texture = GetMainTexture())
    fillWith(filled, *texture,
             mSprite ? mSprite->textureRect : Rect{0, 0, float(texture->width()), float(texture->height())});
}

void UI2DSprite::describe(ClassOf<UI2DSprite>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UI2DSprite").base<UILoneSprite>();
  c.save("mSprite", &UI2DSprite::mSprite).save("mPixelSize", &UI2DSprite::mPixelSize);
  c.open("nextSprite", &UI2DSprite::nextSprite).open("sprite2D", &UI2DSprite::sprite2D, &UI2DSprite::setSprite2D);
  c.open("pixelSize", +[](UI2DSprite& sprite) { return sprite.GetPixelSize(); });
}

// --- UI2DSpriteAnimation

double UI2DSpriteAnimation::now() const { return ignoreTimeScale ? unscaledTime() : gameTime(); }

void UI2DSpriteAnimation::Play() {
  if (frames.empty()) return;
  // Has to be found out before setEnabled, as it asks whether the animation is disabled. With 4
  // frames, frame 3 and a positive framerate, the next index 4 has no frame, so it has ended; one
  // paused at frame 1 goes on from there.
  const bool hasEnded = !enabled() && !loop && !hasFrame(nextIndex());
  setEnabled(true);
  if (hasEnded)
    ResetToBeginning();
  else
    UpdateSprite();
}

void UI2DSpriteAnimation::ResetToBeginning() {
  frameIndex = framerate < 0 ? int32_t(frames.size()) - 1 : 0;
  UpdateSprite();
}

void UI2DSpriteAnimation::onUpdate() {
  if (frames.empty()) return setEnabled(false);
  // Stands before the check for the end, so the last frame is shown for its full time too.
  if (framerate == 0 || now() <= mUpdate) return;
  if (!loop && !hasFrame(nextIndex())) return setEnabled(false);
  // When looping, the next index may be -1 or frames.size(), both outside the list.
  frameIndex = PlumeMath::RepeatIndex(nextIndex(), int32_t(frames.size()));
  UpdateSprite();
}

void UI2DSpriteAnimation::UpdateSprite() {
  SpriteRenderer* renderer = object().get<SpriteRenderer>();
  UI2DSprite* widget = object().get<UI2DSprite>();
  if (!renderer && !widget) return setEnabled(false);
  // Counted from now and not from the last due time: after a slow update no frames are skipped,
  // the animation just takes longer. A framerate of 20 or -20 gives 0.05 seconds.
  if (framerate != 0) mUpdate = now() + std::abs(1.0 / framerate);
  // frameIndex is open to change from outside, so it may lie beyond the list; the old picture then
  // stays.
  if (hasFrame(frameIndex)) (renderer ? renderer->sprite : widget->nextSprite) = frames[size_t(frameIndex)];
}

void UI2DSpriteAnimation::describe(ClassOf<UI2DSpriteAnimation>& c) {
  using A = UI2DSpriteAnimation;
  c.name("Varnel.CommonSystem.UICommon.UI.UI2DSpriteAnimation").base<StreamDataBehaviour>();
  c.open("frames", &A::frames).open("frameIndex", &A::frameIndex).open("framerate", &A::framerate);
  openField<&A::framerate>(c, "framesPerSecond", &A::framerate);
  c.open("ignoreTimeScale", &A::ignoreTimeScale).open("loop", &A::loop).open("isPlaying", &A::isPlaying);
  c.msg("Play", &A::Play).msg("Pause", &A::Pause).msg("ResetToBeginning", &A::ResetToBeginning);
  c.msg("UpdateSprite", &A::UpdateSprite);
}

}  // namespace client
