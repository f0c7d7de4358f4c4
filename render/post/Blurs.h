// The post effects that blur.
#pragma once

#include "render/post/PostEffectsBase.h"

namespace client {

// All of the image alike.
class GaussianBlur final : public PostEffectsBase {
 public:
  int32_t Times = 1;

  GaussianBlur() : PostEffectsBase({"varnel/imageeffect/dof_gaussian"}) {}
  static void describe(ClassOf<GaussianBlur>& c);

 private:
  void Filter(RenderTexture& source, RenderTexture* destination) override;
};

// What is nearer or farther than one distance.
class DepthOfField final : public PostEffectsBase {
 public:
  float offset = 0.5f;  // how strongly
  float depth = 0;      // the distance that is sharp

  DepthOfField() : PostEffectsBase({"varnel/imageeffect/dof_gaussian", "varnel/imageeffect/dof_lerp"}) {}
  // 0 at the camera's near plane, 1 at the far one.
  float Linear01FromFocalDepth(float distance) const;
  static void describe(ClassOf<DepthOfField>& c);

 private:
  bool NeedsDepth() const override { return true; }
  void Filter(RenderTexture& source, RenderTexture* destination) override;
};

// Along the ways that pixels would take if the camera moved.
class MotionBlur final : public PostEffectsBase {
 public:
  Vec4 UvCenter{0.5f, 0.5f, 1, 1}, UvDir{0.5f, 0.5f, 0, 0}, SampleNum{7, 8, 0, 0}, VelocityScale{50, 50, 50, 50};
  Ref<Texture> BaseTexture;

  MotionBlur()
      : PostEffectsBase({"varnel/imageeffect/camera_velocity", "varnel/imageeffect/motion_blur_by_velocity"}) {}
  static void describe(ClassOf<MotionBlur>& c);

 private:
  void Filter(RenderTexture& source, RenderTexture* destination) override;
};

// In streaks away from the middle.
class MotionBlurPlus final : public PostEffectsBase {
 public:
  float density = 1, range = 2;

  MotionBlurPlus() : PostEffectsBase({"varnel/imageeffect/motion_blur"}) {}
  static void describe(ClassOf<MotionBlurPlus>& c);

 private:
  void Filter(RenderTexture& source, RenderTexture* destination) override;
};

}  // namespace client
