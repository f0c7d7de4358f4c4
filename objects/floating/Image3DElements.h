// What a panel over a figure is made of, beside texts: sprites, frames that stretch, bars and flip-books. Each names
// its sprites by their keys in the Atlas, and is seen once it is on an Image3DPanel and they are in the Atlas.
#pragma once

#include "objects/floating/Image3D.h"

namespace platform {
template <class T>
class ClassOf;
}

namespace client {

class Image3DElement {
 public:
  virtual ~Image3DElement() = default;

  // In pixels from its panel's point.
  void SetLocalPosition(float fX, float fY) { mLocalPosition = {fX, fY}; }
  // For the panel; none while its point can't be seen.
  void SetScreenPosition(std::optional<Vec2> pixel) { mScreenPosition = pixel; }
  virtual void Update(float dTime) {}
  // It is seen no more.
  virtual void Destroy() = 0;
  static void describe(ClassOf<Image3DElement>& c);

 protected:
  // In whole pixels, so that it stays sharp.
  std::optional<Vec2> anchor() const;

 private:
  std::optional<Vec2> mScreenPosition = Vec2(0);
  Vec2 mLocalPosition{};
};

// One that is made of sprites.
class Image3DPicture : public Image3DElement {
 public:
  explicit Image3DPicture(eCombineType eType) { mContainer.mType = eType; }
  eCombineType CombineType() const { return mContainer.mType; }
  void CollectAllData(Image3DBatches& batches) const;
  void Update(float dTime) override {
    if (m_lacksSprites) Fresh();
  }
  void Destroy() override;
  static void describe(ClassOf<Image3DPicture>& c);

 protected:
  // Takes its sprites from the atlas. Until all are there, each frame once more.
  void Fresh();
  virtual void FindSprites() = 0;
  const AtlasInfo* find(int32_t key);
  Image3DContainer mContainer;
  bool m_lacksSprites = false;
};

// The middle of its left edge is at its place.
class Image3DSprite : public Image3DPicture {
 public:
  using Image3DPicture::Image3DPicture;
  int32_t SpriteIndex() const { return mSpriteIndex; }
  // It keeps its picture as long as the atlas lacks the key.
  void setSpriteIndex(int32_t key);
  static void describe(ClassOf<Image3DSprite>& c);

 protected:
  virtual void FreshStrSprite(const AtlasInfo& sprite);

 private:
  void FindSprites() override;
  int32_t mSpriteIndex = 0;
};

// Stretches all but its sprite's borders. Its bottom left corner is at its place.
class Image3D9GridSprite final : public Image3DSprite {
 public:
  using Image3DSprite::Image3DSprite;
  // At least the size of each sprite that it has had; less than the sprite's own is ignored.
  int32_t Width() const { return m_size.x; }
  int32_t Height() const { return m_size.y; }
  void setWidth(int32_t width) { resize(0, width); }
  void setHeight(int32_t height) { resize(1, height); }
  static void describe(ClassOf<Image3D9GridSprite>& c);

 private:
  void FreshStrSprite(const AtlasInfo& sprite) override;
  void resize(int axis, int32_t pixels);
  void FreshVerts();

  std::optional<AtlasInfo> mSprite;
  glm::ivec2 m_size{};
};

// A sprite behind, and one before it that shrinks to the left. Their bottom left corners are at its place.
class Image3DProgress final : public Image3DPicture {
 public:
  using Image3DPicture::Image3DPicture;
  // Nothing is seen until it has both.
  int32_t SpriteIndex() const { return mSpriteIndex; }
  int32_t StrPreSprite() const { return mPreSpriteIndex; }
  void setSpriteIndex(int32_t back);
  void setStrPreSprite(int32_t front);

  // From 0 to 1. A tween begins at what is seen.
  void SetValue(float fVal, bool isTween = false, float fTweenTime = 0);
  float ShownValue() const;
  void Update(float dTime) override;
  static void describe(ClassOf<Image3DProgress>& c);

 private:
  void FindSprites() override;

  int32_t mSpriteIndex = -1, mPreSpriteIndex = -1;
  std::optional<AtlasInfo> mBackSprite, mPreSprite;
  float mStartValue = 1, mTargetValue = 1, mTweenTime = 0;
  double mStartTime = 0;
};

// Sprites in turn, each with its middle at its place. One that has finished shows its first.
class Image3DFrameEffect final : public Image3DPicture {
 public:
  int32_t FPS = 30;
  bool MLoop = true;

  using Image3DPicture::Image3DPicture;
  // Keys that the atlas lacks are left out until it has them, with an error.
  void setClipData(std::span<const int32_t> keys);
  void Play();
  int32_t FrameIndex() const { return mFrameIndex; }
  bool IsFinished() const { return m_isFinished; }

  void Update(float dTime) override;
  void Destroy() override;
  static void describe(ClassOf<Image3DFrameEffect>& c);

 private:
  void FindSprites() override;
  const std::vector<int32_t>& keys() const { return mKeys; }
  void setKeys(const std::vector<int32_t>& keys) { setClipData(std::vector(keys)); }  // they may be its own

  std::vector<AtlasInfo> mInfos;
  std::vector<int32_t> mKeys;
  float mDelta = 0;
  int32_t mFrameIndex = 0;
  bool m_isFinished = false, m_isPlaying = false;
};

}  // namespace client
