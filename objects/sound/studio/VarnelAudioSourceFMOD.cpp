#include "objects/sound/studio/VarnelAudioSourceFMOD.h"

#include "core/LDebug.h"
#include "objects/sound/studio/BankCollection.h"
#include "platform/base/rounding.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

void VarnelAudioSourceFMOD::SetSoundEvent(SoundEvent& event, const SoundOption& option, float, float) {
  ForgetSoundEvent();
  const auto* own = dynamic_cast<const FModEvent*>(&event);
  if (!own) return;
  own->description().is3D(m_is3D);
  own->description().isOneshot(m_isOneshot);
  if (const studio::Result result = own->description().createInstance(m_instance); result != studio::Result::Ok)
    return LDebug::Error("加载事件句px柄时出错: ", std::string(studio::toText(result)));
  for (const auto& [name, value] : option.FMODParams) SetParameter(name, value);
  SetPitch(option.fPitch);
  SetPriority(option.iPriority);
  AllowFadeout = option.bAllowFadeout;
  m_instance.setReverbLevel(option.iIndex, option.fReverbLevel);
  m_instance.setListenerMask(option.uListenerMask);
  m_instance.setProperty(studio::Property::MinimumDistance, option.fMinDistance);
  m_instance.setProperty(studio::Property::MaximumDistance, option.fMaxDistance);
}

void VarnelAudioSourceFMOD::ForgetSoundEvent() {
  if (!m_isOneshot) Stop();
  m_instance.setPaused(false);  // else it would never end
  std::exchange(m_instance, {}).release();
}

void VarnelAudioSourceFMOD::Play() {
  UpdatePosition();
  m_instance.start();
}

void VarnelAudioSourceFMOD::Stop() {
  m_instance.stop(AllowFadeout ? studio::StopMode::AllowFadeout : studio::StopMode::Immediate);
  std::exchange(m_instance, {}).release();
}

bool VarnelAudioSourceFMOD::IsPlaying() const {
  studio::PlaybackState state = studio::PlaybackState::Stopped;
  m_instance.getPlaybackState(state);
  return state != studio::PlaybackState::Stopped;
}

float VarnelAudioSourceFMOD::time() const {
  int milliseconds = 0;
  m_instance.getTimelinePosition(milliseconds);
  return float(milliseconds) / 1000;
}

void VarnelAudioSourceFMOD::settime(float seconds) { m_instance.setTimelinePosition(truncate(seconds * 1000)); }

void VarnelAudioSourceFMOD::UpdatePosition() {
  const Transform& place = transform();
  if (m_is3D) m_instance.set3DAttributes({.position = place.position(), .forward = place.forward(), .up = place.up()});
}

void VarnelAudioSourceFMOD::describe(ClassOf<VarnelAudioSourceFMOD>& c) {
  c.name("Varnel.ObjectSystem.SoundSystem.VarnelAudioSourceFMOD").base<VarnelAudioSourceBase>().foundOnly();
}

void FModAudioListener::onUpdate() {
  BankCollection::FMODStudioSystem().setListenerAttributes(cameraIndex, {.position = transform().position()});
}

void FModAudioListener::describe(ClassOf<FModAudioListener>& c) {
  c.name("Varnel.ObjectSystem.SoundSystem.FModAudioListener").base<KerrowBehaviour>();
  c.open("cameraIndex", &FModAudioListener::cameraIndex);
}

}  // namespace client
