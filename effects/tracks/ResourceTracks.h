// The tracks that show a resource at one place: on a bone, at a position, following a display, or in an orbit.
#pragma once

#include "effects/keys/FrameKeyLerpManager.h"
#include "effects/records/BindingRecords.h"
#include "effects/tracks/ElementTrack.h"

namespace client {

class AttachInfo;
class DisplayAttachInfo;

// Base of all that show a resource. Without one it has ended before it begins.
class ResourceTrack : public TrackOf<RESOURCE_ELEMENTDATA> {
 public:
  using TrackOf::TrackOf;
  bool IsDead() const override { return ElementTrack::IsDead() || m_data._uResID == 0; }
  void OnVisibleChange() override { m_Obj.SetActive(isVisible()); }

 protected:
  void OnDestroy(bool toTargetState) override;

  // The record's, or the one that the request names in its place.
  int32_t GetResID() const { return m_data.GetRealResID(&m_location); }
  // It is to be as large as the bound display.
  bool innerScale() const { return m_data._bInnerScale || m_location._bInnerScale; }
  // Makes m_Obj, sized and sorted as the request says. With innerScale() the offset grows and turns with the bound
  // display, and the caller sees it so.
  bool TryCreatEffect(Vec3 pos, Vec3& offset, float heading);
  bool TryCreatObject(ObjectBaseInfo* info, Vec3& offset);
  // The request to hang that resource on the record's bone, beside what other effects hang there.
  DisplayAttachInfo* attachRequest(const BIND_OBJECT_ELEMENTDATA& record, int32_t resId) const;
  void hang(DisplayObjectVx& display, DisplayAttachInfo* request);

  TrackObject m_Obj;
  std::weak_ptr<AttachInfo> m_hung;  // on the bone; none once it has gone by itself
};

class AttachBoneElementTrack : public TrackOf<BIND_OBJECT_ELEMENTDATA, ResourceTrack> {
 public:
  AttachBoneElementTrack(const BIND_OBJECT_ELEMENTDATA& data, const FrameKeyElementData* vKeys,
                         ElementCombine& combine);
  void OnVisibleChange() override;

 protected:
  void OnPrepareStart() override { AddDependObjectDestory(m_bound); }
  bool TryEffectLocation() override;
};

class PositionElementTrack : public TrackOf<BIND_POSITION_ELEMENTDATA, ResourceTrack> {
 public:
  PositionElementTrack(const BIND_POSITION_ELEMENTDATA& data, const FrameKeyElementData* vKeys,
                       ElementCombine& combine);

 protected:
  void OnPrepareStart() override;
  bool TryEffectLocation() override { return createAt(boundPosition()); }
  void OnObjectCreated() override;
  void OnUpdateKeyframe(float fCurTime, float fDTime) override { m_keyFrameLerp.Update(fDTime); }
  bool IsCanStop() const override;
  void OnDestroy(bool toTargetState) override;
  bool createAt(Vec3 pos);

  Vec3 m_vOffset;  // from that position, as it came out

 private:
  void _SetPosition(Vec3 pos) { m_Obj.SetPos(pos); }

  FrameKeyLerpManager m_keyFrameLerp;
  float m_LifeTimeOutter = -1;  // the request may shorten its life
};

// True when the quality allows dissolving; else it says so in the log.
bool MayDissolve(const ElementCombineLocation& location);

template <class Track>
class DissolveTrack final : public Track {
 public:
  using Track::Track;

 protected:
  bool TryEffectLocation() override { return !MayDissolve(this->m_location) || Track::TryEffectLocation(); }
};
using DissolveAttachBoneElementTrack = DissolveTrack<AttachBoneElementTrack>;
using DissolveAttachPostionElementTrack = DissolveTrack<PositionElementTrack>;

class FollowObjectElementTrack final : public TrackOf<FOLLOW_OBJECT_ELEMENTDATA, PositionElementTrack> {
 public:
  using TrackOf::TrackOf;

 protected:
  bool TryEffectLocation() override;
  void OnObjectCreated() override {}  // it plays no keys
  bool UpdateCustom(float fDTime) override;
};

class WeaponRotateElementTrack final : public TrackOf<WEAPON_ROTATE_ELEMENTDATA, PositionElementTrack> {
 public:
  using TrackOf::TrackOf;

 protected:
  bool TryEffectLocation() override;
  void OnObjectCreated() override;
  bool UpdateCustom(float fDTime) override;

 private:
  // In degrees.
  struct Turning {
    float angle = 0, speed = 0, acceleration = 0;
    float step(float dTime) { return angle += (speed += acceleration * dTime) * dTime; }
  };
  Turning m_rotate, m_revolution;
  Vec3 m_center;
  float m_revolutionRadius = 0;
};

class SpiralElementTrack final : public TrackOf<SPIRAL_ELEMENTDATA, ResourceTrack> {
 public:
  SpiralElementTrack(const SPIRAL_ELEMENTDATA& data, const FrameKeyElementData* vKeys, ElementCombine& combine)
      : TrackOf(data, vKeys, combine) {
    LimitUnUpdateLogic();
  }

 protected:
  void OnPrepareStart() override;
  bool TryEffectLocation() override;
  // Hidden, it goes on.
  void OnVisibleChange() override;
  bool UpdateCustom(float fDTime) override;

 private:
  bool findCenter(Vec3& center) const;

  float m_angle = 0, m_radius = 0, m_YUp = 0;
};

}  // namespace client
