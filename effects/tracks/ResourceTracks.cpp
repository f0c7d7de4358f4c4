/*
 * Shows a resource at the bound display, hung on a bone, set at a position, following it, or
 * circling it. Tracks with an object of their own fill a record, scale and shift it, and hand it
 * to makeObject; the object may be ready only later, so first poses are set in OnObjectCreated or
 * in later updates. The bone track instead sends an attach request and keeps a weak reference to
 * the part. ResourceTrack::OnDestroy releases either kind.
 */
#include "effects/tracks/ResourceTracks.h"

#include <cmath>

#include "core/config/EngineQualitySet.h"
#include "core/config/GlobalConfig.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/features/AttachFeature.h"
#include "scene/SceneSingleton.h"

namespace client {

bool ResourceTrack::TryCreatEffect(Vec3 pos, Vec3& offset, float heading) {
  ObjectBaseInfo* info = objectRecord(GetResID(), pos, heading);
  // The order in the record stands unless the location sets one of its own.
  if (info && m_location._sortingOrder != m_location.kNoSortingOrder) info->m_nSortingOrder = m_location._sortingOrder;
  return TryCreatObject(info, offset);
}

// The offset goes in and out: with inner scale it comes back scaled and turned, and callers keep
// that value for later frames. An offset of 1 on a display scaled by 2 becomes 2. Without a record
// nothing is made.
bool ResourceTrack::TryCreatObject(ObjectBaseInfo* info, Vec3& offset) {
  if (!info) return false;
  info->m_vScale = locationScale(info->m_vScale);
  if (innerScale() && m_bound.get()) {
    info->m_vScale *= m_bound.scale();
    offset = RotateToWorld(offset * m_bound.scale(), GetSourceRot());
  }
  info->m_vPos += offset;
  return makeObject(m_Obj, info);
}

DisplayAttachInfo* ResourceTrack::attachRequest(const BIND_OBJECT_ELEMENTDATA& record, int32_t resId) const {
  DisplayAttachInfo* request = DisplayAttachInfo::NewEmpty_Engine(record._object1Bone, resId, false, 0);
  // The added scale counts on top of 1 before the factor: 0.5 added and a factor of 2 give 3.
  request->fScale = (m_location._fAddScale + 1) * m_location._fMultiScale;
  request->vpos = innerScale() ? record._pos * request->fScale : record._pos;
  request->bUseDisplaySize = record._bAutoDisplayScale;
  request->fPlaySpeed = GetEffectUpdateScaleFactor();
  request->bShares = true;
  return request;
}

void ResourceTrack::hang(DisplayObjectVx& display, DisplayAttachInfo* request) {
  // Read before the request is handed over, which is not touched again afterwards.
  const eBoneName bone = request->ebone;
  if (display.attachments().AttachByInfo(request))
    m_hung = display.feature<AttachFeature>().GetBoneAttachInfo(bone).back();
}

void ResourceTrack::OnDestroy(bool toTargetState) {
  m_Obj.Delete();
  // Emptying m_hung first makes a second call harmless to other parts, and a part that has already
  // gone locks to null, so nothing is detached.
  const auto part = std::exchange(m_hung, {}).lock();
  const DisplayObjectVx* display = m_bound.get();
  if (auto* attach = part && display ? display->findFeature<AttachFeature>() : nullptr) attach->DetachPart(*part);
}

bool MayDissolve(const ElementCombineLocation& location) {
  if (!EngineQualitySet::s_OpenRunTimerDissolve)
    LDebug::Log("engine close dissolve effect，can not play element ", location._uElementCombineID);
  return EngineQualitySet::s_OpenRunTimerDissolve;
}

// --- On a bone

AttachBoneElementTrack::AttachBoneElementTrack(const BIND_OBJECT_ELEMENTDATA& data, const FrameKeyElementData* vKeys,
                                               ElementCombine& combine)
    : TrackOf(data, vKeys, combine) {
  LimitUnUpdateLogic();
  if (data._uResID == 0 && !data._sResName.empty())
    LDebug::Error("绑定骨骼所px需资源id信息资源表中无px法找到", data._sResName);
}

bool AttachBoneElementTrack::TryEffectLocation() {
  DisplayObjectVx* display = m_bound.ready();
  if (m_data._sResName.empty() || !display) return false;
  DisplayAttachInfo* request = attachRequest(m_data, GetResID());
  request->bFollowAbsoluteSize = true;
  request->bIsScaleOffset = m_data._bIsScaleOffset;
  request->fScaleDelta = m_data._fScaleDelta;
  request->bNeedRotation = m_data._bNeedRotation;
  request->iSortingOrder =
      m_location._sortingOrder == m_location.kNoSortingOrder ? m_data._iSortingOrder : m_location._sortingOrder;
  request->uRov = m_location._uROVMask;
  hang(*display, request);
  // The track may have been hidden before the part existed, so the new part has to be told.
  if (!isVisible()) OnVisibleChange();
  return true;
}

void AttachBoneElementTrack::OnVisibleChange() {
  if (const auto part = m_hung.lock()) part->SetAttachVisible(isVisible());
}

// --- At a position

PositionElementTrack::PositionElementTrack(const BIND_POSITION_ELEMENTDATA& data, const FrameKeyElementData* vKeys,
                                           ElementCombine& combine)
    : TrackOf(data, vKeys, combine) {
  const auto& lives = m_location._dicTrackLifeTimeOutter;
  // Lifetimes are stored under the index less one: the track with index 3 looks up 2. Without an
  // entry m_LifeTimeOutter keeps its value.
  if (const auto life = lives.find(GetSelfIndex() - 1); life != lives.end()) m_LifeTimeOutter = life->second;
  LimitUnUpdateLogic();
}

void PositionElementTrack::OnPrepareStart() {
  // The binding points to this track, so OnDestroy takes it out again, whatever the game type.
  if (GlobalConfig::GameType() == GlobalConfig::s_GamePelqPelq)
    m_location._SetPostition.add(bind<&PositionElementTrack::_SetPosition>(this));
}

// Picks the random part of the offset once, so the object keeps it for its whole life. The key
// frames start from the pose that the object got here, and from its scale only with inner scale,
// otherwise from 1.
bool PositionElementTrack::createAt(Vec3 pos) {
  m_vOffset = m_data._vOffsetCenter;
  if (m_data._bRandomRadius) m_vOffset += RandomBetween(m_data._vOffsetCenterR1, m_data._vOffsetCenterR2);
  if (!TryCreatEffect(pos, m_vOffset, m_data._bUseCustomRotate ? GetSourceRot() : 0)) return false;
  const ObjectWrapper& object = *m_Obj.get();
  m_keyFrameLerp.InitLerp(object.GetVecRotate(), m_vKeys, object.GetPos(),
                          innerScale() && m_bound.get() ? object.GetScale() : Vec3(1));
  return true;
}

void PositionElementTrack::OnObjectCreated() {
  if (SceneObject* node = m_Obj.node()) m_keyFrameLerp.ObjectInit(*node);
}

// The outer lifetime counts from the begin time: begun at 1 with a lifetime of 2, it can stop at
// 3. At 0 or below the base rule alone decides.
bool PositionElementTrack::IsCanStop() const {
  return (m_bStart && m_LifeTimeOutter > 0 && m_fCurUpdateTime >= m_fBeginTime + m_LifeTimeOutter) ||
         ElementTrack::IsCanStop();
}

void PositionElementTrack::OnDestroy(bool toTargetState) {
  // The key frames work on the object's node, so they are ended before the base deletes the
  // object.
  m_keyFrameLerp.Destroy();
  m_location._SetPostition.remove(bind<&PositionElementTrack::_SetPosition>(this));
  ResourceTrack::OnDestroy(toTargetState);
}

// --- Following a display

bool FollowObjectElementTrack::TryEffectLocation() {
  Vec3 pos;
  // The order matters: the dependency is added only once the bone has a position, and the object
  // is made last.
  return m_bound.bonePosition(m_data._eFollowBone, pos) && AddDependObjectDestory(m_bound) && createAt(pos);
}

bool FollowObjectElementTrack::UpdateCustom(float fDTime) {
  constexpr int32_t kDying[] = {10, 39};  // animations
  ObjectWrapper* object = m_Obj.ready();
  if (!object) return true;
  DisplayObjectVx* display = m_bound.ready();
  // A display that exists but isn't ready is waited for. Once it is gone, the object stays where
  // it is unless it is to end with the display.
  if (!display) return m_bound.get() || !m_data._bFollowObjDestory;
  if (const int32_t playing = display->animation().GetCurAnim();
      m_data._bFollowObjDestory && (playing == kDying[0] || playing == kDying[1]))
    return false;

  Vec3 pos;
  m_bound.bonePosition(m_data._eFollowBone, pos);
  // Visibility is copied in each frame, because the object isn't a child of the display.
  object->SetVisible(display->visibility().IsDisplayReallyShow(false));
  if (m_data._bForceToGround)
    pos.y = m_location._WorldType == eWorldType::eTrueWorld
                ? SceneSingleton::Inst()->GetHeight(eWorldType::eTrueWorld, pos.x, pos.z)
                : display->motion().GetMapPos().y;
  object->SetPos(pos + m_vOffset);
  // Sorting follows the position, unless the location has fixed it, and is set only when it
  // changes.
  if (const int32_t order = orderOfDisplays(object->GetPos());
      m_location._sortingOrder == m_location.kNoSortingOrder && order != object->GetObjectBaseInfo()->m_nSortingOrder)
    object->SetSortingOrder(order);
  if (const DisplayObjectVx* other = m_other.get(); other && !m_data._bUseCustomRotate)
    m_Obj.turnTo(other->motion().GetMapPos());
  return true;
}

// --- In an orbit

bool WeaponRotateElementTrack::TryEffectLocation() {
  const DisplayObjectVx* display = m_bound.ready();
  if (!display || !createAt(boundPosition())) return false;
  const float heading = display->_GetInnerObject()->nodeTurn().y;
  // Turns become degrees: a speed of 0.5 gives 180, an acceleration of 0.5 gives 360.
  m_rotate = {heading, m_data._fsRotateSpeed * 360, m_data._fsRotateAcc * 720};
  m_revolution = {heading, m_data._fsRevolutionSpeed * 360, m_data._fsRevolutionAcc * 720};
  m_revolutionRadius = m_data._fsRevolutionRadius * (innerScale() ? m_bound.scale().x : 1);
  // Taken once, so the orbit stays where it began even if the display walks away.
  m_center = boundPosition() + m_vOffset;
  return true;
}

void WeaponRotateElementTrack::OnObjectCreated() {
  ObjectWrapper& object = *m_Obj.get();
  if (m_data._fsAutoRotZ) object.SetEuler(0, 0, 90);
  object.SetScale(Vec3(m_data._fsObjectScale));
  // A step of no time puts the object on its orbit at once, without moving it along.
  UpdateCustom(0);
}

bool WeaponRotateElementTrack::UpdateCustom(float fDTime) {
  if (!m_bound.get()) return false;
  if (ObjectWrapper* object = m_Obj.get()) {
    object->SetRot(std::fmod(m_rotate.step(fDTime), 360.f));
    // Angle 0 lies towards +z and 90 degrees towards +x; only x and z are set, so the height
    // stays.
    const float angle = m_revolution.step(fDTime) * kDegreesToRadians;
    object->SetPosXZ(m_center.x + m_revolutionRadius * std::sin(angle),
                     m_center.z + m_revolutionRadius * std::cos(angle));
  }
  return true;
}

void SpiralElementTrack::OnPrepareStart() {
  if (m_data._eSpiralType == eLinkTargetType::eLink2Obj) AddDependObjectDestory(m_bound);
}

// A fixed position gives a centre even without a display; otherwise false means that the display
// is gone, which ends the spiral.
bool SpiralElementTrack::findCenter(Vec3& center) const {
  center = boundPosition();
  if (m_data._eSpiralType == eLinkTargetType::eLink2Pos) return true;
  const DisplayObjectVx* display = m_bound.get();
  if (display) center = display->motion().GetMapPos();
  return display;
}

bool SpiralElementTrack::TryEffectLocation() {
  m_angle = m_data._fAngleDefault;
  m_radius = m_data._fRadiusDefault;
  m_YUp = m_data._fYUpDefault;
  Vec3 center;
  if (m_data._eSpiralType != eLinkTargetType::eLink2Pos && !m_bound.ready()) return false;
  if (!findCenter(center) || !makeObject(m_Obj, objectRecord(m_data._uResID, center, GetSourceRot()))) return false;
  m_Obj.SetActive(true);
  OnVisibleChange();
  return true;
}

void SpiralElementTrack::OnVisibleChange() {
  if (ObjectWrapper* object = m_Obj.get()) object->SetVisible(isVisible());
}

bool SpiralElementTrack::UpdateCustom(float fDTime) {
  Vec3 center;
  if (!findCenter(center)) return false;
  // The angle goes straight into cos and sin, so it is in radians, with 0 towards +x. m_YUp is
  // used as the height itself and isn't added to that of the centre.
  m_angle += m_data._fAngelSpeed * fDTime;
  m_radius += m_data._fRadiusSpeed * fDTime;
  m_YUp += m_data._fYUpSpeed * fDTime;
  m_Obj.SetPos({center.x + m_radius * std::cos(m_angle), m_YUp, center.z + m_radius * std::sin(m_angle)});
  return true;
}

}  // namespace client
