#include <functional>

#include "platform/object/clone.h"
#include "tests/platform/object/world.h"

namespace platform {
namespace {

std::string trace;
std::string taken() { return std::exchange(trace, ""); }

// Writes "A.created " and so on; `on` runs code inside a callback.
class Tracer : public Component {
 public:
  std::string id;
  std::function<void(Tracer&, const std::string& callback)> on;
  Ref<Tracer> friendly;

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
    root.setActive(false);
    a = &root.add<A>();
    b = &root.add<B>();
    c = &child.add<C>();
    trace.clear();
  }
  void wake() {
    root.setActive(true);
    frame();
    trace.clear();
  }
  ~Callbacks() override { trace.clear(); }
};

TEST_F(Callbacks, AddedInAnUpdate) {
  SceneObject& other = *SceneObject::make("other");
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
    destroyNow(&root);
    EXPECT_FALSE(object || component);
    EXPECT_FALSE(self.hasObject());
    trace += "B.end ";
  };
  frame();
  EXPECT_EQ(taken(), "A.update B.update A.disabled B.disabled C.disabled A.destroyed B.destroyed C.destroyed B.end ");
}

TEST_F(Callbacks, DestroyWaitsForTheEndOfTheFrame) {
  wake();
  const Ref<SceneObject> object(&root);
  frame([&] {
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

}  // namespace
}  // namespace platform
