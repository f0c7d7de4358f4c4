// TouchManager: follows up to ten fingers, wherever they land, and tells of presses, moves, holds and clicks: the
// program's handlers at once, the scripts through CallBackManager. It is the input of the world; the interface has
// UICamera.
//
//   auto tap = std::make_shared<TouchState>(eInputTouchState::eTC_Click);
//   tap->m_touchEvent = bind<&Menu::tapped>(this);
//   handle = TouchManager::Inst()->AutoRegTouchState("menu", tap);
//
// Its thresholds stand in GlobalConfig. Places are screen pixels, times seconds of the unscaled clock.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "core/Enum.h"
#include "core/Platform.h"
#include "core/frame/Singleton.h"
#include "platform/base/delegate.h"
#include "platform/base/math.h"

namespace client {

// Moved: at every step once it has left its place. Stationary: once, when it has been held there. Double clicks are
// never raised.
CLIENT_ENUM(eInputTouchState, eTC_Began = 1, eTC_Ended, eTC_Click, eTC_Moved, eTC_Stationary, eTC_DoubleClick);

// One finger's touch; stays as it is after the finger has lifted.
struct TouchFingerSteps {
  int32_t m_fingerId = 0;
  bool m_IsActive = false;  // it is down
  bool m_isMessagedStationary = false, m_isMoved = false;
  double m_precessTime = 0;      // when it touched down
  float m_totalPrecessTime = 0;  // how long it has been down, as last tested
  Vec2 m_precessPos, m_lastPos, m_curPos;
  Vec2 m_delta, m_totalDelta;  // of the last step, and of all
  float m_totalMoveSqrMagnitudeLen = 0;
  std::vector<Vec2> m_kPathPots;  // its way, oldest point first
};

class TouchState;
using OnTouch = Delegate<bool(TouchState& state, Vec3 lastPos, Vec3 curPos, float time, float deltaTime)>;

// A handler of one kind of touch.
class TouchState {
 public:
  explicit TouchState(eInputTouchState tp = eInputTouchState::eTC_Click, int32_t fingerId = -1)
      : m_iFingerId(fingerId), m_tcType(tp) {}
  virtual ~TouchState() = default;

  uint32_t m_handle = 0, m_uData = 0;
  std::string m_strDebug;
  int32_t m_iFingerId;  // -1: any
  eInputTouchState m_tcType;
  OnTouch m_touchEvent;
  int32_t m_iOutCollideFingerID = 0;  // the finger that it fires for

  virtual void SetDebug(std::string strDebug) { m_strDebug = std::move(strDebug); }
  virtual bool IsTouch(const TouchFingerSteps& finger);
  virtual void Touched(Vec3 vLastPos, Vec3 vCurPos, float fTime, float fDTime);
};

// What the scripts can hear of, by its name in Add..., Remove... and Clear..., and the list of their callback ids.
#define CLIENT_TOUCH_EVENTS(EVENT)                                                     \
  EVENT(MutilTouchHandler, callbackTouchOne)             /* a finger touches down */   \
  EVENT(MutilTouchMoveHandler, callbackMove)             /* adds a point to its way */ \
  EVENT(MutilTouchStationaryHandler, callbackStationary) /* is held */                 \
  EVENT(MutilTouchOneEndHandler, callbackOne)            /* lifts */                   \
  EVENT(MutilTouchEndHandler, callback)                  /* the last one lifts */

class TouchManager : public SingletonOf<TouchManager> {
 public:
  using Fingers = std::array<TouchFingerSteps, 10>;

  TouchManager() : SingletonOf(true, eSingletonInitDeclare::eTouchManager, eSingletonDeclare::eTouchManager) {}

  // A handle above 0; 0 for none, and for a kind that is never raised. A handler may begin and end others: that counts
  // from the next step on.
  uint32_t AutoRegTouchState(std::string strDebug, std::shared_ptr<TouchState> tc);
  void UnRegTouchState(uint32_t iHandle);

  // A list holds an id once.
#define EVENT(name, ids)                                 \
  void Add##name(int32_t id) { addOnce(ids, id); }       \
  void Remove##name(int32_t id) { std::erase(ids, id); } \
  void Clear##name() { ids.clear(); }
  CLIENT_TOUCH_EVENTS(EVENT)
#undef EVENT

  // None, zero or false for an id outside 0 to 9.
  const Fingers& GetAllFingerSteps() const { return m_touchFingersState; }
  const TouchFingerSteps* GetFingerIDSteps(int32_t fingerID) const;
  const std::vector<Vec2>* GetFingerIDkPathPots(int32_t fingerID) const;
  Vec2 GetFingerPos(int32_t fingerID) const { return of(fingerID).m_curPos; }
  Vec2 GetFingerPrecessPos(int32_t fingerID) const { return of(fingerID).m_precessPos; }
  Vec2 GetFingerFrameDelta(int32_t fingerID) const { return of(fingerID).m_delta; }
  Vec2 GetFingerTotalDelta(int32_t fingerID) const { return of(fingerID).m_totalDelta; }
  float GetFingerTotalDPrecessTime(int32_t fingerID) const { return of(fingerID).m_totalPrecessTime; }
  bool IsTouched(int32_t fingerID) const { return of(fingerID).m_IsActive; }
  bool IsAnyTouched() const { return countDown() > 0; }
  // How many were down when the first of them lifted; 0 from a touch-down until then.
  int32_t GetTouchCount() const { return cacheTouchCount; }
  Vec3 GetLastClickPos() const { return s_vLastTouchPos; }

  // While either is set, touches pass unseen.
  void PassTouchMessage(bool bPass) { m_bPass = bPass; }
  void SetLastHitUI(bool bLastHitUI) { m_bLastHitUI = bLastHitUI; }
  bool IsLastHitUI() const { return m_bLastHitUI; }

  void InitSingleton() override;
  void UnInitSingleton() override { Destroy(); }
  void SingletonUpdate(float fTime, float fDTime) override;
  // Lifts all fingers and drops all touch states; the scripts' ids stay.
  void Destroy();

 private:
  static void addOnce(std::vector<int32_t>& ids, int32_t id);
  const TouchFingerSteps& of(int32_t fingerID) const;
  int32_t countDown() const;
  // Each answers whether its kind of touch is to be raised.
  bool touchDown(TouchFingerSteps& finger);
  bool move(TouchFingerSteps& finger);
  bool hold(TouchFingerSteps& finger);
  bool lift(TouchFingerSteps& finger);
  bool click(TouchFingerSteps& finger);
  void raise(eInputTouchState kind, const TouchFingerSteps& finger, float fTime, float fDTime);

  Fingers m_touchFingersState;
  std::array<std::vector<std::shared_ptr<TouchState>>, 6> m_lstFunTouch;  // by kind
  std::vector<int32_t> callbackTouchOne, callbackMove, callbackStationary, callbackOne, callback;
  bool m_bPass = false, m_bLastHitUI = false;
  Vec3 s_vLastTouchPos;
  int32_t cacheTouchCount = 0;
  static inline uint32_t ms_nAutoHandle = 0;
};

}  // namespace client
