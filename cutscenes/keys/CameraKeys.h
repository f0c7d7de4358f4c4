// The keys of the camera. Those before a clip lead to the clip's first frame; the clip plays; and from its last frame
// the camera goes on to the next keys, or to the next clip.
#pragma once

#include "cutscenes/keys/TransformKeys.h"
#include "resources/Resource.h"

namespace platform {
class Animation;
class AnimationState;
}  // namespace platform

namespace client {

struct CamPosKeyCallBack final : PosKeyCallBack {
  using PosKeyCallBack::PosKeyCallBack;
  void KeyEnter(const CutSceneKeyBase& key) override;
  void Interpolate(float fTime, float coe) override;
};

struct CamRotKeyCallBack final : RotKeyCallBack {
  using RotKeyCallBack::RotKeyCallBack;
  void KeyEnter(const CutSceneKeyBase& key) override;
  void Interpolate(float fTime, float coe) override;
};

class CamAnimClipKeyCallBack final : public TransformKeyCallBack {
 public:
  using TransformKeyCallBack::TransformKeyCallBack;
  void KeyEnter(const CutSceneKeyBase& key) override;
  void Interpolate(float fTime, float coe) override;
  // Leaves nothing of the clip on the camera.
  void OnKeyEnd() override;
  void OnKeyPause() override { setPaused(true); }
  void OnKeyResume() override { setPaused(false); }
  // Seconds into the clip that plays.
  void SetAnimPos(float targetTime);

 private:
  void hangOnBase();
  void SetCameraAnimClip();
  void OnResLoaded(const ResourcePtr& res);
  void setPaused(bool paused);
  void leaveClip(float fTime);

  const CutSceneCamAnimClipKey* _curClip = nullptr;
  bool bAnimClipEnd = false, isAnimClipPaused = false;
  // eLazy goes on as the clip before it did.
  eCutSceneTransitionMode m_posOut = eCutSceneTransitionMode::eImmediately, m_rotOut = m_posOut;

  ResourcePtr m_res;
  Ref<Animation> mAnimation;
  std::shared_ptr<AnimationState> m_playing;
  Ref<SceneObject> mCameraBase;  // moves the clip to where the cut plays
  Ref<Transform> mOldCamParent;
};

}  // namespace client
