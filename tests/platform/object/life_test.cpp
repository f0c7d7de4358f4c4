/*
 * Records the order in which components are created, enabled, started, updated and destroyed while
 * tests change the scene from inside those very callbacks. Tracer appends each callback to one
 * shared trace and then runs an optional hook; tests drive frames through World and read the trace
 * with taken(). Callbacks builds a tree that stays inactive until wake() or setActive, so its
 * components are silent until a test wants them.
 */
#include <functional>

#include "platform/object/clone.h"
#include "tests/platform/object/world.h"

namespace platform {
namespace {

std::string trace;
// Empties the trace as it returns it, so the next check sees only what was written since.
std::string taken() { return std::exchange(trace, ""); }

// Writes "A.created " and so on; `on` runs code inside a callback.
class Tracer : public Component {
 public:
  std::string id;
  std::function<void(Tracer&, const std::string& callback)> on;
  Ref<Tracer> friendly;

  // The entry is written before the hook runs, so whatever the hook sets off comes after it in the
  // trace.
  void note(const char* callback) {
    trace += id + "." + callback + " ";
    if (on) on(*this, callback);
  }
  void onCreated() override { note("created"); }
  void onEnabled() override { note("enabled"); }
  void onStarted() override { note("started"); }
  void onUpdate() override { note("update"); }
  void onLate() override { note("late"); }
  void onDisabled() override { note("disabled"); }
  void onDestroyed() override { note("destroyed"); }
  static void describe(ClassOf<Tracer>& c) {
    c.name("Tracer").base<Component>();
    c.save("id", &Tracer::id).save("friendly", &Tracer::friendly);
  }
};
struct A : Tracer {
  A() { id = "A"; }
  static void describe(ClassOf<A>& c) { c.name("A").base<Tracer>(); }
};
struct B : Tracer {
  B() { id = "B"; }
  static void describe(ClassOf<B>& c) { c.name("B").base<Tracer>(); }
};
struct C : Tracer {
  C() { id = "C"; }
  static void describe(ClassOf<C>& c) { c.name("C").base<Tracer>(); }
};

// A before B on one object, C on its child.
class Callbacks : public World {
 protected:
  SceneObject& root = *SceneObject::make("root");
  SceneObject& child = *SceneObject::make("child");
  A* a;
  B* b;
  C* c;
  Callbacks() {
    child.transform().setParent(&root.transform(), Transform::Keep::Local);
    // Switched off before the components are added, so that even created waits for the tree to
    // wake.
    root.setActive(false);
    a = &root.add<A>();
    b = &root.add<B>();
    c = &child.add<C>();
    trace.clear();
  }
  // Gets created, enabled and started out of the way, so that a test sees only what follows them.
  void wake() {
    root.setActive(true);
    frame();
    trace.clear();
  }
  ~Callbacks() override { trace.clear(); }
};

TEST_F(Callbacks, AddedInAnUpdate) {
  SceneObject& other = *SceneObject::make("other");
  // The lambda runs once the update phase is over, so the newcomer is started before its first
  // late call and gets its first update a frame later.
  frame([&] {
    other.add<A>();
    EXPECT_EQ(taken(), "A.created A.enabled ");
  });
  EXPECT_EQ(taken(), "A.started A.late ");
  frame();
  EXPECT_EQ(taken(), "A.update A.late ");
}

TEST_F(Callbacks, WakingASubtree) {
  root.setActive(true);
  // Each component is created and enabled before the next one is touched, parent object first.
  // Starting, in contrast, is finished for all three before the first update.
  EXPECT_EQ(taken(), "A.created A.enabled B.created B.enabled C.created C.enabled ");
  frame();
  EXPECT_EQ(taken(), "A.started B.started C.started A.update B.update C.update A.late B.late C.late ");
}

TEST_F(Callbacks, OffAndOnInOneCall) {
  wake();
  a->setEnabled(false);
  a->setEnabled(true);
  EXPECT_EQ(taken(), "A.disabled A.enabled ");
  frame();
  EXPECT_EQ(taken(), "B.update C.update A.update B.late C.late A.late ");  // by order of enabling, no second start
}

TEST_F(Callbacks, DestroyNowFromAnUpdate) {
  wake();
  const Ref<SceneObject> object(&root);
  const Ref<Tracer> component(c);
  b->on = [&](Tracer& self, const std::string& callback) {
    if (callback == "disabled") {
      EXPECT_EQ(&self.object(), &root);
      EXPECT_EQ(root.getInChildren<C>(), c);
      destroyNow(&root);  // does nothing
    }
    if (callback != "update") return;
    // Everything has ended by the time this returns: both Refs are empty and self has no object.
    // The component's memory outlives the callback, though, because World::frame calls
    // freeDeadMemory only at its end, so the hook can go on to write B.end.
    destroyNow(&root);
    EXPECT_FALSE(object || component);
    EXPECT_FALSE(self.hasObject());
    trace += "B.end ";
  };
  frame();
  // C gets no update, as it is gone before its turn. All three are disabled before the first is
  // destroyed, which is why the hook still finds C during disabled.
  EXPECT_EQ(taken(), "A.update B.update A.disabled B.disabled C.disabled A.destroyed B.destroyed C.destroyed B.end ");
}

TEST_F(Callbacks, DestroyWaitsForTheEndOfTheFrame) {
  wake();
  const Ref<SceneObject> object(&root);
  frame([&] {
    // Only marks root: the late phase still reaches all three components, and the sweep after it
    // ends them.
    destroy(&root);
    EXPECT_TRUE(object);
    trace.clear();
  });
  EXPECT_EQ(taken(), "A.late B.late C.late A.disabled B.disabled C.disabled A.destroyed B.destroyed C.destroyed ");
  EXPECT_FALSE(object);
}

TEST_F(Callbacks, CloneUnderAnInactiveParent) {
  wake();
  SceneObject& hidden = *SceneObject::make("hidden");
  hidden.setActive(false);
  a->friendly = c;
  c->id = "D";
  // Saved fields travel with the copy, so its C has the id D. A reference that points inside the
  // cloned tree is turned to the copy's own component: copied.friendly is the new C, not c.
  // Nothing is called below an inactive parent, so friendly is already in place when created runs.
  SceneObject& copy = *clone(root, &hidden.transform());
  EXPECT_EQ(taken(), "");
  A& copied = *copy.get<A>();
  copied.on = [&](Tracer& self, const std::string& callback) {
    if (callback == "created") EXPECT_EQ(self.friendly->id, "D");
  };
  EXPECT_EQ(copied.friendly, copy.getInChildren<C>(true));
  hidden.setActive(true);
  EXPECT_EQ(taken(), "A.created A.enabled B.created B.enabled D.created D.enabled ");
}

// Rows of one phase: by the class's number, then by order of enabling; newcomers wait, and a failure stops nobody else.
struct Early : Tracer {
  static void describe(ClassOf<Early>& c) { c.name("Early").base<Tracer>().order(-1); }
};
struct Last : Tracer {
  static void describe(ClassOf<Last>& c) { c.name("Last").base<Tracer>().order(100); }
};
TEST_F(Callbacks, OrderWithinAPhase) {
  SceneObject& other = *SceneObject::make("other");
  other.add<Last>().id = "Last";
  other.add<A>();
  other.add<B>();
  other.add<Early>().id = "Early";
  frame();
  trace.clear();
  other.get<A>()->on = [&](Tracer& self, const std::string& callback) {
    if (callback != "late") return;
    // Last was added first, but its number 100 puts it behind B. It hasn't had its turn when A
    // switches it off, so it drops out of the pass that is already running.
    other.get<Last>()->setEnabled(false);
    other.add<C>();
    self.on = nullptr;
    throw Error("on purpose");
  };
  frame([] { trace.clear(); });
  EXPECT_EQ(taken(), "Early.late A.late Last.disabled C.created C.enabled B.late ");
  frame();
  EXPECT_EQ(taken(), "C.started Early.update A.update B.update C.update Early.late A.late B.late C.late ");
}

TEST_F(Callbacks, SwitchedOffWhileBeingCreated) {
  // A is switched off inside created, so neither enabled nor disabled follows. B ends itself
  // inside enabled and still gets its disabled before destroyed. C, on the child, is woken all the
  // same.
  a->on = [](Tracer& self, const std::string& callback) { self.setEnabled(callback != "created"); };
  b->on = [](Tracer& self, const std::string& callback) {
    if (callback == "enabled") destroyNow(&self);
  };
  root.setActive(true);
  EXPECT_EQ(taken(), "A.created B.created B.enabled B.disabled B.destroyed C.created C.enabled ");
  EXPECT_EQ(root.get<B>(), nullptr);
}

// The dying part and the whole that ends around it.
TEST_F(Callbacks, DestroyingAParentFromADyingChild) {
  wake();
  const Ref<SceneObject> whole(&root), part(&child);
  c->on = [&](Tracer& self, const std::string& callback) {
    if (callback != "disabled") return;
    // The child is already dying when its own callback destroys the parent. This inner call
    // finishes A, B and whole, but leaves part to the outer destroyNow, so C.destroyed comes last
    // and C.disabled isn't repeated.
    destroyNow(&root);
    EXPECT_FALSE(whole);
    EXPECT_TRUE(part);
    EXPECT_EQ(&self.object(), &child);
  };
  destroyNow(&child);
  EXPECT_FALSE(part);
  EXPECT_EQ(taken(), "C.disabled A.disabled B.disabled A.destroyed B.destroyed C.destroyed ");
}

TEST_F(Callbacks, DyingObjectsTakeNothingIn) {
  wake();
  SceneObject& other = *SceneObject::make("other");
  // Once root is dying its tree is fixed: moving an object in or out is ignored without an error,
  // while adding a component or cloning into it throws. So child can't escape and dies with root,
  // and other is the one object left to count.
  a->on = [&](Tracer&, const std::string& callback) {
    if (callback != "disabled") return;
    other.transform().setParent(&root.transform(), Transform::Keep::World);
    child.transform().setParent(nullptr, Transform::Keep::World);
    EXPECT_THROW(root.add<B>(), Error);
    EXPECT_THROW(clone(other, &root.transform()), Error);
  };
  const Ref<SceneObject> below(&child);
  destroyNow(&root);
  EXPECT_FALSE(below);
  EXPECT_EQ(other.transform().parent(), nullptr);
  EXPECT_EQ(livingObjects(), "1 SceneObject\n");
}

TEST_F(Callbacks, TheEndTakesWholeTrees) {
  wake();
  SceneObject::make("later")->add<A>().id = "L";
  taken();
  c->on = [&](Tracer&, const std::string& callback) {
    if (callback == "destroyed") EXPECT_EQ(root.get<A>(), a);
  };
  a->on = [&](Tracer& self, const std::string& callback) {
    if (callback != "destroyed") return;
    EXPECT_EQ(root.getInChildren<C>(), c);
    SceneObject::make("last")->add<B>().id = "N";
    self.on = nullptr;
  };
  // Trees end one at a time, here the later one first, and inside a tree the components can still
  // be found until the last destroyed callback, as both hooks check. An object made meanwhile is
  // woken and then ended as well. It shows as B in created and enabled because its id becomes N
  // only after add returns.
  destroyEverything();
  EXPECT_EQ(taken(),
            "L.disabled L.destroyed A.disabled B.disabled C.disabled A.destroyed B.created B.enabled "
            "B.destroyed C.destroyed N.disabled N.destroyed ");
  EXPECT_EQ(livingObjects(), "");
}

TEST_F(Callbacks, DestroyedLater) {  // frames last 0.1 s
  const Ref<SceneObject> object(&root);
  // The delay counts from this frame: 0.1 s later it hasn't run out, 0.2 s later it has.
  frame([&] { destroyAfter(&root, 0.15f); });
  frame();
  EXPECT_TRUE(object);
  frame();
  EXPECT_FALSE(object);
}

}  // namespace
}  // namespace platform
