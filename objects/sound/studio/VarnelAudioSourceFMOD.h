// The studio's components: a source that plays one instance of an event, and the ears.
#pragma once

#include "objects/sound/VarnelAudioSourceBase.h"
#include "platform/media/studio.h"

namespace client {

class VarnelAudioSourceFMOD final : public VarnelAudioSourceBase {
 public:
  void SetSoundEvent(SoundEvent& event, const SoundOption& option, float volume, float volumeOrigin) override;
  // An event that ends by itself plays out; one that loops is stopped.
  void ForgetSoundEvent() override;

  void Play() override;
  void Stop() override;
  void Pause() override { m_instance.setPaused(true); }
  void UnPause() override { m_instance.setPaused(false); }
  bool IsPlaying() const override;
  float time() const override;
  void settime(float seconds) override;
  void SetPitch(float value) override { m_instance.setPitch(value); }
  void SetPriority(int32_t value) override { m_instance.setProperty(studio::Property::ChannelPriority, float(value)); }
  void SetParameter(const std::string& name, float value) { m_instance.setParameterValue(name, value); }
  void UpdatePosition() override;

  void onDestroyed() override { ForgetSoundEvent(); }
  static void describe(ClassOf<VarnelAudioSourceFMOD>& c);

 private:
  studio::EventInstance m_instance;
  bool m_is3D = false, m_isOneshot = true, AllowFadeout = true;
};

// The ears are where its object is, and always look along +z.
class FModAudioListener final : public KerrowBehaviour {
 public:
  int32_t cameraIndex = 0;
  void onEnabled() override { onUpdate(); }
  void onUpdate() override;
  static void describe(ClassOf<FModAudioListener>& c);
};

}  // namespace client
