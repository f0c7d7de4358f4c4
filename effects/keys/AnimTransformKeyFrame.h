// AnimTransformKeyFrame: moves, turns and sizes a scene object by timed keys, straight from one to the next.
//
//   AnimRenderNodeKeyData way{._type = eAnimKeyFrameType::ePos, ._keys = {{._time = 0}, {._time = 2, ._postion = to}}};
//   animator.InitData(*object, {way}, false);   // it stands on its first keys now
//   animator.Update(dTime);                     // each frame; it stops on its last ones
#pragma once

#include <vector>

#include "core/config/Enumerations.h"
#include "platform/base/math.h"
#include "platform/object/scene_object.h"

namespace client {

// A key. Its track reads the value of its own type.
struct AnimKeyFrameData {
  float _time = 0;  // seconds from the start of a cycle
  Vec3 _postion;
  Quat _rotaion{1, 0, 0, 0};
  Vec3 _scale{1, 1, 1};

  // Whatever their times.
  bool IsEqual(const AnimKeyFrameData& other) const {
    return _postion == other._postion && _rotaion == other._rotaion && _scale == other._scale;
  }
};

// A track: the keys of one of the object's local values.
struct AnimRenderNodeKeyData {
  eAnimKeyFrameType _type = eAnimKeyFrameType::eUnKnow;  // ePos, eRotate or eScale
  std::vector<AnimKeyFrameData> _keys;                   // by time
  int32_t _delayTime = 0;                                // seconds before it runs
  int32_t _loopTime = 0;                                 // cycles after the first
};

class AnimTransformKeyFrame {
 public:
  // With autoDelSameNode keys that change nothing are dropped. A track of another type is logged and left out.
  void InitData(SceneObject& bindObj, std::vector<AnimRenderNodeKeyData> datas, bool autoDelSameNode);
  void AddKeyType(AnimRenderNodeKeyData data, bool autoDelSameNode);
  void Update(float dTime);
  // From the beginning, and that many seconds on.
  void Restart(float offset);
  void Stop() { play(false); }
  void Start() { play(true); }
  void Destroy() { *this = {}; }

  const std::vector<AnimRenderNodeKeyData>& Data() const { return m_keyframedata; }
  // The first track of that type, or none.
  const AnimRenderNodeKeyData* GetKeyQuaRotateData() const { return first(eAnimKeyFrameType::eRotate); }
  const AnimRenderNodeKeyData* TransfromKeyData() const { return first(eAnimKeyFrameType::eTransform); }

 private:
  // How far a track is.
  struct Action {
    size_t track;
    AnimKeyFrameData current;
    float m_absoluteTime = 0, m_waitTime = 0;  // within the cycle, and of the delay
    size_t m_nFrameIndex = 0;                  // the key that it goes to
    int32_t m_hasLoopTime = 0;
    bool m_isPlaying = true, m_isFinished = false;
  };
  void ReSetInitData(Action& action) const;
  void Update(Action& action, float dTime) const;
  void UpdateKey(Action& action, float dTime) const;
  void UpdateValue(const Action& action) const;
  void play(bool playing);
  const AnimRenderNodeKeyData* first(eAnimKeyFrameType type) const;

  Ref<SceneObject> m_bindRendObject;
  std::vector<AnimRenderNodeKeyData> m_keyframedata;
  std::vector<Action> m_keyframeAct;
};

}  // namespace client
