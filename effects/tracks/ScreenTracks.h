// The tracks that act on the view, and those that only take their time, so that other elements can wait for them.
#pragma once

#include "effects/records/ScreenRecords.h"
#include "effects/tracks/ElementTrack.h"
#include "resources/Resource.h"

namespace client {

class CameraEffectElement final : public TrackOf<CAMERA_EFFECT_ELEMENTDATA> {
  using TrackOf::TrackOf;
  bool TryEffectLocation() override;
  void OnDestroy(bool toTargetState) override;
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
  bool TryEffectLocation() override;
  void OnLoaded(const Value& instance) override;
  void OnDestroy(bool toTargetState) override;

  Ref<SceneObject> m_objEffect;
};

// The client has neither post effects nor sound events, so these two only take their time.
using PostEffectElementTrack = ElementTrack;
using SoundElementTrack = ElementTrack;

using SlowMotionElementTrack = ElementTrack;
using SceneLightingElementTrack = ElementTrack;
using HeadTitleElementTrack = ElementTrack;
using FootPrintElementTrack = ElementTrack;

}  // namespace client
