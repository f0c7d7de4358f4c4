/*
 * Plays events from plain clips and handles the player's voice. An event reaches its clip through
 * its loaded resource. One voice exists at a time, on a scene object of its own that _asVoice
 * points into; PlayVoice, and RecordVoice once it may record, end the former one first, and Update
 * ends one that has run out.
 */
#include "objects/sound/clips/CorvaSoundCollection.h"

#include "core/LDebug.h"
#include "core/streams/KerrowStream.h"
#include "platform/media/recorder.h"
#include "platform/object/scene_object.h"
#include "platform/phone/system.h"
#include "platform/registry/registry.h"

namespace client {

void CorvaSoundEvent::Load(KerrowStream& stream) {
  setName(stream.ReadString());
  m_dataIndex = stream.ReadInt();
}

// Must write the same fields in the same order as Load reads them.
void CorvaSoundEvent::Save(KerrowStream& stream) const {
  stream.WriteString(name());
  stream.WriteInt(m_dataIndex);
}

AudioClip* CorvaSoundEvent::audioClip() const {
  // The cast gives null both for data that isn't loaded and for a resource of another kind.
  const auto* resource = dynamic_cast<const CorvaSoundResource*>(m_data->Loaded());
  return resource ? resource->clip() : nullptr;
}

void CorvaSoundResource::SetGameObject(Object* obj) {
  if (!m_audioclip) m_audioclip = as<AudioClip>(obj);
}

CorvaSoundCollection::~CorvaSoundCollection() { forgetVoice(); }

void CorvaSoundCollection::Load(KerrowStream& stream) {
  ReadLists(stream, [] { return std::make_shared<SoundData>(); }, [] { return std::make_shared<CorvaSoundEvent>(); });
}

void CorvaSoundCollection::Initialization(SceneObject& cameraObject) { cameraObject.findOrAdd<AudioListener>(); }

void CorvaSoundCollection::Update() {
  SoundCollection::Update();
  if (_asVoice && !_asVoice->playing()) StopPlayVoice();
}

void CorvaSoundCollection::RecordVoice(int32_t seconds, int32_t, int32_t frequency) {
  const std::string microphone = "android.permission.RECORD_AUDIO";
  if (!hasPermission(microphone)) {
    // The answer isn't awaited: this call records nothing, and the caller has to try again.
    requestPermission(microphone);
    LDebug::Error("没有获取录音px权限，无法语音");
    LDebug::Error("CorvaSoundCollection.RecordVoice: User no authorization");
  } else if (!Recorder::available()) {
    LDebug::Error("没有录px音设备，无法语音");
    LDebug::Error("CorvaSoundCollection.RecordVoice: No microphone devices");
  } else {
    StopPlayVoice();
    SoundCollection::RecordVoice(seconds, 1, frequency);
  }
}

std::vector<float> CorvaSoundCollection::StopRecordVoice() {
  std::vector<float> samples = TakeRecording();
  // Pads with zeros or cuts to the requested length. The exchange resets that length, so a second
  // call returns an empty vector.
  samples.resize(std::exchange(m_recordRoom, 0));
  return samples;
}

int32_t CorvaSoundCollection::PlayVoice(const std::vector<float>& samples, int32_t channels, int32_t frequency,
                                        float volume, OnStopPlayVoice onStop) {
  StopPlayVoice();
  if (!IsVoiceForm(channels, frequency)) return 0;
  onStopPlayVoice = std::move(onStop);
  // Whole frames only: 7 samples in 2 channels make 3 frames, and the last sample is dropped.
  const size_t frames = samples.size() / size_t(channels);
  _asVoice = &SceneObject::make("voice")->add<AudioSource>();
  _asVoice->clip = AudioClip::make("VoiceClip", int(frames), channels, frequency);
  _asVoice->clip->setSamples(std::span(samples).first(frames * size_t(channels)), 0);
  _asVoice->volume = volume;
  _asVoice->play();
  return 0;
}

void CorvaSoundCollection::forgetVoice() {
  if (!_asVoice) return;
  // The clip goes first, as it is reached through the source that the next line destroys.
  destroyNow(_asVoice->clip);
  destroyNow(&_asVoice->object());
}

void CorvaSoundCollection::StopPlayVoice() {
  forgetVoice();
  SoundCollection::StopPlayVoice();
}

}  // namespace client
