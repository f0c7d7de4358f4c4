// EngineSound: one sound from its request to its end. SoundSingleton makes, updates and destroys them.
//
//   bound, waiting for its data -> playing, perhaps fading -> ended or stopped -> destroyed
#pragma once

#include <memory>

#include "objects/sound/SoundParam.h"
#include "objects/sound/VarnelAudioSourceBase.h"

namespace client {

class EngineSound : public LeakTracker {
 public:
  EngineSound(int32_t handle, const SoundRequest& request);

  int32_t Handle() const { return m_iHandle; }
  int32_t exr() const { return m_iResId; }
  bool Loop() const { return m_soundOption.bLoop; }
  eSoundGroup Group;
  float AutoFadeInValue = 0;  // seconds
  virtual bool Is3D() const { return false; }

  // It begins as soon as the event's data is there.
  void BindSound(std::shared_ptr<SoundEvent> event, int32_t resId);
  // From its beginning again.
  void Start(float fadeIn);
  void Stop(float fadeOut, bool destroyAtEnd);
  void Pause();
  void Resume();
  bool _bPause() const { return !m_cSourceScript || !m_cSourceScript->IsPlaying(); }  // nothing is heard of it
  // What it waits for; none once it has begun.
  SoundEvent* Awaited() const { return m_state == State::Waiting ? m_event.get() : nullptr; }
  // It won't begin any more. True when it is to be destroyed now.
  [[nodiscard]] bool GiveUp();
  // False when it is over and is to be destroyed.
  virtual bool Update(float dTime);
  // Tells its end, unless that was told.
  void Destroy() override;

  // It is as loud as their product.
  float VolumeOrigin() const { return m_fVolumeOrigin; }
  void setVolumeOrigin(float volume) { m_fVolumeOrigin = volume, applyVolume(); }
  float VolumeScale() const { return m_fVolumeScale; }
  void setVolumeScale(float scale) { m_fVolumeScale = scale, applyVolume(); }
  bool Mute() const { return !m_cSourceScript || m_cSourceScript->mute(); }
  void setMute(bool mute);
  // Milliseconds; it can be set to whole seconds only.
  int32_t SoundTimeLine() const;
  void setSoundTimeLine(int32_t milliseconds);

 protected:
  // Once its data is there: the source that it plays through; none while it has to wait longer.
  virtual VarnelAudioSourceBase* ReadySource() = 0;
  Ref<VarnelAudioSourceBase> m_cSourceScript;

 private:
  enum class State { Unbound, Waiting, Started, Stopped };
  enum class Fade { None, In, Out };

  void PlaySound();
  bool advanceFade(float dTime);
  void applyVolume();
  void tellEnd() { std::exchange(_PlayEnd, {})(m_iHandle, m_useID); }

  const int32_t m_iHandle, m_useID;
  const bool m_bCanAutoDestroy;
  int32_t m_iResId = 0;
  SoundOption m_soundOption;
  OnEngineSoundPlayEnd _PlayEnd;
  std::shared_ptr<SoundEvent> m_event;

  State m_state = State::Unbound;
  bool bPause = false, m_bMute = false, m_bDestroyOnEnd = false;
  float m_fVolumeOrigin, m_fVolumeScale = 1;
  Fade m_fadeType = Fade::None;
  float m_fFade = 0, m_fCurFade = 0;  // seconds: its length, and how far it is
};

// Heard the same everywhere, through one of the manager's sources.
class EngineSound2D final : public EngineSound {
 public:
  EngineSound2D(int32_t handle, const SoundRequest& request, VarnelAudioSourceBase& source);
  void Destroy() override;

 private:
  VarnelAudioSourceBase* ReadySource() override { return m_cSourceScript.get(); }
};

// Heard from a scene object. It begins only while that is active, so that nothing is heard before it has its place.
class EngineSound3D final : public EngineSound {
 public:
  using EngineSound::EngineSound;
  bool Is3D() const override { return true; }

  // Its own until it is given another's, and then it tells the engine object of that handle to go when it ends.
  SceneObject& BindedObject();
  void SetOwner(SceneObject& node, uint32_t objectHandle);
  void ForgetOwner() { m_objectHandle = 0; }
  Vec3 SoundVector();
  void setSoundVector(Vec3 position);

  bool Update(float dTime) override;
  void Destroy() override;

 private:
  VarnelAudioSourceBase* ReadySource() override;
  bool hasPlace();

  Ref<SceneObject> m_gBindedObject;
  bool m_ownsObject = false;
  uint32_t m_objectHandle = 0;
};

}  // namespace client
