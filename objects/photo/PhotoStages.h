// The two kinds of photo stages.
#pragma once

#include "objects/photo/PhotoStageBase.h"

namespace client {

// Draws into a texture, which a widget shows.
class RenderTargetPhotoStage final : public PhotoStageBase {
 public:
  using PhotoStageBase::PhotoStageBase;

  // None unless it is active.
  RenderTexture* Target() const { return m_rTarget.get(); }
  // Takes the texture over, so that the widget goes on showing it.
  void SwitchStage(PhotoStageBase& outgoing) override;

 private:
  void _Active(Camera& camera) override;
  void _Deactive() override;
  void _SetProjection(Camera& camera) override;

  Ref<RenderTexture> m_rTarget;
};

// Draws on the screen, between the world and the interface.
class BackRenderPhotoStage final : public PhotoStageBase {
 public:
  explicit BackRenderPhotoStage(const PhotoStageRow& row) : PhotoStageBase(row) { SetLayer(8); }

  // Lower ones are in front.
  void SetLayer(int32_t layer);
  // Of its middle; the screen is -1 to 1.
  void SetStagePosition(float x, float y);

 private:
  void _Active(Camera& camera) override;
  void _SetProjection(Camera& camera) override;
  void _OnPlaced(DisplayObjectVx& display, Vec3 position) override;

  Vec2 m_vStageScreenPos;
  int32_t m_uLayer = 0;
};

}  // namespace client
