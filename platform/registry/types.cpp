/*
 * Looks up and parses enumeration members, tells which types can refer to engine objects, and
 * takes boxed values apart for the templates in the header. The conversions ending in From throw
 * InvalidCast on a wrong kind, mostly through throwWrongKind(), while wholeFits() answers false so
 * that its caller can decide.
 */
#include "platform/registry/types.h"

#include <algorithm>
#include <cstdlib>
#include <unordered_map>

#include "platform/base/demangle.h"
#include "platform/base/rounding.h"
#include "platform/base/text.h"
#include "platform/registry/registry.h"

namespace platform {

// The pointer leads into `members` and is good until that list changes.
const int64_t* EnumInfo::find(std::string_view member) const {
  for (const auto& [text, value] : members)
    if (text == member) return &value;
  return nullptr;
}

// Keeps C++'s counting: "Left = -1, Middle, Right = 1 << 2, Usual = Middle" gives -1, 0, 4 and 0.
// Members are added one by one, so a value may name an earlier one. An empty piece, as after a
// last comma, is skipped.
void EnumInfo::addDeclared(std::string_view declaration) {
  const auto valueOf = [this](std::string_view written) {
    const std::string text(trimmed(written));
    if (const int64_t* earlier = find(text)) return *earlier;
    char* end = nullptr;
    // Base 0 also reads 0x10 as 16 and 010 as 8. Text left over after the number, as in "1 | 2",
    // throws.
    const int64_t number = std::strtoll(text.c_str(), &end, 0);
    if (*end) throw Error(name + " has a member whose value \"" + text + "\" can't be told");
    return number;
  };
  int64_t next = 0;
  for (const std::string_view member : splitViews(declaration, ",")) {
    const size_t equals = member.find('='), shift = member.find("<<");
    if (shift != member.npos)
      next = valueOf(member.substr(equals + 1, shift - equals - 1)) << valueOf(member.substr(shift + 2));
    else if (equals != member.npos)
      next = valueOf(member.substr(equals + 1));
    if (!trimmed(member).empty()) members.emplace_back(trimmed(member.substr(0, equals)), next++);
  }
}

// When members share a value, the first one described gives the text.
std::string_view EnumInfo::text(int64_t value) const {
  for (const auto& [text, v] : members)
    if (v == value) return text;
  return {};
}

// Records may hold themselves or each other in lists, so each is looked into once.
static bool findsRefs(const TypeInfo& type, std::vector<const TypeInfo*>& seen) {
  if (type.kind == Kind::List) return findsRefs(*type.element, seen);
  // A boxed value counts as well, since it may hold an object at run time.
  if (type.kind != Kind::Record) return type.kind == Kind::Ref || type.kind == Kind::Value;
  // False here means nothing new: the visit that first saw the record still answers for its
  // fields.
  if (std::find(seen.begin(), seen.end(), &type) != seen.end()) return false;
  seen.push_back(&type);
  const auto& fields = type.classInfo().fields();
  return std::any_of(fields.begin(), fields.end(), [&](const Field* f) { return findsRefs(*f->type, seen); });
}

bool holdsRefs(const TypeInfo& type) {
  static std::unordered_map<const TypeInfo*, bool> known;
  if (auto found = known.find(&type); found != known.end()) return found->second;
  std::vector<const TypeInfo*> seen;
  // Just the type asked about is stored. An inner record's answer may have been cut short by
  // `seen`, so it would be wrong to keep it.
  return known[&type] = findsRefs(type, seen);
}

namespace detail {

static std::string kindName(const Value& v) {
  // Indexed by the value's kind, so the order must follow Value::Kind.
  static const char* const names[] = {"none", "bool", "int32", "uint32", "int64",  "float",          "double", "text",
                                      "vec2", "vec3", "vec4",  "colour", "object", "program object", "list"};
  const SharedAny* held = v.as<SharedAny>();
  if (!held || !held->object) return names[size_t(v.kind())];
  const ClassInfo* type = actualClass(v);
  return type ? type->name() : demangled(held->type->name());
}

// `wanted` may be plain words or a typeid name, hence the demangling.
void throwWrongKind(const char* wanted, const Value& got) {
  throw InvalidCast("expected " + demangled(wanted) + ", got " + kindName(got));
}

double numberFrom(const Value& v) {
  if (!v.isNumber()) throwWrongKind("a number", v);
  return v.number();
}

// Whole kinds are taken as they are, because a double can't hold every int64 above 2^53. Other
// numbers are cut towards zero: -2.7 gives -2.
int64_t wholeFrom(const Value& v) {
  if (const int32_t* i = v.as<int32_t>()) return *i;
  if (const uint32_t* i = v.as<uint32_t>()) return *i;
  if (const int64_t* i = v.as<int64_t>()) return *i;
  return truncateLong(numberFrom(v));
}

bool boolFrom(const Value& v) {
  const bool* b = v.as<bool>();
  if (!b) throwWrongKind("a bool", v);
  return *b;
}

// The reference leads into `v` and mustn't outlive it; none gives a shared empty text.
const std::string& textFrom(const Value& v) {
  static const std::string none;
  if (v.isNone()) return none;
  const std::string* t = v.as<std::string>();
  if (!t) throwWrongKind("a text", v);
  return *t;
}

// None and an empty Ref both give nullptr, whatever class is wanted. The pointer doesn't keep the
// object alive.
Object* objectFrom(const Value& v, const ClassInfo& wanted) {
  if (v.isNone()) return nullptr;
  const Ref<Object>* ref = v.as<Ref<Object>>();
  if (!ref) throwWrongKind(wanted.name().c_str(), v);
  Object* object = ref->get();
  if (object && !object->classInfo().isA(wanted))
    throw InvalidCast("expected " + wanted.name() + ", got " + object->classInfo().name());
  return object;
}

std::shared_ptr<void> programObjectFrom(const Value& v, const ClassInfo& wanted) {
  if (v.isNone()) return nullptr;
  const SharedAny* held = v.as<SharedAny>();
  if (!held) throwWrongKind(wanted.name().c_str(), v);
  const ClassInfo* type = actualClass(v);
  // An object whose class isn't known is refused too, as nothing shows that it is a `wanted`.
  if (held->object && !(type && type->isA(wanted)))
    throw InvalidCast("expected " + wanted.name() + ", got " + (type ? type->name() : "another program object"));
  return held->object;
}

// Fields that the class doesn't describe keep what `to` had. Both pointers must lead to records of
// this type.
void copyFields(const ClassInfo& type, void* to, const void* from) {
  for (const Field* f : type.fields()) f->type->assign(f->in(to), f->in(from));
}

// `out` is written even when the number is out of range: 300 for a byte leaves 300 there and
// returns false. Floats and doubles are refused, even 3.0.
bool wholeFits(const Value& v, int64_t low, int64_t high, int64_t& out) {
  if (const int32_t* i = v.as<int32_t>())
    out = *i;
  else if (const uint32_t* u = v.as<uint32_t>())
    out = *u;
  else if (const int64_t* l = v.as<int64_t>())
    out = *l;
  else
    return false;
  return out >= low && out <= high;
}

}  // namespace detail
}  // namespace platform
