// AudioSource plays a clip from its object's place. AudioListener is the ears: one of them, usually beside the camera.
#pragma once

#include <optional>

#include "platform/media/audio_clip.h"
#include "platform/media/mixer.h"
#include "platform/object/component.h"

namespace platform {

class AudioSource final : public Component {
 public:
  Ref<AudioClip> clip;  // play() takes it
  float volume = 1;
  bool mute = false;
  bool loop = false;
  bool playOnAwake = true;  // begins by itself whenever it is enabled
  float pitch = 1;
  int priority = 128;   // 0 is heard before all others, 256 after them
  float panStereo = 0;  // -1 left, 1 right
  // 0: the same everywhere; 1: from its place, quieter with the distance.
  float spatialBlend = 0;
  RollOff rollOffMode = RollOff::Logarithmic;
  float minDistance = 1, maxDistance = 500;
  Curve customRollOff;  // for RollOff::Curve
  // Stored without effect.
  bool bypassEffects = false, bypassListenerEffects = false, bypassReverbZones = false;
  float dopplerLevel = 1, spread = 0, reverbZoneMix = 1;

  void play();  // from the beginning, or on from where it was paused
  void stop();
  void pause();
  void unpause();
  // After its natural end a clip is not playing and its time is 0.
  bool playing() const { return voice_ && voice_->playing(); }
  float time() const { return voice_ ? float(voice_->time()) : start_; }
  void setTime(float seconds);

  // How everything sounds that comes from here; a movie's sound does, too.
  VoiceSettings settings() const;

  void onStarted() override;
  void onEnabled() override;
  void onLate() override;
  void onDisabled() override { stop(); }
  static void describe(ClassOf<AudioSource>& c);

 private:
  void follow();
  std::optional<Voice> voice_;
  Ref<AudioClip> played_;  // what the voice plays
  float start_ = 0;        // a time that was set before there was a voice
  bool started_ = false, paused_ = false;
};

class AudioListener final : public Component {
 public:
  void onLate() override;
  static void describe(ClassOf<AudioListener>& c);
};

}  // namespace platform
