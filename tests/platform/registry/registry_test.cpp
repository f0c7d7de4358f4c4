/*
 * Checks how described classes are used without knowing their C++ type: fitting loose Values into
 * typed places, copying records field by field, finding classes by name, and reading, writing or
 * calling members with access and accessStatic. classOf builds a class from its describe function,
 * and registerClass makes it findable by name. Wolf is the main sample, with two bases, saved and
 * open members and a doubled method name. Its Inst gives out one static wolf, so changes made
 * through access last from one call to the next.
 */
#include "platform/registry/registry.h"

#include <gtest/gtest.h>

#include "platform/base/curve.h"
#include "platform/registry/invoke.h"
#include "platform/registry/outside.h"

using namespace platform;

namespace {

enum class Mood { Calm = 1, Angry = 5 };
void describe(EnumOf<Mood>& e) { e.name("Mood")("Calm", Mood::Calm)("Angry", Mood::Angry); }

struct Item {
  int32_t count = 1;
  std::vector<Item> parts;
  static void describe(ClassOf<Item>& c) {
    c.name("Test.Item").save("count", &Item::count).save("parts", &Item::parts);
  }
};

// Has no description and is the second base of Wolf, so it doesn't start at the address of the
// Wolf. Calling shout by name has to shift the pointer first.
struct Speaker {
  virtual ~Speaker() = default;
  int32_t loud = 2;
  std::string shout(const std::string& what, int32_t times) { return what + std::to_string(times * loud); }
};

struct Creature {
  virtual ~Creature() = default;
  int32_t life = 10;
  std::string kind() const { return "creature"; }
  virtual std::string name() { return "creature"; }
  // kind is an ordinary method and name a virtual one; on a Wolf the first must still be found in
  // the base and the second must reach the override.
  static void describe(ClassOf<Creature>& c) {
    c.name("Test.Creature").open("life", &Creature::life).msg("kind", &Creature::kind).msg("name", &Creature::name);
  }
};

struct Wolf : Creature, Speaker {
  std::string name() override { return "wolf"; }
  float speed() const { return speed_; }
  void setSpeed(float v) { speed_ = v; }
  void hurt(int32_t by) { life -= by; }
  void hurtTwice(int32_t by, int32_t again) { life -= by + again; }
  void feed(Item& item) { item.count = 0; }
  static Wolf& Inst() {
    static Wolf wolf;
    return wolf;
  }
  static inline int32_t pack = 3;
  static inline float hunger = 1;

  Mood mood = Mood::Calm;
  std::shared_ptr<Item> prey;
  std::vector<std::shared_ptr<Item>> store;

  static void describe(ClassOf<Wolf>& c) {
    c.name("Test.Wolf")
        .base<Creature>()
        .save("mood", &Wolf::mood)
        .save("prey", &Wolf::prey)
        .save("store", &Wolf::store);
    c.open("speed", &Wolf::speed, &Wolf::setSpeed).open("Inst", &Wolf::Inst).var("pack", &Wolf::pack);
    c.var("hunger", &Wolf::hunger);
    c.msg("name", &Wolf::name).msg("shout", &Wolf::shout).msg("feed", &Wolf::feed);
    // Two methods under one name make it unusable: even a call with one argument, which only hurt
    // could take, is refused.
    c.msg("hurt", &Wolf::hurt).msg("hurt", &Wolf::hurtTwice);
  }

 private:
  float speed_ = 1;
};

// The described base comes second here, so a pointer to the whole isn't a pointer to it, and the
// description is refused. Wolf has the same bases the other way round and is accepted.
struct Wrong : Speaker, Creature {
  static void describe(ClassOf<Wrong>& c) { c.name("Test.Wrong").base<Creature>(); }
};
// Two fields saved under one name are refused, as the name couldn't tell them apart.
struct Twice {
  int32_t a, b;
  static void describe(ClassOf<Twice>& c) { c.name("Test.Twice").save("a", &Twice::a).save("a", &Twice::b); }
};

// These describe nothing themselves.
struct Shape {
  virtual ~Shape() = default;
  int32_t sides = 0;
};
struct Circle : Shape {
  float radius = 2;
};
struct Hidden : Circle {};

template <class T>
bool takes(const Value& value, const T& wanted) {
  T to{};
  // The result is compared only if the value was taken; a refusal is false whatever to holds.
  return typeOf<T>().unbox(&to, value) && to == wanted;
}

}  // namespace

TEST(Types, TakeOnlyTheirOwnKind) {
  EXPECT_TRUE(takes<int16_t>(int32_t(-3), -3));
  // 40000 is above 32767, the largest int16_t; it is refused, not wrapped around.
  EXPECT_FALSE(takes<int16_t>(int32_t(40000), int16_t(40000)));
  EXPECT_FALSE(takes<int32_t>(1.0, 1));
  EXPECT_TRUE(takes<uint32_t>(int64_t(4294967295), 4294967295u));
  // A double isn't taken for a float or an int, even when nothing would be lost.
  EXPECT_FALSE(takes<float>(1.0, 1));
  EXPECT_TRUE(takes<Mood>("Angry", Mood::Angry));
  // An enum can be given by name or by number; an unknown name is refused.
  EXPECT_TRUE(takes<Mood>(int32_t(5), Mood::Angry));
  EXPECT_FALSE(takes<Mood>("Sad", Mood()));
  EXPECT_TRUE(takes<Color32>(Color{1, 0, 0, 1}, Color32{255, 0, 0, 255}));
  EXPECT_TRUE(takes<std::vector<uint8_t>>(ValueList{int32_t(1), int32_t(0)}, std::vector<uint8_t>{1, 0}));
  // One element that doesn't fit refuses the whole list.
  EXPECT_FALSE(takes<std::vector<uint8_t>>(ValueList{int32_t(1), "x"}, std::vector<uint8_t>{1}));
  EXPECT_TRUE(takes<Curve>(boxed(Curve::constant(2)), Curve::constant(2)));
  EXPECT_TRUE(takes<std::optional<std::string>>(nullptr, std::nullopt));
  EXPECT_TRUE((takes<Quat>(boxed(Quat(1, 2, 3, 4)), Quat(1, 2, 3, 4))));
}

TEST(Types, RecordsAreCopiedWhole) {
  Wolf from, to;
  from.mood = Mood::Angry;
  from.prey = std::make_shared<Item>(Item{7, {Item{8, {}}}});
  // The same item stands in two places, beside a null that has to stay null in the copy.
  from.store = {from.prey, nullptr};
  // Each field finds its own place inside a record given as a bare pointer and assigns by its own
  // type, so the loop needs to know nothing about Wolf.
  for (const Field* f : classOf<Wolf>().fields())
    f->type->assign(f->in(static_cast<void*>(&to)), f->in(static_cast<const void*>(&from)));
  EXPECT_EQ(to.mood, Mood::Angry);
  ASSERT_TRUE(to.prey && to.store.size() == 2 && to.store[0]);
  EXPECT_FALSE(to.store[1]);
  // Changing the source afterwards shows that the items behind the pointers were copied, not
  // shared: the copies still say 7, and the nested part 8.
  from.prey->count = 0;
  EXPECT_EQ(to.prey->count, 7);
  EXPECT_EQ(to.prey->parts.at(0).count, 8);
  EXPECT_EQ(to.store[0]->count, 7);
}

TEST(Registry, ChecksDescriptions) {
  EXPECT_THROW(classOf<Wrong>(), Error);
  EXPECT_THROW(classOf<Twice>(), Error);
  registerClass<Wolf>();
  // A second registration must do no harm, as the tests here each register what they need.
  registerClass<Wolf>();
  EXPECT_EQ(findClass("Test.Wolf"), &classOf<Wolf>());
  EXPECT_EQ(findClass("test.wolf"), nullptr);
  EXPECT_EQ(findClassAnyCase("TEST.wolf"), &classOf<Wolf>());
  EXPECT_EQ(classOf<Wolf>().shortName(), "Wolf");
}

TEST(Invoke, ReachesMembersByName) {
  registerClass<Wolf>();
  const Value wolf = accessStatic("Test.Wolf", "Inst");
  // Without arguments access reads a field or property; with one it writes it.
  const auto life = [&] { return access(wolf, "life"); };

  EXPECT_EQ(access(wolf, "kind"), Value("creature"));
  EXPECT_EQ(access(wolf, "name"), Value("wolf"));
  // A method of the second base, numbers rounded half to even, one argument too many.
  EXPECT_EQ(access(wolf, "shout", {"hu", 2.5, 1.0}), Value("hu4"));
  // loud is 2, so the call above makes 2.5 into 2 and answers 4, while 3.5 becomes 4 and answers
  // 8.
  EXPECT_EQ(access(wolf, "shout", {"hu", 3.5}), Value("hu8"));
  EXPECT_EQ(access(wolf, "shout", {"hu", "-4"}), Value("hu-8"));
  // Null becomes an empty text and true becomes 1, which leaves just the 2.
  EXPECT_EQ(access(wolf, "shout", {nullptr, true}), Value("2"));

  // Fields take no conversion, properties do.
  access(wolf, "life", {int32_t(4)});
  EXPECT_EQ(life(), Value(int32_t(4)));
  // The text is turned into a number and goes through setSpeed.
  access(wolf, "speed", {"2.5"});
  EXPECT_EQ(access(wolf, "speed"), Value(2.5f));
  accessStatic("Forest.Animals.Wolf", "pack", {int32_t(6)});  // a namespace that isn't known here
  // The write above found the class by its last part, Wolf, alone, and a static can also be read
  // through an object.
  EXPECT_EQ(access(wolf, "pack"), Value(int32_t(6)));
  access(wolf, "hunger", {2.5});
  EXPECT_EQ(Wolf::hunger, 2.5f);

  auto item = std::make_shared<Item>();
  // feed takes a reference, so the call has to work on this very item and not on a copy.
  access(wolf, "feed", {Value(item)});
  EXPECT_EQ(item->count, 0);

  // Each row must throw rather than fall back on a default. 4.0 is refused for life although it is
  // whole, 1e10 is beyond the 2147483647 of an int32_t, and mood is saved but not opened, so
  // access can't see it.
  const struct {
    const char* what;
    Value on;
    const char* member;
    ValueList arguments;
  } refused[] = {
      {"a number for an int field", wolf, "life", {4.0}},
      {"several methods of one name", wolf, "hurt", {1.0}},
      {"too few arguments", wolf, "shout", {"hu"}},
      {"beyond the range", wolf, "shout", {"hu", 1e10}},
      {"not a number", wolf, "shout", {"hu", "four"}},
      {"a number for a text", wolf, "shout", {5.0, 1.0}},
      {"no object by reference", wolf, "feed", {nullptr}},
      {"an object of another class", wolf, "feed", {wolf}},
      {"unknown member", wolf, "wings", {}},
      {"private field", wolf, "mood", {}},
      {"no object", nullptr, "life", {}},
  };
  for (const auto& r : refused) EXPECT_THROW(access(r.on, r.member, r.arguments), Error) << r.what;
  // kind and speed exist but need an object; Test.Dog isn't registered at all.
  EXPECT_THROW(accessStatic("Test.Wolf", "kind"), Error);
  EXPECT_THROW(accessStatic("Test.Wolf", "speed"), Error);
  EXPECT_THROW(accessStatic("Test.Dog", "Inst"), Error);
}

TEST(Invoke, LooksIntoWhatWasDescribedFromOutside) {
  describeOutside<Shape>([](ClassOf<Shape>& c) { c.name("Test.Shape").open("sides", &Shape::sides); });
  // The base is named as the second type, and that is how sides is reached through a Circle.
  describeOutside<Circle, Shape>([](ClassOf<Circle>& c) { c.name("Test.Circle").open("radius", &Circle::radius); });
  // Held as a Shape, but looked up by what it really is, or radius wouldn't be found.
  const Value circle = std::shared_ptr<Shape>(std::make_shared<Circle>());
  EXPECT_EQ(access(circle, "radius"), Value(2.f));
  EXPECT_EQ(access(circle, "sides"), Value(int32_t(0)));
  // Hidden has no description, so the lookup falls back on Circle, the type of the pointer.
  const Value hidden = std::shared_ptr<Circle>(std::make_shared<Hidden>());
  EXPECT_EQ(access(hidden, "radius"), Value(2.f)) << "it counts as what it was given as";
}
