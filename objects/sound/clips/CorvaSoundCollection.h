// The back end that plays plain clips through the engine's audio sources.
//
// The file: the clips, each a resource; the events.
#pragma once

#include "objects/sound/SoundCollection.h"
#include "platform/media/audio_source.h"
#include "resources/Resource.h"

namespace client {

class CorvaSoundEvent final : public SoundEvent {
 public:
  // Its name is kept as it is written, so one with capitals is never found.
  void Load(KerrowStream& stream) override;
  void Save(KerrowStream& stream) const override;
  // None until it is loaded.
  AudioClip* audioClip() const;
};

// A bundle with one clip.
class CorvaSoundResource final : public Resource {
 public:
  using Resource::Resource;
  bool IsLoadAssetBundle() const override { return true; }
  bool IsLoaded() const override { return m_audioclip != nullptr; }
  AudioClip* clip() const { return m_audioclip.get(); }
  Value InstantiateGameObjectAndCombine(int32_t layer) override {
    InstantiateGameObject(layer);
    return m_audioclip;
  }

 protected:
  void SetGameObject(Object* obj) override;
  bool _LoadByCustom() override { return IsLoaded(); }
  void _DestoryRes() override { destroyNow(m_audioclip); }

 private:
  Ref<AudioClip> m_audioclip;
};

class CorvaSoundCollection final : public SoundCollection {
 public:
  ~CorvaSoundCollection() override;

  void Load(KerrowStream& stream) override;
  void Initialization(SceneObject& cameraObject) override;
  void Update() override;

  // Asks for the microphone when it may not be used yet. Always one channel.
  void RecordVoice(int32_t seconds, int32_t channels, int32_t frequency) override;
  // As long as was asked for, with silence at its end.
  std::vector<float> StopRecordVoice() override;
  // Always 0.
  int32_t PlayVoice(const std::vector<float>& samples, int32_t channels, int32_t frequency, float volume,
                    OnStopPlayVoice onStop) override;
  void StopPlayVoice() override;

 private:
  void forgetVoice();
  Ref<AudioSource> _asVoice;  // while a voice plays
};

}  // namespace client
