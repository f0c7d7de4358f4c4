/*
 * Binds small C++ functions, variables and a whole class into a Lua machine and checks what
 * crosses between the two languages, in both directions. Many tests are tables of Lua expressions:
 * the fixture runs each one under pcall, turns the outcome into text in the global `result`, and
 * the test compares that text. The echo functions also write what C++ received into `heard`, so an
 * argument is checked on its way in. The fixture makes a new machine for each test, but `heard`
 * and Bridge::limit outlive it, so whoever changes the limit must set it back to 3.
 */
#include <gtest/gtest.h>

#include "platform/base/log.h"
#include "platform/lua/bind.h"
#include "platform/object/scene_object.h"

using namespace platform;

namespace {

struct Chest {
  int32_t gold = 5;
  static void describe(ClassOf<Chest>& c) { c.name("Test.Chest").open("gold", &Chest::gold); }
};

// What the last call received, as text.
std::string heard;

template <class T>
std::string show(const T& v) {
  // bool is an arithmetic type too, so it has to be asked about first; strings likewise come
  // before the loop at the end, which would take them apart into characters.
  if constexpr (std::is_same_v<T, bool>)
    return v ? "true" : "false";
  else if constexpr (std::is_arithmetic_v<T>)
    return Value(v).text();
  else if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, std::string_view>)
    return "'" + std::string(v) + "'";
  else if constexpr (std::is_same_v<T, Bytes>)
    return std::to_string(v.size()) + " bytes";
  else if constexpr (std::is_same_v<T, std::shared_ptr<Chest>>)
    return v ? "chest " + std::to_string(v->gold) : "no chest";
  else if constexpr (std::is_constructible_v<Value, const T&>)
    return Value(v).text();
  else if constexpr (std::is_same_v<T, LuaTable>)
    return v ? "table" : "no table";
  else if constexpr (requires { v.has_value(); })
    return v ? show(*v) : "absent";
  else {
    // Elements go through show again, so {'a', nil} as optional strings becomes "['a' absent]"; an
    // empty list becomes "[]".
    std::string all;
    for (const auto& e : v) all += (all.empty() ? "" : " ") + show(e);
    return "[" + all + "]";
  }
}

// Takes one argument of the type, tells it, and gives it back.
template <class T>
T echo(T v) {
  // A refused argument never gets here, so `heard` then keeps what the test put there before the
  // call.
  heard = show(v);
  return v;
}

struct Bridge {
  static inline int32_t limit = 3;
  static inline const std::string motto = "go";
  static inline std::map<std::string, std::vector<std::string>> names = {{"a", {"b", "c"}}};
};
struct Base {};

// `shared` is the same integer as Bridge's own `limit`, which is why B.shared + B.limit gives 3 +
// 3 = 6.
void describe(LuaClass<Base>& c) {
  c.name("test.Base").fn("inherited", [] { return "base"; }).var("shared", &Bridge::limit);
}

void describe(LuaClass<Bridge>& c) {
  c.name("test.deep.Bridge").base<Base>();
  c.fn("int", &echo<int32_t>).fn("uint", &echo<uint32_t>).fn("byte", &echo<uint8_t>).fn("long", &echo<int64_t>);
  c.fn("float", &echo<float>).fn("double", &echo<double>).fn("bool", &echo<bool>);
  c.fn("text", &echo<std::string>).fn("maybe", &echo<std::optional<std::string>>).fn("bytes", &echo<Bytes>);
  c.fn("vec", &echo<Vec3>).fn("color", &echo<Color>).fn("ints", &echo<std::vector<int32_t>>);
  c.fn("texts", &echo<std::vector<std::optional<std::string>>>).fn("four", &echo<std::array<float, 4>>);
  c.fn("vecs", &echo<std::vector<Vec2>>).fn("any", &echo<Value>).fn("table", &echo<LuaTable>);
  // The far corner goes into width and height, so {1, 2, 3, 4} comes back with height 2 + 4 = 6
  // and a mere copy of the argument would be noticed.
  c.fn("rect", [](Rect r) { return Rect{r.x, r.y, r.xMax(), r.yMax()}; }).fn("quat", [](Quat q) { return q; });
  c.fn("tint", [](Color32 tint) { return Color32{tint.g, tint.r, 0, 255}; });
  // The plus turns the lambda into a plain function pointer, which can be a template argument of
  // Handle. Even handles find the limit, odd ones find nothing.
  constexpr auto evenOnly = +[](uint32_t handle) { return handle % 2 ? nullptr : &Bridge::limit; };
  // Handle 2 gives 3 + 1 = 4. Handle 3 finds null, and the expected result is 0 and not 0 + 1, so
  // the body must not run.
  c.fn("byHandle", [](Handle<evenOnly> limit, int more) { return *limit + more; });
  c.fn("paint", [](ColorArray color) { return color.b; });
  c.fn("chest", &echo<std::shared_ptr<Chest>>).fn("gold", [](Chest& chest) { return chest.gold; });

  // Two functions under one name are told apart by the number of arguments; three fit neither and
  // the error names both counts.
  c.fn("count", [](int a, int b) { return a + b; });
  c.fn("count", [](int a, int b, int c, int d) { return a + b + c + d; });
  // A flag left out counts as true, so trailing(4) is 4; an explicit nil isn't the same as leaving
  // it out and is refused.
  c.fn("trailing", [](int a, Opt<bool, true> flag) { return flag ? a : -a; });
  c.fn("skipped", [](Skip, int b) { return b; });
  // Nils count as well, also the last one: rest('a', nil, 2, nil) gives 3.
  c.fn("rest", [](std::string_view, Rest rest) { return int(rest.values.size()); });
  // The change is written back into the caller's own table, so x = 1 moved by 5 reads 6 there.
  c.fn("move", [](InOut<Vec3>& v, float by) { v->x += by; });
  c.fn("xyz", [] { return std::tuple(1, 2.5f, "three"); });
  c.fn("self", [](Self, int a) { return a; });
  // Takes two halves because a Lua number is a double and holds whole numbers exactly only up to
  // 2^53. exact(1, 0) is 1 << 32 = 4294967296.
  c.fn("exact", [](uint32_t high, uint32_t low) { return LuaInt64{int64_t(uint64_t(high) << 32 | low)}; });
  c.fn("make", [] { return std::make_shared<Chest>(); });
  c.fn("fail", [] { throw NullReference(); }).fn("complain", [] { logError("no such bell"); });

  c.var("limit", &Bridge::limit).var("motto", &Bridge::motto).var("names", &Bridge::names);
  // The setter halves what the getter doubles: a limit of 7 reads as 14, and setting 6 makes the
  // limit 3.
  c.value("twice", [] { return Bridge::limit * 2; }, [](int v) { Bridge::limit = v / 2; });
}

// `globals` is made from `lua`, so the machine must stay declared before it.
struct Lua : testing::Test {
  LuaState lua;
  LuaTable globals = lua.globals();
  Lua() {
    lua.run("B = nil", "test");
    bindLua<Base>(lua);
    bindLua<Bridge>(lua);
    lua.run("B = test.deep.Bridge", "test");
    heard.clear();
  }
  // The value of an expression as Lua writes it, or its error's first line.
  std::string eval(const std::string& expression) {
    // The inner local keeps only the first value of the expression, so one that is itself a pcall
    // reads as plain "false" without its message. A syntax error isn't caught by this pcall, as
    // the chunk never starts; it comes out of run as a LuaError.
    lua.run("local ok, v = pcall(function() local v = " + expression +
                " return v end) result = ok and tostring(v) or 'error: ' .. v",
            "test");
    return globals.get<std::string>("result");
  }
};

}  // namespace

TEST_F(Lua, ArgumentsAreOfTheirKind) {
  // Numbers lose their fraction towards zero and wrap to the width of the type: 2.9 is 2,
  // 4294967295 is -1 as int, 257 is 1 as byte. For lists, `n` tells of nils at the end, but an `n`
  // of 1e9 beside a single element yields just that element.
  const struct {
    const char *function, *argument, *received;  // none: refused
  } cases[] = {
      {"int", "2.9", "2"},
      {"int", "-2.9", "-2"},
      {"int", "4294967295", "-1"},
      {"int", "0/0", "0"},
      {"int", "'5'", nullptr},
      {"int", "nil", nullptr},
      {"int", "true", nullptr},
      {"uint", "4294967295", "4294967295"},
      {"uint", "-1", "4294967295"},
      {"byte", "257", "1"},
      {"long", "9007199254740992", "9007199254740992"},
      {"long", "B.exact(0x7fffffff, 0xffffffff)", "9223372036854775807"},
      {"long", "'1'", nullptr},
      {"float", "0.1", "0.1"},
      {"double", "0.1", "0.1"},
      {"double", "{}", nullptr},
      {"bool", "false", "false"},
      {"bool", "1", nullptr},
      {"bool", "nil", nullptr},
      {"text", "'a b'", "'a b'"},
      {"text", "nil", "''"},
      {"text", "5", nullptr},
      {"maybe", "nil", "absent"},
      {"maybe", "''", "''"},
      {"bytes", "'\\0\\0\\0'", "3 bytes"},
      {"vec", "{x = 1, y = 2, z = 3}", "(1, 2, 3)"},
      {"vec", "{x = 1, y = 2}", nullptr},
      {"vec", "nil", nullptr},
      {"color", "{r = 1, g = 0, b = 0, a = 1}", "(1, 0, 0, 1)"},
      {"ints", "{1, 2.5, 3}", "[1 2 3]"},
      {"ints", "{}", "[]"},
      {"ints", "{1, 'x'}", nullptr},
      {"ints", "nil", nullptr},
      {"texts", "{'a', nil, 'c', n = 4}", "['a' absent 'c' absent]"},
      {"texts", "{'a', n = 1e9}", "['a']"},
      {"four", "{1, 2, 3, 4, 5}", "[1 2 3 4]"},
      {"four", "{1, 2, 3}", nullptr},
      {"vecs", "{{x = 1, y = 2}, {x = 3, y = 4}}", "[(1, 2) (3, 4)]"},
      {"any", "1.5", "1.5"},
      {"any", "'t'", "t"},
      {"any", "nil", ""},
      {"table", "{}", "table"},
      {"table", "nil", "no table"},
      {"table", "3", nullptr},
      {"chest", "B.make()", "chest 5"},
      {"chest", "nil", "no chest"},
      {"chest", "B.new()", nullptr},
      {"chest", "io.stdout", nullptr},
      {"chest", "{}", nullptr},
      {"gold", "nil", nullptr},
  };
  for (const auto& c : cases) {
    // Otherwise a call that never reached echo could pass with the text of the row before.
    heard.clear();
    const std::string call = std::string("B.") + c.function + "(" + c.argument + ")";
    const std::string result = eval(call);
    // Works both ways: a row without `received` must fail, and one with it must not.
    EXPECT_EQ(result.starts_with("error: "), !c.received) << call << " -> " << result;
    if (c.received) EXPECT_EQ(heard, c.received) << call;
  }
  EXPECT_EQ(eval("B.int('5')"), "error: test:1: test.deep.Bridge.int: argument 1: a number expected, got string");
}

TEST_F(Lua, CallsAndResults) {
  // The order of rows matters: those with byHandle and `shared` need a limit of 3, a later one
  // stores 7.9 as 7, and the next sets `twice` to 6 and so brings 3 back. Lists carry `n` only if
  // their elements can be absent, hence "1nil" for ints: one element left after the removal, and
  // no `n`.
  const struct {
    const char *expression, *result;
  } cases[] = {
      {"B.count(1, 2)", "3"},
      {"B.count(1, 2, 3, 4)", "10"},
      {"B.count(1, 2, 3)", "error: test:1: test.deep.Bridge.count: 2 or 4 arguments expected, got 3"},
      {"B.int()", "error: test:1: test.deep.Bridge.int: 1 argument expected, got 0"},
      {"B.trailing(4)", "4"},
      {"B.trailing(4, false)", "-4"},
      {"pcall(B.trailing, 4, nil)", "false"},
      {"B.paint({1, 2, 3, 4})", "3"},
      {"pcall(B.paint, {1, 2, 3})", "false"},
      {"B.skipped({}, 7)", "7"},
      {"B.rest('a')", "0"},
      {"B.rest('a', nil, 2, nil)", "3"},
      {"(function() local v = {x = 1, y = 2, z = 3} B.move(v, 5) return v.x end)()", "6"},
      {"table.concat({B.xyz()}, ' ')", "1 2.5 three"},
      {"B.vec({x = 1, y = 2, z = 3}).z", "3"},
      {"(function() local a = B.ints({4, 5}) table.remove(a) return #B.ints(a) .. tostring(a.n) end)()", "1nil"},
      {"B.texts({'a', nil, n = 2}).n", "2"},
      {"B.rect({x = 1, y = 2, width = 3, height = 4}).height", "6"},
      {"B.quat({x = 1, y = 2, z = 3, w = 4}).w", "4"},
      {"B.tint({r = 1, g = 0, b = 0, a = 0}).g", "1"},
      {"B.byHandle(2, 1) .. B.byHandle(3, 1)", "40"},
      {"B.maybe(nil)", "nil"},
      {"B.exact(1, 0)", "4294967296LL"},
      {"B.exact(0xffffffff, 0xffffffff)", "-1LL"},
      // Objects are the same every time.
      {"(function() local c = B.make() return B.chest(c) == c and B.make() ~= c and B.gold(c) end)()", "5"},
      // What `new` makes, and functions called on it.
      {"B.new(1)", "error: invalid arguments to ctor method: test.deep.Bridge.New"},
      {"B.new():self(3)", "3"},
      {"B.self(3, 3)",
       "error: test:1: test.deep.Bridge.self: argument 1: an object made by test.deep.Bridge.new expected, got number"},
      {"pcall(B.self, test.Base.new(), 3)", "false"},
      {"tostring(B.new())", "test.deep.Bridge"},
      // Names in the class table.
      {"B.inherited()", "base"},
      {"B.shared + B.limit", "6"},
      {"B.unknown", "nil"},
      {"B.motto .. #B.names.a", "go2"},
      {"(function() B.limit = 7.9 return B.twice end)()", "14"},
      {"(function() B.twice = 6 return B.limit end)()", "3"},
      {"(function() B.own = 1 return B.own end)()", "1"},
      {"pcall(function() B.motto = 'stop' end)", "false"},
      {"pcall(function() B.limit = 'x' end)", "false"},
      // The machine.
      {"require 'cjson'.encode({1, 2})", "[1,2]"},
      {"require 'cjson.safe' ~= nil and bit.bor(1, 2)", "3"},
      {"os.is64", "true"},
  };
  for (const auto& c : cases) EXPECT_EQ(eval(c.expression), c.result) << c.expression;
  lua.endFrame();
}

namespace {
struct Facade {
  int32_t depth = 1;
  static inline bool open = false;
  static inline std::map<std::string, int> paths = {{"a", 1}};
  // The one object lives until the process ends, so what a script sets in it stays.
  static Facade* Inst() {
    static Facade facade;
    return &facade;
  }
  float scale() const { return scale_; }
  void setScale(float s) { scale_ = s; }
  // With a depth of 1, the numbers {1, 2} and the vector (3, 4) it is 1 + 7 + 3 = 11.
  int32_t sum(const std::vector<int32_t>& numbers, Vec2 v) const {
    int32_t all = depth + int32_t(v.x + v.y);
    for (int32_t n : numbers) all += n;
    return all;
  }
  static std::string greet(const std::string& name) { return "hi " + name; }
  // `inst` has a getter only, so a script that assigns to it fails; `scale` has both.
  static void describe(ClassOf<Facade>& c) {
    c.name("Test.Facade").open("depth", &Facade::depth).var("open", &Facade::open).open("inst", &Facade::Inst);
    c.open("scale", &Facade::scale, &Facade::setScale).msg("sum", &Facade::sum).fn("greet", &Facade::greet);
  }
  float scale_ = 1;
};
// whole() offers what the ClassOf description above lists, so only `paths`, which isn't in it, is
// added here.
void describe(LuaClass<Facade>& c) { c.name("Facade").whole().var("paths", &Facade::paths); }
}  // namespace

TEST_F(Lua, WholeClassesAreOffered) {
  bindLua<Facade>(lua);
  // The sum of 11 counts on a depth of 1, so its row must stay before the one that sets the depth
  // to 5.
  const struct {
    const char *expression, *result;
  } cases[] = {
      {"Facade.greet('Lin')", "hi Lin"},
      {"pcall(Facade.greet)", "false"},
      {"pcall(Facade.greet, 5)", "false"},
      {"(function() Facade.open = true return Facade.open end)()", "true"},
      {"pcall(function() Facade.open = 1 end)", "false"},
      {"Facade.paths.a", "1"},
      {"Facade.inst == Facade.inst", "true"},
      {"Facade.inst:sum({1, 2}, {x = 3, y = 4})", "11"},
      {"Facade.inst.sum(nil, {}, {x = 0, y = 0})",
       "error: test:1: Facade.sum: the object is destroyed or was never set"},
      {"(function() Facade.inst.depth = 5 Facade.inst.scale = 2.5 return Facade.inst.depth + Facade.inst.scale end)()",
       "7.5"},
      {"pcall(function() Facade.inst.inst = nil end)", "false"},
      {"Facade.inst.unknown", "nil"},
  };
  for (const auto& c : cases) EXPECT_EQ(eval(c.expression), c.result) << c.expression;
}

TEST_F(Lua, BoundMembersAreReachedByName) {
  // One call serves for all members: a function is called with the arguments, a variable is read
  // without any and written with one.
  const auto access = [&](const char* member, const ValueList& arguments = {}) {
    return accessBound(lua, "test.deep.Bridge", member, arguments);
  };
  EXPECT_EQ(access("count", {1.0, 2.0}), Value(3.0));
  EXPECT_EQ(access("inherited"), Value("base"));
  // An empty Value means that the member was found and gave nothing; nullopt, as below, means that
  // there is no such class or member.
  EXPECT_EQ(access("limit", {8.0}), Value());
  EXPECT_EQ(access("limit"), Value(8.0));
  // Puts the limit back, as it is shared by all tests of the process.
  access("limit", {3.0});
  EXPECT_EQ(access("unknown"), std::nullopt);
  EXPECT_EQ(accessBound(lua, "test.Missing", "count"), std::nullopt);
  EXPECT_THROW(access("count", {1.0}), LuaError);
}

TEST_F(Lua, DestroyedObjectsReadAsNone) {
  SceneObject* object = SceneObject::make("lamp");
  // Set once as a Ref and once as a plain pointer, the object must still be one and the same value
  // in Lua.
  globals.set("object", Ref<SceneObject>(object));
  globals.set("again", object);
  EXPECT_EQ(eval("object == again"), "true");
  EXPECT_EQ(globals.get<SceneObject*>("object"), object);
  EXPECT_THROW(globals.get<Component*>("object"), InvalidCast);
  destroyNow(object);
  // C++ gets null for a destroyed object, but the script's value isn't nil, so comparing it with
  // nil doesn't tell a script that the object is gone.
  EXPECT_EQ(globals.get<SceneObject*>("object"), nullptr);
  EXPECT_EQ(eval("object ~= nil"), "true");
}

TEST_F(Lua, AnObjectAndItsFirstMemberAreTwo) {
  struct Cart {
    Chest chest;
  };
  const auto cart = std::make_shared<Cart>();
  globals.set("cart", cart);
  // These pointers share ownership of the cart but point to its chest, which starts at the cart's
  // own address. Telling objects apart by address alone would take the chest for the cart.
  globals.set("chest", std::shared_ptr<Chest>(cart, &cart->chest));
  globals.set("again", std::shared_ptr<Chest>(cart, &cart->chest));
  EXPECT_EQ(eval("B.gold(chest)"), "5");
  EXPECT_EQ(eval("chest == again and chest ~= cart"), "true");
}

TEST_F(Lua, CallsIntoScripts) {
  lua.run(R"(
    Manager = setmetatable({ kept = 1 }, { __index = { add = function(a, b) return a + b, 'two' end } })
    strict = setmetatable({}, { __index = function(_, name) error('no ' .. name) end })
    function Manager.nothing() end
    column = { 9, 9, 9, 9 }
  )",
          "manager");
  LuaTable manager = globals.table("Manager");
  // 1 + 2.5 is 3.5, which becomes 3 as an int, and the second result is dropped. `add` is found
  // only through __index, so the lookup must respect metatables.
  EXPECT_EQ(manager.call<int>("add", 1, 2.5), 3);
  EXPECT_EQ((manager.call<std::tuple<float, std::string>>("add", 1, 2.5)), std::tuple(3.5f, std::string("two")));
  EXPECT_THROW(manager.call<int>("nothing"), InvalidCast);
  EXPECT_EQ(manager.call<std::optional<int>>("nothing"), std::nullopt);
  // A name that isn't there and a value that isn't a function are different errors.
  EXPECT_THROW(manager.call("missing"), NullReference);
  EXPECT_THROW(manager.call("kept"), InvalidCast);
  EXPECT_THROW(globals.table("missing").call("x"), NullReference);
  EXPECT_THROW(globals.table("strict").function("x"), LuaError);
  EXPECT_FALSE(manager.function("missing"));

  // Only the first two of the three numbers are written, and the rest of the column keeps its
  // nines.
  globals.table("column").fill(std::vector<float>{1, 2, 3}, 2);
  EXPECT_EQ(eval("table.concat(column, ' ')"), "1 2 9 9");
  EXPECT_EQ(globals.table("Manager"), manager);

  // References outlive the machine.
  lua.close();
  // After close the reference is empty, and calling through it throws instead of reaching into a
  // machine that is gone.
  EXPECT_FALSE(manager);
  EXPECT_THROW(manager.call("add", 1, 2), NullReference);
}

TEST_F(Lua, ModulesComeFromTheLoader) {
  int loads = 0;
  // The loader is asked with slashes for a name written with dots, and answers nullopt for a
  // module it doesn't have.
  lua.setLoader([&](const std::string& path) -> std::optional<Bytes> {
    if (path == "Core/Bad") return ByteView("return (").copy();
    if (path != "Core/Main") return std::nullopt;
    ++loads;
    return ByteView("started = ... return {}").copy();
  });
  lua.require("Core.Main");
  lua.require("Core.Main");
  // The second require must be answered from what the first one loaded.
  EXPECT_EQ(loads, 1);
  EXPECT_EQ(eval("started"), "Core.Main");
  EXPECT_THROW(lua.require("Core.Other"), LuaError);
  EXPECT_THROW(lua.require("Core.Bad"), LuaError);
  EXPECT_THROW(lua.run("x = = 1", "bad"), LuaError);
  EXPECT_EQ(eval("pcall(require, 'ffi')"), "false");
}

namespace {
struct Nested {};
// The bound lambdas capture nothing, so they reach the machine through this pointer, which the
// test sets before any script runs.
LuaState* nestedState;
int destroyed;
// Counts the C++ frames that are really unwound when an error passes through them.
struct Counted {
  ~Counted() { ++destroyed; }
};
void describe(LuaClass<Nested>& c) {
  c.name("Nested");
  c.fn("call", [](std::string_view name) {
    Counted counted;
    nestedState->globals().call(name);
  });
  c.fn("break", [] {
    Counted counted;
    throw BadData("the chest is locked");
  });
}
}  // namespace

TEST_F(Lua, ErrorsTravelThroughNestedCalls) {
  nestedState = &lua;
  destroyed = 0;
  bindLua<Nested>(lua);
  // One function a line, so that the line number in an error tells which one it was. `break` is a
  // Lua keyword and needs the brackets.
  lua.run(
      "function outer() Nested.call('middle') end\n"
      "function middle() Nested.call('inner') end\n"
      "function inner() Nested['break']() end\n"
      "function guarded() caught = not pcall(outer) end\n"
      "function threaded() local ok, e = coroutine.resume(coroutine.create(outer)) caught = e end",
      "chest");
  try {
    globals.call("outer");
    FAIL() << "no error came out";
  } catch (const LuaError& e) {
    const std::string text = e.what();
    EXPECT_TRUE(text.starts_with("chest:3: Nested.break: the chest is locked")) << text;
    for (const char* place : {"chest:3: in function", "chest:2: in function", "chest:1: in function"})
      EXPECT_NE(text.find(place), std::string::npos) << place << " is missing in " << text;
  }
  // Two frames of `call` and one of `break`; the guarded and the threaded run below add three
  // each, which makes 9.
  EXPECT_EQ(destroyed, 3);
  globals.call("guarded");
  EXPECT_EQ(eval("caught"), "true");
  globals.call("threaded");
  EXPECT_NE(eval("caught").find("the chest is locked"), std::string::npos);
  EXPECT_EQ(destroyed, 9);

  // Endless recursion through both sides ends in an error, too.
  lua.run("function endless() Nested.call('endless') end", "chest");
  EXPECT_THROW(globals.call("endless"), LuaError);
  // The machine must still be usable after its stack has run out.
  EXPECT_EQ(eval("1 + 1"), "2");
  lua.endFrame();
}

TEST_F(Lua, LoggedErrorsTellWhichScriptHasCalled) {
  std::vector<std::string> stacks;
  const LogEvent::Handler listener = [&](const std::string&, const std::string& stack, LogKind) { stacks.push_back(stack); };
  logged().add(listener);
  // B.fail throws and is caught without logging, so only ring's complaint may reach the listener
  // from here.
  lua.run("function ring() B.complain() end\npcall(B.fail)\nring()", "bells");
  logError("nobody has called");
  logged().remove(listener);
  // Stops the test here if the count is wrong, since both stacks are indexed below.
  ASSERT_EQ(stacks.size(), 2u);
  for (const char* place : {"bells:1: in function 'ring'", "bells:3:"})
    EXPECT_NE(stacks[0].find(place), std::string::npos) << place << " is missing in " << stacks[0];
  // No script is running any more, so the earlier one must not be blamed.
  EXPECT_EQ(stacks[1].find("bells"), std::string::npos) << stacks[1];
}
