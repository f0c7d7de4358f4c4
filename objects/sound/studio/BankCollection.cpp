#include "objects/sound/studio/BankCollection.h"

#include <algorithm>
#include <ctime>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "objects/sound/studio/VarnelAudioSourceFMOD.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/media/output.h"
#include "platform/media/sound.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

using studio::Result;

namespace {

std::string nameOf(Result result) { return std::string(studio::toText(result)); }

// For the log of a player whose voice isn't heard: the microphones, up to the one that is used.
void GetRecordSoundDriverInfo() {
  const std::vector<Microphone::Device> devices = Microphone::devices();
  const std::string count = std::to_string(devices.size());
  logInfo("++++++++++++++++++++Driver num:" + count + ", connect num:" + count);
  for (size_t i = 0; i < devices.size(); ++i) {
    logInfo("++++++++++++++++++++Driver name:" + devices[i].name + ", index:" + std::to_string(i));
    if (devices[i].isDefault) return;
  }
  logInfo("Cannot found appropriate sound driver id, use 0");
}

bool _CheckInitResult(Result result, const char* cause) {
  if (result != Result::Ok) LDebug::Error("加载px失败 错误内容:" + nameOf(result) + " ", cause);
  return result == Result::Ok;
}

}  // namespace

// --- The studio

Result BankCollection::_SetupFMODSetting(int output) {
  using G = GlobalConfig;
  constexpr int s_maxChannel = 256;
  constexpr uint32_t kDeferredCallbacks = 8, kLiveUpdate = 1;
  const bool liveUpdate = G::s_FMODLiveUpdateEnable && G::UseDevelop();  // players get no open port
  _CheckInitResult(studio::System::create(studioSystem), "FMOD.Studio.System.create");
  _CheckInitResult(studioSystem.getLowLevelSystem(lowlevelSystem), "FMOD.Studio.System.getLowLevelSystem");
  _CheckInitResult(lowlevelSystem.setOutput(output), "FMOD.System.setOutput");
  _CheckInitResult(lowlevelSystem.setSoftwareChannels(std::min(G::s_FMODRealChannel, s_maxChannel)),
                   "FMOD.System.setSoftwareChannels");
  _CheckInitResult(lowlevelSystem.setSoftwareFormat(G::s_FMODSampleRate, G::s_FMODSpeakerMode, 0),
                   "FMOD.System.setSoftwareFormat");
  _CheckInitResult(
      lowlevelSystem.setAdvancedSettings(uint32_t(std::time(nullptr)), liveUpdate ? G::s_FMODLiveUpdatePort : 0),
      "FMOD.System.setAdvancedSettings");
  return studioSystem.initialize(G::s_FMODVirtualChannel, kDeferredCallbacks | (liveUpdate ? kLiveUpdate : 0));
}

void BankCollection::InitializeFMOD() {
  constexpr int kNoSound = 2;
  if (const Result result = _SetupFMODSetting(GlobalConfig::s_FMODOutputMode); result != Result::Ok) {
    LDebug::Error("FMOD Studio: Studio::System::initialize returned " + nameOf(result),
                  ", defaulting to no-sound mode.");
    _CheckInitResult(_SetupFMODSetting(kNoSound), "Studio::System::initialize");
  }
  studioSystem.setNumListeners(1);
  GetRecordSoundDriverInfo();
  s_initializated = true;
}

void BankCollection::UninitializeFMOD() {
  s_initializated = false;
  if (!studioSystem.valid()) return;
  if (const Result result = studioSystem.release(); result != Result::Ok)
    LDebug::Error("释放FMOD系统px错误", nameOf(result));
  else
    LDebug::Log("释放FMOD系统px成功", nameOf(result), {}, 1);
}

// --- Banks

void BankData::Read(KerrowStream& stream, bool readData) {
  SoundData::Read(stream, readData);
  if (!readData) return;
  m_data = stream.ReadView(uint32_t(stream.ReadCount(1))).copy();
  _CreateBank();
}

void BankData::Save(KerrowStream& stream, bool saveData) const {
  SoundData::Save(stream, saveData);
  if (!saveData) return;
  stream.WriteInt(int32_t(m_data.size()));
  stream.Write(m_data);
}

void BankData::_CreateBank() {
  if (!BankCollection::initializated() || m_bank.valid()) return;
  if (const Result result = BankCollection::FMODStudioSystem().loadBankMemory(m_data, m_bank); result != Result::Ok)
    LDebug::Error("加载Bank" + m_name + "失败 内容", nameOf(result));
}

bool FModSoundResource::_LoadByCustom() {
  if (!BankCollection::initializated() || !GetStream() || GetStream()->Length() == 0) return false;
  const auto good = [this](Result result, const char* step) {
    if (result != Result::Ok) LDebug::Error(step + GetResInfo()->name() + "失败，res=", nameOf(result));
    return result == Result::Ok;
  };
  Bytes file = ByteView(GetStream()->GetBuffer()).copy();
  return m_bUnpacked = good(BankCollection::FMODStudioSystem().loadBankMemory(std::move(file), m_bank),
                            "加载FMOD资源loadBankMemory ") &&
                       good(m_bank.loadSampleData(), "加载FMOD资源loadSampleData ");
}

void FModSoundResource::OnLoaded(int32_t nUseData) {
  m_bLoaded = m_bUnpacked;
  Resource::OnLoaded(nUseData);
}

void FModSoundResource::_DestoryRes() {
  m_bank.unload();
  m_bLoaded = m_bUnpacked = false;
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
  if (m_description.valid()) return true;
  const Result result = BankCollection::FMODStudioSystem().getEvent(m_eventPath, m_description);
  if (result != Result::Ok && !m_bMissing)
    LDebug::Error("加载事px件描述时出错: " + nameOf(result) + " event path:" + m_eventPath + " bank资源id:",
                  m_data->m_resID);
  m_bMissing = result != Result::Ok;
  return !m_bMissing;
}

void FModEvent::PreloadSoundData() {
  if (m_bPreloaded || m_data->Loaded()) return;
  m_bPreloaded = true;
  AcquireEvent();
}

void FModEvent::UnpreloadSoundData() {
  if (std::exchange(m_bPreloaded, false)) ReleaseEvent();
}

// --- The collection

void BankCollection::Load(KerrowStream& stream) {
  m_master.Read(stream, true);
  m_master_string.Read(stream, true);
  ReadLists(stream, [] { return std::make_shared<BankData>(); }, [] { return std::make_shared<FModEvent>(); });
}

void BankCollection::Save(KerrowStream& stream) const {
  m_master.Save(stream, true);
  m_master_string.Save(stream, true);
  SoundCollection::Save(stream);
}

void BankCollection::Initialization(SceneObject& cameraObject) { cameraObject.findOrAdd<FModAudioListener>(); }

void BankCollection::Update() {
  SoundCollection::Update();
  if (m_bVoicePlays && !_chVoice.isPlaying()) StopPlayVoice();
  studioSystem.update();
}

std::vector<float> BankCollection::StopRecordVoice() {
  constexpr size_t kBlock = 320;
  std::vector<float> samples = TakeRecording();
  samples.resize((samples.size() + kBlock - 1) / kBlock * kBlock);
  return samples;
}

int32_t BankCollection::PlayVoice(const std::vector<float>& samples, int32_t channels, int32_t frequency, float volume,
                                  OnStopPlayVoice onStop) {
  StopPlayVoice();
  studio::Bus bus;
  studio::ChannelGroup group;
  if (!IsVoiceForm(channels, frequency) ||
      !_CheckInitResult(studioSystem.getBus("bus:/Record", bus), "Studio::System::getBus") ||
      !_CheckInitResult(bus.getChannelGroup(group), "FMOD.System.createChannelGroup"))
    return 0;
  group.setVolume(volume);
  std::vector<int16_t> whole(samples.size() - samples.size() % size_t(channels));
  toSamples(std::span(samples).first(whole.size()), whole.data());
  m_bVoicePlays = _CheckInitResult(
      lowlevelSystem.playSound(Sound::fromSamples(std::move(whole), channels, frequency), group, _chVoice),
      "FMOD.System.playSound");
  if (m_bVoicePlays) onStopPlayVoice = std::move(onStop);
  return m_bVoicePlays;
}

void BankCollection::StopPlayVoice() {
  _chVoice.stop();
  m_bVoicePlays = false;
  SoundCollection::StopPlayVoice();
}

}  // namespace client
