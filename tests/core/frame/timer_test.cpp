/*
 * Runs timers by calling IntervalTimer's update directly, with the passed milliseconds coming from
 * the timerDistance hook instead of a clock. The timer is one shared instance, so the fixture
 * keeps the keys it is given and clears them at the end, before it drops the hook that points at
 * itself. CallTimer and DelayExecutor move on with the same updates.
 */
#include <gtest/gtest.h>

#include "core/Hooks.h"
#include "core/frame/CallTimer.h"
#include "core/frame/IntervalTimer.h"
#include "platform/io/thread.h"

using namespace client;

namespace {

class TimerTest : public testing::Test {
 protected:
  TimerTest() {
    hooks().timerDistance = [this] { return distance; };
  }
  ~TimerTest() override {
    for (const int32_t key : keys) timer.ClearInterval(key);
    // Lets the shared timer deal with what was cleared or still waits, while the hook still has a
    // fixture to read from.
    update(0, 2);
    hooks() = {};
  }
  void update(double milliseconds, int times = 1) {
    distance = milliseconds;
    for (int i = 0; i < times; ++i) timer.SingletonUpdate(0, 0);
  }
  int32_t count(int& calls, int32_t delay, int32_t repeat) {
    keys.push_back(timer.SetInterval([&calls] { ++calls; }, delay, repeat));
    return keys.back();
  }
  IntervalTimer& timer = *IntervalTimer::Inst();
  double distance = 0;
  std::vector<int32_t> keys;
};

TEST_F(TimerTest, FiresOnceWhenItIsToRepeatLessThanThat) {
  int calls = 0;
  // 400 ms would do for four calls each, but 0 and -2 both count as a single one. Only -1 is used
  // here for endless repeating.
  for (const int32_t repeat : {0, -2}) count(calls, 100, repeat);
  update(40, 10);
  EXPECT_EQ(calls, 2);
}

TEST_F(TimerTest, KeepsTheRateAfterAGap) {
  int calls = 0, once = 0;
  const int32_t key = count(calls, 100, -1);
  EXPECT_GT(key, 1);
  EXPECT_NE(count(once, 100, 1), key);
  // An update calls a timer at most once: 350 gives one call and keeps 250, two empty updates use
  // 200 of that, and the 50 left need 49 + 1 more.
  update(350);
  EXPECT_EQ(calls, 1);  // 250 are kept
  update(0, 5);
  EXPECT_EQ(calls, 3);
  EXPECT_EQ(once, 1);
  update(49);
  EXPECT_EQ(calls, 3);
  update(1);
  EXPECT_EQ(calls, 4);
}

TEST_F(TimerTest, FramesAreCountedAndParametersPassed) {
  std::vector<std::string> calls;
  keys.push_back(timer.SetFrameLoop([&] { calls.push_back("third"); }, 3, -1));
  keys.push_back(timer.SetFrameLoopForParm([&](const Value& v) { calls.push_back(v.text()); }, 1, 2, "p"));
  // Frame loops do not look at the 1000 ms: one fires on updates 3 and 6, the other on 1 and 2.
  update(1000, 6);
  EXPECT_EQ(calls, (std::vector<std::string>{"p", "p", "third", "third"}));
}

// A timer set during a run waits for a later update. One cleared during a run is not called any
// more, even if its turn in the same update was still to come.
TEST_F(TimerTest, TimersMayBeSetAndClearedWhileTheyRun) {
  int self = 0, other = 0, later = 0;
  int32_t otherKey = 0, selfKey = 0;
  keys.push_back(selfKey = timer.SetFrameLoop(
                     [&, captured = std::make_shared<int>(7)] {
                       timer.ClearLoop(selfKey);
                       timer.ClearLoop(otherKey);
                       self += *captured;  // still there, though the timer let go of it
                       keys.push_back(timer.SetFrameLoop([&] { ++later; }, 1, 1));
                     },
                     1, -1));
  keys.push_back(otherKey = timer.SetFrameLoop([&] { ++other; }, 1, -1));
  update(0);
  EXPECT_EQ(later, 0);
  update(0, 3);
  EXPECT_EQ(self, 7);
  EXPECT_EQ(other, 0);
  EXPECT_EQ(later, 1);
}

TEST_F(TimerTest, AnErrorStopsNoOtherTimer) {
  int calls = 0;
  keys.push_back(timer.SetFrameLoop([] { throw Error("broken"); }, 1, 1));
  count(calls, 0, -1);
  update(0, 2);
  EXPECT_EQ(calls, 2);
}

struct Panel {
  void layout() {
    ++calls;
    if (again) IntervalTimer::Inst()->CallLater(bind<&Panel::layout>(this));
  }
  int calls = 0;
  bool again = false;
};

TEST_F(TimerTest, LaterCallsRunOnceInTheNextUpdate) {
  Panel a, b;
  const DelayVoidDelegate layoutA = bind<&Panel::layout>(&a), layoutB = bind<&Panel::layout>(&b);
  // Delegates bound to the same object and method count as equal, so three requests make one call,
  // and Remove finds the right entry.
  for (int i = 0; i < 3; ++i) timer.CallLater(layoutA);
  timer.CallLater(layoutB);
  timer.Remove(layoutB);
  timer.CallLater(nullptr);
  a.again = true;
  update(0);
  EXPECT_EQ(a.calls, 1);
  a.again = false;
  update(0, 2);
  EXPECT_EQ(a.calls, 1);  // what it asked for meanwhile never runs
  EXPECT_EQ(b.calls, 0);

  Thread("worker", [&] { timer.CallLaterLock(bind<&Panel::layout>(&b)); }).join();
  update(0);
  EXPECT_EQ(b.calls, 1);
}

TEST_F(TimerTest, CallTimersKnowTheirKeyAndTheTimeLeft) {
  CallTimer& calls = *CallTimer::Inst();
  int32_t told = 0;
  const int32_t key =
      calls.SetIntervalForParm([&](int32_t k, const Value& v) { told = k * int32_t(v.number()); }, 1000, 1, 2);
  update(400);  // begins to count with the next one
  EXPECT_EQ(calls.TriggerLeftTime(key), 1000);
  update(400);
  EXPECT_EQ(calls.TriggerLeftTime(key), 600);
  EXPECT_EQ(calls.GetTriggerParam(key), Value(2));
  // Uses up the 600 left of 1000. With its only repeat done the key is no longer known, hence the
  // -1 below.
  update(600);
  EXPECT_EQ(told, key * 2);
  EXPECT_EQ(calls.TriggerLeftTime(key), -1);
}

TEST_F(TimerTest, ADelayStartsAnewWhenAskedForAgain) {
  Panel panel;
  DelayExecutor executor;
  const LuaDelayVoidDelegate layout = bind<&Panel::layout>(&panel);
  executor.Invoke(layout, 500);
  // The empty update starts the count. If the second Invoke did not start it anew, 300 + 300 would
  // already pass 500; so the call comes at 300 + 200 after it.
  update(0);
  update(300);
  executor.Invoke(layout, 500);
  update(0);
  update(300);
  EXPECT_EQ(panel.calls, 0);
  update(200);
  EXPECT_EQ(panel.calls, 1);
  executor.InvokeFrame(layout, 3);
  executor.Stop(layout);
  update(1000, 3);
  EXPECT_EQ(panel.calls, 1);
}

}  // namespace
