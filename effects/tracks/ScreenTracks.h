// The tracks that act on the view, and those that only take their time, so that other elements can wait for them.
#pragma once

#include <optional>

#include "effects/keys/FrameKeyElementData.h"
#include "effects/records/ScreenRecords.h"
#include "effects/tracks/ElementTrack.h"
#include "resources/Resource.h"

namespace client {

// Of several the last to begin shakes; after its end the one before goes on.
class CameraEffectElement final : public TrackOf<CAMERA_EFFECT_ELEMENTDATA> {
  using TrackOf::TrackOf;
  bool TryEffectLocation() override;
  void OnDestroy(bool toTargetState) override;
  // From where it has got to.
  void shake() const;

  static inline std::vector<const CameraEffectElement*> s_shaking;
  float m_began = 0;
};

// Base of those that need a resource itself, not an engine object.
class LoadingTrack : public TrackOf<RESOURCE_ELEMENTDATA> {
 public:
  using TrackOf::TrackOf;

 protected:
  // Asks for the record's resource; false when there is no such one.
  bool load();
  // It is there, at once or later: an instance of it in the request's world, until the track ends.
  virtual void OnLoaded(const Value& instance) = 0;
  void OnDestroy(bool toTargetState) override;

 private:
  void instantiate();

  ResourcePtr m_resource;
  OnResourceLoaded m_onLoaded;
  Value m_instance;
};

class SpriteElementTrack final : public LoadingTrack {
  using LoadingTrack::LoadingTrack;
  void OnVisibleChange() override;
  bool TryEffectLocation() override;
  void OnLoaded(const Value& instance) override;
  void OnDestroy(bool toTargetState) override;

  Ref<SceneObject> m_objEffect;
};

// Several of one type in a world share the effect; the first to end takes it away, unless a script has it open.
class PostEffectElementTrack final : public TrackOf<POST_EFFECT_ELEMENTDATA, LoadingTrack> {
  using TrackOf::TrackOf;
  bool TryEffectLocation() override;
  void OnLoaded(const Value& instance) override;
  bool UpdateCustom(float fDTime) override;
  void OnDestroy(bool toTargetState) override;
  void add();
  void SetValue(Vec3 value);

  KeyCurve m_values;
  std::optional<Vec3> m_value;  // the last, for an effect that waits for its texture
  std::string m_texName;
  float m_hasRunTime = 0;
  bool m_isAdded = false;
};

using SlowMotionElementTrack = ElementTrack;
using SceneLightingElementTrack = ElementTrack;
using HeadTitleElementTrack = ElementTrack;
using FootPrintElementTrack = ElementTrack;

}  // namespace client
