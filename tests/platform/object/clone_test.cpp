/*
 * Checks how scene objects and assets are copied and when unused assets are freed. The small
 * classes here list their stored fields in describe(), and copying goes by that list. The tests
 * build objects, copy or free them, and then look at the originals as well as at what came out.
 */
#include "platform/object/clone.h"

#include "tests/platform/object/world.h"

namespace platform {
namespace {

struct Slot {
  Ref<Transform> place;
  int amount = 0;
  static void describe(ClassOf<Slot>& c) { c.name("Slot").save("place", &Slot::place).save("amount", &Slot::amount); }
};

// Holds references in several forms: direct, in a list, in a struct, behind a shared pointer and
// inside a Value. Copying has to reach into each of them.
class Gear : public Component {
 public:
  Ref<Gear> other, outside;
  std::vector<Ref<SceneObject>> objects;
  std::vector<Slot> slots;
  std::vector<std::shared_ptr<Slot>> held;
  Value value;
  std::string text;
  int count = 0, unsaved = 7;
  static void describe(ClassOf<Gear>& c) {
    c.name("Gear").base<Component>();
    c.save("other", &Gear::other).save("outside", &Gear::outside).save("objects", &Gear::objects);
    c.save("slots", &Gear::slots)
        .save("held", &Gear::held)
        .save("value", &Gear::value)
        .save("text", &Gear::text)
        .save("count", &Gear::count);
  }
};

class Sheet : public Object {
 public:
  std::vector<int> rows;
  Ref<Sheet> next;
  static void describe(ClassOf<Sheet>& c) {
    c.name("Sheet").base<Object>().save("rows", &Sheet::rows).save("next", &Sheet::next);
  }
};

class CloneTest : public World {};

TEST_F(CloneTest, ReferencesInsidePointIntoTheCopy) {
  SceneObject& root = *SceneObject::make("root");
  SceneObject& child = *SceneObject::make("child");
  child.transform().setParent(&root.transform(), Transform::Keep::Local);
  Gear& outside = SceneObject::make("outside")->add<Gear>();
  Gear& a = root.add<Gear>();
  Gear& b = child.add<Gear>();
  a.other = &b;
  a.outside = &outside;
  // One target inside the copied tree, one outside and one empty: the first is redirected into the
  // copy, the others stay as they are.
  a.objects = {&child, &outside.object(), nullptr};
  a.slots = {{&child.transform(), 3}};
  a.held = {std::make_shared<Slot>(Slot{&child.transform(), 4}), nullptr};
  a.value = ValueList{Value(Ref<Object>(&b)), Value(5)};
  a.text = "text";
  a.count = a.unsaved = 9;
  b.setEnabled(false);
  child.setActive(false);
  child.setLayer(5);
  child.setTag("Game");
  // The angle has to arrive as it was set: 370 degrees must not come back as 10.
  child.transform().setLocalEuler(Vec3(370, 0, 0));

  SceneObject& copy = *clone(root);
  Gear& a2 = *copy.get<Gear>();
  SceneObject& child2 = copy.transform().child(0).object();
  Gear& b2 = *child2.get<Gear>();
  EXPECT_NE(&b2, &b);
  EXPECT_EQ(a2.other, &b2);
  EXPECT_EQ(a2.outside, &outside);
  EXPECT_EQ(a2.objects, (std::vector<Ref<SceneObject>>{&child2, &outside.object(), nullptr}));
  EXPECT_EQ(a2.slots.at(0).place, &child2.transform());
  EXPECT_EQ(a2.slots.at(0).amount, 3);
  EXPECT_EQ(a2.held.at(0)->place, &child2.transform());
  // The copy needs a Slot of its own; with a shared one the original would now point into the
  // copy.
  EXPECT_EQ(a.held.at(0)->place, &child.transform());
  EXPECT_EQ(a2.held.at(1), nullptr);
  EXPECT_EQ(a2.value.list().at(0), Value(Ref<Object>(&b2)));
  EXPECT_EQ(a.value.list().at(0), Value(Ref<Object>(&b)));
  EXPECT_EQ(a2.text, "text");
  EXPECT_EQ(a2.count, 9);
  EXPECT_EQ(a2.unsaved, 7);  // only stored fields travel
  EXPECT_FALSE(b2.enabled());
  EXPECT_FALSE(child2.active());
  EXPECT_EQ(child2.layer(), 5);
  EXPECT_EQ(child2.tag(), "Game");
  EXPECT_EQ(child2.name(), "child");
  EXPECT_EQ(child2.transform().localEuler(), Vec3(370, 0, 0));
  EXPECT_EQ(copy.transform().parent(), nullptr);
}

TEST_F(CloneTest, AssetsKeepTheirReferences) {
  Sheet& sheet = *create<Sheet>();
  sheet.setName("prices");
  sheet.rows = {1, 2};
  // Points to itself, yet the copy will point to the original: cloneAsset() doesn't redirect
  // references as clone() does.
  sheet.next = &sheet;
  auto* copy = static_cast<Sheet*>(cloneAsset(sheet));
  copy->rows.push_back(3);
  EXPECT_EQ(copy->name(), "prices");
  EXPECT_EQ(copy->next, &sheet);
  EXPECT_EQ(sheet.rows.size(), 2u);
}

TEST_F(CloneTest, UnusedAssetsGoAtTheEndOfTheFrame) {
  Ref<Sheet> held = create<Sheet>();
  held->next = create<Sheet>();
  // A plain pointer doesn't keep the asset alive, unlike the Ref above, which keeps its next sheet
  // as well.
  Sheet* chain = create<Sheet>();
  chain->next = create<Sheet>();
  Sheet& builtIn = *create<Sheet>();
  keepLoaded(builtIn);
  // Taken beforehand, as the pointers may not be followed once the objects are freed.
  const int32_t first = chain->instanceId(), second = chain->next.instanceId(), kept = builtIn.instanceId();
  // Only asks for the clearing; the objects go in frame().
  unloadUnused();
  EXPECT_NE(findObject(first), nullptr);
  frame();
  EXPECT_EQ(findObject(first), nullptr);
  EXPECT_EQ(findObject(second), nullptr);  // only the first one held it
  EXPECT_NE(findObject(kept), nullptr);
  EXPECT_TRUE(held && held->next);
  // Drops the last hold on both sheets, so only the one given to keepLoaded() is left.
  held = nullptr;
  unloadUnused();
  frame();
  EXPECT_EQ(livingObjects(), "1 Sheet\n");
}

}  // namespace
}  // namespace platform
