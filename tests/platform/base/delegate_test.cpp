/*
 * Checks when two delegates count as equal, and that an event firing works on the handlers it had
 * at its start.
 */
#include "platform/base/delegate.h"

#include <gtest/gtest.h>

using namespace platform;

namespace {
struct Counter {
  int total = 0;
  void add(int n) { total += n; }
  void addTwice(int n) { total += 2 * n; }
};
}  // namespace

TEST(Delegate, IsEqualByTargetAndFunction) {
  Counter a, b;
  const Delegate<void(int)> one = bind<&Counter::add>(&a);
  const Delegate<void(int)> lambda = [](int) {};
  EXPECT_EQ(one, Delegate<void(int)>(bind<&Counter::add>(&a)));
  EXPECT_NE(one, Delegate<void(int)>(bind<&Counter::add>(&b)));
  EXPECT_NE(one, Delegate<void(int)>(bind<&Counter::addTwice>(&a)));
  EXPECT_EQ(lambda, Delegate<void(int)>(lambda));
  EXPECT_NE(lambda, Delegate<void(int)>([](int) {}));
}

TEST(Event, ChangesDuringAFiringCountFromTheNext) {
  Event<void(int)> event;
  Counter counter;
  event.add([&](int) {
    event.add(bind<&Counter::add>(&counter));
    event.remove(bind<&Counter::addTwice>(&counter));
  });
  event.add(bind<&Counter::addTwice>(&counter));
  event(1);
  // The removed addTwice still runs in the first firing and gives 2; the second runs the add that
  // the first one added, for 3.
  EXPECT_EQ(counter.total, 2);
  event(1);
  EXPECT_EQ(counter.total, 3);
}
