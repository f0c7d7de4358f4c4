/*
 * Builds the lists that tell scripts what they can reach: functions and variables from the
 * machine's bindings, classes and their members from the class registry. Each member becomes one
 * Entry, a map from names to values. bound() numbers the functions and entered() takes such a
 * number apart again to find the function's counter, so both must agree on how it is made.
 */
#include "platform/lua/catalogue.h"

#include <map>

#include "platform/base/demangle.h"
#include "platform/lua/bind.h"
#include "platform/registry/invoke.h"

namespace platform {

namespace {

using detail::LuaFunctionInfo;
using Entry = std::map<std::string, Value>;
using Entries = std::vector<Entry>;

// The parameters of "void (int, std::array<float, 3ul>)".
ValueList parametersOf(const std::type_info& function) {
  ValueList all;
  std::string one;
  int depth = 0;
  for (const char c : demangled(function.name())) {
    // Closing brackets count before the character is looked at and opening ones after it, so a
    // template's '>' still belongs to its parameter while the last ')' ends the list. In the
    // example above the comma after int is met at depth 1 and splits; the one inside array<...> is
    // met at depth 2 and stays. The return type, at depth 0, is dropped.
    depth -= c == ')' || c == '>';
    if (depth == 0 || (depth == 1 && c == ',')) {
      if (!one.empty()) all.push_back(std::exchange(one, {}));
    } else if (c != ' ' || !one.empty()) {
      one += c;
    }
    depth += c == '(' || c == '<';
  }
  return all;
}

ValueList parametersOf(const Method& method, ValueList before = {}) {
  for (const TypeInfo* type : method.arguments) before.push_back(kindText(*type));
  return before;
}

Entry variable(const std::string& type, std::string_view name, bool writable, const std::string& kind) {
  return {{"class", type},
          {"name", std::string(name)},
          {"isVariable", true},
          {"parameters", writable ? ValueList{kind} : ValueList()}};
}

void addMembers(Entries& all, const ClassInfo& type, bool statics) {
  // A method with `function` set counts as static; the others need an object.
  for (const Method* m : type.methods())
    if (bool(m->function) == statics)
      all.push_back({{"class", type.name()}, {"name", m->name}, {"parameters", parametersOf(*m)}});
  for (const Property* p : type.properties())
    if (p->isStatic == statics) all.push_back(variable(type.name(), p->name, p->set, kindText(*p->type)));
  for (const Field* f : type.fields())
    if (f->open && !statics) all.push_back(variable(type.name(), f->name, true, kindText(*f->type)));
  for (const StaticVariable* v : type.statics())
    if (statics) all.push_back(variable(type.name(), v->name, !v->readOnly, kindText(*v->type)));
}

// An id is the place of the class in core.bindings times 65536, plus the place of the function in
// its class: the fourth function of the third class has 2 * 65536 + 3 = 131075. This holds while
// both lists keep their order and no class has more than 65536 functions.
constexpr int32_t idsOfAClass = 1 << 16;

Entry function(const LuaFunctionInfo& f, int32_t id) {
  Entry entry{{"class", f.owner->name}, {"name", f.name}, {"id", id}, {"least", f.least}, {"most", f.most}};
  if (f.subject) entry["subject"] = f.subject->name();
  // A registry method that needs an object takes it as the first argument, so the pointer type
  // goes in front. Without a signature, as for `entered` below, each required argument is listed
  // as Value.
  if (f.parameters)
    entry["parameters"] = parametersOf(*f.parameters);
  else if (f.described)
    entry["parameters"] =
        parametersOf(*f.described, f.described->function ? ValueList() : ValueList{f.owner->type->name() + "*"});
  else
    entry["parameters"] = ValueList(size_t(f.least), "Value");
  return entry;
}

int bound(const detail::LuaContext& c, const LuaFunctionInfo&) {
  Entries all;
  int32_t first = 0;
  for (const auto& binding : c.core.bindings) {
    int32_t id = std::exchange(first, first + idsOfAClass);
    for (const LuaFunctionInfo& f : binding->functions) all.push_back(function(f, id++));
    for (const std::string& name : binding->names)
      all.push_back(variable(binding->name, name, binding->variables.at(name).set, "?"));
  }
  return detail::pushLuaResult<Entries>(c, std::move(all));
}

int entered(const detail::LuaContext& c, const LuaFunctionInfo&) {
  const auto id = readLua<uint32_t>(c, 1);
  pushLua(c, c.core.bindings.at(id / idsOfAClass)->functions.at(id % idsOfAClass).entered);
  return 1;
}

struct Catalogue {};

void describe(LuaClass<Catalogue>& c) {
  c.name("Catalogue");
  // Added without fn(), because these two need the LuaContext to reach the bindings.
  c.binding.add({.name = "bound", .least = 0, .most = 0, .run = &bound});
  c.binding.add({.name = "entered", .least = 1, .most = 1, .run = &entered});
  c.fn("described", [] {
    Entries all;
    for (const ClassInfo* type : allClasses()) addMembers(all, *type, true);
    return all;
  });
  c.fn("classes", [] {
    std::vector<std::string> names;
    for (const ClassInfo* type : allClasses()) names.push_back(type->name());
    return names;
  });
  c.fn("membersOf", [](const Value& object) {
    Entries all;
    if (const ClassInfo* type = actualClass(object)) addMembers(all, *type, false);
    return all;
  });
  c.fn("classesOf", [](const Value& object) {
    std::vector<std::string> names;
    for (const ClassInfo* type = actualClass(object); type; type = type->base()) names.push_back(type->name());
    return names;
  });
}

}  // namespace

void bindCatalogue(LuaState& lua) { bindLua<Catalogue>(lua); }

}  // namespace platform
