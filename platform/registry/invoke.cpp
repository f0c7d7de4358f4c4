/*
 * Lets scripts call methods and read or write members by name. accessStatic() and access() find
 * the class and the object, and accessMember() picks the member. Arguments of methods and values
 * for properties go through convert(), which is lenient with numbers and texts; fields and static
 * variables go through store(), which is stricter. Results pass through known(), so that the class
 * of a returned object is described before a script uses it. Failures are exceptions, which
 * accessError() turns into text.
 */
#include "platform/registry/invoke.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/registry/registry.h"

namespace platform {

// While this is null, shared values pass through asHeld() unchanged.
Value (*valueOfTable)(const TypeInfo& type, const Value& v) = nullptr;

Value asHeld(const TypeInfo& type, const Value& v) {
  return v.kind() == Value::Kind::Shared && valueOfTable ? valueOfTable(type, v) : v;
}

namespace {

// Texts are parsed, so "12" is taken for 12, and a text that does not parse is an error and not 0.
int32_t toInt32(const Value& v) {
  if (const std::string* text = v.as<std::string>()) {
    if (auto parsed = parseInt32(*text)) return *parsed;
    throw InvalidCast("\"" + *text + "\" is no whole number");
  }
  return checkedInt(v.number());
}

uint32_t toUInt32(const Value& v) {
  if (const std::string* text = v.as<std::string>()) {
    if (auto parsed = parseUInt32(*text)) return *parsed;
    throw InvalidCast("\"" + *text + "\" is no natural number");
  }
  // Rounds to the nearest whole number, in the default mode halves to even: 2.5 gives 2, and -0.4
  // gives 0.
  const double whole = std::nearbyint(v.number());
  // Written as a negation so that NaN, which fails every comparison, is refused as well. The check
  // must come before the cast, which is undefined for values out of range.
  if (!(whole >= 0 && whole <= UINT32_MAX)) throw OutOfRange("a number does not fit a natural number of 32 bits");
  return uint32_t(whole);
}

float toFloat(const Value& v) {
  if (const std::string* text = v.as<std::string>()) {
    if (auto parsed = parseFloat(*text)) return *parsed;
    throw InvalidCast("\"" + *text + "\" is no number");
  }
  return float(v.number());
}

// The number of an enumeration's member, as scripts got it from another call.
Value toMember(double number) {
  // Members are not rounded: 2.0 is member 2, but 2.5 is refused. NaN differs from itself and ends
  // here too.
  if (number != std::floor(number)) throw InvalidCast("a broken number is no member of an enumeration");
  return checkedInt(number);
}

// Only numbers, bools and texts are converted; other values go on as they are.
Value convert(const TypeInfo& type, const Value& v) {
  const bool converts = v.isNumber() || v.kind() == Value::Kind::Bool || v.kind() == Value::Kind::Text;
  switch (type.kind) {
    case Kind::Int32:
      return converts ? Value(toInt32(v)) : v;
    case Kind::UInt32:
      return converts ? Value(toUInt32(v)) : v;
    case Kind::Float:
      return converts ? Value(toFloat(v)) : v;
    case Kind::Byte:
    case Kind::Int16:
    case Kind::Int64:
      if (v.kind() == Value::Kind::Float || v.kind() == Value::Kind::Double)
        throw InvalidCast("a floating-point number, as all of a script's are, fits only 32-bit integers and floats");
      return v;
    case Kind::Enum:
      return v.kind() == Value::Kind::Float || v.kind() == Value::Kind::Double ? toMember(v.number()) : v;
    default:
      // Relies on the order of both enumerations: the kinds from Vec2 to Color32 must stay
      // together, and any value whose kind is declared before Vec2 is refused.
      if (type.kind >= Kind::Vec2 && type.kind <= Kind::Color32 && v.kind() < Value::Kind::Vec2)
        throw InvalidCast(kindText(type) + " expected");
      return asHeld(type, v);
  }
}

// Converts less than convert() does: a double for a float or enum field, and none for a text,
// which becomes an empty one. A text for an int field is not parsed here, though the same text as
// an argument is.
void store(const TypeInfo& type, void* to, const Value& v, const std::string& name) {
  const bool isNumber = v.kind() == Value::Kind::Double;
  const Value held = type.kind == Kind::Text && v.isNone()                               ? Value("")
                     : isNumber && (type.kind == Kind::Float || type.kind == Kind::Enum) ? convert(type, v)
                                                                                         : asHeld(type, v);
  if (type.unbox(to, held)) return;
  // Relies on the whole-number kinds lying together from Byte to Int64. It only decides whether
  // the message adds the hint about 5LL.
  const bool isWhole = type.kind >= Kind::Byte && type.kind <= Kind::Int64;
  throw InvalidCast("\"" + name + "\" is a field and takes " + kindText(type) + " alone" +
                    (isNumber && isWhole ? ", which a script writes as 5LL" : ""));
}

// A class that isn't registered is described when it is first asked for, and then its objects have members.
Value known(const TypeInfo* type, Value v) {
  while (type && type->element) type = type->element;
  // Called for its effect alone. The loop above has unwrapped lists within lists, so the class of
  // the innermost elements is the one described.
  if (type && type->classInfo) type->classInfo();
  return v;
}

// "SetText(string, int, enum)"
std::string signature(const Method& m) {
  std::string text;
  for (const TypeInfo* type : m.arguments) text += (text.empty() ? "" : ", ") + kindText(*type);
  return m.name + "(" + text + ")";
}

Value call(const Method& m, void* self, const ValueList& arguments) {
  // A name alone cannot tell overloads apart, so the call is refused rather than guessed.
  if (m.overloaded) throw Error("there are several methods \"" + m.name + "\"");
  if (!self && !m.function) throw Error("the method \"" + m.name + "\" needs an object");
  const size_t count = m.arguments.size();
  // Too few arguments are an error; any beyond `count` are ignored, since only the first `count`
  // are converted.
  if (arguments.size() < count)
    throw Error(signature(m) + " takes " + std::to_string(count) + (count == 1 ? " argument" : " arguments") +
                ", got " + std::to_string(arguments.size()));
  try {
    ValueList converted;
    converted.reserve(count);
    // All arguments are converted before the method runs, so a bad one leaves nothing half done.
    for (size_t i = 0; i < count; ++i) converted.push_back(convert(*m.arguments[i], arguments[i]));
    return known(m.result, m.call(self, m, converted.data()));
  } catch (const InvalidCast& e) {
    // Adds the signature to the message. This also covers an InvalidCast thrown by the method
    // itself.
    throw InvalidCast(signature(m) + ": " + e.what());
  }
}

// Looks for a method, then a public field, a static variable and a property; the first match wins.
// For the last three, no argument means read, and one means write and returns none; further ones
// are ignored. `self` is null for access through a class name, and then members that need an
// object throw.
Value accessMember(const ClassInfo& type, void* self, std::string_view member, const ValueList& arguments) {
  if (const Method* m = type.method(member)) return call(*m, self, arguments);
  if (const Field* f = type.field(member); f && f->open) {
    if (!self) throw Error("the field \"" + f->name + "\" needs an object");
    if (arguments.empty()) return known(f->type, f->type->box(f->in(self)));
    store(*f->type, f->in(self), arguments[0], f->name);
    return {};
  }
  if (const StaticVariable* v = type.staticVariable(member)) {
    if (arguments.empty()) return known(v->type, v->type->box(v->address));
    if (v->readOnly) throw Error("\"" + v->name + "\" can only be read");
    store(*v->type, v->address, arguments[0], v->name);
    return {};
  }
  if (const Property* p = type.property(member)) {
    if (!self && !p->isStatic) throw Error("the property \"" + p->name + "\" needs an object");
    if (arguments.empty()) return known(p->type, p->get(self, *p));
    if (!p->set) throw Error("\"" + p->name + "\" can only be read");
    // Converted like a method's argument, so a text "5" suits an int property.
    p->set(self, *p, convert(*p->type, arguments[0]));
    return {};
  }
  throw Error("the class " + type.name() + " has no public member \"" + std::string(member) + "\"");
}

}  // namespace

// The exact name is preferred. Failing that, only the words after the last dot are compared, so
// "A.Button" finds "B.Button"; among several, the first in allClasses() is taken.
const ClassInfo* classNamed(std::string_view name) {
  if (const ClassInfo* exact = findClass(name)) return exact;
  // For a name without a dot, npos + 1 wraps round to 0, and the whole name is kept.
  const auto lastWord = [](std::string_view full) { return full.substr(full.rfind('.') + 1); };
  const auto found = std::ranges::find(allClasses(), lastWord(name), [&](auto* c) { return lastWord(c->name()); });
  return found == allClasses().end() ? nullptr : *found;
}

// Names for messages, not unique: Byte, Int16 and Int32 are all "int".
std::string kindText(const TypeInfo& type) {
  static const std::map<Kind, const char*> plain = {
      {Kind::Bool, "bool"},           {Kind::Byte, "int"},   {Kind::Int16, "int"},   {Kind::Int32, "int"},
      {Kind::UInt32, "unsigned int"}, {Kind::Int64, "long"}, {Kind::Float, "float"}, {Kind::Double, "double"},
      {Kind::Text, "string"},         {Kind::Enum, "enum"},  {Kind::Vec2, "Vec2"},   {Kind::Vec3, "Vec3"},
      {Kind::Vec4, "Vec4"},           {Kind::Quat, "Quat"},  {Kind::Rect, "Rect"},   {Kind::Color, "Color"},
      {Kind::Color32, "Color"}};
  if (const auto found = plain.find(type.kind); found != plain.end()) return found->second;
  // Lists nest, so a list of lists of floats reads "vector<vector<float>>".
  if (type.kind == Kind::List) return "vector<" + kindText(*type.element) + ">";
  return type.classInfo ? type.classInfo().name() + "*" : "Value";
}

Value accessStatic(std::string_view className, std::string_view member, const ValueList& arguments) {
  const ClassInfo* type = classNamed(className);
  if (!type) throw Error("there is no class \"" + std::string(className) + "\"");
  return accessMember(*type, nullptr, member, arguments);
}

// Engine objects come as references and know their class; for other values actualClass() has to
// find it.
Value access(const Value& object, std::string_view member, const ValueList& arguments) {
  if (const Ref<Object>* reference = object.as<Ref<Object>>()) {
    Object& engineObject = **reference;
    return accessMember(engineObject.classInfo(), &engineObject, member, arguments);
  }
  const ClassInfo* type = actualClass(object);
  if (!type) throw Error("only objects of described classes have members");
  // The raw pointer is only borrowed: `object` holds the shared value while the member is used.
  return accessMember(*type, object.as<SharedAny>()->object.get(), member, arguments);
}

std::string accessError(const std::exception& e) { return std::string("error:___") + e.what(); }

}  // namespace platform
