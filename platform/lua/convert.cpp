/*
 * Moves values between C++ and Lua: vectors, colours and rectangles as tables with named parts,
 * 64-bit integers through two script functions, a Value as the Lua type that fits its kind, and
 * objects as userdata. The push functions leave one value on the stack; the read functions leave
 * the stack as it was, or throw. Objects are first looked up in the weak table core.objects, so
 * that scripts get an existing userdata again where it still fits. openLuaObjects must have run
 * before the first object is pushed.
 */
#include "platform/lua/convert.h"

#include <cstring>
#include <new>

#include "platform/base/demangle.h"
#include "platform/base/keyed_values.h"
#include "platform/lua/bind.h"
#include "platform/lua/call.h"

namespace platform::detail {

// Only the address matters: it marks a userdata as a LuaObject.
const char luaObjectTag = 0;

void throwLuaKind(const LuaContext& c, int at, const char* expected) {
  const char* got = luaL_typename(c.L, at);
  if (lua_type(c.L, at) == LUA_TNONE) got = "nothing";
  // Only a positive index during a bound function's call is the number of an argument, as in
  // "argument 2: a number expected, got string". Otherwise the message names no place.
  const std::string where = c.function && at > 0 ? "argument " + std::to_string(at) + ": " : "";
  throw InvalidCast(where + expected + " expected, got " + got);
}

void growLuaStack(lua_State* L) {
  if (!lua_checkstack(L, 8)) throw Error("scripts and the program call each other too deeply");
}

// --- Vectors, colours and rectangles

static constexpr struct {
  // Rows are looked up by int(LuaFields), so their order must be that of the enum.
  int parts;
  const char* names[4];
  const char *what, *whole;
} fields[] = {{2, {"x", "y"}, "a vector", "a vector {x, y}"},
              {3, {"x", "y", "z"}, "a vector", "a vector {x, y, z}"},
              {4, {"x", "y", "z", "w"}, "a vector", "a vector {x, y, z, w}"},
              {4, {"r", "g", "b", "a"}, "a colour", "a colour {r, g, b, a}"},
              {4, {"x", "y", "width", "height"}, "a rectangle", "a rectangle {x, y, width, height}"}};

void pushLuaFields(const LuaContext& c, LuaFields kind, const float* parts) {
  growLuaStack(c.L);
  lua_createtable(c.L, 0, 4);
  writeLuaFields(c, -1, kind, parts);
}

void writeLuaFields(const LuaContext& c, int at, LuaFields kind, const float* parts) {
  // Made absolute, because the pushes below shift what a negative index means.
  at = luaAbsolute(c.L, at);
  for (int i = 0; i < fields[int(kind)].parts; ++i) {
    lua_pushstring(c.L, fields[int(kind)].names[i]);
    lua_pushnumber(c.L, parts[i]);
    lua_rawset(c.L, at);
  }
}

void readLuaFields(const LuaContext& c, int at, LuaFields kind, float* parts) {
  const auto& f = fields[int(kind)];
  if (lua_type(c.L, at) != LUA_TTABLE) throwLuaKind(c, at, f.what);
  const int table = luaAbsolute(c.L, at);
  for (int i = 0; i < f.parts; ++i) {
    lua_pushstring(c.L, f.names[i]);
    lua_rawget(c.L, table);
    // A part is taken by name, and by position only when the name is missing: {1, 2, 3} gives y
    // from slot 2. The type check is strict, so the string "2" is refused although lua_tonumber
    // would convert it.
    if (lua_isnil(c.L, -1)) {
      lua_pop(c.L, 1);
      lua_rawgeti(c.L, table, i + 1);
    }
    const bool isNumber = lua_type(c.L, -1) == LUA_TNUMBER;
    parts[i] = float(lua_tonumber(c.L, -1));
    lua_pop(c.L, 1);
    if (!isNumber) throwLuaKind(c, at, f.whole);
  }
}

// --- 64-bit numbers

void pushLuaInt64(const LuaContext& c, int64_t v) {
  growLuaStack(c.L);
  lua_rawgeti(c.L, LUA_REGISTRYINDEX, c.core.unpackInt64);
  // The eight raw bytes travel as a string, because a Lua number is a double and holds every whole
  // number exactly only up to 2^53.
  lua_pushlstring(c.L, reinterpret_cast<const char*>(&v), sizeof v);
  lua_call(c.L, 1, 1);
}

int64_t readLuaInt64(const LuaContext& c, int at) {
  constexpr int cdata = 10;  // LuaJIT's own kind of value
  if (lua_type(c.L, at) != cdata) throwLuaKind(c, at, "a number");
  growLuaStack(c.L);
  const int value = luaAbsolute(c.L, at);
  lua_rawgeti(c.L, LUA_REGISTRYINDEX, c.core.packInt64);
  lua_pushvalue(c.L, value);
  lua_call(c.L, 1, 1);
  int64_t v = 0;
  size_t size = 0;
  const char* bytes = lua_tolstring(c.L, -1, &size);
  if (size != sizeof v) throwLuaKind(c, at, "a number");
  // Copied before the pop, since Lua may collect the string once it is off the stack.
  std::memcpy(&v, bytes, sizeof v);
  lua_pop(c.L, 1);
  return v;
}

int luaCount(const LuaContext& c, int at) {
  constexpr int most = 1 << 20;  // a wrong `n` must not eat the memory
  const int known = int(lua_objlen(c.L, at));
  lua_pushlstring(c.L, "n", 1);
  // The pushed "n" moves a relative index down by one, so -1 becomes -2.
  lua_rawget(c.L, luaAbsolute(c.L, at < 0 ? at - 1 : at));
  const double n = lua_type(c.L, -1) == LUA_TNUMBER ? lua_tonumber(c.L, -1) : 0;
  lua_pop(c.L, 1);
  // A list that ends in nils looks shorter than it is, so a larger `n` wins: with a length of 2, n
  // = 5 gives 5, while n = 1 or n = 2000000 gives 2.
  return n > known && n <= most ? int(n) : known;
}

// --- Anything

template <class... P>
static void pushParts(const LuaContext& c, const std::pair<const char*, P>&... parts) {
  lua_createtable(c.L, 0, sizeof...(P));
  ((pushLua(c, parts.second), lua_setfield(c.L, -2, parts.first)), ...);
}

void pushLuaValue(const LuaContext& c, const Value& v) {
  // Maps call this function again for their keys and values, so each level asks for its own room.
  growLuaStack(c.L);
  switch (v.kind()) {
    case Value::Kind::None:
      return lua_pushnil(c.L);
    case Value::Kind::Bool:
      return lua_pushboolean(c.L, *v.as<bool>());
    case Value::Kind::Int32:
    case Value::Kind::UInt32:
    case Value::Kind::Int64:
    case Value::Kind::Float:
    case Value::Kind::Double:
      return lua_pushnumber(c.L, v.number());
    case Value::Kind::Text:
      return pushLua(c, *v.as<std::string>());
    case Value::Kind::Vec2:
      return pushLua(c, *v.as<Vec2>());
    case Value::Kind::Vec3:
      return pushLua(c, *v.as<Vec3>());
    case Value::Kind::Vec4:
      return pushLua(c, *v.as<Vec4>());
    case Value::Kind::Color:
      return pushLua(c, *v.as<Color>());
    case Value::Kind::Object:
      return pushLuaObject(c, v);
    case Value::Kind::Shared:
      // What came from Lua goes back as the same table or function; a type that none of these
      // tests knows ends as userdata.
      if (auto table = v.shared<LuaTable>()) return pushLua(c, *table);
      if (auto function = v.shared<LuaFunction>()) return pushLua(c, *function);
      if (auto box = v.shared<Bounds>())
        return pushParts(c, std::pair("center", box->center), std::pair("extents", box->extents));
      if (auto ray = v.shared<Ray>())
        return pushParts(c, std::pair("origin", ray->origin), std::pair("direction", ray->direction));
      if (auto plane = v.shared<Plane>())
        return pushParts(c, std::pair("normal", plane->normal), std::pair("distance", plane->distance));
      if (auto map = v.shared<KeyedValues>()) {
        lua_createtable(c.L, 0, int(map->size()));
        for (const auto& [key, value] : *map) {
          pushLuaValue(c, key);
          pushLuaValue(c, value);
          lua_rawset(c.L, -3);
        }
        return;
      }
      return pushLuaObject(c, v);
    case Value::Kind::List:
      return pushLua(c, v.list());
  }
}

Value readLuaValue(const LuaContext& c, int at) {
  switch (lua_type(c.L, at)) {
    case LUA_TNONE:
    case LUA_TNIL:
      return {};
    case LUA_TBOOLEAN:
      return bool(lua_toboolean(c.L, at));
    case LUA_TNUMBER:
      return lua_tonumber(c.L, at);
    case LUA_TSTRING:
      return readLua<std::string>(c, at);
    case LUA_TTABLE:
      // Not copied but held by reference, so later changes to the table show on both sides.
      return std::make_shared<LuaTable>(c.core, c.L, at);
    case LUA_TFUNCTION:
      return std::make_shared<LuaFunction>(c.core, c.L, at);
    case LUA_TUSERDATA:
      return readLuaObject(c, at);
    default:
      // Threads and light userdata end up here too, and readLuaInt64 refuses them.
      return readLuaInt64(c, at);
  }
}

// --- Objects

LuaObject* luaObjectAt(lua_State* L, int at) {
  // The size is checked before the tag is read, so that a smaller userdata of another library is
  // not read past its end.
  if (lua_type(L, at) != LUA_TUSERDATA || lua_objlen(L, at) != sizeof(LuaObject)) return nullptr;
  auto* object = static_cast<LuaObject*>(lua_touserdata(L, at));
  return object->tag == &luaObjectTag ? object : nullptr;
}

LuaObject& newLuaObject(lua_State* L) {
  // Lua frees this memory without running a destructor. The caller must set a metatable whose __gc
  // is dropLuaObject, or the Value is never released.
  return *new (lua_newuserdata(L, sizeof(LuaObject))) LuaObject{&luaObjectTag, nullptr, {}};
}

// Scripts can reach and call this themselves, so it leaves an object that can be used and dropped again.
int dropLuaObject(lua_State* L) {
  if (LuaObject* object = luaObjectAt(L, 1)) object->value = Value();
  return 0;
}

static int describeObject(lua_State* L) {
  std::string text = "(dead object)";
  if (LuaObject* object = luaObjectAt(L, 1)) {
    const SharedAny* held = object->value.as<SharedAny>();
    if (const ClassInfo* type = actualClass(object->value))
      text = type->name();
    else if (held && held->object)
      text = demangled(held->type->name());
  }
  lua_pushlstring(L, text.data(), text.size());
  return 1;
}

void openLuaObjects(LuaCore& core) {
  lua_State* L = core.main;
  lua_newtable(L);
  lua_newtable(L);
  // Weak values: the table finds a userdata but does not keep it alive, so an object that scripts
  // have let go can be collected.
  lua_pushliteral(L, "v");
  lua_setfield(L, -2, "__mode");
  lua_setmetatable(L, -2);
  core.objects = luaL_ref(L, LUA_REGISTRYINDEX);

  lua_newtable(L);
  lua_pushcfunction(L, &dropLuaObject);
  lua_setfield(L, -2, "__gc");
  lua_pushcfunction(L, &describeObject);
  lua_setfield(L, -2, "__tostring");
  core.plainMetatable = luaL_ref(L, LUA_REGISTRYINDEX);
}

static int metatableOf(const LuaCore& core, const Value& object) {
  // The nearest bound class wins: an object whose own class is not bound gets the metatable of its
  // closest bound base.
  if (!core.objectsOf.empty())
    for (const ClassInfo* type = actualClass(object); type; type = type->base())
      if (auto found = core.objectsOf.find(type); found != core.objectsOf.end()) return found->second->metatable;
  return core.plainMetatable;
}

// A struct and its first member share an address; one object boxed as itself and as its base is still one.
static bool isSame(const Value& known, const Value& object) {
  const SharedAny *a = known.as<SharedAny>(), *b = object.as<SharedAny>();
  if (!a || !b) return known == object;
  // Both values were found under the same address, so the types alone decide.
  if (*a->type == *b->type) return true;
  const ClassInfo* type = actualClass(known);
  return type && type == actualClass(object);
}

void pushLuaObject(const LuaContext& c, const Value& object) {
  lua_State* L = c.L;
  growLuaStack(L);
  const Ref<Object>* engineObject = object.as<Ref<Object>>();
  const SharedAny* programObject = object.as<SharedAny>();
  if (engineObject ? !*engineObject : !programObject || !programObject->object) return lua_pushnil(L);

  const auto pushKey = [&] {
    // Engine objects are keyed by a number and program objects by their address as light userdata.
    // Lua never takes one for the other, so both fit into one table.
    if (engineObject)
      lua_pushinteger(L, engineObject->instanceId());
    else
      lua_pushlightuserdata(L, programObject->object.get());
  };
  lua_rawgeti(L, LUA_REGISTRYINDEX, c.core.objects);
  pushKey();
  lua_rawget(L, -2);
  // An entry of another type at the same address does not count; the new userdata then takes over
  // its place in the table.
  if (const LuaObject* known = luaObjectAt(L, -1); known && isSame(known->value, object)) return lua_remove(L, -2);
  lua_pop(L, 1);
  pushKey();
  newLuaObject(L).value = object;
  lua_rawgeti(L, LUA_REGISTRYINDEX, metatableOf(c.core, object));
  lua_setmetatable(L, -2);
  lua_pushvalue(L, -1);
  lua_insert(L, -4);  // userdata, objects, key, userdata
  lua_rawset(L, -3);
  lua_pop(L, 1);
}

// The reference points into the userdata, so it is good only while that stays reachable and is not
// dropped. Nil gives an empty Value, and so does an object that was dropped; one with madeBy set
// is refused.
const Value& readLuaObject(const LuaContext& c, int at) {
  static const Value none;
  if (lua_isnoneornil(c.L, at)) return none;
  const LuaObject* object = luaObjectAt(c.L, at);
  if (!object || object->madeBy) throwLuaKind(c, at, "an object");
  return object->value;
}

}  // namespace platform::detail
