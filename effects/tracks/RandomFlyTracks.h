// The tracks that scatter copies of a resource, which wander about on the ground, or on the screen in 2D games.
#pragma once

#include "effects/records/BindingRecords.h"
#include "effects/tracks/ElementTrack.h"

namespace client {

// The way of one copy in its plane: straight out, then in curves, and straight back when it is too far.
class RandomFlyWay {
 public:
  // The angle in degrees from +x.
  RandomFlyWay(Vec2 start, float startAngle, float maxTime, float speed, float maxRound);
  // False once its time is over.
  bool Update(float dTime);
  Vec2 position() const { return m_curPos; }

 private:
  Vec2 m_startPos, m_curPos;
  float m_maxTime, m_speed, m_maxRoundRange;
  float m_startTime;                    // for which it flies straight out
  float m_dirAngle, m_rotateSpeed = 0;  // radians
  float m_runTime = 0, m_preRandomTime = 0;
  bool m_isStart = true;
};

class RandomFlyElementTrack : public TrackOf<RANDOM_FLY_ELEMENTDATA> {
 public:
  static constexpr uint32_t kMostCopies = 256;

  RandomFlyElementTrack(const RANDOM_FLY_ELEMENTDATA& data, const FrameKeyElementData* vKeys, ElementCombine& combine)
      : TrackOf(data, vKeys, combine) {
    LimitUnUpdateLogic();
  }
  void OnVisibleChange() override;

 protected:
  bool TryEffectLocation() override;
  bool UpdateCustom(float fDTime) override;
  void OnDestroy(bool toTargetState) override;

 private:
  struct RandomFlyObject {
    RandomFlyWay way;
    TrackObject object;
  };
  bool onScreen() const { return m_data._eType == eElementType::eRandomFly2D; }

  std::vector<RandomFlyObject> m_Objs;
};
using RandomFlyElementTrack2D = RandomFlyElementTrack;

}  // namespace client
