// VarnelAudioSource: plays a clip through an audio source of its own, which it adds to its object.
#pragma once

#include "objects/sound/VarnelAudioSourceBase.h"
#include "platform/media/audio_source.h"

namespace client {

// Forwards playback calls to one audio source, which audio() makes when it is first needed, so
// callers never check whether it exists. The settings live in that source alone, and nothing is
// cached here. SetSoundEvent fills the source, and Play then starts it.
class VarnelAudioSource final : public VarnelAudioSourceBase {
 public:
  void SetSoundEvent(SoundEvent& event, const SoundOption& option, float volume, float volumeOrigin) override;
  void ForgetSoundEvent() override;

  void Play() override { audio().play(); }
  void Stop() override { audio().stop(); }
  void Pause() override { audio().pause(); }
  void UnPause() override { audio().unpause(); }
  // Even this query adds the source if there is none yet.
  bool IsPlaying() const override { return audio().playing(); }
  float time() const override { return audio().time(); }
  void settime(float seconds) override { audio().setTime(seconds); }
  void SetPitch(float value) override { audio().pitch = value; }
  void SetPriority(int32_t value) override { audio().priority = value; }
  float volume() const override { return audio().volume; }
  // Replaces the whole product that SetSoundEvent computed; volumeOrigin isn't applied again.
  void setvolume(float value) override { audio().volume = value; }
  bool mute() const override { return audio().mute; }
  void setmute(bool value) override { audio().mute = value; }

  void onEnabled() override { audio().setEnabled(true); }
  void onDisabled() override;
  static void describe(ClassOf<VarnelAudioSource>& c);

 private:
  AudioSource& audio() const;
  // Null until audio() is first called.
  mutable Ref<AudioSource> _audio;
};

}  // namespace client
