/*
 * Takes a sound from waiting for its data through playing and fading to its end. Update drives
 * this: it tries to begin a waiting sound, notices when the source of a started one has run out,
 * and moves the fade on. The 2D kind is handed its source and gives it back in Destroy; the 3D
 * kind finds or adds one on a scene object once that has its place. The event is held from
 * BindSound until Destroy.
 */
#include "objects/sound/EngineSound.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "objects/ObjectSingleton.h"
#include "objects/sound/SoundSingleton.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"

namespace client {

EngineSound::EngineSound(int32_t handle, const SoundRequest& request)
    : LeakTracker("enginesound"),
      Group(request.group),
      m_iHandle(handle),
      m_useID(request.useID),
      m_bCanAutoDestroy(request.autoDestroy),
      m_soundOption{.bLoop = request.loop,
                    .bPlayOnAwake = request.bAutoPlay,
                    .fSpatialBlend = float(request.spatalBlend),
                    .FMODParams = request.FMODParams},
      _PlayEnd(request.onPlayEnd),
      m_fVolumeOrigin(request.fVolumeOrigin) {}

// --- Beginning

void EngineSound::BindSound(std::shared_ptr<SoundEvent> event, int32_t resId) {
  if (!event) return LDebug::Error("不存在该px声音资源 请检查px声音资源名字");
  // Acquired before the old one is released: if both share their data, its count goes from 1 to 2
  // and back, and never touches 0, where the resource would be unloaded.
  event->AcquireEvent();
  if (m_event) m_event->ReleaseEvent();
  m_event = std::move(event);
  m_iResId = resId;
  m_state = State::Waiting;
  PlaySound();
}

void EngineSound::PlaySound() {
  // A sound paused here stays Waiting, and Update tries again after Resume. The source is asked
  // for last because that may add a component to the node.
  if (bPause || !m_event->AudioIsLoaded() || !ReadySource()) return;
  m_cSourceScript->setEnabled(true);
  m_cSourceScript->SetSoundEvent(*m_event, m_soundOption, m_fVolumeScale, m_fVolumeOrigin);
  m_cSourceScript->setmute(m_bMute);
  // Set before the call, as Start does nothing for a sound that is still Waiting.
  m_state = State::Started;
  Start(AutoFadeInValue);
}

void EngineSound::Start(float fadeIn) {
  if (!m_cSourceScript || m_state == State::Waiting) return;
  m_state = State::Started;
  bPause = false;
  m_fadeType = fadeIn > 0 ? Fade::In : Fade::None;
  m_fFade = fadeIn, m_fCurFade = 0;
  // Applied before Play, so that a fade in begins at volume 0 and not with a moment at the old
  // volume.
  applyVolume();
  m_cSourceScript->settime(0);
  m_cSourceScript->Play();
}

// --- While it lives

bool EngineSound::Update(float dTime) {
  if (m_state == State::Waiting) {
    PlaySound();
    if (m_state == State::Started || !m_event->HasFailed()) return true;
    // A loop whose data is missing for now goes on waiting. Any other sound is given up, and is
    // over at once if it may destroy itself.
    return (Loop() && m_event->m_data->IsMissing()) || !GiveUp();  // music is welcome late, too
  }
  // A source that is silent and back at time 0 has run out; silent at another time it hasn't. A
  // started sound that has lost its source is over as well.
  if (m_state == State::Started && !bPause &&
      (!m_cSourceScript || (!m_cSourceScript->IsPlaying() && m_cSourceScript->time() == 0))) {
    if (m_cSourceScript && Loop() && !GlobalConfig::s_UseFMOD) return m_cSourceScript->Play(), true;
    if (m_bCanAutoDestroy) return false;
    // A sound that is kept stays Started and comes by here on each Update; tellEnd empties the
    // callback as it calls it, so the end is told once.
    tellEnd();
  }
  return advanceFade(dTime);
}

bool EngineSound::GiveUp() {
  m_state = State::Stopped;
  // One that destroys itself tells its end in Destroy instead.
  if (!m_bCanAutoDestroy) tellEnd();
  return m_bCanAutoDestroy;
}

bool EngineSound::advanceFade(float dTime) {
  if (m_fadeType == Fade::None || bPause) return true;
  m_fCurFade += dTime;
  if (m_fCurFade >= m_fFade || !m_cSourceScript || !m_cSourceScript->IsPlaying()) {
    // True even if the sound is to go: Stop has already asked SoundSingleton to destroy it, so the
    // caller needn't.
    if (m_fadeType == Fade::Out) return Stop(0, m_bDestroyOnEnd), true;
    m_fadeType = Fade::None;
  }
  applyVolume();
  return true;
}

void EngineSound::applyVolume() {
  // Half a second into a fade of 2 seconds the ratio is 0.25. Fading out at scale 0.8 and origin
  // 0.5, that gives 0.75 * 0.8 * 0.5 = 0.3. Without a fade the length may be 0, so it isn't
  // divided by.
  const float ratio = m_fadeType == Fade::None ? 1 : std::clamp(m_fCurFade / m_fFade, 0.0f, 1.0f);
  if (m_cSourceScript)
    m_cSourceScript->setvolume((m_fadeType == Fade::Out ? 1 - ratio : ratio) * m_fVolumeScale * m_fVolumeOrigin);
}

void EngineSound::setMute(bool mute) {
  m_bMute = mute;
  if (m_cSourceScript) m_cSourceScript->setmute(mute);
}

int32_t EngineSound::SoundTimeLine() const { return m_cSourceScript ? int32_t(m_cSourceScript->time() * 1000) : 0; }

void EngineSound::setSoundTimeLine(int32_t milliseconds) {
  if (m_cSourceScript) m_cSourceScript->settime(float(milliseconds / 1000));
}

void EngineSound::Pause() {
  bPause = true;
  if (m_cSourceScript) m_cSourceScript->Pause();
}

void EngineSound::Resume() {
  bPause = false;
  // For a waiting sound clearing bPause is enough; the next Update begins it.
  if (!m_cSourceScript || m_state == State::Waiting) return;
  m_cSourceScript->UnPause();
  if (m_cSourceScript->time() == 0) m_cSourceScript->Play();
}

// --- Ending

void EngineSound::Stop(float fadeOut, bool destroyAtEnd) {
  // Also while it still fades out, so that Update doesn't take the source's silence for a natural
  // end.
  m_state = State::Stopped;
  m_bDestroyOnEnd = destroyAtEnd;
  // A paused sound stops at once, because advanceFade stands still during a pause and the fade
  // would never end.
  m_fadeType = fadeOut > 0 && !bPause ? Fade::Out : Fade::None;
  m_fFade = fadeOut, m_fCurFade = 0;
  // The source plays on; advanceFade calls Stop again without a fade, and passes on the
  // m_bDestroyOnEnd kept above.
  if (m_fadeType == Fade::Out) return;
  if (m_cSourceScript) m_cSourceScript->Stop();
  applyVolume();
  if (destroyAtEnd) SoundSingleton::Inst()->DestorySound(m_iHandle);
}

void EngineSound::Destroy() {
  m_state = State::Unbound;
  m_fadeType = Fade::None;
  // The counterpart of the AcquireEvent in BindSound. Emptying m_event keeps a second Destroy from
  // releasing it twice.
  if (m_event) std::exchange(m_event, nullptr)->ReleaseEvent();
  tellEnd();
}

// --- Everywhere

EngineSound2D::EngineSound2D(int32_t handle, const SoundRequest& request, VarnelAudioSourceBase& source)
    : EngineSound(handle, request) {
  m_cSourceScript = &source;
}

void EngineSound2D::Destroy() {
  // Let go of before it is given back, as the source may serve another sound from then on.
  if (const Ref<VarnelAudioSourceBase> source = std::exchange(m_cSourceScript, nullptr))
    SoundSingleton::Inst()->ReserverAudioSource(*source);
  EngineSound::Destroy();
}

// --- From a place

SceneObject& EngineSound3D::BindedObject() {
  if (!m_gBindedObject) {
    m_gBindedObject = SceneObject::make(name());
    m_ownsObject = true;
  }
  return *m_gBindedObject;
}

void EngineSound3D::SetOwner(SceneObject& node, uint32_t objectHandle) {
  // To be called before anything asks for BindedObject: m_ownsObject stays set once a node of its
  // own was made, and Destroy would then destroy the given node.
  m_gBindedObject = &node;
  m_objectHandle = objectHandle;
}

Vec3 EngineSound3D::SoundVector() { return BindedObject().transform().position(); }
void EngineSound3D::setSoundVector(Vec3 position) { BindedObject().transform().setPosition(position); }

// One that hangs on something has its place also while that is hidden.
bool EngineSound3D::hasPlace() {
  const SceneObject& node = BindedObject();
  return node.activeInHierarchy() || node.transform().parent();
}

VarnelAudioSourceBase* EngineSound3D::ReadySource() {
  SceneObject& node = BindedObject();
  if (!hasPlace()) return nullptr;
  // Awaited can't be null here, since PlaySound, the only caller, runs while the sound is Waiting.
  if (m_ownsObject) node.setName(Awaited()->name());
  if (!m_cSourceScript) m_cSourceScript = node.get<VarnelAudioSourceBase>();  // its owner's last sound left it
  if (!m_cSourceScript) m_cSourceScript = &VarnelAudioSourceBase::AddTo(node);
  return m_cSourceScript.get();
}

bool EngineSound3D::Update(float dTime) {
  if (m_cSourceScript && hasPlace()) m_cSourceScript->UpdatePosition();  // a figure gets its new model just now
  return EngineSound::Update(dTime);
}

void EngineSound3D::Destroy() {
  // The source stays on the node for a later sound, but must drop the event before the base class
  // releases it.
  if (const Ref<VarnelAudioSourceBase> source = std::exchange(m_cSourceScript, nullptr)) source->ForgetSoundEvent();
  if (m_objectHandle != 0 && ObjectSingleton::Inst())
    ObjectSingleton::Inst()->_DeleteObject(std::exchange(m_objectHandle, 0), false, GlobalConfig::s_UseCache);
  if (m_ownsObject) destroyNow(m_gBindedObject);
  EngineSound::Destroy();
}

}  // namespace client
