// FrameKeyLerpManager: plays the keys of an element on its effect object, relative to where and how that was made.
#pragma once

#include "effects/keys/AnimTransformKeyFrame.h"

namespace client {

class FrameKeyElementData;

class FrameKeyLerpManager {
 public:
  // For an object with these Euler angles at that position; `scale` multiplies offsets and sizes. Once it has found
  // keys, another call does nothing.
  void InitLerp(Vec3 euler, const FrameKeyElementData* data, Vec3 srcMapPos, Vec3 scale);
  // The object's node is there: it goes to the first keys.
  void ObjectInit(SceneObject& node);
  void Update(float dTime) { m_animAct.Update(dTime); }
  void Restart(float offset) { m_animAct.Restart(offset); }
  void Destroy() { *this = {}; }
  bool LerpEnable() const { return !m_animKeys.empty(); }

 private:
  std::vector<AnimRenderNodeKeyData> m_animKeys;
  AnimTransformKeyFrame m_animAct;
};

}  // namespace client
