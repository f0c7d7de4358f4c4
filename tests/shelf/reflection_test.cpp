// Classes and members by name.
#include <gtest/gtest.h>

#include <map>

#include "platform/base/log.h"
#include "shelf/app/ReflectionUtilT.h"

using namespace client;
using R = ReflectionUtilT;

namespace {

enum class Mood { Calm = 1, Angry = 5 };
void describe(EnumOf<Mood>& e) { e.name("Mood")("Calm", Mood::Calm)("Angry", Mood::Angry); }

// The mark with a second argument belongs to the member life and not to the class, so "Hidden" is
// found only when the member is named as well.
struct Animal {
  int32_t life = 10;
  Mood mood = Mood::Calm;
  static void describe(ClassOf<Animal>& c) {
    c.name("Zoo.Animal").save("life", &Animal::life).save("mood", &Animal::mood).mark("Living").mark("Hidden", "life");
  }
};

// The class mixes the kinds of member that can be looked up: saved fields, the size property
// computed from life, the method eat and the static count. Since size has no storage, setting it
// changes life: size 6 leaves life at 3.
struct Bear : Animal {
  std::vector<std::string> toys;
  std::map<std::string, float> weights;
  std::shared_ptr<Animal> friend_;
  static inline int32_t count = 3;
  int32_t size() const { return life * 2; }
  void setSize(int32_t v) { life = v / 2; }
  int32_t eat(int32_t much) { return life += much; }
  static void describe(ClassOf<Bear>& c) {
    c.name("Zoo.Bear").base<Animal>().save("toys", &Bear::toys).save("weights", &Bear::weights);
    c.save("friend", &Bear::friend_).open("size", &Bear::size, &Bear::setSize).msg("eat", &Bear::eat);
    c.var("count", &Bear::count);
  }
};

struct Panda : Bear {
  static void describe(ClassOf<Panda>& c) { c.name("Zoo.Panda").base<Bear>(); }
};

struct Reflection : testing::Test {
  // Only Animal and Bear are registered for lookup by name; Panda is reached through classOf
  // alone. The members are built before this body runs, so the listener exists when it is added.
  Reflection() {
    registerClass<Animal>();
    registerClass<Bear>();
    logged().add(listener);
  }
  // The listener writes to console through this, so it has to be taken out before the members are
  // destroyed.
  ~Reflection() override { logged().remove(listener); }
  std::string console;
  const LogEvent::Handler listener = [this](const std::string& text, const std::string&, LogKind) {
    console += text + ";";
  };
  const ClassInfo &animal = classOf<Animal>(), &bear = classOf<Bear>(), &panda = classOf<Panda>();
};

TEST_F(Reflection, Classes) {
  EXPECT_EQ(R::GetType("Zoo.Bear", true), &bear);
  // With false the last part of the name is enough. With true the full name is required, and the
  // failed search is the only one here that leaves a line in the log.
  EXPECT_EQ(R::GetType("Bear", false), &bear);
  EXPECT_EQ(R::GetType("Bear", true), nullptr);
  EXPECT_EQ(console, "can load type Bear;");
  EXPECT_TRUE(R::IsSubclassOf(panda, animal, false));
  EXPECT_FALSE(R::IsSubclassOf(animal, panda, true));
  // The last argument decides whether a class counts as its own subclass.
  EXPECT_FALSE(R::IsSubclassOf(bear, bear, false));
  EXPECT_TRUE(R::IsSubclassOf(bear, bear, true));
  EXPECT_TRUE(R::IsSubclassOfByName(panda, "Zoo.Animal", false));
  EXPECT_FALSE(R::IsSubclassOfByName(panda, "Zoo.Panda", false));
  // The search climbs from Panda over Bear to Animal, which carries the mark. Asked of Animal
  // itself it gives null, because with false the starting class does not count.
  EXPECT_EQ(R::GetHasAttributeBaseType(panda, "Living", false), &animal);
  EXPECT_EQ(R::GetHasAttributeBaseType(animal, "Living", false), nullptr);
  // A mark on a base class is seen only when the flag asks for inherited marks.
  EXPECT_FALSE(R::HasAttribute(bear, "Living", false));
  EXPECT_TRUE(R::HasAttribute(bear, "Living", true));
  EXPECT_TRUE(R::HasAttribute(animal, "Hidden", false, "life"));
  EXPECT_FALSE(R::HasAttribute(animal, "Hidden", false));
}

TEST_F(Reflection, Kinds) {
  // The lookup is dereferenced unchecked, so the name has to be a field of Bear or of a base; life
  // and mood come from Animal.
  const auto type = [&](const char* name) -> const TypeInfo& { return *bear.field(name)->type; };
  EXPECT_TRUE(R::IsListType(type("toys")));
  EXPECT_TRUE(R::IsDictType(type("weights")));
  // For a dictionary the element is the value, float, and not the string key.
  EXPECT_EQ(R::GetElementType(type("weights")), &typeOf<float>());
  EXPECT_EQ(R::GetElementType(type("life")), nullptr);
  // Lists, dictionaries and shared pointers are no value types, while numbers and strings are.
  for (const char* name : {"toys", "weights", "friend"}) EXPECT_FALSE(R::IsValueType(type(name))) << name;
  EXPECT_TRUE(R::IsValueType(type("life")));
  EXPECT_TRUE(R::IsValueType(typeOf<std::string>()));
  // The result is the enumerator's own number, 5, and not its position in the description.
  EXPECT_EQ(R::CreateEnum(type("mood"), "Angry"), 5);
  EXPECT_THROW(R::CreateEnum(type("mood"), "Sad"), Error);
}

TEST_F(Reflection, Members) {
  const Value one = R::CreateClass(&bear);
  EXPECT_EQ(R::GetObjType(one), &bear);
  // A new Bear has life 10, so eating 5 returns 15 and leaves that in the field.
  EXPECT_EQ(R::ReflectInvok(bear, "eat", one, {5}), Value(15));
  EXPECT_EQ(R::ReflectFieldGet(bear, "life", one), Value(15));
  R::ReflectFieldSet(bear, "life", one, 20);
  EXPECT_EQ(R::GetFieldValue(one, "size"), Value(40));
  EXPECT_TRUE(R::SetFieldValue(one, "size", 6));
  EXPECT_EQ(R::GetFieldValue(one, "life"), Value(3));
  // The static count is set through an object here and read without one in the next step.
  EXPECT_TRUE(R::SetFieldValue(one, "count", 4));
  EXPECT_EQ(R::ReflectFieldGet(bear, "count"), Value(4));
  EXPECT_FALSE(R::SetFieldValue(one, "none", 1));
  EXPECT_TRUE(R::GetFieldValue(one, "none").isNone());
  // For an unknown name the FieldValue calls answer false or none in silence; the Reflect calls
  // below each log a line.
  EXPECT_EQ(console, "");
  R::ReflectInvok(bear, "none", one);
  R::ReflectFieldGet(bear, "none", one);
  EXPECT_EQ(console, "can not find none;can not find none;");
  // An instance field needs an object, the object must be of the class that has the field, and the
  // value must fit the field's type. Each breach throws its own kind of error.
  EXPECT_THROW(R::ReflectFieldGet(bear, "life"), NullReference);
  EXPECT_THROW(R::ReflectFieldGet(bear, "toys", R::CreateClass(&animal)), InvalidCast);
  EXPECT_THROW(R::ReflectFieldSet(bear, "life", one, "text"), InvalidCast);
}

}  // namespace
