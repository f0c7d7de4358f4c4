/*
 * Copies a sound event's clip and its options onto an audio source component, and lets go of the
 * clip again. The source is made on first use and then reused for the events that follow. Setting
 * an event only prepares the source; playing starts with a separate call to Play.
 */
#include "objects/sound/clips/VarnelAudioSource.h"

#include "core/Classes.h"
#include "objects/sound/clips/CorvaSoundCollection.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

AudioSource& VarnelAudioSource::audio() const {
  // The field is mutable, so const getters such as volume() can also make the source on demand.
  if (!_audio) _audio = &object().add<AudioSource>();
  return *_audio;
}

void VarnelAudioSource::SetSoundEvent(SoundEvent& event, const SoundOption& option, float volume, float volumeOrigin) {
  AudioSource& a = audio();
  const auto* own = dynamic_cast<const CorvaSoundEvent*>(&event);
  // An event of another type gives a null clip, so the clip of the event before it can't stay
  // behind.
  a.clip = own ? own->audioClip() : nullptr;
  // A volume of 0.5 with an origin of 0.8 plays at 0.4.
  a.volume = volume * volumeOrigin;
  a.pitch = option.fPitch;
  a.priority = option.iPriority;
  a.loop = option.bLoop;
  a.playOnAwake = option.bPlayOnAwake;
  a.panStereo = option.fStereoPan;
  a.spatialBlend = option.fSpatialBlend;
  a.bypassEffects = option.bBypassEffects;
  a.bypassListenerEffects = option.bBypassListenerEffects;
  a.bypassReverbZones = option.bBypassReverbZones;
  a.reverbZoneMix = option.fReverbZoneMix;
  a.dopplerLevel = option.fDopplerLevel;
  a.spread = option.fSpread;
  a.maxDistance = option.fMaxDistance;
  // A mode outside 0 to 2 ends here, and the source keeps the roll-off it had.
  if (option.iRollOffMode < 0 || option.iRollOffMode > 2) return;
  a.rollOffMode = RollOff(option.iRollOffMode);
  if (a.rollOffMode == RollOff::Curve)
    a.customRollOff = option.cCustomCurve;
  else
    a.minDistance = option.fMinDistance;
}

void VarnelAudioSource::ForgetSoundEvent() {
  // Tests the field rather than calling audio(), which would add a source just to stop it.
  if (!_audio) return;
  _audio->stop();
  _audio->clip = nullptr;
}

void VarnelAudioSource::onDisabled() {
  // This clears the clip too, so after onEnabled a new SetSoundEvent must come before Play.
  ForgetSoundEvent();
  if (_audio) _audio->setEnabled(false);
}

void VarnelAudioSource::describe(ClassOf<VarnelAudioSource>& c) {
  c.name("Varnel.ObjectSystem.SoundSystem.VarnelAudioSource").base<VarnelAudioSourceBase>().foundOnly();
  c.alias("Varnel.ObjectSystem.SoundSystem.VarnelAudioSourceCorva");
  using S = VarnelAudioSource;
  c.open("time", &S::time, &S::settime).open("volume", &S::volume, &S::setvolume).open("mute", &S::mute, &S::setmute);
}

}  // namespace client
