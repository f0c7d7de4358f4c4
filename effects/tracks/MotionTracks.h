// The tracks that move or turn the bound display. Ended into their target state, they put it where it would have got.
#pragma once

#include <memory>
#include <optional>

#include "effects/records/DisplayRecords.h"
#include "effects/tracks/ElementTrack.h"

namespace client {

// Base of those that bring it to a point. Of several on one display the last to begin does; the others only take their
// time.
class DisplayMoveTrack : public ElementTrack {
 public:
  using ElementTrack::ElementTrack;

 protected:
  void OnDestroy(bool toTargetState) override;
  void takeOver();
  // Puts it at m_vBeginPos; false when it isn't there to be put. Who rides keeps his seat, and whom the server or a
  // script has put elsewhere meanwhile stays there.
  bool place();
  // A frame's step along m_vDir, at a speed that changes so in a second.
  bool slide(float acceleration, float dTime);

  Vec3 m_vBeginPos, m_vEndPos, m_vDir;  // the first moves along
  float m_curSpeed = 0;

 private:
  bool isTakenAway(const DisplayObjectVx& display) const;
  std::optional<Vec3> m_left;  // where the last step has put it
};

class MoveElementTrack final : public TrackOf<MOVE_ELEMENTDATA, DisplayMoveTrack> {
  using TrackOf::TrackOf;
  bool TryEffectLocation() override;
  bool UpdateCustom(float fDTime) override;
};

// On the ground, or on the screen in 2D games.
class KnockBackTrack final : public TrackOf<KNOCK_BACK_ELEMENTDATA, DisplayMoveTrack> {
  using TrackOf::TrackOf;
  void OnPrepareStart() override { AddDependObjectDestory(m_bound); }
  bool TryEffectLocation() override;
  bool UpdateCustom(float fDTime) override;
  bool onScreen() const { return m_data._eType == eElementType::eKnockBack2D; }
};
using KnockBackTrack2D = KnockBackTrack;

// One at a time on a display; another ends at once.
class ChargeElementTrack final : public TrackOf<CHARGE_ELEMENTDATA, DisplayMoveTrack> {
 public:
  ChargeElementTrack(const CHARGE_ELEMENTDATA& data, const FrameKeyElementData* vKeys, ElementCombine& combine)
      : TrackOf(data, vKeys, combine) {
    m_bConfigTimeCollidedEnable = false;
  }

 private:
  bool TryEffectLocation() override;
  bool UpdateCustom(float fDTime) override;
  void OnDestroy(bool toTargetState) override;
  bool UpdateDestPos();
  void face() const;
  bool atDisplay() const { return m_data._eTargetType == eLinkTargetType::eLink2Obj; }

  static inline DisplayClaims s_isInChargeElement;
  Vec3 m_targetPos;
};

class TeleportElementTrack final : public TrackOf<TELEPORT_ELEMENTDATA> {
  using TrackOf::TrackOf;
  void OnPrepareStart() override { AddDependObjectDestory(m_bound); }
  bool TryEffectLocation() override;
  void OnDestroy(bool toTargetState) override;

  std::shared_ptr<bool> m_bShow;  // how it is to be shown afterwards
};

class ObjectRotateElementTrack final : public TrackOf<OBJECT_ROTATE_ELEMENTDATA> {
  using TrackOf::TrackOf;
  bool TryEffectLocation() override;
  bool UpdateCustom(float fDTime) override { return turn(m_hasRunTime += fDTime); }
  void OnDestroy(bool toTargetState) override;
  // As it is after that many seconds.
  bool turn(float time) const;

  float m_startAngle = 0, m_hasRunTime = 0;
};

// One at a time on a display; another waits for its turn.
class AttackedShakeElementTrack final : public TrackOf<ATTACKED_SHAKE_ELEMENTDATA> {
  using TrackOf::TrackOf;
  bool TryEffectLocation() override;
  bool UpdateCustom(float fDTime) override;
  void OnDestroy(bool toTargetState) override;
  bool lastsItsTime() const override { return false; }
  // How far it can be pushed.
  float freeDistance(Vec3 from) const;

  static inline DisplayClaims s_dicShaking;
  Vec3 m_vAway;  // along the ground; shorter when the blow came from above
  float m_fDistance = 0, m_pushed = 0;
  float m_needUpdates = 0, m_updates = 0;
};

}  // namespace client
