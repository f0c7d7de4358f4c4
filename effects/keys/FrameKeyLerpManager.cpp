/*
 * Turns an element's key channels into tracks for AnimTransformKeyFrame, with the object's own
 * position, turn and scale worked into each key. InitLerp must come before ObjectInit, which hands
 * the tracks to the animator. Without tracks the object is left as it is.
 */
#include "effects/keys/FrameKeyLerpManager.h"

#include "core/config/RenderConfig.h"
#include "effects/keys/FrameKeyElementData.h"
#include "platform/base/geometry.h"

namespace client {

void FrameKeyLerpManager::InitLerp(Vec3 euler, const FrameKeyElementData* data, Vec3 srcMapPos, Vec3 scale) {
  if (LerpEnable() || !data) return;
  const auto add = [this](eAnimKeyFrameType type, const FrameKeyVector_3DTypeData& channel, auto setValue) {
    // An empty channel makes no track, so that value of the object isn't animated. If all are
    // empty, LerpEnable() stays false and a later InitLerp can still fill them.
    if (channel._keyFrames.empty()) return;
    AnimRenderNodeKeyData& track = m_animKeys.emplace_back();
    track._type = type;
    for (const FrameKeyVector_3DValueData& key : channel._keyFrames) {
      track._keys.push_back({._time = key._frame});
      setValue(track._keys.back(), key._value);
    }
  };
  const Quat turn = quatFromEuler(euler);
  add(eAnimKeyFrameType::ePos, data->offsetFrame, [&](AnimKeyFrameData& key, Vec3 value) {
    // Scaled before it is turned, so the scale works along the object's own axes: (1, 0, 0) at
    // scale (2, 1, 1) is (2, 0, 0), and only then turned.
    Vec3 offset = turn * (value * scale);
    RenderConfig::Pos2MapWorld(offset);
    key._postion = srcMapPos + offset;
  });
  add(eAnimKeyFrameType::eRotate, data->rotationFrame,
      [&](AnimKeyFrameData& key, Vec3 value) { key._rotaion = turn * quatFromEuler(value); });
  add(eAnimKeyFrameType::eScale, data->scaleFrame,
      [&](AnimKeyFrameData& key, Vec3 value) { key._scale = value * scale; });
}

void FrameKeyLerpManager::ObjectInit(SceneObject& node) {
  if (!LerpEnable()) return;
  m_animAct.InitData(node, m_animKeys, false);
  m_animAct.Update(0);
}

}  // namespace client
