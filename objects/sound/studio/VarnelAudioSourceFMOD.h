// The studio's components: a source that plays one event, and the ears.
#pragma once

#include "objects/sound/VarnelAudioSourceBase.h"
#include "platform/media/studio.h"

namespace client {

class VarnelAudioSourceFMOD final : public VarnelAudioSourceBase {
 public:
  void SetSoundEvent(SoundEvent& event, const SoundOption& option, float volume, float volumeOrigin) override;
  // An event that ends by itself plays out; one that loops fades out.
  void ForgetSoundEvent() override;

  void Play() override;
  void Stop() override;
  void Pause() override { now().paused = true; }
  void UnPause() override { now().paused = false; }
  bool IsPlaying() const override { return m_playing && !m_playing->over(); }
  float time() const override { return m_playing ? float(m_playing->time()) : 0; }
  void settime(float seconds) override;
  void SetPitch(float value) override { now().pitch = value; }
  void SetPriority(int32_t value) override { now().priority = value; }
  void SetParameter(const std::string& name, float value) { now().parameters[name] = value; }
  void UpdatePosition() override;

  void onDestroyed() override { ForgetSoundEvent(); }
  static void describe(ClassOf<VarnelAudioSourceFMOD>& c);

 private:
  PlaySettings& now() { return m_playing ? m_playing->settings : m_settings; }

  std::string m_eventPath;  // none: it has nothing to play
  PlaySettings m_settings;  // with which it begins
  bool AllowFadeout = true;
  std::shared_ptr<Playing> m_playing;
};

// The ears are where its object is, and turn with it.
class FModAudioListener final : public KerrowBehaviour {
 public:
  int32_t cameraIndex = 0;
  void onEnabled() override { onUpdate(); }
  void onUpdate() override;
  static void describe(ClassOf<FModAudioListener>& c);
};

}  // namespace client
