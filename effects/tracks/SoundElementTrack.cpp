/*
 * Plays a sound in one of three forms: a 2D sound known by its handle, an object of the track's
 * own at a point, or a part hung on a bone. The volume from the keys is kept in m_volume, and
 * _SetVolumeValue() passes it to whichever form exists. It is applied again on creation, as an
 * object may come later than the first key. OnDestroy() ends the 2D sound itself and leaves the
 * other two to ResourceTrack.
 */
#include "effects/tracks/SoundElementTrack.h"

#include "effects/combines/ElementCombineLocation.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayAttachInfo.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/sound/SoundObject.h"
#include "objects/sound/SoundSingleton.h"

namespace client {

bool SoundElementTrack::TryEffectLocation() {
  if (!m_location._bForcePlaySound && !concernsPlayer()) return false;
  if (!m_data._bIs3DSound)
    play2D();
  else if (!(m_data._eSoundType == eLinkTargetType::eLink2Pos ? playAtPoint() : playOnBone()))
    return false;
  m_volumes = KeyCurve(m_vKeys);
  if (m_volumes.changes()) _SetVolumeValue(m_volumes.first().x);
  return true;
}

bool SoundElementTrack::playAtPoint() {
  ObjectBaseInfo* info = SoundSingleton::Inst()->GetSoundObjectInfo(m_data._sResName);
  if (info) info->m_vPos = boundPosition() + m_data._pos;
  Vec3 noOffset;
  if (!TryCreatObject(info, noOffset)) return false;
  m_Obj.SetActive(true);  // a hidden combine is heard all the same
  return true;
}

bool SoundElementTrack::playOnBone() {
  DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  DisplayAttachInfo* request = attachRequest(m_data, m_data._uResID);
  request->strResName = m_data._sResName;
  request->bIsSound = true;
  request->eObject = eObjectType::eSoundObject;
  // By the time the part exists the keys may have moved on, so it starts with the volume last
  // noted and not with that of the request.
  request->onCreated = whileAlive([this](uint32_t handle) {
    if (auto* sound = ObjectSingleton::Inst()->_GetObject<SoundObject>(handle, false)) sound->Start();
    _SetVolumeValue(m_volume);
  });
  hang(*display, request);
  return true;
}

void SoundElementTrack::play2D() {
  _2dSoundHanlde = SoundSingleton::Inst()->Play2DSound(
      {.uResName = m_data._sResName, .uResId = m_data._uResID, .autoDestroy = true});
}

void SoundElementTrack::_SetVolumeValue(float volume) {
  m_volume = volume;
  const auto part = m_hung.lock();
  // A part on a bone comes first; without one it is the track's own object. Either may be none,
  // and the cast then gives null.
  auto* sound = dynamic_cast<SoundObject*>(part ? part->m_obj.get() : m_Obj.get());
  if (sound && sound->IsInited()) sound->SetVolumeScale(volume);
  if (_2dSoundHanlde > 0) SoundSingleton::Inst()->SetVolume(_2dSoundHanlde, volume);
}

void SoundElementTrack::OnDestroy(bool toTargetState) {
  // The handle is cleared as it is read, so a second call ends nothing twice.
  if (const int32_t handle = std::exchange(_2dSoundHanlde, 0); handle > 0 && SoundSingleton::Inst())
    SoundSingleton::Inst()->DestorySound(handle);
  m_volumes = KeyCurve();
  ResourceTrack::OnDestroy(toTargetState);
}

}  // namespace client
