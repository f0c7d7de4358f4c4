/*
 * Makes C++ classes usable from Lua scripts and lets C++ reach the bound members by name. A class
 * is first described by adding functions and variables to its binding; opening the binding then
 * puts a class table at its dotted path and makes a metatable for its objects. Lua keeps raw
 * pointers to the binding and its functions, so their addresses have to stay fixed while scripts
 * can call them. At call time C functions pick the overload or variable, convert the values and
 * turn C++ exceptions into Lua errors.
 */
#include "platform/lua/bind.h"

#include <algorithm>

namespace platform {

namespace detail {

namespace {

// Leaves the error's text on the stack; a program error gets the place in the script and the function's name.
void pushError(lua_State* L, const std::string& function, const std::exception& e) {
  std::string text;
  if (!dynamic_cast<const LuaError*>(&e)) {
    // luaL_where pushes the calling script's place, which leads to a text like "list.lua:12:
    // Unit.hp: can only be read". A LuaError's text is passed on unchanged.
    luaL_where(L, 1);
    text = lua_tostring(L, -1) + function + ": ";
  }
  text += e.what();
  lua_pushlstring(L, text.data(), text.size());
}

thread_local lua_State* caller = nullptr;  // of the function that runs

// Overloads for 1 and for 2 to 4 arguments, called with 5, give "1 or 2 to 4 arguments expected,
// got 5".
[[noreturn]] void throwWrongCount(const LuaFunctionInfo& first, int got) {
  std::string expected;
  for (const LuaFunctionInfo* f = &first; f; f = f->next) {
    if (!expected.empty()) expected += " or ";
    expected += std::to_string(f->least);
    if (f->most >= LuaArg<Rest>::most)
      expected += " or more";
    else if (f->most > f->least)
      expected += " to " + std::to_string(f->most);
  }
  throw Error(expected + (expected == "1" ? " argument" : " arguments") + " expected, got " + std::to_string(got));
}

// What Lua calls for every bound function. No exception leaves it, and Lua's error is raised when all C++ scopes are
// left.
int callFunction(lua_State* L) {
  const auto* first = static_cast<const LuaFunctionInfo*>(lua_touserdata(L, lua_upvalueindex(1)));
  LuaCore& core = first->owner->core;
  // Calls nest when C++ runs a script that calls back, so the former values are put back after
  // success and failure alike.
  lua_State* const before = std::exchange(core.running, L);
  lua_State* const callerBefore = std::exchange(caller, L);
  int results = -1;
  try {
    const LuaFunctionInfo* f = first;
    const int count = lua_gettop(L);
    // Goes along the overloads of this name to the one that takes the count; add() keeps their
    // ranges apart, so at most one fits.
    while (count < f->least || count > f->most)
      if (!(f = f->next)) throwWrongCount(*first, count);
    results = f->run({L, core, f}, *f);
  } catch (const std::exception& e) {
    pushError(L, first->owner->name + "." + first->name, e);
  }
  core.running = before;
  caller = callerBefore;
  // lua_error doesn't return and may jump over destructors, so it waits until the try block and
  // its objects are gone. A result of -1 marks the failure, since run gives the number of results.
  if (results < 0) return lua_error(L);
  return results;
}

const LuaVariableInfo* findVariable(const LuaBinding* b, std::string_view name) {
  for (; b; b = b->base)
    if (auto found = b->variables.find(name); found != b->variables.end()) return &found->second;
  return nullptr;
}

std::string_view textAt(lua_State* L, int at) {
  size_t size = 0;
  // Numbers aren't taken as text: lua_tolstring would turn the value on the stack into a string,
  // and a lookup that follows would use a different key. Anything but a string gives an empty
  // name.
  const char* text = lua_type(L, at) == LUA_TSTRING ? lua_tolstring(L, at, &size) : nullptr;
  return {text, size};
}

// __index of a class table: (table, name).
int readVariable(lua_State* L) {
  const auto& binding = *static_cast<const LuaBinding*>(lua_touserdata(L, lua_upvalueindex(1)));
  const std::string_view name = textAt(L, 2);
  if (const LuaVariableInfo* v = findVariable(&binding, name)) {
    try {
      v->get({L, binding.core}, *v);
      return 1;
    } catch (const std::exception& e) {
      pushError(L, binding.name + "." + std::string(name), e);
    }
    return lua_error(L);
  }
  // Variables of base classes were found above. Unlike a raw read, lua_gettable runs the base
  // table's own __index, so functions and names added by scripts are found at any depth.
  if (!binding.base) return 0;
  lua_rawgeti(L, LUA_REGISTRYINDEX, binding.base->table);
  lua_pushvalue(L, 2);
  lua_gettable(L, -2);
  return 1;
}

// __newindex: (table, name, value). Scripts may add names of their own.
int writeVariable(lua_State* L) {
  const auto& binding = *static_cast<const LuaBinding*>(lua_touserdata(L, lua_upvalueindex(1)));
  const std::string_view name = textAt(L, 2);
  const LuaVariableInfo* v = findVariable(&binding, name);
  // The raw write takes name and value off the top of the stack and doesn't come back here through
  // __newindex.
  if (!v) return lua_rawset(L, 1), 0;
  try {
    if (!v->set) throw Error("can only be read");
    v->set({L, binding.core}, 3, *v);
    return 0;
  } catch (const std::exception& e) {
    pushError(L, binding.name + "." + std::string(name), e);
  }
  return lua_error(L);
}

int makeObject(lua_State* L) {
  const auto& binding = *static_cast<const LuaBinding*>(lua_touserdata(L, lua_upvalueindex(1)));
  if (lua_gettop(L) > 0) {
    lua_pushfstring(L, "invalid arguments to ctor method: %s.New", binding.name.c_str());
    return lua_error(L);
  }
  newLuaObject(L).madeBy = &binding;
  lua_rawgeti(L, LUA_REGISTRYINDEX, binding.metatable);
  lua_setmetatable(L, -2);
  return 1;
}

int nameObject(lua_State* L) {
  lua_pushstring(L, static_cast<const LuaBinding*>(lua_touserdata(L, lua_upvalueindex(1)))->name.c_str());
  return 1;
}

// Sets a field of the table on top to a function that knows the binding.
void setFunction(lua_State* L, const char* name, lua_CFunction function, const void* known) {
  lua_pushstring(L, name);
  lua_pushlightuserdata(L, const_cast<void*>(known));
  lua_pushcclosure(L, function, 1);
  // Raw, because the table may have existed before with a metatable whose __newindex would take
  // the write.
  lua_rawset(L, -3);
}

// Puts the table at a dotted path on the stack; makes those that are missing.
void pushTableAt(lua_State* L, const std::string& path) {
  lua_pushvalue(L, LUA_GLOBALSINDEX);
  // For "Game.UI" the first pass takes 0 to 4, the second 5 to 7, and begin = 8 ends the loop.
  // Each pass leaves one table on the stack; a value of another kind on the path is replaced by a
  // new table.
  for (size_t begin = 0, end; begin <= path.size(); begin = end + 1) {
    end = std::min(path.find('.', begin), path.size());
    lua_pushlstring(L, path.data() + begin, end - begin);
    lua_rawget(L, -2);
    if (!lua_istable(L, -1)) {
      lua_pop(L, 1);
      lua_newtable(L);
      lua_pushlstring(L, path.data() + begin, end - begin);
      lua_pushvalue(L, -2);
      lua_rawset(L, -4);
    }
    lua_remove(L, -2);
  }
}

// --- Members that the class registry describes

Value readAs(const LuaContext& c, int at, const TypeInfo& type) {
  switch (type.kind) {
    case Kind::Vec2:
      return readLua<Vec2>(c, at);
    case Kind::Vec3:
      return readLua<Vec3>(c, at);
    case Kind::Quat:
    case Kind::Vec4:
      return readLua<Vec4>(c, at);
    case Kind::Color32:
    case Kind::Color:
      return readLua<Color>(c, at);
    case Kind::List: {
      if (lua_isnoneornil(c.L, at)) return {};
      if (lua_type(c.L, at) != LUA_TTABLE) throwLuaKind(c, at, "an array");
      growLuaStack(c.L);
      // Elements are pushed above the list, so a relative index such as -1 would soon mean
      // something else. Nested lists come in with exactly that index.
      at = luaAbsolute(c.L, at);
      ValueList list;
      for (int i = 1, n = luaCount(c, at); i <= n; ++i) {
        lua_rawgeti(c.L, at, i);
        list.push_back(readAs(c, -1, *type.element));
        lua_pop(c.L, 1);
      }
      return list;
    }
    default:
      return readLuaValue(c, at);
  }
}

// The object at this place for a member of the class; throws when there is none.
void* selfAt(const LuaContext& c, int at, const ClassInfo& type) {
  const Value& object = readLuaObject(c, at);
  void* self = type.isA(classOf<Object>()) ? objectFrom(object, type) : programObjectFrom(object, type).get();
  if (!self) throwNullReference();
  return self;
}

int runMethod(const LuaContext& c, const LuaFunctionInfo& f) {
  const Method& m = *f.described;
  // A method with function set has no self and its arguments begin at 1, the others' at 2.
  // selfAt() throws rather than return null, so self tells the two apart below.
  void* self = m.function ? nullptr : selfAt(c, 1, *f.owner->type);
  ValueList arguments;
  for (size_t i = 0; i < m.arguments.size(); ++i)
    arguments.push_back(readAs(c, int(i) + (self ? 2 : 1), *m.arguments[i]));
  ++f.entered;
  const Value result = m.call(self, m, arguments.data());
  if (m.result) pushLuaValue(c, result);
  return m.result ? 1 : 0;
}

void addDescribed(LuaBinding& b) {
  // Methods of one name are told apart by the number of their arguments; of equal ones the first counts.
  const auto isTaken = [&](const std::string& name, int count) {
    return std::ranges::any_of(b.functions,
                               [&](const auto& f) { return f.name == name && f.least <= count && count <= f.most; });
  };
  for (const Method* m : b.type->methods()) {
    // Self counts as an argument, so a member method with two of its own takes 3. Functions bound
    // by hand are in the list already and win; skipping here also avoids the exception that add()
    // throws for overlapping ranges.
    const int count = int(m->arguments.size()) + (m->function ? 0 : 1);
    if (!isTaken(m->name, count))
      b.add({.name = m->name, .least = count, .most = count, .run = &runMethod, .described = m});
  }
  for (const StaticVariable* v : b.type->statics()) {
    if (b.variables.count(v->name)) continue;
    LuaVariableInfo info{.get =
                             [](const LuaContext& c, const LuaVariableInfo& me) {
                               const auto& v = *static_cast<const StaticVariable*>(me.described);
                               pushLuaValue(c, v.type->box(v.address));
                             },
                         .described = v};
    if (!v->readOnly)
      info.set = [](const LuaContext& c, int at, const LuaVariableInfo& me) {
        const auto& v = *static_cast<const StaticVariable*>(me.described);
        v.type->take(v.address, readAs(c, at, *v.type));
      };
    b.add(v->name.c_str(), info);
  }
  for (const Property* p : b.type->properties()) {
    if (!p->isStatic || b.variables.count(p->name)) continue;
    LuaVariableInfo info{.get =
                             [](const LuaContext& c, const LuaVariableInfo& me) {
                               const auto& p = *static_cast<const Property*>(me.described);
                               pushLuaValue(c, p.get(nullptr, p));
                             },
                         .described = p};
    if (p->set)
      info.set = [](const LuaContext& c, int at, const LuaVariableInfo& me) {
        const auto& p = *static_cast<const Property*>(me.described);
        p.set(nullptr, p, readAs(c, at, *p.type));
      };
    b.add(p->name.c_str(), info);
  }
}

// __index of objects: (object, name). Functions stand in the class table.
int readMember(lua_State* L) {
  const auto& b = *static_cast<const LuaBinding*>(lua_touserdata(L, lua_upvalueindex(1)));
  // The class table goes first, with its own __index, so functions and static variables hide a
  // property or field of the same name.
  lua_rawgeti(L, LUA_REGISTRYINDEX, b.table);
  lua_pushvalue(L, 2);
  lua_gettable(L, -2);
  if (!lua_isnil(L, -1)) return 1;
  const std::string_view name = textAt(L, 2);
  try {
    const LuaContext c{L, b.core};
    // The actual class may be derived from the bound one; its additional members are found this
    // way.
    const ClassInfo* type = actualClass(readLuaObject(c, 1));
    if (!type) throwNullReference();
    if (const Property* p = type->property(name))
      pushLuaValue(c, p->get(selfAt(c, 1, *type), *p));
    else if (const Field* f = type->field(name); f && f->open)
      pushLuaValue(c, f->type->box(f->in(selfAt(c, 1, *type))));
    // If nothing matched, the nil from the class table is still on top and becomes the result.
    return 1;
  } catch (const std::exception& e) {
    pushError(L, b.name + "." + std::string(name), e);
  }
  return lua_error(L);
}

// __newindex of objects: (object, name, value).
int writeMember(lua_State* L) {
  const auto& b = *static_cast<const LuaBinding*>(lua_touserdata(L, lua_upvalueindex(1)));
  const std::string_view name = textAt(L, 2);
  try {
    const LuaContext c{L, b.core};
    const ClassInfo* type = actualClass(readLuaObject(c, 1));
    if (!type) throwNullReference();
    // A property without set falls through to an open field of that name. Unknown names are an
    // error here, while class tables accept new ones, so a misspelt member shows up.
    if (const Property* p = type->property(name); p && p->set)
      p->set(selfAt(c, 1, *type), *p, readAs(c, 3, *p->type));
    else if (const Field* f = type->field(name); f && f->open)
      f->type->take(f->in(selfAt(c, 1, *type)), readAs(c, 3, *f->type));
    else
      throw Error("there is nothing of this name to write");
    return 0;
  } catch (const std::exception& e) {
    pushError(L, b.name + "." + std::string(name), e);
  }
  return lua_error(L);
}

}  // namespace

std::string callersStack() {
  // The text is empty when no bound function runs on this thread, or when the Lua stack can't grow
  // for the traceback.
  if (!caller || !lua_checkstack(caller, LUA_MINSTACK)) return "";
  luaL_traceback(caller, caller, nullptr, 0);
  const std::string stack = lua_tostring(caller, -1);
  lua_pop(caller, 1);
  return stack + '\n';
}

LuaBinding& newLuaBinding(LuaCore& core, std::type_index type) {
  auto binding = std::make_shared<LuaBinding>(core);
  // The list keeps older bindings of a type alive, since Lua's closures may still point to them;
  // bindingOf knows just the latest.
  core.bindings.push_back(binding);
  core.bindingOf[type] = binding.get();
  return *binding;
}

void LuaBinding::setName(const char* path) { name = path; }

void LuaBinding::setBase(std::type_index type) {
  auto found = core.bindingOf.find(type);
  if (found == core.bindingOf.end()) throw Error("the base of " + name + " must be bound before it");
  base = found->second;
}

void LuaBinding::add(LuaFunctionInfo f) {
  f.owner = this;
  functions.push_back(std::move(f));
  LuaFunctionInfo& added = functions.back();
  // Ranges that share a count are refused: 1 to 2 and 2 to 3 both take 2. Of the earlier overloads
  // only the last has no next, so all are compared before the new one is linked behind it.
  for (LuaFunctionInfo& other : functions) {
    if (&other == &added || other.name != added.name) continue;
    if (added.least <= other.most && other.least <= added.most)
      throw Error(name + "." + added.name + " is bound twice for the same number of arguments");
    if (!other.next) {
      other.next = &added;
      break;
    }
  }
}

void LuaBinding::add(const char* variable, LuaVariableInfo v) {
  names.emplace_back(variable);
  if (!variables.try_emplace(names.back(), std::move(v)).second) throw Error(name + "." + variable + " is bound twice");
}

void openLuaBinding(LuaBinding& b) {
  if (b.name.empty()) throw Error("a bound class has no name");
  if (b.whole) {
    if (!b.type) throw Error(b.name + " is bound whole, but the class registry does not know it");
    addDescribed(b);
  }
  LuaCall call(b.core, 0);
  lua_State* L = call.L;
  pushTableAt(L, b.name);
  lua_pushvalue(L, -1);
  // luaL_ref takes the copy off the stack; the table itself stays for the steps below. The
  // reference finds it even after a script replaces the global.
  b.table = luaL_ref(L, LUA_REGISTRYINDEX);

  setFunction(L, "new", &makeObject, &b);        // unless the class has its own
  for (size_t i = b.functions.size(); i-- > 0;)  // of several of one name the first stays: it knows the others
    setFunction(L, b.functions[i].name.c_str(), &callFunction, &b.functions[i]);
  setFunction(L, "__tostring", &nameObject, &b);

  lua_newtable(L);
  setFunction(L, "__index", &readVariable, &b);
  setFunction(L, "__newindex", &writeVariable, &b);
  lua_setmetatable(L, -2);

  lua_newtable(L);
  if (b.whole) {
    setFunction(L, "__index", &readMember, &b);
    setFunction(L, "__newindex", &writeMember, &b);
  } else {
    // Objects of such a class look names up in the class table; without __newindex Lua refuses to
    // write to them.
    lua_pushvalue(L, -2);
    lua_setfield(L, -2, "__index");
  }
  // Lua looks for metamethods in the metatable itself without following __index, so __tostring has
  // to be copied.
  lua_getfield(L, -2, "__tostring");
  lua_setfield(L, -2, "__tostring");
  lua_pushcfunction(L, &dropLuaObject);
  lua_setfield(L, -2, "__gc");
  b.metatable = luaL_ref(L, LUA_REGISTRYINDEX);
  if (b.type) b.core.objectsOf[b.type] = &b;
}

}  // namespace detail

LuaArg<Self>::LuaArg(const detail::LuaContext& c, int at) : LuaArg<Skip>(c, at) {
  const detail::LuaObject* object = detail::luaObjectAt(c.L, at);
  const detail::LuaBinding* wanted = c.function->owner;
  // An object of a derived class passes, because its maker's bases are searched up to the class
  // that owns the function. Without a maker the loop doesn't run and the argument is refused.
  for (const detail::LuaBinding* b = object ? object->madeBy : nullptr; b; b = b->base)
    if (b == wanted) return;
  detail::throwLuaKind(c, at, ("an object made by " + wanted->name + ".new").c_str());
}

std::optional<Value> accessBound(LuaState& lua, std::string_view className, std::string_view member,
                                 const ValueList& arguments) {
  detail::LuaCore& core = lua.core();
  // The latest one counts, should a class have been bound again.
  auto found =
      std::find_if(core.bindings.rbegin(), core.bindings.rend(), [&](const auto& b) { return b->name == className; });
  if (found == core.bindings.rend()) return std::nullopt;
  detail::LuaCall call(core, int(arguments.size()));
  lua_rawgeti(call.L, LUA_REGISTRYINDEX, (*found)->table);
  const LuaTable table(core, call.L, -1);
  lua_pop(call.L, 1);
  // With arguments a variable is written, using the first one. The empty Value means success,
  // while nullopt means that there is no such class or member.
  if (!arguments.empty() && detail::findVariable(found->get(), member)) return table.set(member, arguments[0]), Value();
  detail::pushLuaField(call, table, member);
  // A nil field counts as missing unless a variable of that name exists, whose value may be nil.
  if (lua_isnil(call.L, -1) && !detail::findVariable(found->get(), member)) return std::nullopt;
  if (lua_isfunction(call.L, -1)) {
    for (const Value& a : arguments) pushLua(call.context(), a);
    call.run(int(arguments.size()), 1);
  }
  return readLua<Value>(call.context(), -1);
}

}  // namespace platform
