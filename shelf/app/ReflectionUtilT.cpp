/*
 * Finds members by name in the class registry and reads, writes or calls them. Fields and static
 * variables share one path: find() turns a name into a type and an address, which the type then
 * boxes from or unboxes into. A missing name is an ordinary outcome that the callers log or answer
 * with none or false, while a wrong object or an unsuitable value throws.
 */
#include "shelf/app/ReflectionUtilT.h"

#include <algorithm>

#include "platform/base/log.h"
#include "platform/registry/invoke.h"

namespace client {
namespace {

// An object sits in a Value either as an engine reference or as a shared holder; anything else
// gives nullptr.
void* selfOf(const Value& object) {
  if (const auto* reference = object.as<Ref<Object>>()) return &**reference;
  const SharedAny* held = object.as<SharedAny>();
  return held ? held->object.get() : nullptr;
}

// A stored field or a static variable: its type and where it lies.
struct Place {
  // nullptr means that no such member was found; callers test this before they touch the address.
  const TypeInfo* type = nullptr;
  void* address = nullptr;
  bool readOnly = false;
};

Place find(const ClassInfo& type, std::string_view name, const Value& instance) {
  // Static variables come first: they need no instance, and they win over a field of the same
  // name.
  if (const StaticVariable* v = type.staticVariable(name)) return {v->type, v->address, v->readOnly};
  const Field* f = type.field(name);
  // Before the instance is looked at, so an unknown name gives an empty place even without an
  // object.
  if (!f) return {};
  void* const self = selfOf(instance);
  if (!self) throw NullReference("the field \"" + f->name + "\" needs an object");
  // The field's place is only valid inside an object of this class; in another, the address would
  // point at foreign memory.
  if (!actualClass(instance)->isA(type)) throw InvalidCast("the object is no " + type.name());
  return {f->type, f->in(self)};
}

void store(const Place& place, std::string_view name, const Value& value) {
  // A read-only place is refused before unbox() could write to it. Only static variables are ever
  // marked so, as find() leaves the flag false for fields.
  if (place.readOnly || !place.type->unbox(place.address, value))
    throw InvalidCast("\"" + std::string(name) + "\" can't take this value");
}

}  // namespace

void ReflectionUtilT::logMissing(std::string_view name) { logInfo("can not find " + std::string(name)); }

const ClassInfo* ReflectionUtilT::GetType(std::string_view fullName, bool useFullName) {
  // A full name goes before any short one, even when short names are allowed.
  if (const ClassInfo* found = findClass(fullName)) return found;
  if (!useFullName)
    for (const ClassInfo* c : allClasses())
      if (c->shortName() == fullName) return c;
  logError("can load type " + std::string(fullName));
  return nullptr;
}

bool ReflectionUtilT::IsSubclassOf(const ClassInfo& sub, const ClassInfo& parent, bool includeSelf) {
  // The class itself is settled by includeSelf alone, without asking isA().
  return &sub == &parent ? includeSelf : sub.isA(parent);
}

bool ReflectionUtilT::IsSubclassOfByName(const ClassInfo& sub, std::string_view parent, bool includeSelf) {
  for (const ClassInfo* c = includeSelf ? &sub : sub.base(); c; c = c->base())
    if (c->name() == parent) return true;
  return false;
}

bool ReflectionUtilT::HasAttribute(const ClassInfo& t, std::string_view attribute, bool inherit,
                                   std::string_view member) {
  // `member` goes along to each base, and the search ends at the first mark or at the class
  // without a base.
  return t.hasMark(attribute, member) || (inherit && t.base() && HasAttribute(*t.base(), attribute, true, member));
}

const ClassInfo* ReflectionUtilT::GetHasAttributeBaseType(const ClassInfo& t, std::string_view attribute,
                                                          bool includeSelf) {
  const ClassInfo* c = includeSelf ? &t : t.base();
  while (c && !c->hasMark(attribute)) c = c->base();
  return c;
}

Value ReflectionUtilT::CreateClass(const ClassInfo* t) {
  if (!t) return {};
  // When make() gives no engine object, the class is tried as a record.
  if (Object* object = t->make()) return object;
  return t->makeRecord();
}

bool ReflectionUtilT::IsValueType(const TypeInfo& t) { return t.kind != Kind::Ref && !t.held && !t.element; }

int32_t ReflectionUtilT::CreateEnum(const TypeInfo& t, std::string_view EnumName) {
  const int64_t* const value = t.members ? t.members().find(EnumName) : nullptr;
  if (!value) throw Error("the enumeration has no member \"" + std::string(EnumName) + "\"");
  // Members are stored with 64 bits; the result keeps 32.
  return int32_t(*value);
}

Value ReflectionUtilT::ReflectInvok(const ClassInfo& t, std::string_view mName, const Value& instance,
                                    const ValueList& parms) {
  // `t` decides whether the method exists. With an instance the call then goes by the object and
  // the name; `t` names the class only for static calls.
  if (t.method(mName)) return instance.isNone() ? accessStatic(t.name(), mName, parms) : access(instance, mName, parms);
  logMissing(mName);
  return {};
}

Value ReflectionUtilT::ReflectFieldGet(const ClassInfo& t, std::string_view mName, const Value& instance) {
  const Place place = find(t, mName, instance);
  if (place.type) return place.type->box(place.address);
  logMissing(mName);
  return {};
}

void ReflectionUtilT::ReflectFieldSet(const ClassInfo& t, std::string_view mName, const Value& instance,
                                      const Value& v) {
  const Place place = find(t, mName, instance);
  if (place.type)
    store(place, mName, v);
  else
    logMissing(mName);
}

Value ReflectionUtilT::GetFieldValue(const Value& obj, std::string_view FieldName) {
  // The class comes from the object itself, so the check of the class in find() holds. Properties
  // are tried last, and a missing member isn't logged here.
  const ClassInfo* const t = GetObjType(obj);
  if (!t) return {};
  const Place place = find(*t, FieldName, obj);
  if (place.type) return place.type->box(place.address);
  const Property* const p = t->property(FieldName);
  return p ? p->get(selfOf(obj), *p) : Value();
}

bool ReflectionUtilT::SetFieldValue(const Value& obj, std::string_view FieldName, const Value& val) {
  const ClassInfo* const t = GetObjType(obj);
  if (!t) return false;
  if (const Place place = find(*t, FieldName, obj); place.type) {
    store(place, FieldName, val);
    return true;
  }
  const Property* const p = t->property(FieldName);
  // A property without a setter gives false, like an unknown name. A field that can't take the
  // value throws instead, from store().
  if (!p || !p->set) return false;
  p->set(selfOf(obj), *p, val);
  return true;
}

}  // namespace client
