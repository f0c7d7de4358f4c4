/*
 * Lets a sound live as an engine object. SoundObject begins a 3D sound on its node when its
 * resource arrives or is set again, and ends it when it sleeps or is destroyed. AttachSoundInfo
 * creates such an object for a bone and is notified when it goes. Either side may end first: a
 * sound that has run out has the object deleted by its handle, while endSound cuts that tie
 * beforehand.
 */
#include "objects/sound/SoundObject.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "objects/ObjectSingleton.h"
#include "objects/sound/EngineSound.h"
#include "objects/sound/SoundSingleton.h"
#include "platform/base/rounding.h"
#include "resources/Resource.h"

namespace client {

bool SoundObject::_GetGameObjectByRes(const ResourcePtr& res) {
  m_Object = SceneObject::make(m_ObjectInfo->m_strName);
  m_Object->setActive(false);  // until it has its place
  m_strOrigName = res->GetOrgName();
  beginSound();
  return true;
}

// Sleeping ones are kept by their bank, so this one may be for another event now.
void SoundObject::_ReSetResInfo(const ResourcePtr& res) {
  beginSound();
  DynamicObject::_ReSetResInfo(res);
}

void SoundObject::beginSound() {
  const std::string* event = m_ObjectInfo->m_UserObject1.as<std::string>();
  if (!event) LDebug::Error(GlobalConfig::s_UseFMOD ? "无法加载px声音数据" : "无法加px载声音数据");
  SoundSingleton& sounds = *SoundSingleton::Inst();
  m_snd = sounds.Create3DSound({.autoDestroy = true});
  // Before BindSound, which may begin to play at once and would otherwise make a node of its own.
  m_snd->SetOwner(*m_Object, m_uHandle);
  m_snd->BindSound(event ? sounds.GetEvent(*event) : nullptr, GetResID());
}

void SoundObject::endSound() {
  const std::shared_ptr<EngineSound3D> sound = std::exchange(m_snd, nullptr);
  if (!sound || !SoundSingleton::Inst()) return;
  // Otherwise the sound, on being destroyed, would ask for the deletion of this object, which is
  // already sleeping or going.
  sound->ForgetOwner();
  SoundSingleton::Inst()->DestorySound(sound->Handle());
}

void SoundObject::_SetSleep() {
  endSound();
  DynamicObject::_SetSleep();
}

void SoundObject::_DestroyInnerObject() {
  // Before the node goes, because the sound's source sits on it.
  endSound();
  destroyNow(std::exchange(m_Object, nullptr));
  DynamicObject::_DestroyInnerObject();
}

void SoundObject::Start() {
  if (m_snd) m_snd->Start(0);
}

void SoundObject::SetVolumeScale(float scale) {
  if (m_snd) m_snd->setVolumeScale(scale);
}

void SoundObject::SetAnimTime(float seconds) {
  // 2.7 seconds become 2700 milliseconds, of which the sound keeps 2 whole seconds.
  if (m_snd) m_snd->setSoundTimeLine(truncate(seconds * 1000));
}

// --- On a bone

void AttachSoundInfo::CreateAttach() {
  // Cleared first, so that a name without a sound isn't looked up again until Destroy sets it.
  m_bNeedCreat = false;
  ObjectBaseInfo* info = SoundSingleton::Inst()->GetSoundObjectInfo(m_strResName);
  if (!info) return;
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  m_obj = objects.Share<DynamicObject>(objects._CreateBaseObject(bind<&AttachSoundInfo::_OnModelLoaded>(this), info),
                                       false);
  if (m_obj) m_obj->AddDestroyNotify(bind<&AttachSoundInfo::onSoundGone>(this));
}

// It may come back from the cache as another's.
void AttachSoundInfo::onSoundGone(EngineObject&) {
  m_bNeedDettach = true;
  m_obj = nullptr;
  m_ent = nullptr;
}

void AttachSoundInfo::SetAttachVisible(bool visible) {
  // The wish is kept in m_visible even while there is no m_ent to apply it to.
  if (std::exchange(m_visible, visible) != visible && m_ent) m_ent->setActive(visible);
}

void AttachSoundInfo::Destroy() {
  // Unhooked before AttachInfo::Destroy, so that an end of our own making doesn't come back
  // through onSoundGone and set m_bNeedDettach.
  if (m_obj) m_obj->RemoveDestroyNotify(bind<&AttachSoundInfo::onSoundGone>(this));
  m_bNeedCreat = true;
  AttachInfo::Destroy();
}

}  // namespace client
