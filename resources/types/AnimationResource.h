// AnimationResource: one clip of one figure. Its row tells which animation it is and how long it lasts, so that this is
// known before it has loaded.
#pragma once

#include "components/animation/AnimationClipData.h"
#include "resources/Resource.h"

namespace platform {
class AnimationClip;
}

namespace client {

class AnimationResource final : public Resource {
 public:
  explicit AnimationResource(ResInfoPtr resinfo);

  int32_t GetAnimationIndex() const { return m_nIndex; }
  // Seconds: of the animation, which for one that repeats is as good as for ever, and of the clip alone. 0 for a
  // resource that is no animation.
  static constexpr float kForEver = 10000000;
  static float GetAnimationLife(int32_t uResID);
  static float GetAnimationClipLife(int32_t uResID);

  bool IsLoadBytes() const override;
  bool IsSupportParallel() const override { return IsLoadBytes(); }
  void LoadCustomByParallel() override { LoadCustom(); }
  void OnLoaded(int32_t nUseData) override;
  bool IsLoaded() const override { return m_cAnimationClip != nullptr; }
  // All share the clip.
  Value InstantiateGameObjectAndCombine(int32_t layer) override { return InstantiateGameObject(layer); }

 protected:
  bool _LoadByCustom() override;
  void SetGameObject(Object* obj) override;
  void _DestoryRes() override;
  Value InstantiateGameObject(int32_t layer) override;

 private:
  const int32_t m_nIndex;
  Ref<AnimationClip> m_cAnimationClip;
  std::unique_ptr<AnimationClipData> m_cAnimationClipData;  // until it becomes a clip
};

}  // namespace client
