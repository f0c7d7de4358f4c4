// The back end that plays the events of the sound studio's banks (platform/media/studio.h).
//
// The file: two banks with their bytes, which have the buses, VCAs and snapshots; the other banks, each a resource; the
// events.
#pragma once

#include <memory>

#include "objects/sound/SoundCollection.h"
#include "platform/media/studio.h"
#include "resources/Resource.h"

namespace client {

class BankData final : public SoundData {
 public:
  Bytes m_data;  // of a master bank
  // Of one with data, unless that is damaged.
  const std::shared_ptr<const Bank>& bank() const { return m_bank; }
  void Read(KerrowStream& stream, bool readData) override;
  void Save(KerrowStream& stream, bool saveData) const override;
  void _CreateBank();

 private:
  std::shared_ptr<const Bank> m_bank;
};

class FModEvent final : public SoundEvent {
 public:
  ~FModEvent() override { UnpreloadSoundData(); }
  std::string m_eventPath;

  void Load(KerrowStream& stream) override;
  void Save(KerrowStream& stream) const override;
  bool AudioIsLoaded() override { return SoundEvent::AudioIsLoaded() && LoadEventDescription(); }
  bool HasFailed() const override { return m_bMissing || SoundEvent::HasFailed(); }
  // Once, however often it is asked for.
  void PreloadSoundData() override;
  void UnpreloadSoundData() override;

 private:
  bool LoadEventDescription();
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
  Value InstantiateGameObjectAndCombine(int32_t layer) override {
    InstantiateGameObject(layer);
    return std::const_pointer_cast<Bank>(m_bank);
  }

 protected:
  bool _LoadByCustom() override;
  void _DestoryRes() override;

 private:
  std::shared_ptr<const Bank> m_bank;  // the worker's until it has loaded
  bool m_bLoaded = false;
};

class BankCollection final : public SoundCollection {
 public:
  ~BankCollection() override;
  BankData m_master, m_master_string;

  void Load(KerrowStream& stream) override;
  void Write(KerrowStream& stream) const override;
  void Initialization(SceneObject& cameraObject) override;
  void Update() override;

  // What was recorded, filled with silence to a multiple of 320 samples.
  std::vector<float> StopRecordVoice() override;
  // Through "bus:/Record"; 1 when it plays.
  int32_t PlayVoice(const std::vector<float>& samples, int32_t channels, int32_t frequency, float volume,
                    OnStopPlayVoice onStop) override;
  void StopPlayVoice() override;

 private:
  std::shared_ptr<Playing> _chVoice;
};

}  // namespace client
