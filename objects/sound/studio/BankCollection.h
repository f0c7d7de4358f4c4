// The back end that plays the events of the sound studio's banks (platform/media/studio.h).
//
// The file: two banks with their bytes, which have the buses, VCAs and snapshots; the other banks, each a resource; the
// events.
#pragma once

#include <atomic>

#include "objects/sound/SoundCollection.h"
#include "platform/media/studio.h"
#include "resources/Resource.h"

namespace client {

class BankData final : public SoundData {
 public:
  ~BankData() override { m_bank.unload(); }
  Bytes m_data;                            // of a master bank
  studio::Bank& bank() { return m_bank; }  // for tools that load it from a file
  // One with data is loaded at once.
  void Read(KerrowStream& stream, bool readData) override;
  void Save(KerrowStream& stream, bool saveData) const override;

 private:
  void _CreateBank();
  studio::Bank m_bank;
};

class FModEvent final : public SoundEvent {
 public:
  ~FModEvent() override { UnpreloadSoundData(); }
  std::string m_eventPath;
  // Good once the audio is loaded.
  const studio::EventDescription& description() const { return m_description; }

  void Load(KerrowStream& stream) override;
  void Save(KerrowStream& stream) const override;
  bool AudioIsLoaded() override { return SoundEvent::AudioIsLoaded() && LoadEventDescription(); }
  bool HasFailed() const override { return m_bMissing || SoundEvent::HasFailed(); }
  // Nothing when its bank is there already.
  void PreloadSoundData() override;
  void UnpreloadSoundData() override;

 private:
  bool LoadEventDescription();
  studio::EventDescription m_description;
  bool m_bPreloaded = false, m_bMissing = false;
};

// One bank, read and unpacked on a worker.
class FModSoundResource final : public Resource {
 public:
  using Resource::Resource;
  bool IsLoadBytes() const override { return true; }
  bool IsSupportParallel() const override { return true; }
  void LoadCustomByParallel() override { LoadCustom(); }
  void OnLoaded(int32_t nUseData) override;
  bool IsLoaded() const override { return m_bLoaded; }

 protected:
  bool _LoadByCustom() override;
  void _DestoryRes() override;

 private:
  studio::Bank m_bank;
  bool m_bUnpacked = false, m_bLoaded = false;  // the first is the worker's
};

class BankCollection final : public SoundCollection {
 public:
  // There is one studio. When it can't be started that is logged, and the game runs on, silent.
  static void InitializeFMOD();
  static void UninitializeFMOD();
  static bool initializated() { return s_initializated; }
  static const studio::System& FMODStudioSystem() { return studioSystem; }
  static const studio::LowLevelSystem& FMODLowlevelSystem() { return lowlevelSystem; }

  ~BankCollection() override { _chVoice.stop(); }
  BankData m_master, m_master_string;

  void Load(KerrowStream& stream) override;
  void Save(KerrowStream& stream) const override;
  void Initialization(SceneObject& cameraObject) override;
  void Update() override;

  // What was recorded, filled with silence to a multiple of 320 samples.
  std::vector<float> StopRecordVoice() override;
  // Through "bus:/Record"; 1 when it plays.
  int32_t PlayVoice(const std::vector<float>& samples, int32_t channels, int32_t frequency, float volume,
                    OnStopPlayVoice onStop) override;
  void StopPlayVoice() override;

 private:
  static studio::Result _SetupFMODSetting(int output);

  static inline studio::System studioSystem;
  static inline studio::LowLevelSystem lowlevelSystem;
  static inline std::atomic<bool> s_initializated = false;

  studio::Channel _chVoice;
  bool m_bVoicePlays = false;
};

}  // namespace client
