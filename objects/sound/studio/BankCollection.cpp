/*
 * Loads sound banks from the collection's stream or as resources, hands them to the studio, and
 * plays recorded voice through one of its buses. An event refers to its sound by path, so it
 * counts as loaded only once the studio knows that path, which needs its bank to have been added.
 * One voice plays at a time, and a new one stops the one before.
 */
#include "objects/sound/studio/BankCollection.h"

#include "core/LDebug.h"
#include "core/streams/KerrowStream.h"
#include "objects/sound/SoundSingleton.h"
#include "objects/sound/studio/VarnelAudioSourceFMOD.h"
#include "platform/base/text.h"
#include "platform/media/sound.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

// --- Banks

void BankData::Read(KerrowStream& stream, bool readData) {
  SoundData::Read(stream, readData);
  // Without data the bank's bytes aren't in the stream, and no bank is made.
  if (!readData) return;
  // The copy gives m_data bytes of its own, independent of the stream's buffer.
  m_data = stream.ReadView(uint32_t(stream.ReadCount(1))).copy();
  _CreateBank();
}

void BankData::Save(KerrowStream& stream, bool saveData) const {
  SoundData::Save(stream, saveData);
  if (!saveData) return;
  stream.WriteInt(int32_t(m_data.size()));
  stream.Write(m_data);
}

// A damaged bank is logged here and the error goes no further, so loading continues with the next
// item. Without a studio the bank is kept but not added.
void BankData::_CreateBank() try {
  m_bank = std::make_shared<const Bank>(m_data);
  if (Studio* studio = SoundSingleton::studio()) studio->add(m_bank);
} catch (const Error& e) {
  LDebug::Error("加载Bank" + m_name + "失败 内容", e.what());
}

bool FModSoundResource::_LoadByCustom() {
  if (!GetStream() || GetStream()->Length() == 0) return false;
  const auto failed = [this](const char* step, const char* why) {
    LDebug::Error(step + GetResInfo()->name() + "失败，res=", why);
    return false;
  };
  try {
    const auto bank = std::make_shared<const Bank>(ByteView(GetStream()->GetBuffer()).copy());
    if (!bank->unpack()) return failed("加载FMOD资源loadSampleData ", "a sound is damaged");
    // Set only after both steps succeed, so a failed load leaves no half-read bank for OnLoaded to
    // add.
    m_bank = bank;
    return true;
  } catch (const Error& e) {
    return failed("加载FMOD资源loadBankMemory ", e.what());
  }
}

void FModSoundResource::OnLoaded(int32_t nUseData) {
  // Loaded means that there is both a bank and a studio. The studio is touched here and not in
  // _LoadByCustom, which may run on a worker. The flag is set before the base's part, so
  // IsLoaded() is already right when that runs.
  m_bLoaded = m_bank && SoundSingleton::studio();
  if (m_bLoaded) SoundSingleton::studio()->add(m_bank);
  Resource::OnLoaded(nUseData);
}

void FModSoundResource::_DestoryRes() {
  m_bank = nullptr;
  m_bLoaded = false;
}

// --- Events

void FModEvent::Load(KerrowStream& stream) {
  setName(toLower(stream.ReadString()));
  m_eventPath = stream.ReadString();
  m_dataIndex = stream.ReadInt();
}

void FModEvent::Save(KerrowStream& stream) const {
  stream.WriteString(name());
  stream.WriteString(m_eventPath);
  stream.WriteInt(m_dataIndex);
}

bool FModEvent::LoadEventDescription() {
  const bool there = SoundSingleton::studio() && SoundSingleton::studio()->has(m_eventPath);
  // m_bMissing holds the last answer, so an event that is asked for three times while missing logs
  // one error. Once the path is found the flag clears, and HasFailed() no longer reports it.
  if (!there && !m_bMissing)
    LDebug::Error("加载事px件描述时出错: not found event path:" + m_eventPath + " bank资源id:", m_data->m_resID);
  m_bMissing = !there;
  return there;
}

void FModEvent::PreloadSoundData() {
  // The exchange returns the old flag, so repeated calls acquire once, and UnpreloadSoundData
  // releases once. The destructor calls the latter, which keeps the two balanced.
  if (!std::exchange(m_bPreloaded, true)) AcquireEvent();
}

void FModEvent::UnpreloadSoundData() {
  if (std::exchange(m_bPreloaded, false)) ReleaseEvent();
}

// --- The collection

void BankCollection::Load(KerrowStream& stream) {
  // The order must match Write: both master banks, then the lists.
  m_master.Read(stream, true);
  m_master_string.Read(stream, true);
  ReadLists(stream, [] { return std::make_shared<BankData>(); }, [] { return std::make_shared<FModEvent>(); });
}

void BankCollection::Write(KerrowStream& stream) const {
  m_master.Save(stream, true);
  m_master_string.Save(stream, true);
  SoundCollection::Write(stream);
}

void BankCollection::Initialization(SceneObject& cameraObject) { cameraObject.findOrAdd<FModAudioListener>(); }

BankCollection::~BankCollection() {
  if (_chVoice) _chVoice->stop();
}

void BankCollection::Update() {
  SoundCollection::Update();
  // A voice that ends by itself takes the same path as one stopped by hand, so the base's part
  // runs for both.
  if (_chVoice && _chVoice->over()) StopPlayVoice();
}

std::vector<float> BankCollection::StopRecordVoice() {
  constexpr size_t kBlock = 320;
  std::vector<float> samples = TakeRecording();
  // Rounds up to whole blocks: 321 samples become 640, while 640 and 0 stay as they are.
  samples.resize((samples.size() + kBlock - 1) / kBlock * kBlock);
  return samples;
}

int32_t BankCollection::PlayVoice(const std::vector<float>& samples, int32_t channels, int32_t frequency, float volume,
                                  OnStopPlayVoice onStop) {
  // Comes first, while onStopPlayVoice still holds the earlier voice's callback, which is replaced
  // below. The earlier voice therefore stops even when this call then returns 0.
  StopPlayVoice();
  Volume* record = SoundSingleton::studio() ? SoundSingleton::studio()->volume("bus:/Record") : nullptr;
  if (!record) LDebug::Error("加载px失败 错误内容:", "no bank has bus:/Record Studio::System::getBus");
  if (!record || !IsVoiceForm(channels, frequency)) return 0;
  record->set(volume);
  // Drops an incomplete last frame: of 7 samples in 2 channels, 6 are kept.
  std::vector<int16_t> whole(samples.size() - samples.size() % size_t(channels));
  toSamples(std::span(samples).first(whole.size()), whole.data());
  _chVoice = SoundSingleton::studio()->play(Sound::fromSamples(std::move(whole), channels, frequency), *record);
  onStopPlayVoice = std::move(onStop);
  return 1;
}

void BankCollection::StopPlayVoice() {
  // The field is emptied before the base's part runs, so that part finds no voice here.
  if (_chVoice) std::exchange(_chVoice, nullptr)->stop();
  SoundCollection::StopPlayVoice();
}

}  // namespace client
