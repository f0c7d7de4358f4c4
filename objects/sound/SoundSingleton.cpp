/*
 * Starts, tracks and ends the game's sounds and holds the volume and mute of their groups. A sound
 * gets a growing handle and joins the end of _dSoundList, so the list stays sorted and handles are
 * found by binary search. SingletonUpdate drives the listed sounds once a frame and destroys those
 * that are over; a 2D sound takes its audio source from a list of free ones that
 * ReserverAudioSource refills. InitSingleton has to run first, then SetSoundCollection has to
 * bring the configuration before events can be found. With the studio, groups act through their
 * VCAs; with plain clips they act on each sound.
 */
#include "objects/sound/SoundSingleton.h"

#include <algorithm>
#include <ranges>

#include "core/Describing.h"
#include "core/LDebug.h"
#include "core/Records.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "objects/engine/ObjectBaseInfo.h"
#include "objects/sound/EngineSound.h"
#include "objects/sound/SoundCollection.h"
#include "objects/sound/SoundParam.h"
#include "objects/sound/VarnelAudioSourceBase.h"
#include "objects/sound/clips/CorvaSoundCollection.h"
#include "objects/sound/studio/BankCollection.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/base/spare.h"
#include "platform/base/text.h"
#include "platform/gfx/render/camera.h"
#include "platform/io/thread.h"
#include "platform/media/mixer.h"
#include "platform/media/output.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"
#include "resources/ResourceSingleton.h"

namespace client {

namespace {

std::shared_ptr<SoundCollection> newCollection() {
  if (GlobalConfig::s_UseFMOD) return std::make_shared<BankCollection>();
  return std::make_shared<CorvaSoundCollection>();
}

// Hands what it has read to the manager, which keeps it, too.
class SoundConfigResource final : public Resource {
 public:
  using Resource::Resource;
  bool IsLoadBytes() const override { return true; }
  // In develop mode this holds even without a collection, which is why OnLoaded tests m_collection
  // again before handing it on.
  bool IsLoaded() const override { return m_collection || GlobalConfig::UseDevelop(); }
  Value InstantiateGameObjectAndCombine(int32_t) override { return m_collection; }
  void OnLoaded(int32_t nUseData) override {
    Resource::OnLoaded(nUseData);
    if (m_collection && !GlobalConfig::UseDevelop()) SoundSingleton::Inst()->SetSoundCollection(m_collection);
  }

 protected:
  bool _LoadByCustom() override {
    if (!GetStream() || GetStream()->Length() == 0) return false;
    std::shared_ptr<SoundCollection> collection = newCollection();
    collection->Load(*GetStream());  // throws for a damaged update, and the old one stays
    // Assigned only after Load has returned, so an exception leaves the former collection in
    // place.
    m_collection = std::move(collection);
    // A forced reload only swaps the manager's pointer: camera, VCAs and free sources are not set
    // up a second time.
    if (m_bForceReload) SoundSingleton::Inst()->SwitchSoundCollection(m_collection);
    return true;
  }
  // Drops this resource's share only; the manager's own pointer keeps the collection alive.
  void _DestoryRes() override { m_collection = nullptr; }

 private:
  std::shared_ptr<SoundCollection> m_collection;
};

// For the log of a player whose voice isn't heard: the microphones, up to the one that is used.
void GetRecordSoundDriverInfo() {
  const std::vector<Microphone::Device> devices = Microphone::devices();
  const std::string count = std::to_string(devices.size());
  logInfo("++++++++++++++++++++Driver num:" + count + ", connect num:" + count);
  for (size_t i = 0; i < devices.size(); ++i) {
    logInfo("++++++++++++++++++++Driver name:" + devices[i].name + ", index:" + std::to_string(i));
    // The loop leaves at the default device, so the last message appears only when none is marked
    // as default, or when there is no device at all.
    if (devices[i].isDefault) return;
  }
  logInfo("Cannot found appropriate sound driver id, use 0");
}

}  // namespace

// --- Start and end

void SoundSingleton::InitSingleton() {
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  resources.RegManager<SoundConfigResource>(eResType::eSoundConfig, "soundcfg", 30);
  if (GlobalConfig::s_UseFMOD)
    resources.RegManager<FModSoundResource>(eResType::eSound, "sound", 15);
  else
    resources.RegManager<CorvaSoundResource>(eResType::eSound, "sound", 15);
  PoolManager::Inst()->RegObjectPool(ePoolObjectType::eSoundParam,
                                     std::make_unique<Pool<SoundParam>>(SoundParam::kPoolSize));
  // Back to volume 1, unmuted and without VCA paths, so settings of an earlier run don't survive a
  // new start.
  m_groups = {};
  s_go2DSoundMgr = SceneObject::make("2DSoundMgr");
  if (GlobalConfig::s_UseFMOD) m_studio = std::make_unique<Studio>();
  mixer::openAhead();
  backgroundPool().run(&GetRecordSoundDriverInfo);
}

void SoundSingleton::SetSoundCollection(std::shared_ptr<SoundCollection> collection) {
  constexpr size_t m_PreCreateASCount = 32;
  m_core = std::move(collection);
  // Without a renderer or a main camera this step is skipped, and the listener has to come through
  // SetupAudioListener.
  if (Camera* camera = RenderSingleton::Inst() ? RenderSingleton::Inst()->GetMainCamera() : nullptr)
    m_core->Initialization(camera->object());
  // Groups may have been muted or turned before any configuration was there; their VCAs get those
  // settings now.
  for (const Group& group : m_groups) tellVCA(group);
  while (_vAudioSources.size() < m_PreCreateASCount) ReserverAudioSource(VarnelAudioSourceBase::AddTo(*s_go2DSoundMgr));
}

bool SoundSingleton::is2DSoundMgr(const SceneObject& object) {
  return Inst() && Inst()->s_go2DSoundMgr.get() == &object;
}

// The collection made here is a throwaway: only its Initialization is wanted, which depends on the
// back end and not on loaded data. So this works before the configuration has loaded and leaves
// m_core alone.
void SoundSingleton::SetupAudioListener(SceneObject& cameraObject) { newCollection()->Initialization(cameraObject); }

void SoundSingleton::UnInitSingleton() {
  while (!_dSoundList.empty()) {
    const EngineSound& sound = *_dSoundList.back();
    if (sound.Is3D())
      LDebug::Error("程序结px束时还有3D声音" + sound.name(), "还没销毁");
    else if (sound.Loop() && !GlobalConfig::s_UseFMOD)
      LDebug::Error("程序结束时循环播放的声音" + sound.name(), "还没销毁");
    // Takes the sound out of the list, which is what ends this loop. The sounds go before the
    // sources, the scene object and the studio that they play through.
    DestorySound(sound.Handle());
  }
  _vAudioSources.clear();
  m_dictFMODSnapshotInstance.clear();
  destroyNow(s_go2DSoundMgr);
  m_core = nullptr;
  // The exchange empties m_studio before the Studio is destroyed, so studio() already gives null
  // while it is being torn down.
  if (std::exchange(m_studio, nullptr)) LDebug::Log("释放FMOD系统px成功", "OK", " studio.system = 0", 1);
}

void SoundSingleton::SingletonUpdate(float, float fDTime) {
  // The local pointer keeps the collection alive if m_core is replaced during its update.
  if (const std::shared_ptr<SoundCollection> collection = m_core) collection->Update();
  // Whoever hears of an end may play and destroy others.
  Spare<std::shared_ptr<EngineSound>> all;
  // The copy shares ownership, so a sound destroyed by a callback stays valid until this frame's
  // loop is done, and changes to _dSoundList can't disturb the iteration.
  all.assign(_dSoundList.begin(), _dSoundList.end());
  Spare<int32_t> over;
  // Of a dozen blows that have waited for one file only the last three begin; together they would be one bang.
  constexpr ptrdiff_t kAtOnce = 3;
  // Null for 3D and looping sounds, so they are neither dropped nor counted against others.
  const auto awaited = [](const auto& sound) { return sound->Is3D() || sound->Loop() ? nullptr : sound->Awaited(); };
  for (auto sound = all.begin(); sound != all.end(); ++sound) {
    SoundEvent* event = awaited(*sound);
    // Counts the later sounds that wait for the same event. With five waiting, the first has four
    // after it and the second three, so both are missed; the third has two and begins, as do the
    // last two. The test of event comes first because null would match the null of other sounds.
    const bool missed =
        event && event->AudioIsLoaded() && std::ranges::count(std::next(sound), all.end(), event, awaited) >= kAtOnce;
    if (missed ? (*sound)->GiveUp() : !(*sound)->Update(fDTime)) over.push_back((*sound)->Handle());
  }
  // Destroying waits until the loop is over. A handle that a callback has already destroyed is
  // ignored by DestorySound.
  for (const int32_t handle : over | std::views::reverse) DestorySound(handle);
  if (m_studio) m_studio->update();
}

// --- Events

std::shared_ptr<SoundEvent> SoundSingleton::GetEvent(const std::string& name) const {
  // An empty name is only logged and still looked up; without a configuration the result is null.
  if (!m_core)
    LDebug::Log("SoundHandle为空，请检查资源px是否加载px完成 ", name);
  else if (name.empty())
    LDebug::Log("soundName为空 请为px事件名字px赋值");
  return m_core ? m_core->GetEvent(name) : nullptr;
}

std::shared_ptr<SoundEvent> SoundSingleton::eventOrError(const std::string& name) const {
  // Lowered before the lookup, so "Valley" finds the event "valley". GetEvent itself compares the
  // name as given.
  std::shared_ptr<SoundEvent> event = GetEvent(toLower(name));
  if (!event) LDebug::Error("无法找到声音资源 ", name);
  return event;
}

ObjectBaseInfo* SoundSingleton::GetSoundObjectInfo(const std::string& eventName) const {
  const std::shared_ptr<SoundEvent> event = GetEvent(eventName);
  if (!event) return nullptr;
  ObjectBaseInfo* info = ObjectBaseInfo::Take();
  // Goes first, so the fields set below win over whatever the event writes into the record.
  event->SetToObjectInfo(*info);
  info->m_strName = eventName;
  info->m_UserObject1 = eventName;
  info->m_eResType = eResType::eSound;
  info->m_eObjectType = eObjectType::eSoundObject;
  info->m_bStatic = false;
  return info;
}

int32_t SoundSingleton::GetBankResIdByName(const std::string& name) const {
  if (name.empty()) LDebug::Error("strSoundName is null or empty");
  // Goes through GetEvent and not eventOrError, so an unknown name gives -1 without the error
  // about a missing sound.
  const std::shared_ptr<SoundEvent> event = GetEvent(toLower(name));
  return event ? event->m_data->m_resID : -1;
}

bool SoundSingleton::PreloadSound(const std::string& name) {
  const std::shared_ptr<SoundEvent> event = eventOrError(name);
  if (event) event->PreloadSoundData();
  // Tells whether the event is known, not whether its data has finished loading.
  return event != nullptr;
}

bool SoundSingleton::UnloadSound(const std::string& name) {
  const std::shared_ptr<SoundEvent> event = eventOrError(name);
  if (event) event->UnpreloadSoundData();
  return event != nullptr;
}

// --- Playing

VarnelAudioSourceBase& SoundSingleton::takeSource() {
  // The free list is no limit: when it is empty, another source is added to the 2D object, and it
  // joins the list once it is given back.
  if (_vAudioSources.empty()) return VarnelAudioSourceBase::AddTo(*s_go2DSoundMgr);
  // The cast holds because ReserverAudioSource alone fills the list, and it accepts nothing but
  // VarnelAudioSourceBase.
  auto& source = static_cast<VarnelAudioSourceBase&>(*_vAudioSources.back());
  _vAudioSources.pop_back();
  return source;
}

// A source must be given back once per use: listed twice, it would be handed to two sounds at the
// same time.
void SoundSingleton::ReserverAudioSource(VarnelAudioSourceBase& source) {
  source.ForgetSoundEvent();
  source.setEnabled(false);
  _vAudioSources.emplace_back(&source);
}

void SoundSingleton::add(const std::shared_ptr<EngineSound>& sound) {
  // Appending keeps the list sorted only because each sound is added right after it took the next
  // handle. Whoever adds one later or elsewhere breaks _TryGetSound.
  _dSoundList.push_back(sound);
  sound->setMute(m_groups[size_t(sound->Group)].isSilent());
  sound->setVolumeScale(m_groups[size_t(sound->Group)].volume);
}

int32_t SoundSingleton::Play2DSound(SoundRequest request) {
  if (!m_core) return LDebug::Error("Return SoundSingleton._Play2DSound SoundHandle == null"), -1;
  // A bad group throws here, before a handle or a source is taken; an unknown event also returns
  // before that. Handles start at 1, so neither 0 nor -1 can be mistaken for a sound.
  checked(request.group);
  std::shared_ptr<SoundEvent> event = eventOrError(request.uResName);
  if (!event) return 0;
  request.spatalBlend = 0;
  const auto sound = std::make_shared<EngineSound2D>(_uMaxHandle++, request, takeSource());
  add(sound);
  if (!GlobalConfig::s_UseFMOD) sound->AutoFadeInValue = request.fFadeIn;
  // Comes last, when the sound is already listed under its handle and has its group's mute and
  // volume.
  sound->BindSound(std::move(event), request.uResId);
  return sound->Handle();
}

std::shared_ptr<EngineSound3D> SoundSingleton::Create3DSound(SoundRequest request) {
  // These four fields override what the caller asked for: a 3D sound has no end callback, does not
  // loop and stays out of the numbered groups' choice.
  request.group = eSoundGroup::eSG_UnGroup;
  request.onPlayEnd = {};
  request.loop = false;
  request.spatalBlend = 1;
  const auto sound = std::make_shared<EngineSound3D>(_uMaxHandle++, request);
  add(sound);
  return sound;
}

std::shared_ptr<EngineSound> SoundSingleton::_TryGetSound(int32_t handle, bool warn) const {
  // Gives the first handle that is not smaller, so it still has to be compared: among 3, 5 and 8 a
  // search for 6 stops at 8, and the result is null.
  const auto found = std::ranges::lower_bound(_dSoundList, handle, {}, &EngineSound::Handle);
  if (found != _dSoundList.end() && (*found)->Handle() == handle) return *found;
  if (warn) LDebug::Warning("此声音已px被销毁，请检查px句柄", handle, {}, 2);
  return nullptr;
}

void SoundSingleton::DestorySound(int32_t handle) {
  const std::shared_ptr<EngineSound> sound = _TryGetSound(handle, false);
  if (!sound) return;
  // Leaves the list before Destroy, so a nested call for the same handle finds nothing and
  // returns. The local pointer keeps the sound alive until then.
  std::erase(_dSoundList, sound);
  sound->Destroy();
}

void SoundSingleton::Stop(int32_t handle, float fadeOut, bool destroyAtEnd) {
  if (const auto sound = _TryGetSound(handle, true)) sound->Stop(GlobalConfig::s_UseFMOD ? 0 : fadeOut, destroyAtEnd);
}

void SoundSingleton::Pause(int32_t handle) {
  if (const auto sound = _TryGetSound(handle, true)) sound->Pause();
}

void SoundSingleton::Resume(int32_t handle) {
  if (const auto sound = _TryGetSound(handle, true)) sound->Resume();
}

void SoundSingleton::SetVolume(int32_t handle, float volume) {
  // Replaces the scale that the group gave and is not multiplied with it: 0.5 in a group at 0.8
  // gives 0.5.
  if (const auto sound = _TryGetSound(handle, true)) sound->setVolumeScale(volume);
}

float SoundSingleton::GetVolume(int32_t handle) const {
  const auto sound = _TryGetSound(handle, true);
  return sound ? sound->VolumeScale() : 0;
}

void SoundSingleton::SetSoundTimeLine(int32_t handle, float seconds) {
  // In whole milliseconds, with the rest cut off: 1.2345 seconds become 1234.
  if (const auto sound = _TryGetSound(handle, true)) sound->setSoundTimeLine(truncate(seconds * 1000));
}

// --- Groups and the mix

size_t SoundSingleton::checked(int32_t group) {
  // A negative number turns into a huge size_t, so this one comparison rejects both ends of the
  // range.
  if (size_t(group) >= eSoundGroup::eSG_Max) throw OutOfRange("there is no sound group " + toText(group));
  return size_t(group);
}

void SoundSingleton::ChangeSoundGroup(int32_t handle, int32_t group) {
  const Group& to = m_groups[checked(group)];
  const auto sound = _TryGetSound(handle, true);
  if (!sound) return;
  sound->Group = eSoundGroup(group);
  // The new group's volume replaces one set through SetVolume.
  sound->setVolumeScale(to.volume);
  sound->setMute(to.isSilent());
}

void SoundSingleton::SetSoundGroupVCAPath(int32_t group, const std::string& path) {
  m_groups[checked(group)].vcaPath = path;
  tellVCA(m_groups[size_t(group)]);
}

// Of what it was told before it had one. Several groups may share it, so those that were told nothing say nothing.
void SoundSingleton::tellVCA(const Group& group) const {
  // A path that no bank has is passed over in silence here, since the banks may still be to come;
  // GetVCABySoundGroup throws for it.
  Volume* vca = m_studio && !group.vcaPath.empty() ? m_studio->volume("vca:/" + group.vcaPath) : nullptr;
  if (vca && group.told) vca->set(group.isSilent() ? 0 : group.volume);
}

Volume* SoundSingleton::GetVCABySoundGroup(int32_t group) const {
  const std::string& path = m_groups[checked(group)].vcaPath;
  if (!m_studio || path.empty()) return nullptr;
  Volume* vca = m_studio->volume("vca:/" + path);
  if (!vca) throw Error("vca:/" + path + " result:no bank has it");
  return vca;
}

void SoundSingleton::SetGroupMute(int32_t group, bool mute) {
  m_groups[checked(group)].mute = mute;
  muteSounds(group);
}

void SoundSingleton::SilenceGroup(int32_t group, bool silent) {
  // Acts only on a change, so repeated calls don't touch the sounds or the VCA again.
  if (std::exchange(m_groups[checked(group)].silenced, silent) != silent) muteSounds(group);
}

// The studio turns the whole group.
void SoundSingleton::forClips(int32_t group, auto change) {
  if (GlobalConfig::s_UseFMOD) return;
  // Walks the live list, so change must not play or destroy sounds.
  for (const auto& sound : _dSoundList)
    if (sound->Group == group) change(*sound);
}

void SoundSingleton::muteSounds(int32_t group) {
  m_groups[size_t(group)].told = true;
  const bool silent = GetGroupMute(group);
  forClips(group, [&](EngineSound& sound) { sound.setMute(silent); });
  // Unmuting brings back the stored volume, including one set while the group was muted.
  if (Volume* vca = GetVCABySoundGroup(group)) vca->set(silent ? 0 : GetGroupVolume(group));
}

void SoundSingleton::SetGroupVolume(int32_t group, float volume) {
  m_groups[checked(group)].volume = volume;
  m_groups[size_t(group)].told = true;
  // The volume is already stored; passing it to the VCA now would make a muted group heard.
  if (GetGroupMute(group)) return;
  forClips(group, [&](EngineSound& sound) { sound.setVolumeScale(volume); });
  if (Volume* vca = GetVCABySoundGroup(group)) vca->set(volume);
}

void SoundSingleton::ActiveSnapshot(const std::string& name) {
  const std::string path = "snapshot:/" + name;
  const auto snapshot = m_studio ? m_studio->play(path) : nullptr;
  if (!snapshot) return LDebug::Error("启用快照时，没有找到Snapshot:", path);
  // The first activation finds a null entry and stops nothing. For a name already active, the new
  // instance is playing before the former one stops.
  if (const auto before = std::exchange(m_dictFMODSnapshotInstance[name], snapshot)) before->stop();
}

void SoundSingleton::DeactiveSnapshot(const std::string& name) {
  const auto found = m_dictFMODSnapshotInstance.find(name);
  if (found == m_dictFMODSnapshotInstance.end()) return LDebug::Error("关闭快照时，没有找到Snapshot:snapshot:/", name);
  // The entry stays in the map, so a second call stops the same instance again without an error.
  found->second->stop();
}

void SoundSingleton::setAllPaused(bool paused) {
  // Does nothing with plain clips, as there is no studio then.
  if (m_studio) mixer::setSuspended(paused);
}

// Lets scripts call the collection's voice methods through the manager; before the configuration
// has loaded they get an exception instead of a null dereference.
static constexpr auto itsVoices = [](SoundSingleton& sounds) -> SoundCollection& {
  if (!sounds.Collection()) throw NullReference("the sound configuration has not loaded");
  return *sounds.Collection();
};

void SoundSingleton::describe(ClassOf<SoundSingleton>& c) {
  c.name("Varnel.ObjectSystem.SoundSystem.SoundSingleton").open("Inst", &SoundSingleton::Inst);
  c.msg("Pause", &SoundSingleton::Pause).msg("Resume", &SoundSingleton::Resume);
  c.msg("PauseAll", &SoundSingleton::PauseAll).msg("ResumeAll", &SoundSingleton::ResumeAll);
  c.msg("SetVolume", &SoundSingleton::SetVolume).msg("ChangeSoundGroup", &SoundSingleton::ChangeSoundGroup);
  c.msg("SetSoundTimeLine", &SoundSingleton::SetSoundTimeLine);
  c.msg(
      "GetSoundObjectInfo", +[](SoundSingleton& sounds, const std::string& eventName) {
        // The deleter returns the record through GiveBack once the script lets go of it.
        return std::shared_ptr<ObjectBaseInfo>(sounds.GetSoundObjectInfo(eventName), &ObjectBaseInfo::GiveBack);
      });
  c.msg(
      "GetEventMap", +[](const SoundSingleton& sounds) {
        const SoundCollection* collection = sounds.Collection();
        return kept::value(collection ? collection->m_soundEventMap : decltype(collection->m_soundEventMap)());
      });
  c.msg("Play2DSound", +[](SoundSingleton& sounds, const SoundParam& request) { return sounds.Play2DSound(request); });
  c.msg(
      "Create3DSound",
      +[](SoundSingleton& sounds, const SoundParam& request) { return sounds.Create3DSound(request); });
  c.msg("OnSoundEnd", &SoundSingleton::DestorySound);
#define VOICE(name) openOfPart<itsVoices, &SoundCollection::name>(c, #name);
  EACH(VOICE, RecordVoice, StopRecordVoice, GetVoiceVolume, StopPlayVoice)
  FOR_SCRIPTS(Stop, GetVolume, IsNeedCleanup, DestorySound, GetGroupMute, GetGroupVolume, SetGroupMute, SetGroupVolume,
              SetSoundGroupVCAPath, ActiveSnapshot, DeactiveSnapshot, SetupAudioListener, GetEvent, GetBankResIdByName,
              PreloadSound, UnloadSound, ReserverAudioSource);
}

}  // namespace client
