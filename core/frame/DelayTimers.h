// What IntervalTimer and CallTimer share: callbacks that come back after a time or a number of updates, and actions for
// the next update. Main thread only, but for CallLaterList.
#pragma once

#include <algorithm>
#include <cstdint>
#include <exception>
#include <iterator>
#include <memory>
#include <mutex>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/base/log.h"
#include "platform/base/ordered_map.h"
#include "platform/base/value.h"

namespace client {

// Actions that run once, in the next update. Any thread may add; a worker moves its action in.
class CallLaterList {
 public:
  // An empty action, and one that is equal to one already waiting, is ignored.
  void add(Delegate<void()> action);
  void remove(const Delegate<void()>& action);
  // Runs what waits now. What these add themselves never runs; other threads wait meanwhile. An error is logged.
  void run();

 private:
  std::recursive_mutex m_lock;
  std::vector<Delegate<void()>> m_actions;
};

// `DelayDelegate` is the kind of callback that takes the opaque parameter, and before it the key if it wants to.
template <class DelayDelegate>
class DelayTimers {
 public:
  using DelayVoidDelegate = Delegate<void()>;

  // All of these answer the timer's key, which is above 0 and stays its own until it is over. `repeatTime` -1 goes on
  // until it is cleared, any other below 1 counts as 1.

  // Every `delay` milliseconds. At most once an update: after a long gap it catches up in the following ones.
  int32_t SetInterval(DelayVoidDelegate action, int32_t delay, int32_t repeatTime) {
    return arm(std::move(action), {}, {}, delay, repeatTime, false);
  }
  int32_t SetIntervalForParm(DelayDelegate deleg, int32_t delay, int32_t repeatTime, Value param) {
    return arm({}, std::move(deleg), std::move(param), delay, repeatTime, false);
  }
  // Every `delayFrame` updates.
  int32_t SetFrameLoop(DelayVoidDelegate action, int32_t delayFrame, int32_t repeatTime) {
    return arm(std::move(action), {}, {}, delayFrame, repeatTime, true);
  }
  int32_t SetFrameLoopForParm(DelayDelegate deleg, int32_t delayFrame, int32_t repeatTime, Value param) {
    return arm({}, std::move(deleg), std::move(param), delayFrame, repeatTime, true);
  }
  // It is never called again, also when it would be due in this very update. Unknown keys are ignored.
  void ClearInterval(int32_t key) {
    if (Handler* h = find(key)) h->clear();
  }
  void ClearLoop(int32_t key) { ClearInterval(key); }

  // Runs it once, in the next update; an action that already waits is not added again.
  void CallLater(DelayVoidDelegate action) { m_later.add(std::move(action)); }
  void Remove(const DelayVoidDelegate& action) { m_later.remove(action); }

 protected:
  struct Handler {
    int32_t key = 0;
    double calcTime = 0;  // milliseconds or updates since it was last due
    int32_t delayTime = 0, repeatTime = 0, exeTime = 0;
    bool isFrameLoop = false, isCleared = false;
    DelayVoidDelegate action;
    DelayDelegate deleg;
    Value param;

    void clear() {
      isCleared = true;
      action = nullptr;
      deleg = nullptr;
      param = nullptr;
    }
    bool isTimerOut(double distance) {
      calcTime += isFrameLoop ? 1 : distance;
      if (calcTime < delayTime) return false;
      calcTime = isFrameLoop ? 0 : calcTime - delayTime;
      return true;
    }
    bool isRepeatOver() const { return isCleared || (repeatTime != -1 && exeTime >= std::max(repeatTime, 1)); }
  };

  Handler* find(int32_t key) const {
    Handler* const* found = m_byKey.find(key);
    return found ? *found : nullptr;
  }

  // Calls what is due after so many milliseconds. Timers that were set since takeNew() are not yet looked at.
  void update(double distance) {
    size_t kept = 0;
    for (size_t i = 0; i < m_handlers.size(); ++i) {
      Handler& h = *m_handlers[i];
      if (!h.isCleared && h.isTimerOut(distance)) execute(h);
      if (h.isRepeatOver()) {
        m_byKey.erase(h.key);
        h.clear();
        m_pool.push_back(std::move(m_handlers[i]));
      } else if (kept++ != i) {
        m_handlers[kept - 1] = std::move(m_handlers[i]);
      }
    }
    m_handlers.resize(kept);
  }
  void takeNew() {
    std::move(m_new.begin(), m_new.end(), std::back_inserter(m_handlers));
    m_new.clear();
  }
  void runLater() { m_later.run(); }

 private:
  int32_t arm(DelayVoidDelegate action, DelayDelegate deleg, Value param, int32_t delay, int32_t repeatTime,
              bool frameLoop) {
    if (m_pool.empty()) m_pool.push_back(std::make_unique<Handler>());
    Handler& h = *m_new.emplace_back(std::move(m_pool.back()));
    m_pool.pop_back();
    do s_increaseKey = s_increaseKey >= INT32_MAX - 1 ? 1 : s_increaseKey + 1;
    while (m_byKey.contains(s_increaseKey));
    m_byKey[s_increaseKey] = &h;
    h = {s_increaseKey,   0, delay, repeatTime, 0, frameLoop, false, std::move(action), std::move(deleg),
         std::move(param)};
    return h.key;
  }

  static void execute(Handler& h) {
    ++h.exeTime;
    // Copies, because the callback may clear its own timer.
    try {
      if (h.param.isNone()) {
        if (const DelayVoidDelegate action = h.action) action();
      } else if (const DelayDelegate deleg = h.deleg) {
        const Value param = h.param;
        if constexpr (std::is_invocable_v<DelayDelegate, int32_t, const Value&>)
          deleg(h.key, param);
        else
          deleg(param);
      }
    } catch (const std::exception& e) {
      logException("timer", e);
    }
  }

  static inline int32_t s_increaseKey = 1;  // the key given out last
  std::vector<std::unique_ptr<Handler>> m_handlers, m_new, m_pool;
  OrderedMap<int32_t, Handler*> m_byKey;
  CallLaterList m_later;
};

}  // namespace client
