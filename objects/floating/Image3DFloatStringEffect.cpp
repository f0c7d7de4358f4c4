/*
 * Reads a clip's curves at the time since the first Update and turns them into the row's place,
 * scale and colour. Play prepares the tables and empties the row, so sprites are added after it.
 * Update fills m_values, from which CollectAllData takes the world position to project.
 */
#include "objects/floating/Image3DFloatStringEffect.h"

#include <algorithm>

#include "components/animation/AnimationClipData.h"
#include "core/LDebug.h"
#include "render/RenderSingleton.h"

namespace client {

// In straight lines from key to key; outside of them, the last one's.
static float valueAt(const std::vector<CurveKey>& keys, float time) {
  for (size_t i = 1; i < keys.size(); ++i) {
    const CurveKey &from = keys[i - 1], &to = keys[i];
    // The end is excluded, so two keys at the same time are passed over without dividing by 0.
    // Keys of 0 at time 0 and 10 at time 2 give 2.5 at 0.5.
    if (from.time <= time && time < to.time)
      return from.value + (time - from.time) / (to.time - from.time) * (to.value - from.value);
  }
  return keys.back().value;
}

void Image3DFloatStringEffect::Play(std::shared_ptr<const AnimationClipData> clip, Vec3 anchor, eImage3DAlign align) {
  m_ClipData = std::move(clip);
  m_propIndexList.clear();
  // An unknown property gets the index past the end; Update skips its value but still counts its
  // length.
  for (const AnimationCurveData& curve : m_ClipData->_curves)
    m_propIndexList.push_back(size_t(std::ranges::find(s_PropNames, curve._propertyName) - s_PropNames.begin()));
  mContainer.Clear();
  mContainer.Align = align;
  m_values = {0, 0, 0, 1, 1, 1, 1, 1, 1, 1};
  m_TargetPos = anchor;
  m_startTime = -1;
  m_isFinished = false;
}

void Image3DFloatStringEffect::Update(double fTime) {
  if (m_startTime < 0) m_startTime = fTime;
  const auto age = float(fTime - m_startTime);
  float length = 0;
  for (size_t i = 0; i < m_propIndexList.size(); ++i) {
    const std::vector<CurveKey>& keys = m_ClipData->_curves[i]._keyFrame;
    if (keys.empty()) continue;
    length = std::max(length, keys.back().time);
    if (m_propIndexList[i] < m_values.size()) m_values[m_propIndexList[i]] = valueAt(keys, age);
  }
  mContainer.mScale = {m_values[3], m_values[4]};
  mContainer.mColor = {m_values[6], m_values[7], m_values[8], m_values[9]};
  m_isFinished = age > length || age >= s_maxPlayTime;
}

void Image3DFloatStringEffect::CollectAllData(Image3DBatches& batches) const {
  if (const auto pixel = ProjectToScreen(WorldPosition() + RenderSingleton::Inst()->GetCameraShakeBias()))
    mContainer.CollectAllData(batches, *pixel);
}

void Image3DEffect::Update(double fTime) {
  if (IsFinished()) return;
  Base::Update(fTime);
  // Logged once, as the Base::Update that reaches the limit also finishes the effect.
  if (fTime - m_startTime < s_maxPlayTime) return;
  LDebug::Error("FloatString is Limit Time！!！");
  LDebug::Error("飘血播放时长，已经超过最大时长5s，无法继续播放！!！");
}

}  // namespace client
