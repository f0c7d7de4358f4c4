/*
 * Counts the users of each sound resource, reads and writes the lists of the configuration, and
 * records the microphone. In the file an event names its data by index; ReadLists turns that into
 * a shared pointer, so events on the same data share one count and one resource. Playing a voice
 * is left to the derived classes, which use TakeRecording, IsVoiceForm and onStopPlayVoice.
 */
#include "objects/sound/SoundCollection.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "objects/engine/ObjectBaseInfo.h"
#include "platform/base/log.h"
#include "platform/media/recorder.h"
#include "resources/ResourceSingleton.h"

namespace client {

// --- Data and events

void SoundData::Read(KerrowStream& stream, bool) {
  m_name = stream.ReadString();
  m_resName = stream.ReadString();
  m_resID = stream.ReadInt();
}

void SoundData::Save(KerrowStream& stream, bool) const {
  stream.WriteString(m_name);
  stream.WriteString(m_resName);
  stream.WriteInt(m_resID);
}

void SoundData::AcquireSoundData() {
  // Counted before the checks, so that each call needs its ReleaseSoundData even when no resource
  // could be had.
  ++m_iReferCount;
  if (m_resource) return;
  if (m_resID == 0)
    return LDebug::Error(GlobalConfig::s_UseFMOD ? "错误的声px音资源id -- " : "错误的声音资源id -- ", m_resName);
  m_resource = ResourceSingleton::Inst()->LoadResourceByID(m_resID, {}, 2);
}

void SoundData::ReleaseSoundData() {
  if (--m_iReferCount <= 0 && !GlobalConfig::UseDevelop()) Release();
}

void SoundData::Release() {
  // The destructor comes here too, perhaps when the resource manager is already gone.
  if (m_resource && ResourceSingleton::Inst()) ResourceSingleton::Inst()->UnLoadResource(m_resource);
  m_resource = nullptr;
}

Resource* SoundData::Loaded() const {
  // The end of loading alone isn't enough, as a failed load has ended as well.
  return m_resource && m_resource->IsLoadEnd() && m_resource->IsLoaded() ? m_resource.get() : nullptr;
}

// Having no resource counts as failure, be it that the id is 0 or that nobody has acquired the
// data yet.
bool SoundData::HasFailed() const { return !m_resource || (m_resource->IsLoadEnd() && !m_resource->IsLoaded()); }

bool SoundData::IsMissing() const { return m_resource && m_resource->IsMissing(); }

void SoundEvent::SetToObjectInfo(ObjectBaseInfo& info) const {
  info.m_uResID = m_data->m_resID;
  info.m_strResName = m_data->m_resName;
}

// --- The file

SoundCollection::SoundCollection() = default;
SoundCollection::~SoundCollection() = default;

void SoundCollection::ReadLists(KerrowStream& stream, const std::function<std::shared_ptr<SoundData>()>& newData,
                                const std::function<std::shared_ptr<SoundEvent>()>& newEvent) {
  constexpr uint32_t kSmallestData = 8, kSmallestEvent = 6;
  for (int32_t left = stream.ReadCount(kSmallestData); left > 0; --left)
    m_soundDataList.emplace_back(newData())->Read(stream, false);
  for (int32_t left = stream.ReadCount(kSmallestEvent); left > 0; --left) {
    const std::shared_ptr<SoundEvent> event = newEvent();
    event->Load(stream);
    m_soundEventMap.set(event->name(), event);
  }
  // Checked before the indices are followed, so that a short file is reported as such and not as a
  // wrong index.
  if (stream.Overrun()) throw BadData("the sound configuration is cut short");
  for (const auto& [name, event] : m_soundEventMap) {
    // The cast turns a negative index, such as the initial -1, into a huge one, so one comparison
    // covers both ends.
    if (size_t(event->m_dataIndex) >= m_soundDataList.size())
      throw BadData("the sound " + name + " lies in data that isn't listed");
    event->m_data = m_soundDataList[size_t(event->m_dataIndex)];
  }
}

void SoundCollection::Write(KerrowStream& stream) const {
  // Data before events, in the order in which ReadLists takes them; the events' indices count on
  // the order of the first list.
  stream.WriteInt(int32_t(m_soundDataList.size()));
  for (const auto& data : m_soundDataList) data->Save(stream, false);
  stream.WriteInt(int32_t(m_soundEventMap.size()));
  for (const auto& [name, event] : m_soundEventMap) event->Save(stream);
}

// --- The player's voice

bool SoundCollection::IsVoiceForm(int32_t channels, int32_t frequency) {
  const bool is = (channels == 1 || channels == 2) && frequency >= 1000 && frequency <= 192000;
  if (!is) LDebug::Error("a voice has one or two channels, and 1,000 to 192,000 samples a second");
  return is;
}

void SoundCollection::Update() {
  if (m_recorder) m_recorder->update();
}

void SoundCollection::RecordVoice(int32_t seconds, int32_t channels, int32_t frequency) {
  constexpr int32_t kLongest = 600;
  // An earlier recording is dropped even if the new one is refused, and TakeRecording then returns
  // nothing.
  m_recorder = nullptr;
  if (!IsVoiceForm(channels, frequency)) return;
  if (!Recorder::available()) return logError("There is no microphone; nothing is recorded.");
  seconds = std::clamp(seconds, 0, kLongest);
  m_recorder = std::make_unique<Recorder>(frequency, seconds);
  m_recordChannels = channels;
  // 10 seconds of two channels at 44,100 make 882,000 samples. After the checks above the product
  // is at most 600 * 384,000 = 230,400,000.
  m_recordRoom = size_t(seconds) * size_t(frequency * channels);
}

std::vector<float> SoundCollection::TakeRecording() {
  std::vector<float> all;
  // Moving the recorder out ends the recording: GetVoiceVolume gives 0 from here on, and a second
  // call returns an empty list.
  if (const std::unique_ptr<Recorder> recorder = std::move(m_recorder)) {
    recorder->update();
    // The recorder has one channel, so each sample is repeated: for two channels 16384 becomes
    // 0.5, 0.5. Dividing by 32768 takes -32768 to exactly -1 and keeps 32767 just below 1.
    for (const int16_t sample : recorder->samples()) all.insert(all.end(), size_t(m_recordChannels), sample / 32768.0f);
  }
  return all;
}

float SoundCollection::GetVoiceVolume() const { return m_recorder ? m_recorder->peak(128) * 99 : 0; }

// The callback is taken out before it is called, so stopping again, even from within it, doesn't
// call it twice.
void SoundCollection::StopPlayVoice() { std::exchange(onStopPlayVoice, {})(); }

}  // namespace client
