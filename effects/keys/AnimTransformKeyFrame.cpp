/*
 * Moves a scene object along key frames of position, rotation and scale. Each usable track gets an
 * action, which holds its clock, its current value and the index of the key ahead. Update takes
 * the track's delay off the elapsed time, UpdateKey moves the value on and handles repeats, and
 * UpdateValue writes it to the object's local transform.
 */
#include "effects/keys/AnimTransformKeyFrame.h"

#include <algorithm>
#include <cmath>

#include "platform/base/geometry.h"
#include "platform/base/log.h"
#include "platform/base/rounding.h"
#include "platform/object/transform.h"

namespace client {

using Keys = std::vector<AnimKeyFrameData>;

// Those that differ from a neighbour, with the first and the last; only the first when all are the same.
static Keys withoutRepeats(const Keys& keys) {
  // The list must not be empty. Values A, A, A, B at times 0, 1, 2, 3 keep the keys at 0, 2 and 3:
  // the key at 2 holds A until then, and without it the value would slide towards B from the
  // start.
  Keys kept{keys.front()};
  for (size_t i = 1; i + 1 < keys.size(); ++i)
    if (!keys[i].IsEqual(keys[i - 1]) || !keys[i].IsEqual(keys[i + 1])) kept.push_back(keys[i]);
  if (kept.size() > 1 || !keys.back().IsEqual(keys.front())) kept.push_back(keys.back());
  return kept;
}

void AnimTransformKeyFrame::InitData(SceneObject& bindObj, std::vector<AnimRenderNodeKeyData> datas,
                                     bool autoDelSameNode) {
  Destroy();
  // Must be set before the tracks are added, since each puts its first value on the object. The
  // object is not owned.
  m_bindRendObject = &bindObj;
  for (AnimRenderNodeKeyData& data : datas) AddKeyType(std::move(data), autoDelSameNode);
}

void AnimTransformKeyFrame::AddKeyType(AnimRenderNodeKeyData data, bool autoDelSameNode) {
  AnimRenderNodeKeyData& track = m_keyframedata.emplace_back(std::move(data));
  // An empty track, like one of unknown type below, stays in the list for first() but gets no
  // action, so the code for actions can rely on at least one key.
  if (track._keys.empty()) return;
  if (autoDelSameNode) track._keys = withoutRepeats(track._keys);
  const eAnimKeyFrameType type = track._type;
  if (type != eAnimKeyFrameType::ePos && type != eAnimKeyFrameType::eRotate && type != eAnimKeyFrameType::eScale)
    return logError("未知K帧动画类型");
  // The action refers to its track by index, as a pointer would break when the list grows.
  m_keyframeAct.push_back({m_keyframedata.size() - 1});
  ReSetInitData(m_keyframeAct.back());
  UpdateValue(m_keyframeAct.back());
}

void AnimTransformKeyFrame::Update(float dTime) {
  for (Action& action : m_keyframeAct) Update(action, dTime);
}

void AnimTransformKeyFrame::Restart(float offset) {
  for (Action& action : m_keyframeAct) {
    const float cycle = m_keyframedata[action.track]._keys.back()._time;
    action = {action.track};
    // The Update below adds one more loop itself. For a cycle of 2, an offset of 5 and no delay, 5
    // / 2 - 1 gives 1, Update makes it 2, and the clock stands at 1.
    if (offset > cycle && cycle > 0) action.m_hasLoopTime = truncate(offset / cycle - 1);
    ReSetInitData(action);
    Update(action, offset);
  }
}

void AnimTransformKeyFrame::play(bool playing) {
  for (Action& action : m_keyframeAct) action.m_isPlaying = playing;
}

// The result points into the track list and is good until that list changes.
const AnimRenderNodeKeyData* AnimTransformKeyFrame::first(eAnimKeyFrameType type) const {
  const auto found = std::ranges::find(m_keyframedata, type, &AnimRenderNodeKeyData::_type);
  return found == m_keyframedata.end() ? nullptr : &*found;
}

void AnimTransformKeyFrame::ReSetInitData(Action& action) const {
  action.current = m_keyframedata[action.track]._keys.front();
  action.m_absoluteTime = 0;
  // The index names the key ahead. If the first key lies later than 0, it is itself ahead, and its
  // value is held until then.
  action.m_nFrameIndex = action.current._time > 0 ? 0 : 1;
}

void AnimTransformKeyFrame::Update(Action& action, float dTime) const {
  const AnimRenderNodeKeyData& track = m_keyframedata[action.track];
  if (track._keys.size() < 2 || action.m_isFinished || !action.m_isPlaying) return;
  if (const float delay = float(track._delayTime); action.m_waitTime < delay) {
    // Shows the starting value while the delay runs.
    if (action.m_waitTime == 0) UpdateKey(action, 0);
    action.m_waitTime += dTime;
    if (action.m_waitTime <= delay || action.m_isFinished) return;
    // Just the time beyond the delay counts: with a delay of 1, 0.9 waited and a step of 0.3, the
    // keys advance by 0.2.
    dTime = action.m_waitTime - delay;
  }
  UpdateKey(action, dTime);
}

void AnimTransformKeyFrame::UpdateKey(Action& action, float dTime) const {
  const AnimRenderNodeKeyData& track = m_keyframedata[action.track];
  const Keys& keys = track._keys;
  const float cycle = keys.back()._time;
  float from = action.m_absoluteTime, now = from + dTime;
  if (now >= cycle || cycle <= 0) {
    // _loopTime counts the repeats after the first pass, so 0 plays once and 2 plays three times.
    // A cycle without length ends at once on its last key, which also keeps 0 out of the fmod.
    if (++action.m_hasLoopTime > track._loopTime || cycle <= 0) {
      action.m_isFinished = true;
      action.current = keys.back();
      return UpdateValue(action);
    }
    ReSetInitData(action);
    from = 0;
    // The surplus goes into the next pass: 2.5 in a cycle of 2 becomes 0.5.
    now = std::fmod(now, cycle);
  }
  action.m_absoluteTime = now;
  // The last key lies ahead, so this ends.
  for (; keys[action.m_nFrameIndex]._time <= now; ++action.m_nFrameIndex) {
    // Starting again from the exact key keeps errors of earlier steps from adding up.
    action.current = keys[action.m_nFrameIndex];
    from = action.current._time;
  }

  // That share of what is left of the way.
  const AnimKeyFrameData& to = keys[action.m_nFrameIndex];
  // The value starts from where the last step left it, not from the last key. From 0 to 10 over 2
  // seconds, a step of 0.5 has share 0.25 and gives 2.5; the next has 0.5 / 1.5 and gives 5. The
  // key ahead is later than now, so the divisor is above 0.
  const float share = (now - from) / (to._time - from);
  AnimKeyFrameData& value = action.current;
  value._postion += (to._postion - value._postion) * share;
  value._scale += (to._scale - value._scale) * share;
  if (track._type == eAnimKeyFrameType::eRotate) {
    // The shorter way; half a turn, which is as long either way, goes as its keys count.
    const Quat nearer = glm::dot(value._rotaion, to._rotaion) < -1e-4f ? -to._rotaion : to._rotaion;
    const float t = std::clamp(share, 0.f, 1.f);
    // A weighted sum of two unit quaternions is in general shorter than 1, so it is brought back
    // to unit length.
    value._rotaion = normalized(value._rotaion * (1 - t) + nearer * t);
  }
  UpdateValue(action);
}

void AnimTransformKeyFrame::UpdateValue(const Action& action) const {
  if (!m_bindRendObject) return;
  Transform& transform = m_bindRendObject->transform();
  switch (m_keyframedata[action.track]._type) {
    case eAnimKeyFrameType::ePos:
      return transform.setLocalPosition(action.current._postion);
    case eAnimKeyFrameType::eScale:
      return transform.setLocalScale(action.current._scale);
    // Rotation is the one type left here, as AddKeyType makes no action for unknown ones.
    default:
      return transform.setLocalRotation(action.current._rotaion);
  }
}

}  // namespace client
