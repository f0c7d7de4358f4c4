// What the game does thousands of times a frame, against the plainest code that could do it.
#include <memory>

#include "platform/object/clone.h"
#include "platform/object/message.h"
#include "platform/object/phases.h"
#include "platform/registry/registry.h"
#include "tests/bench.h"

using namespace platform;

namespace {

// Adds one in three ways: by the update phase, by a virtual call and by a message. The work is the
// same, so the times differ only in how the call gets there.
class Counter : public Component {
 public:
  int count = 0;
  void onUpdate() override { ++count; }
  virtual void bump() { ++count; }
  void OnBump() { ++count; }
  static void describe(ClassOf<Counter>& c) {
    c.name("Counter").base<Component>();
    c.msg("OnBump", &Counter::OnBump);
  }
};

// Doesn't override onUpdate, so it adds to the number of components but has nothing to run.
class Idle : public Component {
 public:
  static void describe(ClassOf<Idle>& c) { c.name("Idle").base<Component>(); }
};

// What a typical node of an interface or a model carries.
class Part : public Component {
 public:
  std::string text;
  Vec3 offset;
  Color tint;
  int depth = 0;
  bool visible = false;
  Ref<Part> above;
  std::vector<int> marks;
  static void describe(ClassOf<Part>& c) {
    c.name("Part").base<Component>();
    c.save("text", &Part::text).save("offset", &Part::offset).save("tint", &Part::tint).save("depth", &Part::depth);
    c.save("visible", &Part::visible).save("above", &Part::above).save("marks", &Part::marks);
  }
};

// Builds 200 nodes with four children each: nodes 1 to 4 hang on 0, and 5 to 8 on 1. A parent has
// the lower number, so it exists when its child needs it.
SceneObject& buildTree() {
  SceneObject* nodes[200];
  Part* parts[200];
  for (int i = 0; i < 200; ++i) {
    nodes[i] = SceneObject::make("node");
    // The root is off before anything hangs on it, and each Part is added below it, so making the
    // tree is measured and not waking it.
    if (i == 0) nodes[i]->setActive(false);
    if (i > 0) nodes[i]->transform().setParent(&nodes[(i - 1) / 4]->transform(), Transform::Keep::Local);
    nodes[i]->transform().setLocalPosition(Vec3(float(i), 0, 0));
    parts[i] = &nodes[i]->add<Part>();
    // Too long for the space inside a usual std::string, so every copy has to allocate.
    parts[i]->text = "a text beyond the short ones";
    parts[i]->offset = Vec3(1, 2, 3);
    parts[i]->tint = Color::white();
    parts[i]->depth = i;
    parts[i]->visible = true;
    // Points to the Part of the parent node; the root's points to itself.
    parts[i]->above = parts[i > 0 ? (i - 1) / 4 : 0];
    parts[i]->marks = {1, 2, 3};
  }
  return *nodes[0];
}

}  // namespace

int main() {
  Bench bench;

  std::vector<Counter*> counters;
  for (int i = 0; i < 10000; ++i) counters.push_back(&SceneObject::make("counter")->add<Counter>());
  auto plainLoop = [&] {
    for (Counter* c : counters) c->onUpdate();
  };
  bench.atMost("updating 10,000 components : a loop of virtual calls", 2, [] { runUpdatePhase(); }, plainLoop);

  // The plain loop raises the same counts, so the check compares the count just before and just
  // after a single phase.
  const auto updated = counters.back()->count;
  runUpdatePhase();
  bench.check("components are updated", counters.back()->count > updated);

  // So many that a mere look at each would show.
  for (int i = 0; i < 100000; ++i) SceneObject::make("idle")->add<Idle>();
  // Still held against the loop over 10,000, so the idle ones may add hardly anything.
  bench.atMost("the same with 100,000 more that have no update", 2, [] { runUpdatePhase(); }, plainLoop);

  std::vector<Ref<Counter>> refs(counters.begin(), counters.begin() + 5000);
  int64_t sum = 0;
  auto readRefs = [&] {
    for (int turn = 0; turn < 20; ++turn)
      for (const Ref<Counter>& c : refs) sum += c->count;
  };
  auto readPointers = [&] {
    for (int turn = 0; turn < 20; ++turn)
      for (int i = 0; i < 5000; ++i) sum += counters[size_t(i)]->count;
  };
  bench.atMost("reading through a Ref : through a pointer, 5,000 objects", 3, readRefs, readPointers);
  // Uses the sum, or the compiler could drop the reads that were measured.
  benchmark::DoNotOptimize(sum);

  SceneObject& one = counters[0]->object();
  Counter* receiver = counters[0];
  // Looked up once, so the search by name isn't part of the time for sending.
  const int bump = nameId("OnBump");
  auto sendMany = [&] {
    for (int i = 0; i < 20000; ++i) send(one, bump);
  };
  auto callMany = [&] {
    for (int i = 0; i < 20000; ++i) {
      // Hides from the compiler what receiver points to, or it could replace the virtual call with
      // a direct one.
      benchmark::DoNotOptimize(receiver);
      receiver->bump();
    }
  };
  bench.atMost("a message to one component : a virtual call", 10, sendMany, callMany);

  SceneObject& original = buildTree();
  std::vector<SceneObject*> made;
  bench.atMost(
      "cloning a tree of 200 nodes : building it in code", 2, [&] { made.push_back(clone(original)); },
      [&] { made.push_back(&buildTree()); });

  return bench.result();
}
