/*
 * Lends a display a changed look for as long as an element lasts: an animation, after-images, a
 * flash, visibility, sinking or size. A start that needs a display returns false when it isn't
 * ready, and OnDestroy takes back what was lent. Several tracks may act on one display, so shared
 * static lists keep who is at work on it. A track must enter itself at its start and leave at its
 * end, as that decides whether there is anything to undo and what is put back.
 */
#include "effects/tracks/LookTracks.h"

#include <algorithm>

#include "core/config/GlobalConfig.h"
#include "objects/animation/UseEventData.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/features/AfterImageFeature.h"
#include "platform/object/transform.h"

namespace client {

bool AnimationElementTrack::TryEffectLocation() {
  DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  UseEventData* event = UseEventData::Take();
  event->_nEvent = m_data._uAnimEvent;
  event->_exr = m_data._uAnim;
  if (m_data._uAnimEndTime > 0) event->_fEndTime = float(m_data._uAnimEndTime) * GlobalConfig::s_fAnimFPS;
  if (m_data._bPosBindSource) {
    event->_onAnimEnd = m_location._SrcSkillAnimEventEnd;
    event->_onInterrupt = m_location._SrcSkillAnimEventInterrupt;
  }
  event->_onEndPrm = -1;
  event->_exrn = m_location._useCallIDSkillAnimEvent;
  // The rate is set before the event is passed on, so that it is in place when the animation is
  // asked for. It comes from the same side, source or target, that this track is bound to.
  display->animation().SetPlayRate(
      m_data._uAnim, m_data._bPosBindSource ? m_location._fSrcUpdateScaleFactor : m_location._fDestUpdateScaleFactor);
  display->animation().PassEvent(event);
  return true;
}

// --- After-images, flash

bool AfterImageElementTrack::TryEffectLocation() {
  DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  s_isAfterHandleIDs.add(m_bound);
  auto& trail = display->feature<AfterImageFeature>();
  trail.Clear();
  trail.lent = {true, m_data._imgMixColor, m_data._imgDuration, m_data._imgInterval};
  return true;
}

void AfterImageElementTrack::OnDestroy(bool toTargetState) {
  DisplayObjectVx* display = m_bound.get();
  // With two trails on one display, the first to end leaves it on, as the display is still listed;
  // the loan ends with the last. A track that never started isn't listed and changes nothing.
  if (s_isAfterHandleIDs.remove(m_bound) && display && !s_isAfterHandleIDs.has(*display))
    display->feature<AfterImageFeature>().lent.reset();
}

bool ColorElementTrack::TryEffectLocation() {
  // Without light the track runs but isn't listed, so OnDestroy has nothing to undo.
  if (!m_data._light) return true;
  DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  s_flashing.push_back(this);
  display->look().LendFlashLevel(m_data._lightValue);
  return true;
}

void ColorElementTrack::OnDestroy(bool toTargetState) {
  DisplayObjectVx* display = m_bound.get();
  if (!std::erase(s_flashing, this) || !display) return;
  std::optional<float> level;
  // The last match wins, which is the track that started latest. With 0.3 and then 0.8, the end of
  // the second brings back 0.3, while the end of the first keeps 0.8.
  for (const ColorElementTrack* other : s_flashing)
    if (other->m_bound.get() == display) level = other->m_data._lightValue;
  // With no other flash left, the level is cleared only on the way to the target state; otherwise
  // it stays as it is.
  if (toTargetState || level) display->look().LendFlashLevel(level);
}

// --- Hiding

bool ShowObjectElementTrack::TryEffectLocation() {
  DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  m_bShow = display->visibility().ShowMeanwhile(m_data._bShow);
  return true;
}

void ShowObjectElementTrack::OnDestroy(bool toTargetState) {
  // Empty when the start never got to change anything, and then nothing is restored.
  const std::optional<bool> shown = letGo(m_bShow);
  if (DisplayObjectVx* display = m_bound.get(); display && toTargetState && shown)
    display->visibility().SetShow(*shown);
}

bool InverseVisibleElementTrack::TryEffectLocation() {
  const DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  // A second inversion would cancel the first, so the states go through s_inverted instead of
  // belonging to one track alone.
  m_preState = s_inverted.share(m_bound, [&] {
    States states;
    if (SceneObject* node = display->node())
      for (Transform* child : std::vector(node->transform().children())) InverseVisible(child->object(), states);
    return states;
  });
  return true;
}

// Notes the state before flipping it, so that OnDestroy can put back exactly that. The search goes
// on below a match, and nested matches are flipped too.
void InverseVisibleElementTrack::InverseVisible(SceneObject& node, States& states) {
  if (node.name().find(m_data.s_DEFAULT_NAME) != std::string::npos) {
    states.emplace_back(&node, node.active());
    node.setActive(!node.active());
  }
  for (Transform* child : std::vector(node.transform().children())) InverseVisible(child->object(), states);
}

void InverseVisibleElementTrack::OnDestroy(bool toTargetState) {
  // Also when the display is gone: its model may serve the next one.
  for (const auto& [node, active] : letGo(m_preState).value_or(States()))
    if (node && toTargetState) node->setActive(active);
}

// --- Sinking

bool DisplayDeadElementTrack::TryEffectLocation() {
  DisplayObjectVx* display = m_bound.ready();
  if (!display) {
    // Without a display it ends at once instead of trying again, as there is nothing left to sink.
    EngineDestroy();
    return false;
  }
  m_sunk = {};
  m_hasRunTime = 0;
  display->look().DisableShadow();
  return true;
}

bool DisplayDeadElementTrack::show(float time, float alpha) {
  DisplayObjectVx* display = m_bound.get();
  if (!display || !m_bEffectedLocation) return false;
  // The whole way sunk by this time; the display is moved only by the difference from the last
  // call, so moves made by others survive. At speed 2 downwards, going from 0.5 to 0.6 seconds
  // moves it from 1 to 1.2, that is by 0.2.
  const Vec3 sunk = m_data._vDropDir * (m_data._fDropSpeed * time);
  if (!display->_GetInnerObject()->LedPose()) {
    const Vec3 pos = display->motion().GetPos() + sunk - std::exchange(m_sunk, sunk);
    display->motion().SetPosXYZ(pos.x, pos.y, pos.z);
  }
  display->look().ForceSetAlpha(alpha);
  return true;
}

bool DisplayDeadElementTrack::UpdateCustom(float fDTime) {
  m_hasRunTime += fDTime;
  // Without a duration it is done straight away, which also avoids dividing by 0. With a target
  // alpha of 0.2, halfway gives 1 - 0.8 * 0.5 = 0.6.
  const float done = m_data.duration() > 0 ? m_hasRunTime / m_data.duration() : 1;
  return show(m_hasRunTime, std::max(0.f, 1 - (1 - m_data._fTargetAlpha) * done));
}

void DisplayDeadElementTrack::OnDestroy(bool toTargetState) {
  // Jumps to the final depth and alpha, however far the frames have got.
  if (toTargetState) show(m_data.duration(), m_data._fTargetAlpha);
}

// --- Size

bool ObjectScaleElementTrack::TryEffectLocation() {
  const DisplayObjectVx* display = m_bound.ready();
  if (!display) return false;
  // One scale track at a time for each display; the warning comes once per track, though the start
  // may be tried again.
  if (s_scaleingDisplayID.has(*display)) {
    if (!std::exchange(m_warned, true))
      LDebug::Warning("已经存在缩px放轨迹作用于px形象，无法继续添加!!", m_bound.handle(), {}, 2);
    return false;
  }
  s_scaleingDisplayID.add(m_bound);
  const Vec3 size = m_bound.scale();
  std::erase_if(s_sizes, [](const Size& one) { return !one.display.get(); });
  const auto noted = std::ranges::find(s_sizes, display, [](const Size& one) { return one.display.get(); });
  // A noted size still counts only if the display has kept it. With an own size of 2 shown as 3
  // the track goes on from scale 1.5; if the size has changed since, the present one is taken as
  // its own.
  m_ownSize = noted != s_sizes.end() && noted->shown == size ? noted->own : size;
  m_curScale = m_ownSize.x != 0 ? size.x / m_ownSize.x : 1;
  m_distance = std::abs(m_data._fTargetScale - m_curScale);
  m_hasRuntime = 0;
  return true;
}

bool ObjectScaleElementTrack::UpdateCustom(float fDTime) {
  const DisplayObjectVx* display = m_bound.get();
  if (!display || m_data.duration() == 0) return false;
  if (!m_bEffectedLocation) return true;
  // Covers m_distance in the given seconds without overshooting: from 1 to 1.5 in 0.5 seconds, a
  // frame of 0.1 adds 0.1. With no seconds given it changes by 1 a second.
  const auto goTo = [&](float scale, float seconds) {
    const float step = std::max(0.f, (seconds > 0 ? m_distance / seconds : 1) * fDTime);
    m_curScale = m_curScale < scale ? std::min(m_curScale + step, scale) : std::max(m_curScale - step, scale);
  };
  const float before = m_curScale;
  // With in and out, it grows first, holds, and returns to 1 when the remaining time is down to
  // _fOutScaleTime: with a duration of 3 and 1 for the way out, after 2 seconds.
  if (!m_data._bUseInOut)
    goTo(m_data._fTargetScale, m_data.duration());
  else if (m_hasRuntime < m_data._fInScaleTime)
    goTo(m_data._fTargetScale, m_data._fInScaleTime);
  else if (m_data._fOutScaleTime >= m_data.duration() - m_hasRuntime)
    goTo(1, m_data._fOutScaleTime);
  else
    m_curScale = m_data._fTargetScale;
  m_hasRuntime += fDTime;
  if (m_curScale != before) show(*display, m_curScale);
  return true;
}

void ObjectScaleElementTrack::show(const DisplayObjectVx& display, float scale) {
  DynamicObject* object = display._GetInnerObject();
  if (!object) return;
  const auto noted = std::ranges::find(s_sizes, &display, [](const Size& one) { return one.display.get(); });
  // Somebody else has given it another size since.
  if (const Vec3 now = object->GetScale(); now != (noted != s_sizes.end() ? noted->shown : m_ownSize)) m_ownSize = now;
  const Vec3 size = m_ownSize * scale;
  object->SetScale(size);
  if (noted != s_sizes.end()) s_sizes.erase(noted);
  // Kept beyond the end of the track, so that the next one can tell the display's own size from
  // the scaled one. At scale 1 the two are the same and nothing needs noting.
  if (scale != 1) s_sizes.push_back({m_bound, m_ownSize, size});
}

void ObjectScaleElementTrack::OnDestroy(bool toTargetState) {
  const DisplayObjectVx* display = m_bound.get();  // a new model may be on its way
  if (s_scaleingDisplayID.remove(m_bound) && display && toTargetState && m_data.duration() != 0)
    show(*display, m_data._bUseInOut ? 1 : m_data._fTargetScale);
}

}  // namespace client
