// The tracks that move a dropped item, which is a display of its own.
#pragma once

#include <optional>

#include "effects/records/BindingRecords.h"
#include "effects/tracks/ElementTrack.h"
#include "platform/object/transform.h"

namespace client {

// It is thrown to the ground, spinning.
class DropItemElementTrack final : public TrackOf<DROP_ITEM_ELEMENTDATA> {
 public:
  // The speed for a throw over this distance: `v` for short ones, faster up to a distance of 4.
  float GetSpeed(float v, float dis) const;

 private:
  using TrackOf::TrackOf;
  bool PreLoadData() override { return m_bound.bonePosition(m_data._object1Bone, m_origPos); }
  bool TryEffectLocation() override;
  bool UpdateCustom(float fDTime) override;
  void OnDestroy(bool toTargetState) override;
  void InitDropCurve(const ObjectWrapper& item);
  void turn(ObjectWrapper& item, Vec3 euler) const;

  const TrackDisplay m_item{m_location._uDropItemHandleID};
  Vec3 m_origPos, m_velocity, m_rotateSpeed;
  // It spins about the middle of what is seen of it: from its node when it was thrown, and in its own space.
  Vec3 m_centerBias, m_ownCenter;
  float m_g = 0, m_hasRunTime = 0, m_needFlyTime = 0;
  Ref<Transform> m_landNode;  // spins in its place
  bool m_begun = false;
};

// It flies to whoever picks it up.
class DropFlyElementTrack final : public TrackOf<DROP_FLY_ELEMENTDATA> {
  using TrackOf::TrackOf;
  void OnPrepareStart() override { AddDependObjectDestory(m_bound); }
  bool TryEffectLocation() override;
  bool UpdateCustom(float fDTime) override;

  const TrackDisplay m_item{m_location._uItemFlyHandleID};
  const Vec3 m_offsetDest = RandomBetween(m_data._fEndRandomRadiusMin, m_data._fEndRandomRadiusMax);
  Vec3 m_vBeginPos;
  float m_curSpeed = 0;
};

}  // namespace client
