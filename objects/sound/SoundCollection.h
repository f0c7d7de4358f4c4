// The sound configuration: which events there are, and where their sound lies. Each back end has its own kinds.
//
//   const auto event = collection.GetEvent("click");
//   event->AcquireEvent();                       // its data is loaded, and kept ...
//   if (event->AudioIsLoaded()) ...
//   event->ReleaseEvent();                       // ... until all have let go
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/LeakTracker.h"
#include "platform/base/delegate.h"
#include "platform/base/ordered_map.h"

namespace platform {
class Recorder;
class SceneObject;
}  // namespace platform

namespace client {

class KerrowStream;
class ObjectBaseInfo;
class Resource;
using OnStopPlayVoice = Delegate<void()>;

// A bank or a clip: one resource.
class SoundData {
 public:
  virtual ~SoundData() { Release(); }

  std::string m_name, m_resName;
  int32_t m_resID = 0;
  void SetName(const std::string& name) { m_name = m_resName = name; }
  virtual void Read(KerrowStream& stream, bool readData);
  virtual void Save(KerrowStream& stream, bool saveData) const;

  // The first holder has the resource loaded; the last one gives it back, except in development mode.
  void AcquireSoundData();
  void ReleaseSoundData();
  // None until it is loaded.
  Resource* Loaded() const;
  bool HasFailed() const;
  // It couldn't be had for now.
  bool IsMissing() const;

 private:
  void Release();
  int32_t m_iReferCount = 0;
  std::shared_ptr<Resource> m_resource;
};

// What is played by its name.
class SoundEvent : public LeakTracker {
 public:
  virtual void Load(KerrowStream& stream) = 0;
  virtual void Save(KerrowStream& stream) const = 0;
  int32_t m_dataIndex = -1;  // in the collection's list
  std::shared_ptr<SoundData> m_data;
  void SetToObjectInfo(ObjectBaseInfo& info) const;

  void AcquireEvent() { m_data->AcquireSoundData(); }
  void ReleaseEvent() { m_data->ReleaseSoundData(); }
  virtual bool AudioIsLoaded() { return m_data->Loaded(); }
  // Nobody needs to wait for it.
  virtual bool HasFailed() const { return m_data->HasFailed(); }

  // Holds it ready without playing it, where the back end gains by that.
  virtual void PreloadSoundData() {}
  virtual void UnpreloadSoundData() {}
};

class SoundCollection {
 public:
  SoundCollection();
  virtual ~SoundCollection();

  std::vector<std::shared_ptr<SoundData>> m_soundDataList;
  OrderedMap<std::string, std::shared_ptr<SoundEvent>> m_soundEventMap;
  std::shared_ptr<SoundEvent> GetEvent(const std::string& name) const { return m_soundEventMap.get(name); }

  // Throws BadData.
  virtual void Load(KerrowStream& stream) = 0;
  virtual void Write(KerrowStream& stream) const;  // for packers; the game leaves the file alone
  // Gives the camera ears, unless it has them.
  virtual void Initialization(SceneObject& cameraObject) = 0;
  virtual void Update();

  // --- The player's voice, as samples from -1 to 1

  virtual void RecordVoice(int32_t seconds, int32_t channels, int32_t frequency);
  virtual std::vector<float> StopRecordVoice() = 0;
  // The largest of the latest 128 samples, times 99.
  float GetVoiceVolume() const;
  // `onStop` is called once, when it has ended or is stopped.
  virtual int32_t PlayVoice(const std::vector<float>& samples, int32_t channels, int32_t frequency, float volume,
                            OnStopPlayVoice onStop) = 0;
  virtual void StopPlayVoice();

 protected:
  // The two lists, with which both forms of the file end.
  void ReadLists(KerrowStream& stream, const std::function<std::shared_ptr<SoundData>()>& newData,
                 const std::function<std::shared_ptr<SoundEvent>()>& newEvent);
  // What was recorded, for each of the channels that were asked for. Ends the recording.
  std::vector<float> TakeRecording();
  static bool IsVoiceForm(int32_t channels, int32_t frequency);

  OnStopPlayVoice onStopPlayVoice;
  size_t m_recordRoom = 0;  // samples that the recording has room for

 private:
  std::unique_ptr<Recorder> m_recorder;
  int32_t m_recordChannels = 1;
};

}  // namespace client
