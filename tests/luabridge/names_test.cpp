// Scripts, views and tables that aren't in this repository know the client's classes and their members by name.
//
// names.txt holds what they may know, a line for each class; what it has from its base stands there. New names are
// free: NEW_NAMES=1 ./test luabridge adds them to the list.
#include <gtest/gtest.h>

#include <array>

#include "app/Classes.h"
#include "engine/Classes.h"
#include "luabridge/Bridges.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/lua/bind.h"
#include "platform/registry/invoke.h"
#include "tools/Tools.h"

using namespace client;

namespace {

// A relative path, so the test has to be run from the folder that holds tests.
constexpr auto file = "tests/luabridge/names.txt";

// What a name stands for. For an alias, the base is the class that it names.
struct Known {
  std::string base;
  std::set<std::string> members;  // those of the bases, too
};
using Names = std::map<std::string, Known>;

// Scripts reach methods, statics, properties and open fields by the same kind of name, so a name
// that occurs twice among these is a failure. Closed fields are added afterwards without that
// check; the open ones are inserted again there, which a set ignores.
Known membersOf(const ClassInfo& type) {
  Known all{type.base() ? type.base()->name() : "", {}};
  const auto add = [&](const auto& entries) {
    for (const auto* entry : entries)
      EXPECT_TRUE(all.members.insert(entry->name).second)
          << type.name() << " has two members " << entry->name << ", and scripts reach only one of them";
  };
  add(type.methods()), add(type.statics()), add(type.properties());
  for (const Field* field : type.fields())
    if (field->open) add(std::array{field});
  for (const Field* field : type.fields()) all.members.insert(field->name);  // views know the closed ones, too
  return all;
}

// A binding lists only its own functions and names, so this climbs through its bases. A name that
// occurs again in a base is no failure here, as the set keeps one.
Known membersOf(const detail::LuaBinding& binding) {
  Known all{binding.base ? binding.base->name : "", {}};
  for (const detail::LuaBinding* b = &binding; b; b = b->base) {
    for (const detail::LuaFunctionInfo& f : b->functions) all.members.insert(f.name);
    all.members.insert(b->names.begin(), b->names.end());
  }
  return all;
}

Names allNames() {
  Names names;
  for (const ClassInfo* type : allClasses()) {
    // An alias gets the same members as its class, and that class as its base.
    names[type->name()] = membersOf(*type);
    for (const std::string& alias : type->aliases()) names[alias] = {type->name(), membersOf(*type).members};
  }
  LuaState lua;
  // The bindings exist only once a Lua state has been filled, so one is made just to be read.
  bindBridges(lua);
  for (const auto& binding : lua.core().bindings) {
    Known& known = names[binding->name];
    Known bound = membersOf(*binding);
    // A name may be both a class and a binding. The class then keeps its own base, and the members
    // of the two are joined.
    if (known.members.empty()) known.base = bound.base;
    known.members.merge(bound.members);
  }
  return names;
}

// Writes a line for each name and leaves out what its base has, so an alias is a line with its
// name alone. If the base is not in the list, all members are written.
void write(const Names& names) {
  std::string text;
  for (const auto& [name, known] : names) {
    text += name;
    const auto base = names.find(known.base);
    for (const std::string& member : known.members)
      if (base == names.end() || !base->second.members.contains(member)) text += " " + member;
    text += "\n";
  }
  replaceFile(file, text);
}

}  // namespace

TEST(Names, StayAsScriptsAndViewsKnowThem) {
  // Everything has to be registered before allNames() collects it, or the names in the file would
  // seem lost.
  registerEngineClasses();
  registerAppClasses();
  installTools();
  const Names names = allNames();
  for (const std::string& line : split(ByteView(readFile(file)).text(), "\n", Empty::Drop)) {
    const std::vector<std::string> words = split(line, " ", Empty::Drop);
    const auto found = names.find(words[0]);
    // This doesn't stop the test, so one run tells of all lost names. The loop below is skipped,
    // as there is nothing to look in.
    if (found == names.end()) ADD_FAILURE() << "nobody finds the class " << words[0] << " any more";
    for (size_t i = 1; found != names.end() && i < words.size(); ++i)
      EXPECT_TRUE(found->second.members.contains(words[i])) << words[0] << " has lost " << words[i];
  }
  // Only after a run without failures, so a lost name can't vanish from the list by writing it
  // anew. NEW_NAMES counts as soon as it is set, whatever its value.
  if (!HasFailure() && std::getenv("NEW_NAMES")) write(names);
}

TEST(Names, ScriptsMakeBoxes) {
  // The tests share one registry and may run alone or together, so each registers the classes only
  // if they aren't there yet.
  if (!findClass("BoundsEx")) registerEngineClasses();
  // Centre and size: the box reaches from 0, -2, -3 to 2, 2, 3.
  const Value box = accessStatic("BoundsEx", "GetBounds", {Vec3(1, 0, 0), Vec3(2, 4, 6)});
  const Value other = accessStatic("BoundsEx", "Empty");
  access(other, "LoadFromMinMax", {0, -5, 0, 1, 1, 1});
  // The point takes max x to 9, the other box takes min y to -5, and a text is neither and changes
  // nothing.
  for (const Value& what : {Value(Vec3(9, 0, 0)), other, Value("nothing")}) access(box, "Encapsulate", {what});
  EXPECT_EQ(access(box, "min"), Value(Vec3(0, -5, -3)));
  EXPECT_EQ(access(box, "max"), Value(Vec3(9, 2, 3)));
  access(box, "min", {Vec3(1, 0, 1)});
  access(box, "max", {Vec3(5, 4, 3)});
  EXPECT_EQ(access(box, "size"), Value(Vec3(4, 4, 2)));
  // A new size keeps the centre: from 1, 0, 1 to 5, 4, 3 it is 3, 2, 2, and one to each side gives
  // a min of 2, 1, 1.
  access(box, "size", {Vec3(2)});
  EXPECT_EQ(access(box, "min"), Value(Vec3(2, 1, 1)));
}

// Of this class and plain ones, which they hold as tables.
TEST(Names, ScriptsCompareAndJoinBoxes) {
  if (!findClass("BoundsEx")) registerEngineClasses();
  LuaState lua;
  bindBridges(lua);
  // box(x) is 2 wide around x, so box(1) reaches from 0 to 2 and 'far' from 8 to 10. Each helper
  // makes a new box(1), so a join in one case doesn't reach the next.
  lua.run(R"(
    local common = luaBridge.EngineBridge.CommonBridge
    function box(x) return common.ReflectCall('BoundsEx', 'GetBounds', {x, 0, 0}, {2, 2, 2}) end
    function is(how, other) return common.ReflectCall('BoundsEx', how, box(1), other) end
    function ask(how, other) return common.ReflectCallInstObj(box(1), how, other) end
    function join(how, other)
      local all = box(1)
      common.ReflectCallInstObj(all, how, other)
      return common.ReflectCallInstObj(all, 'max').x
    end
    same, far = {center = {1, 0, 0}, extents = {1, 1, 1}}, {center = {9, 0, 0}, extents = {1, 1, 1}}
  )",
          "=test");
  for (const auto& [call, result] : std::initializer_list<std::pair<std::string, const char*>>{
           {"is('Equals', box(1))", "true"},
           {"is('Equals', same)", "true"},
           {"is('NotEqualsTo', box(1))", "false"},
           {"is('NotEqualsTo', far)", "true"},
           {"ask('Intersects', box(2))", "true"},
           {"ask('Intersects', far)", "false"},
           {"join('EncapsulateBounds', box(4))", "5"},
           {"join('EncapsulateBounds', far)", "10"},
           {"join('Encapsulate', box(4))", "5"},
           {"join('Encapsulate', {7, 0, 0})", "7"},
           {"join('Encapsulate', 'nothing')", "2"},
       }) {
    // The inner brackets cut the call to exactly one value for tostring.
    lua.run("result = tostring((" + call + "))", "=test");
    EXPECT_EQ(lua.globals().get<std::string>("result"), result) << call;
  }
}

TEST(Names, ScriptsWriteCellsWithFlags) {
  if (!findClass("DISPLAYCONFIG")) registerEngineClasses();
  const auto cell = [](const Value& flags) {
    return accessStatic("DISPLAYCONFIG", "toStringEx", {ValueList{5, 6}, flags}).text();
  };
  // One flag is given for two numbers, and both get a word after them. The capitals differ between
  // the two and belong to the format.
  EXPECT_EQ(cell(ValueList{true}), "5_True_6_TRUE");
  EXPECT_EQ(cell({}), "5_6");
}
