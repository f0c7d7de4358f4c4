/*
 * Turns keys of sprites into quads around an anchor and hands them to the frame's batches. A
 * setter stores its key and calls Fresh, which runs the class's FindSprites; this looks keys up
 * through find and keeps what it gets. A miss sets m_lacksSprites, and the base Update then
 * searches again in the next frame. Bars and flip-books call the base Update first, so that they
 * work on what it has just found.
 */
#include "objects/floating/Image3DElements.h"

#include <algorithm>
#include <cmath>

#include "core/Classes.h"
#include "core/GF.h"
#include "core/config/GlobalConfig.h"
#include "core/math/MathEx.h"

namespace client {

std::optional<Vec2> Image3DElement::anchor() const {
  if (!mScreenPosition) return std::nullopt;
  // Rounds the sum, not its parts: 100.3 and 0.4 give 101, while rounding each first would give
  // 100.
  return glm::round(*mScreenPosition + mLocalPosition);
}

void Image3DPicture::CollectAllData(Image3DBatches& batches) const {
  if (const auto pixel = anchor()) mContainer.CollectAllData(batches, *pixel);
}

void Image3DPicture::Fresh() {
  // Cleared before the search, since find can only set it: a search without a miss ends the
  // retries, and one miss among several keys keeps them going.
  m_lacksSprites = false;
  FindSprites();
}

const AtlasInfo* Image3DPicture::find(int32_t key) {
  const AtlasInfo* sprite = Atlas::GetInst().GetAtlasInfo(key, CombineType());
  if (!sprite) m_lacksSprites = true;
  return sprite;
}

void Image3DPicture::Destroy() {
  mContainer.Clear();
  m_lacksSprites = false;
}

// --- Sprites

void Image3DSprite::setSpriteIndex(int32_t key) {
  mSpriteIndex = key;
  Fresh();
}

void Image3DSprite::FindSprites() {
  if (const AtlasInfo* sprite = find(mSpriteIndex)) FreshStrSprite(*sprite);
}

void Image3DSprite::FreshStrSprite(const AtlasInfo& sprite) { mContainer.mChildren = {Image3D::Of(sprite, {0, 0.5f})}; }

void Image3D9GridSprite::FreshStrSprite(const AtlasInfo& sprite) {
  mSprite = sprite;
  // The frame grows to hold the sprite but doesn't shrink: 100 by 20 with a sprite of 30 by 30
  // becomes 100 by 30.
  m_size = glm::max(m_size, glm::ivec2(sprite.size));
  FreshVerts();
}

void Image3D9GridSprite::resize(int axis, int32_t pixels) {
  if (float(pixels) < (mSprite ? mSprite->size[axis] : 0)) return;
  m_size[axis] = pixels;
  // Without children there is no sprite yet, or it was destroyed. The size is kept for later, and
  // FreshVerts, which needs mSprite, isn't called.
  if (!mContainer.mChildren.empty()) FreshVerts();
}

void Image3D9GridSprite::FreshVerts() {
  // Where the bands begin and end, from the bottom left: on the screen, and as parts of the sprite.
  const Vec2 own = glm::max(mSprite->size, 1.0f), size(m_size);
  const Vec2 low(mSprite->border), high(mSprite->border.z, mSprite->border.w);
  // A sprite 30 wide with borders of 10, stretched to 100, has edges at 0, 10, 90 and 100 and
  // parts at 0, 1/3, 2/3 and 1.
  const Vec2 edges[] = {Vec2(0), low, size - high, size}, parts[] = {Vec2(0), low / own, 1.0f - high / own, Vec2(1)};
  const Vec2 corner(mSprite->uv), extent(mSprite->uv.z, mSprite->uv.w);
  mContainer.Clear();
  for (int column = 0; column < 3; ++column)
    for (int row = 0; row < 3; ++row) {
      const Vec2 from(edges[column].x, edges[row].y), to(edges[column + 1].x, edges[row + 1].y);
      // Rows count from the bottom, but v runs down from the sprite's top, hence the 1 minus: with
      // borders of a third, the bottom row takes v from 2/3 to 1.
      const Vec2 topLeft(parts[column].x, 1 - parts[row + 1].y), bottomRight(parts[column + 1].x, 1 - parts[row].y);
      mContainer.mChildren.push_back({from, to - from, {corner + topLeft * extent, (bottomRight - topLeft) * extent}});
    }
}

// --- Bars

void Image3DProgress::setSpriteIndex(int32_t back) {
  mSpriteIndex = back;
  Fresh();
}

void Image3DProgress::setStrPreSprite(int32_t front) {
  mPreSpriteIndex = front;
  Fresh();
}

void Image3DProgress::FindSprites() {
  // With a key still unset, find isn't called, so no miss is noted and the search isn't repeated
  // each frame.
  if (mSpriteIndex == -1 || mPreSpriteIndex == -1) return;
  if (const AtlasInfo* sprite = find(mSpriteIndex)) mBackSprite = *sprite;
  if (const AtlasInfo* sprite = find(mPreSpriteIndex)) mPreSprite = *sprite;
  // The front must come last, as Update narrows the last child.
  if (mBackSprite && mPreSprite) mContainer.mChildren = {Image3D::Of(*mBackSprite, {}), Image3D::Of(*mPreSprite, {})};
}

void Image3DProgress::SetValue(float fVal, bool isTween, float fTweenTime) {
  fVal = fVal > 0 ? std::min(fVal, 1.0f) : 0;
  // A tween to the target it already has is ignored, so asking again each frame doesn't restart
  // it. Without a tween the value is set at once, which also ends a running one.
  if (isTween && MathConsts::NumberEqual(fVal, mTargetValue)) return;
  // Read before the target and the times change: halfway from 1 to 0.5 the bar shows 0.75, and a
  // new tween goes on from there.
  mStartValue = ShownValue();
  mTargetValue = fVal;
  mStartTime = GF::FrameBegin();
  mTweenTime = isTween ? fTweenTime : 0;
}

float Image3DProgress::ShownValue() const {
  const auto age = float(GF::FrameBegin() - mStartTime);
  // With a tween time of 0 the comparison fails, so nothing is divided by 0.
  return age < mTweenTime ? glm::mix(mStartValue, mTargetValue, age / mTweenTime) : mTargetValue;
}

void Image3DProgress::Update(float dTime) {
  Image3DPicture::Update(dTime);
  // Narrows the quad but leaves its uv, so the sprite is squeezed, not cut: 120 pixels at 0.25
  // become 30.
  if (!mContainer.mChildren.empty()) mContainer.mChildren.back().size.x = mPreSprite->size.x * ShownValue();
}

// --- Flip-books

void Image3DFrameEffect::setClipData(std::span<const int32_t> keys) {
  mKeys.assign(keys.begin(), keys.end());
  mContainer.Clear();
  mFrameIndex = 0;
  for (const int32_t key : mKeys) Atlas::GetInst().Require(key, CombineType());
  m_lacksSprites = true;  // found when it is drawn: its type may follow
}

void Image3DFrameEffect::FindSprites() {
  // Missing sprites leave no gap, so mFrameIndex counts the found ones, not the keys.
  mInfos.clear();
  for (const int32_t key : mKeys)
    if (const AtlasInfo* sprite = find(key)) mInfos.push_back(*sprite);
}

void Image3DFrameEffect::Play() {
  // Goes on from the current frame; a book that ran to its end is already back at its first.
  m_isPlaying = true;
  m_isFinished = false;
}

void Image3DFrameEffect::Update(float dTime) {
  Image3DPicture::Update(dTime);
  if (!m_isPlaying || mInfos.empty() || FPS <= 0) return;
  const float step = 1 / float(FPS);
  // Counts at most one second per call. At 10 FPS, 0.25 seconds turn two frames and leave 0.05 for
  // later.
  if (!m_isFinished) mDelta += std::min(dTime, 1.0f);
  while (step < mDelta) {
    mDelta -= step;
    if (size_t(++mFrameIndex) < mInfos.size()) continue;
    mFrameIndex = 0;
    m_isFinished = !MLoop;
    mDelta = MLoop ? std::fmod(mDelta, step) : 0;  // the rest of a hitch is forgotten
  }
  mContainer.mChildren = {Image3D::Of(mInfos[mFrameIndex], Vec2(0.5f))};
}

void Image3DFrameEffect::Destroy() {
  // Empty keys clear the picture, and the flag set there lets the next Update empty mInfos, too.
  setClipData({});
  m_isPlaying = false;
  m_isFinished = true;
}

// --- For scripts

void Image3DElement::describe(ClassOf<Image3DElement>& c) {
  c.name("Image3DElement");
  FOR_SCRIPTS(SetLocalPosition, Destroy);
}

void Image3DPicture::describe(ClassOf<Image3DPicture>& c) {
  using P = Image3DPicture;
  c.name("Image3DPicture").base<Image3DElement>();
  c.open(
      "CombineType", +[](P& picture) { return picture.CombineType(); },
      +[](P& picture, eCombineType type) {
        // Stored before the search, since find looks under the container's type.
        picture.mContainer.mType = type;
        if (!picture.mContainer.mChildren.empty()) picture.Fresh();  // each type has sprites of its own
      });
}

void Image3DSprite::describe(ClassOf<Image3DSprite>& c) {
  c.name("Image3DSprite").base<Image3DPicture>();
  c.open("SpriteIndex", &Image3DSprite::SpriteIndex, &Image3DSprite::setSpriteIndex);
}

void Image3D9GridSprite::describe(ClassOf<Image3D9GridSprite>& c) {
  using S = Image3D9GridSprite;
  c.name("Image3D9GridSprite").base<Image3DSprite>();
  c.open("Width", &S::Width, &S::setWidth).open("Height", &S::Height, &S::setHeight);
}

void Image3DProgress::describe(ClassOf<Image3DProgress>& c) {
  using P = Image3DProgress;
  c.name("Image3DProgress").base<Image3DPicture>();
  c.open("SpriteIndex", &P::SpriteIndex, &P::setSpriteIndex)
      .open("StrPreSprite", &P::StrPreSprite, &P::setStrPreSprite);
  c.msg("SetPreSpriteScale", +[](P& bar, float share) { bar.SetValue(share); });
  FOR_SCRIPTS(SetValue);
}

void Image3DFrameEffect::describe(ClassOf<Image3DFrameEffect>& c) {
  c.name("Image3DFrameEffect").base<Image3DPicture>();
  c.open("ClipData", &Image3DFrameEffect::keys, &Image3DFrameEffect::setKeys);
  FOR_SCRIPTS(FPS, MLoop, Play, FrameIndex, IsFinished);
}

}  // namespace client
