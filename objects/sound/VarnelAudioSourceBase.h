// VarnelAudioSourceBase: the component through which one sound is heard. Each back end has its kind.
#pragma once

#include <map>
#include <string>

#include "components/KerrowBehaviour.h"
#include "platform/base/curve.h"

namespace client {

class SoundEvent;

// How one sound is played; each back end takes what it knows.
struct SoundOption {
  bool bLoop = false, bPlayOnAwake = true, bAllowFadeout = true;
  float fPitch = 1, fSpatialBlend = 0, fStereoPan = 0;
  int32_t iPriority = 128;
  float fMinDistance = 1, fMaxDistance = 500;
  int32_t iRollOffMode = 2;  // 0 by the curve, 1 linear, 2 logarithmic
  Curve cCustomCurve;
  int32_t iIndex = 0;  // of the reverb that gets fReverbLevel
  float fReverbLevel = 0, fReverbZoneMix = 1, fDopplerLevel = 1, fSpread = 0;
  uint32_t uListenerMask = 0;
  bool bBypassEffects = true, bBypassListenerEffects = true, bBypassReverbZones = true;
  std::map<std::string, float> FMODParams;
};

class VarnelAudioSourceBase : public KerrowBehaviour {
 public:
  // Of the active back end's kind.
  static VarnelAudioSourceBase& AddTo(SceneObject& object);

  // What it plays next; the event's data is loaded.
  virtual void SetSoundEvent(SoundEvent& event, const SoundOption& option, float volume, float volumeOrigin) = 0;
  // Its sound is over for good: it is ready for another.
  virtual void ForgetSoundEvent() = 0;

  virtual void Play() = 0;
  virtual void Stop() = 0;
  virtual void Pause() = 0;
  virtual void UnPause() = 0;
  // Once it has ended, it is not playing and its time is 0.
  virtual bool IsPlaying() const = 0;
  virtual float time() const = 0;
  virtual void settime(float seconds) = 0;
  virtual void SetPitch(float value) = 0;
  virtual void SetPriority(int32_t value) = 0;
  virtual void UpdatePosition() {}

  // The studio's events have the volume of their VCA alone.
  virtual float volume() const { return 0; }
  virtual void setvolume(float value) {}
  virtual bool mute() const { return false; }
  virtual void setmute(bool value) {}

  static void describe(ClassOf<VarnelAudioSourceBase>& c);
};

}  // namespace client
