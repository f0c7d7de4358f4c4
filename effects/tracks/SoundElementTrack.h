// SoundElementTrack: plays a sound event: everywhere, at a point or on a bone. It is heard only when the player's own
// figure takes part, or the request insists.
#pragma once

#include "effects/records/BindingRecords.h"
#include "effects/tracks/ResourceTracks.h"

namespace client {

class SoundElementTrack final : public TrackOf<SOUND_ELEMENTDATA, ResourceTrack> {
  using TrackOf::TrackOf;
  bool IsDead() const override { return ElementTrack::IsDead() || m_data._sResName.empty(); }
  void OnVisibleChange() override {}
  void OnPrepareStart() override {
    if (m_data._eSoundType == eLinkTargetType::eLink2Obj) AddDependObjectDestory(m_bound);
  }
  bool TryEffectLocation() override;
  void OnObjectCreated() override { _SetVolumeValue(m_volume); }
  void OnUpdateKeyframe(float fCurTime, float fDTime) override {
    if (m_volumes.changes()) _SetVolumeValue(m_volumes.advanceTo(fCurTime).x);
  }
  void OnDestroy(bool toTargetState) override;
  bool playAtPoint();
  bool playOnBone();
  void play2D();
  void _SetVolumeValue(float volume);

  KeyCurve m_volumes;
  float m_volume = 1;
  int32_t _2dSoundHanlde = 0;
};

}  // namespace client
