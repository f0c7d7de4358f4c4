/*
 * Lets a component own one mixer voice and keep it in line with its public fields. play() makes a
 * new voice from the clip; onLate() then copies volume, pitch, loop and place into it, so changed
 * fields need no call. start_ serves as the time only until the first voice exists, and paused_ is
 * set only while there is one. The listener hands its place and axes to the mixer in its own late
 * step.
 */
#include "platform/media/audio_source.h"

#include <utility>

#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform {

void AudioSource::play() {
  if (paused_) return unpause();
  if (!clip || !clip->sound() || !activeAndEnabled()) return;
  started_ = true;
  // Read before emplace() destroys the old voice: a playing source restarts at 0, a silent one
  // begins at the time that was set.
  const float from = playing() ? 0 : time();
  voice_.emplace(clip->sound());
  played_ = clip;
  follow();
  voice_->setTime(from);
  voice_->play();
}

void AudioSource::stop() {
  // A stop while active but before onStarted() counts as the start, so playOnAwake doesn't begin
  // the clip after all.
  started_ |= activeAndEnabled();
  if (voice_) voice_->stop();
  paused_ = false;
  start_ = 0;
}

void AudioSource::pause() {
  if (!playing()) return;
  voice_->pause();
  paused_ = true;
}

void AudioSource::unpause() {
  if (std::exchange(paused_, false)) voice_->play();
}

void AudioSource::setTime(float seconds) {
  start_ = seconds;
  if (voice_) voice_->setTime(seconds);
}

VoiceSettings AudioSource::settings() const {
  // A muted source keeps its voice, so its time runs on and unmuting is heard in the middle of the
  // clip.
  VoiceSettings s{.volume = mute ? 0 : volume,
                  .pan = panStereo,
                  .blend = spatialBlend,
                  .position = transform().position(),
                  .rollOff = rollOffMode,
                  .minDistance = minDistance,
                  .maxDistance = maxDistance,
                  .priority = priority};
  if (rollOffMode == RollOff::Curve) s.curve = customRollOff;
  return s;
}

void AudioSource::follow() {
  voice_->settings = settings();
  voice_->setLoop(loop);
  voice_->setPitch(pitch);
}

void AudioSource::onStarted() {
  if (!std::exchange(started_, true) && playOnAwake) play();
}

void AudioSource::onEnabled() {
  // Until started_ is set this does nothing and leaves the first play to onStarted().
  if (started_ && playOnAwake) play();
}

void AudioSource::onLate() {
  if (!voice_) return;
  // Another clip only ends the old sound; the new one needs its own play().
  if (!clip || clip != played_)
    stop();  // it was taken away
  else
    follow();
}

void AudioSource::describe(ClassOf<AudioSource>& c) {
  c.name("AudioSource").base<Component>();
  c.open("clip", &AudioSource::clip);
  c.open("volume", &AudioSource::volume);
  c.open("mute", &AudioSource::mute);
  c.open("loop", &AudioSource::loop);
  c.open("playOnAwake", &AudioSource::playOnAwake);
  c.open("pitch", &AudioSource::pitch);
  c.open("priority", &AudioSource::priority);
  c.open("panStereo", &AudioSource::panStereo);
  c.open("spatialBlend", &AudioSource::spatialBlend);
  c.open("rolloffMode", &AudioSource::rollOffMode);
  c.open("minDistance", &AudioSource::minDistance);
  c.open("maxDistance", &AudioSource::maxDistance);
  c.open("customRolloff", &AudioSource::customRollOff);
  c.open("bypassEffects", &AudioSource::bypassEffects);
  c.open("bypassListenerEffects", &AudioSource::bypassListenerEffects);
  c.open("bypassReverbZones", &AudioSource::bypassReverbZones);
  c.open("dopplerLevel", &AudioSource::dopplerLevel);
  c.open("spread", &AudioSource::spread);
  c.open("reverbZoneMix", &AudioSource::reverbZoneMix);
  c.open("isPlaying", &AudioSource::playing);
  c.open("time", &AudioSource::time, &AudioSource::setTime);
  c.msg("Play", &AudioSource::play).msg("Stop", &AudioSource::stop);
  c.msg("Pause", &AudioSource::pause).msg("UnPause", &AudioSource::unpause);
}

void AudioListener::onLate() {
  const Transform& ears = transform();
  mixer::setListener({ears.position(), ears.forward(), ears.up()});
}

void AudioListener::describe(ClassOf<AudioListener>& c) { c.name("AudioListener").base<Component>(); }

}  // namespace platform
