/*
 * Checks coroutines that belong to a component: when their steps run, what each kind of wait lets
 * through and how they end. Worker holds the coroutines; start runs the first step at once and
 * returns a handle, and World::frame resumes the rest. Steps write to trace, and Local writes from
 * its destructor, so the trace also shows when a coroutine's locals are released.
 */
#include "platform/object/routine.h"

#include "tests/platform/object/world.h"

namespace platform {
namespace {

std::string trace;
std::string taken() { return std::exchange(trace, ""); }

class Worker : public Component {
 public:
  bool ready = false;
  RoutineHandle own;
  bool isReady() { return ready; }

  struct Local {
    std::string name;
    ~Local() { trace += "~" + name + " "; }
  };

  // name is taken by value because the coroutine outlives the call that starts it: a reference to
  // the caller's temporary string would dangle after the first wait.
  static Routine count(Worker& self, std::string name, int frames) {
    Local local{name};
    for (int i = 0; i < frames; ++i) {
      trace += name + std::to_string(i) + " ";
      co_await nextFrame();
    }
    trace += name + "! ";
  }
  static Routine waits(Worker& self, RoutineHandle other) {
    co_await ended(other);
    trace += "after ";
  }
  static Routine waitsForOwn(Worker& self) {
    co_await nextFrame();
    co_await ended(self.own);
    trace += "never ";
  }
  static Routine mixed(Worker& self) {
    co_await forSeconds(0.25f);
    trace += "seconds ";
    co_await until(bind<&Worker::isReady>(&self));
    trace += "ready ";
    co_await endOfFrame();
    trace += "end ";
  }
  static Routine stopsItself(Worker& self) {
    // This wait lets start return, so that own already holds the handle when the next step uses
    // it.
    co_await nextFrame();
    // Takes effect at the next wait: the running step goes on to its co_await and isn't resumed
    // from there.
    self.own.stop();
    trace += "still ";
    co_await nextFrame();
    trace += "never ";
  }
  static Routine destroysItself(Worker& self) {
    Local local{"local"};
    co_await nextFrame();
    // The running step survives the end of its component: it can still ask self about its object,
    // and local is released only when the step reaches its next wait.
    destroyNow(&self.object());
    trace += self.hasObject() ? "alive " : "dead ";
    co_await nextFrame();
    trace += "never ";
  }
  static Routine fails(Worker& self) {
    co_await nextFrame();
    throw Error("on purpose");
  }
  static void describe(ClassOf<Worker>& c) { c.name("Worker").base<Component>(); }
};

class RoutineTest : public World {
 protected:
  Worker& worker = SceneObject::make("worker")->add<Worker>();
  ~RoutineTest() override { trace.clear(); }
};

TEST_F(RoutineTest, FirstStepInsideTheCallThenOneAFrame) {
  frame([&] {
    // The handle goes out of scope with the lambda, which doesn't stop the routine.
    RoutineHandle a = worker.start(Worker::count(worker, "a", 2));
    EXPECT_EQ(taken(), "a0 ");
    worker.object().setActive(false);  // goes on all the same
  });
  EXPECT_EQ(taken(), "");
  frame();
  EXPECT_EQ(taken(), "a1 ");
  frame();
  EXPECT_EQ(taken(), "a! ~a ");
}

TEST_F(RoutineTest, OneThatWaitsForItselfFails) {
  for (const bool byWayOfAnother : {false, true}) {
    const RoutineHandle first = worker.start(Worker::waitsForOwn(worker));
    // First the routine waits for its own handle, then for another one that waits for it. Either
    // way it fails instead of hanging; in the second case its failure counts as an end, so the
    // other goes on and writes "after".
    worker.own = byWayOfAnother ? worker.start(Worker::waits(worker, first)) : first;
    frame();
    EXPECT_FALSE(first.running() || worker.own.running());
    EXPECT_EQ(taken(), byWayOfAnother ? "after " : "");
  }
}

TEST_F(RoutineTest, EveryKindOfWait) {
  // 0.25 s run out in the third frame after this one, at 0.3 s.
  frame([&] { worker.start(Worker::mixed(worker)); });  // frames last 0.1 s
  frame();
  frame();
  EXPECT_EQ(taken(), "");
  frame();
  EXPECT_EQ(taken(), "seconds ");
  frame();
  worker.ready = true;
  // The mark is written after the update phase, so "ready" behind it shows that the condition is
  // asked later in the frame, and "end" that the end of that same frame is still caught.
  frame([] { trace += "| "; });
  EXPECT_EQ(taken(), "| ready end ");
}

TEST_F(RoutineTest, WaitingForAnother) {
  Worker& second = SceneObject::make("second")->add<Worker>();
  frame([&] {
    RoutineHandle a = second.start(Worker::count(second, "a", 1));
    worker.start(Worker::waits(worker, a));
  });
  EXPECT_EQ(taken(), "a0 ");
  frame();
  EXPECT_EQ(taken(), "a! ~a after ");  // the same pass

  frame([&] {
    worker.start(Worker::waits(worker, second.start(Worker::count(second, "b", 9))));
    worker.start(Worker::waits(worker, second.start(Worker::fails(second))));
    // b has eight more frames to go and the other hasn't thrown yet. Both are cut short in the
    // sweep, and both waiters go on before the frame is over.
    destroy(&second.object());
    taken();
  });
  EXPECT_EQ(taken(), "~b after after ");  // the one waited for lost its component

  frame([&] { worker.start(Worker::waits(worker, RoutineHandle())); });
  EXPECT_EQ(taken(), "after ");  // nothing to wait for
}

TEST_F(RoutineTest, EndingFromInside) {
  frame([&] { worker.own = worker.start(Worker::stopsItself(worker)); });
  frame();
  EXPECT_EQ(taken(), "still ");
  EXPECT_FALSE(worker.own.running());
  // The exception comes in the next frame and doesn't leave it, so that frame can still start the
  // third routine.
  frame([&] { worker.start(Worker::fails(worker)); });
  frame([&] { worker.start(Worker::destroysItself(worker)); });
  frame();
  frame();
  EXPECT_EQ(taken(), "dead ~local ");
}

}  // namespace
}  // namespace platform
