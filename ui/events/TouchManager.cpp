/*
 * Polls the platform's touches at each update and takes every finger below ten through a small
 * state machine: a press opens its record, moves, holds and lifts count while that record is
 * active, and a lift closes it. Each step first updates the record and calls the scripts'
 * callbacks, then answers whether raise should tell the registered handlers of that kind. The
 * steps share two flags in the record, so a finger that has moved or been reported as held can't
 * end in a click.
 */
#include "ui/events/TouchManager.h"

#include <algorithm>

#include "core/config/GlobalConfig.h"
#include "core/config/PictureScale.h"
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "platform/app/input.h"
#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/startui/widgets.h"
#include "ui/base/RealTime.h"

namespace client {

namespace {

// Afterwards m_lastPos equals m_curPos, and the step itself remains in m_delta. The last sum adds
// squares, so steps of 3 and 4 pixels in a line give 25 there, while m_totalDelta gives 7.
void recordStep(TouchFingerSteps& finger) {
  finger.m_delta = finger.m_curPos - finger.m_lastPos;
  finger.m_totalDelta += finger.m_delta;
  finger.m_lastPos = finger.m_curPos;
  finger.m_totalMoveSqrMagnitudeLen += lengthSquared(finger.m_delta);
}

// Neither moved nor reported as held.
bool isFresh(const TouchFingerSteps& finger) { return !finger.m_isMoved && !finger.m_isMessagedStationary; }

// Stores what it returns, so GetFingerTotalDPrecessTime answers with the value of the last hold or
// click test, not with the present time.
float timeDown(TouchFingerSteps& finger) {
  return finger.m_totalPrecessTime = float(unscaledTime() - finger.m_precessTime);
}

}  // namespace

// Notes the finger only on a match. raise calls this right before Touched, so a handler can read
// there which finger it was called for.
bool TouchState::IsTouch(const TouchFingerSteps& finger) {
  if (m_iFingerId != -1 && m_iFingerId != finger.m_fingerId) return false;
  m_iOutCollideFingerID = finger.m_fingerId;
  return true;
}

void TouchState::Touched(Vec3 vLastPos, Vec3 vCurPos, float fTime, float fDTime) {
  // The delegate is copied first, so a handler may replace or clear m_touchEvent while it runs.
  // Its result isn't used.
  if (const OnTouch handler = m_touchEvent) handler(*this, vLastPos, vCurPos, fTime, fDTime);
}

void TouchManager::addOnce(std::vector<int32_t>& ids, int32_t id) {
  if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
}

void TouchManager::InitSingleton() {
  // A finger's index in the array is its id. The lookups rely on that, and touchDown keeps the id
  // when it resets the record.
  for (int32_t id = 0; TouchFingerSteps & finger : m_touchFingersState) finger = {.m_fingerId = id++};
}

void TouchManager::Destroy() {
  for (TouchFingerSteps& finger : m_touchFingersState) finger.m_IsActive = false;
  m_lstFunTouch = {};
}

uint32_t TouchManager::AutoRegTouchState(std::string strDebug, std::shared_ptr<TouchState> tc) {
  if (!tc) return 0;
  tc->SetDebug(std::move(strDebug));
  // The handle is given before the kind is tested, so numbers may be skipped. Kinds 1 to 5 have a
  // list; eTC_DoubleClick is 6, which is past the end of the six lists, and gets 0.
  tc->m_handle = tc->m_uData = ++ms_nAutoHandle;
  const size_t kind = size_t(tc->m_tcType);
  return kind < m_lstFunTouch.size() ? m_lstFunTouch[kind].emplace_back(tc)->m_handle : 0;
}

void TouchManager::UnRegTouchState(uint32_t iHandle) {
  // A handle stands for one registration, so the search ends at the first match. An unknown handle
  // changes nothing.
  for (auto& states : m_lstFunTouch)
    if (const auto found = std::ranges::find(states, iHandle, &TouchState::m_handle); found != states.end())
      return void(states.erase(found));
}

const TouchFingerSteps* TouchManager::GetFingerIDSteps(int32_t fingerID) const {
  // The cast turns a negative id into a huge number, so one comparison covers both ends of the
  // range.
  return size_t(fingerID) < m_touchFingersState.size() ? &m_touchFingersState[size_t(fingerID)] : nullptr;
}

const std::vector<Vec2>* TouchManager::GetFingerIDkPathPots(int32_t fingerID) const {
  const TouchFingerSteps* finger = GetFingerIDSteps(fingerID);
  return finger ? &finger->m_kPathPots : nullptr;
}

const TouchFingerSteps& TouchManager::of(int32_t fingerID) const {
  // An id out of range gets this idle record, so the getters need no test of their own.
  static const TouchFingerSteps none;
  const TouchFingerSteps* finger = GetFingerIDSteps(fingerID);
  return finger ? *finger : none;
}

int32_t TouchManager::countDown() const {
  return int32_t(std::ranges::count_if(m_touchFingersState, &TouchFingerSteps::m_IsActive));
}

void TouchManager::SingletonUpdate(float fTime, float fDTime) {
  using enum eInputTouchState;
  // Nothing is read while either is set, and the records stay as they were.
  if (m_bPass || m_bLastHitUI) return;
  for (int i = 0; i < input::touchCount(); ++i) {
    const Touch touch = input::touch(i);
    if (!GetFingerIDSteps(touch.finger)) continue;
    TouchFingerSteps& finger = m_touchFingersState[size_t(touch.finger)];
    finger.m_curPos = touch.position;
    const auto raiseIf = [&](bool happened, eInputTouchState kind) {
      if (happened) raise(kind, finger, fTime, fDTime);
    };
    switch (touch.phase) {
      case TouchPhase::Began:
        // A press refused here leaves the finger inactive, so its later moves and holds are
        // dropped too.
        raiseIf(!startui::isTouched() && touchDown(finger), eTC_Began);
        break;
      case TouchPhase::Moved:
        raiseIf(move(finger), eTC_Moved);
        break;
      case TouchPhase::Stationary:
        raiseIf(hold(finger), eTC_Stationary);
        break;
      case TouchPhase::Ended:
      case TouchPhase::Cancelled: {
        // Both answers are settled before anything is raised, so what a handler of the end does
        // can't change whether the click follows. A cancelled touch raises the end but no click.
        const bool lifted = lift(finger), isOurs = lifted || !startui::isTouched();
        const bool clicked = isOurs && touch.phase == TouchPhase::Ended && click(finger);
        raiseIf(lifted, eTC_Ended);
        raiseIf(clicked, eTC_Click);
      }
    }
  }
}

// A handler's failure is logged: the other fingers of this frame must not be missed for it.
void TouchManager::raise(eInputTouchState kind, const TouchFingerSteps& finger, float fTime, float fDTime) {
  // The copy keeps the loop valid when a handler registers or removes states, and its shared
  // pointers keep a removed state alive until the loop is done.
  const auto states = m_lstFunTouch[size_t(kind)];
  for (const auto& state : states)
    if (state->IsTouch(finger))
      inFrame("touch", [&] { state->Touched(Vec3(finger.m_lastPos, 0), Vec3(finger.m_curPos, 0), fTime, fDTime); });
}

bool TouchManager::touchDown(TouchFingerSteps& finger) {
  const Vec2 at = finger.m_curPos;
  // Fields that aren't named fall back to their defaults, which clears the flags and sums of the
  // previous touch. The path is moved across to reuse its memory.
  finger = {.m_fingerId = finger.m_fingerId,
            .m_IsActive = true,
            .m_precessTime = unscaledTime(),
            .m_precessPos = at,
            .m_lastPos = at,
            .m_curPos = at,
            .m_kPathPots = std::move(finger.m_kPathPots)};
  // The path holds at least this point from now on, which move needs for back().
  finger.m_kPathPots.assign(1, at);
  cacheTouchCount = 0;
  for (int32_t id : callbackTouchOne) CallBackManager::CallOnMutilTouchOne(id, finger.m_fingerId, at.x, at.y);
  return true;
}

bool TouchManager::move(TouchFingerSteps& finger) {
  if (!finger.m_IsActive) return false;
  const Vec2 from = finger.m_kPathPots.back(), to = finger.m_curPos;
  // Measured from the last point of the path, not from the last frame, so a slow finger gets there
  // in time. The limit is a squared length in units: at 2 pixels per unit, 10 pixels are 5 units
  // and compare as 25.
  if (lengthSquared((to - from) / pixelsPerUnit()) >= GlobalConfig::s_touchLogMoveDistance) {
    finger.m_kPathPots.push_back(to);
    for (int32_t id : callbackMove)
      CallBackManager::CallOnMutilTouchMove(id, finger.m_fingerId, from.x, from.y, to.x, to.y);
  }
  recordStep(finger);
  // Once set, the flag stays, so each further step is raised even if the finger returns. Before
  // that the net way counts: 10 pixels out and 10 back are none.
  return finger.m_isMoved |= lengthSquared(finger.m_totalDelta / pixelsPerUnit()) >= GlobalConfig::s_touchMoveThreshold;
}

bool TouchManager::hold(TouchFingerSteps& finger) {
  if (!finger.m_IsActive || !isFresh(finger)) return false;
  if (timeDown(finger) < GlobalConfig::s_touchStationaryThreshold) return false;
  finger.m_isMessagedStationary = true;
  for (int32_t id : callbackStationary)
    CallBackManager::CallOnMutilTouchStationary(id, finger.m_fingerId, finger.m_curPos.x, finger.m_curPos.y);
  return true;
}

bool TouchManager::lift(TouchFingerSteps& finger) {
  if (!finger.m_IsActive) return false;
  // Counted before this finger is marked as up, so it is included. With three down, the first lift
  // stores 3 and the last one still reports 3, unless a new touch has reset the count in between.
  if (cacheTouchCount == 0) cacheTouchCount = countDown();
  finger.m_kPathPots.push_back(finger.m_curPos);
  recordStep(finger);
  finger.m_IsActive = false;
  for (int32_t id : callbackOne) CallBackManager::CallOnMutilTouchOneEnd(id, finger.m_fingerId);
  if (!IsAnyTouched())
    for (int32_t id : callback) CallBackManager::CallOnMutilTouchEnd(id, cacheTouchCount);
  return true;
}

bool TouchManager::click(TouchFingerSteps& finger) {
  // Time that stall() reports is taken off: 0.5 seconds down with a stall of 0.2 count as 0.3.
  if (!isFresh(finger) || timeDown(finger) - RealTime::stall() >= GlobalConfig::s_touchClickThreshold) return false;
  s_vLastTouchPos = Vec3(finger.m_curPos, 0);
  return true;
}

}  // namespace client
