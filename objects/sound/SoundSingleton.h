// SoundSingleton: plays every sound of the game, by the name of its event. Others know a sound by its handle, which is
// never given twice.
//
//   const int32_t music = SoundSingleton::Inst()->Play2DSound({.uResName = "valley", .group = eSoundGroup::eSG_Group1});
//   SoundSingleton::Inst()->SetGroupVolume(1, 0.5f);
//   SoundSingleton::Inst()->Stop(music, 2, true);
//
// GlobalConfig::s_UseFMOD chooses the back end once: the studio's banks (studio/) or plain clips (clips/). Nothing
// plays before the sound configuration has loaded. For a sound in the world see SoundObject.h. Main thread only.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <vector>

#include "core/frame/Singleton.h"
#include "objects/sound/SoundCollection.h"
#include "objects/sound/SoundParam.h"
#include "platform/media/studio.h"
#include "platform/object/object.h"

namespace client {

class EngineSound;
class EngineSound3D;
class VarnelAudioSourceBase;

class SoundSingleton : public SingletonOf<SoundSingleton> {
 public:
  SoundSingleton() : SingletonOf(true, eSingletonInitDeclare::eSoundSinleton, eSingletonDeclare::eSoundSinleton) {}

  // --- Playing. An operation on a sound that is gone is logged and does nothing.

  // The handle; 0 for an unknown event, whose name may be in any case, and -1 without a configuration.
  int32_t Play2DSound(SoundRequest request);
  // The caller binds it to its event and places it.
  std::shared_ptr<EngineSound3D> Create3DSound(SoundRequest request);
  // The studio's events fade as they were designed.
  void Stop(int32_t handle, float fadeOut, bool destroyAtEnd);
  void Pause(int32_t handle);
  void Resume(int32_t handle);
  void SetVolume(int32_t handle, float volume);
  float GetVolume(int32_t handle) const;
  void SetSoundTimeLine(int32_t handle, float seconds);
  void ChangeSoundGroup(int32_t handle, int32_t group);
  // Silently ignores one that is gone.
  void DestorySound(int32_t handle);
  size_t GetSoundCount() const { return _dSoundList.size(); }
  bool Has(int32_t handle) const { return _TryGetSound(handle, false) != nullptr; }

  // --- The ten groups; another number throws OutOfRange. The studio turns a group by its VCA, and one without a VCA
  // not at all; a VCA that no bank has throws.

  bool GetGroupMute(int32_t group) const { return m_groups[checked(group)].isSilent(); }
  float GetGroupVolume(int32_t group) const { return m_groups[checked(group)].volume; }
  void SetGroupMute(int32_t group, bool mute);
  // For a while, as in a story: then it is as muted as the game has it by then.
  void SilenceGroup(int32_t group, bool silent);
  void SetGroupVolume(int32_t group, float volume);
  // What follows "vca:/".
  void SetSoundGroupVCAPath(int32_t group, const std::string& path);
  Volume* GetVCABySoundGroup(int32_t group) const;

  // --- The studio's whole mix

  void ActiveSnapshot(const std::string& name);
  void DeactiveSnapshot(const std::string& name);
  void PauseAll() { setAllPaused(true); }
  void ResumeAll() { setAllPaused(false); }
  void SetupAudioListener(SceneObject& cameraObject);
  // None when plain clips are played, and in tools, which only read banks.
  static Studio* studio() { return Inst() ? Inst()->m_studio.get() : nullptr; }
  // The one whose sounds are heard the same everywhere.
  static bool is2DSoundMgr(const SceneObject& object);

  // --- Events

  // By the name as it is written.
  std::shared_ptr<SoundEvent> GetEvent(const std::string& name) const;
  // In any case; an unknown one is logged.
  std::shared_ptr<SoundEvent> eventOrError(const std::string& name) const;
  // The record that makes a SoundObject for the event; none for an unknown one.
  ObjectBaseInfo* GetSoundObjectInfo(const std::string& eventName) const;
  // These take the name in any case. -1 for an unknown event.
  int32_t GetBankResIdByName(const std::string& name) const;
  bool PreloadSound(const std::string& name);
  bool UnloadSound(const std::string& name);

  // --- The configuration, which also records and plays the player's voice; none before it has loaded

  SoundCollection* Collection() const { return m_core.get(); }
  // The first gives the main camera ears too.
  void SetSoundCollection(std::shared_ptr<SoundCollection> collection);
  void SwitchSoundCollection(std::shared_ptr<SoundCollection> collection) { m_core = std::move(collection); }

  // --- For its sounds and the frame

  void ReserverAudioSource(VarnelAudioSourceBase& source);
  void InitSingleton() override;
  void UnInitSingleton() override;
  bool IsNeedCleanup() override { return false; }
  void SingletonUpdate(float fTime, float fDTime) override;
  void PauseSingleton(bool pauseStatus) override { setAllPaused(pauseStatus); }
  static void describe(ClassOf<SoundSingleton>& c);

 private:
  struct Group {
    float volume = 1;
    bool mute = false, silenced = false, told = false;  // the last: anything of these
    std::string vcaPath;

    bool isSilent() const { return mute || silenced; }
  };
  static size_t checked(int32_t group);
  void tellVCA(const Group& group) const;
  void muteSounds(int32_t group);
  void forClips(int32_t group, auto change);
  std::shared_ptr<EngineSound> _TryGetSound(int32_t handle, bool warn) const;
  void add(const std::shared_ptr<EngineSound>& sound);
  VarnelAudioSourceBase& takeSource();
  void setAllPaused(bool paused);

  std::shared_ptr<SoundCollection> m_core;
  std::vector<std::shared_ptr<EngineSound>> _dSoundList;  // by their handles
  int32_t _uMaxHandle = 1;
  std::array<Group, eSoundGroup::eSG_Max> m_groups;
  Ref<SceneObject> s_go2DSoundMgr;
  std::vector<Ref<Object>> _vAudioSources;  // free ones
  std::unique_ptr<Studio> m_studio;
  std::map<std::string, std::shared_ptr<Playing>> m_dictFMODSnapshotInstance;  // by their names
};

}  // namespace client
