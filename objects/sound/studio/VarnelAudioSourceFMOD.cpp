/*
 * Plays one studio event for its object, and places the mixer's ears. Settings exist twice:
 * m_settings, with which an event begins, and the copy inside the running event; now() picks the
 * one that applies. SetSoundEvent supplies the path that Play needs, and both Stop and
 * ForgetSoundEvent clear it. Positions are copied from the transform, so a moving source needs
 * UpdatePosition to be called.
 */
#include "objects/sound/studio/VarnelAudioSourceFMOD.h"

#include "core/Classes.h"
#include "core/LDebug.h"
#include "objects/sound/SoundSingleton.h"
#include "objects/sound/studio/BankCollection.h"
#include "platform/media/mixer.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

void VarnelAudioSourceFMOD::SetSoundEvent(SoundEvent& event, const SoundOption& option, float, float) {
  // Clears the old path first, so an event of another type leaves it empty and Play does nothing.
  ForgetSoundEvent();
  if (const auto* own = dynamic_cast<const FModEvent*>(&event)) m_eventPath = own->m_eventPath;
  AllowFadeout = option.bAllowFadeout;
  m_settings = {
      .pitch = option.fPitch,
      .priority = option.iPriority,
      .position = SoundSingleton::is2DSoundMgr(object()) ? std::nullopt : std::optional(transform().position()),
      .minDistance = option.fMinDistance,
      .maxDistance = option.fMaxDistance,
      .parameters = option.FMODParams};
}

void VarnelAudioSourceFMOD::ForgetSoundEvent() {
  m_eventPath.clear();
  m_playing = nullptr;
}

void VarnelAudioSourceFMOD::Play() {
  if (m_playing) {  // it begins again
    // Setters change the running copy while an event plays. Taking it back keeps, for example, a
    // pitch set during play when the event begins again.
    m_settings = m_playing->settings;
    m_playing->stop();
  }
  Studio* studio = SoundSingleton::studio();
  if (!studio || m_eventPath.empty()) return;
  // The object may have moved since SetSoundEvent stored its position.
  UpdatePosition();
  m_playing = studio->play(m_eventPath, m_settings);
  if (!m_playing) LDebug::Error("加载事件句px柄时出错: ", m_eventPath);
}

void VarnelAudioSourceFMOD::Stop() {
  // The fade must be asked for before ForgetSoundEvent drops the pointer.
  if (m_playing) AllowFadeout ? m_playing->fadeOut() : m_playing->stop();
  ForgetSoundEvent();
}

void VarnelAudioSourceFMOD::settime(float seconds) {
  if (m_playing) m_playing->setTime(seconds);
}

void VarnelAudioSourceFMOD::UpdatePosition() {
  // With nothing playing, now() is m_settings itself, and the second pass just repeats the first.
  // Settings without a position, as in 2D, stay without one.
  for (PlaySettings* one : {&m_settings, &now()})
    if (one->position) one->position = transform().position();
}

void VarnelAudioSourceFMOD::describe(ClassOf<VarnelAudioSourceFMOD>& c) {
  c.name("Varnel.ObjectSystem.SoundSystem.VarnelAudioSourceFMOD").base<VarnelAudioSourceBase>().foundOnly();
  using Source = VarnelAudioSourceFMOD;
  c.open("time", &Source::time, &Source::settime).open("AllowFadeout", &Source::AllowFadeout);
  // Going through now(), a distance set during play changes the running event, and one set before
  // it changes how the event begins.
  c.open(
      "minDistance", +[](Source& s) { return s.now().minDistance; },
      +[](Source& s, float distance) { s.now().minDistance = distance; });
  c.open(
      "maxDistance", +[](Source& s) { return s.now().maxDistance; },
      +[](Source& s, float distance) { s.now().maxDistance = distance; });
  c.open("bPause", +[](Source& s) { return s.now().paused; });
  FOR_SCRIPTS(SetParameter, UpdatePosition);
}

void FModAudioListener::onUpdate() {
  if (cameraIndex != 0) return;  // there is one pair of ears
  mixer::setListener({transform().position(), transform().forward(), transform().up()});
}

void FModAudioListener::describe(ClassOf<FModAudioListener>& c) {
  c.name("Varnel.ObjectSystem.SoundSystem.FModAudioListener").base<KerrowBehaviour>();
  c.open("cameraIndex", &FModAudioListener::cameraIndex);
}

}  // namespace client
