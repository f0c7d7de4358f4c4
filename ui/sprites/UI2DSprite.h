// UI2DSprite: a widget that draws one of the engine's own sprites. UI2DSpriteAnimation shows several in turn.
#pragma once

#include "platform/gfx/texture/sprite.h"
#include "ui/sprites/UILoneSprite.h"

namespace client {

class UI2DSprite : public UILoneSprite {
 public:
  Ref<Sprite> nextSprite;  // becomes the sprite at its next update

  Sprite* sprite2D() const { return mSprite.get(); }
  void setSprite2D(Sprite* sprite);

  // The sprite's, else its material's.
  Texture* GetMainTexture() override;
  void SetShader(Shader* shader) override;
  bool GetPremultipliedAlpha() override;
  float GetPixelSize() override { return mPixelSize; }
  Vec4 GetDrawingDimensions() override;
  void MakePixelPerfect() override;
  static void describe(ClassOf<UI2DSprite>& c);

 protected:
  void OnUpdate() override;
  void OnFill(UIGeometry& geometry) override;

 private:
  // Before it was packed, and what was cut off then; zero without a sprite.
  Vec2 fullSize() const;
  Vec4 padding() const;

  Ref<Sprite> mSprite;
  float mPixelSize = 1;
};

// Drives the sprite renderer beside it, or else the UI2DSprite. It plays while it is enabled.
class UI2DSpriteAnimation : public StreamDataBehaviour {
 public:
  std::vector<Ref<Sprite>> frames;
  int32_t frameIndex = 0;
  int32_t framerate = 20;  // below 0 backwards; 0 holds the frame
  bool ignoreTimeScale = true, loop = true;

  bool isPlaying() const { return enabled(); }
  // One that has ended begins anew.
  void Play();
  void Pause() { setEnabled(false); }
  void ResetToBeginning();

  void onStarted() override { Play(); }
  void onUpdate() override;
  static void describe(ClassOf<UI2DSpriteAnimation>& c);

 private:
  double now() const;
  int32_t nextIndex() const { return frameIndex + (framerate > 0 ? 1 : -1); }
  bool hasFrame(int32_t index) const { return size_t(index) < frames.size(); }
  void UpdateSprite();

  double mUpdate = 0;  // when the next frame is due
};

}  // namespace client
