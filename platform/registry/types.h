// How values of one C++ type are stored, compared, copied and boxed: a TypeInfo for every type that fields, arguments
// and results may have. typeOf<T>() finds it; code that walks stored data works with these alone.
#pragma once

#include <concepts>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/base/value.h"
#include "platform/object/object.h"

namespace platform {

class Curve;
class Gradient;
struct TypeInfo;

enum class Kind : uint8_t {
  None,
  Bool,
  Byte,
  Int16,
  Int32,
  UInt32,
  Int64,
  Float,
  Double,
  Text,
  Enum,
  Vec2,
  Vec3,
  Vec4,
  Quat,
  Rect,
  Color,
  Color32,
  Mat4,
  Curve,
  Gradient,
  Ref,     // to an engine object
  Record,  // a struct with its own described fields, by value or held by std::shared_ptr
  List,    // std::vector of any of these; a list of bools is a std::vector<uint8_t>
  Value,   // a boxed value of any kind
  Other,   // only copied
};

// An enumeration's members, in the order they were described.
class EnumInfo {
 public:
  std::string name;
  std::vector<std::pair<std::string, int64_t>> members;
  const int64_t* find(std::string_view member) const;
  // "" when no member has this value.
  std::string_view text(int64_t value) const;
  // Adds the members as they stand in the source: "Left = -1, Middle, Right = 1 << 2, Usual = Middle".
  void addDeclared(std::string_view declaration);
};

// Describe an enumeration beside it: void describe(EnumOf<Pivot>& e) { e("TopLeft", Pivot::TopLeft)("Top", ...); }
template <class E>
class EnumOf {
 public:
  explicit EnumOf(EnumInfo& info) : info_(info) {}
  EnumOf& name(const char* name) {
    info_.name = name;
    return *this;
  }
  // For macros that have the declaration's text.
  void declaredAs(const char* enumName, const char* members) { name(enumName).info_.addDeclared(members); }
  EnumOf& operator()(const char* member, E value) {
    info_.members.emplace_back(member, int64_t(value));
    return *this;
  }

 private:
  EnumInfo& info_;
};

// Its members; an enumeration without describe() has none and is stored by number only.
template <class E>
const EnumInfo& enumOf() {
  static const EnumInfo info = [] {
    EnumInfo i;
    EnumOf<E> e(i);
    if constexpr (requires { describe(e); }) describe(e);
    return i;
  }();
  return info;
}

struct TypeInfo {
  Kind kind = Kind::Other;
  uint32_t size = 0;
  void (*assign)(void* to, const void* from) = nullptr;   // a deep copy, but what a Ref points to is shared
  bool (*equal)(const void* a, const void* b) = nullptr;  // none for records without ==
  Value (*box)(const void* from) = nullptr;
  // Takes the value of exactly this kind (whole numbers that fit count as equal kinds); false leaves `to` alone.
  bool (*unbox)(void* to, const Value& from) = nullptr;
  // Takes it as scripts' arguments are converted; throws InvalidCast.
  void (*take)(void* to, const Value& argument) = nullptr;

  // Enumerations.
  const EnumInfo& (*members)() = nullptr;

  // References and records: their class. References: what they point to, and setting it (false: of another class).
  const ClassInfo& (*classInfo)() = nullptr;
  Object* (*target)(const void* ref) = nullptr;
  bool (*setTarget)(void* ref, Object* object) = nullptr;

  // Records: the struct itself, on whose address its class's fields work. One held by shared_ptr may be missing:
  // nullptr, or a new one when `make` is set.
  void* (*record)(void* field, bool make) = nullptr;
  bool held = false;  // by std::shared_ptr

  // Lists. Of a map, which is only copied, the element tells the kind of its values.
  const TypeInfo* element = nullptr;
  size_t (*count)(const void* list) = nullptr;
  void (*resize)(void* list, size_t count) = nullptr;
  void* (*at)(void* list, size_t index) = nullptr;
};

template <class T>
const TypeInfo& typeOf();

// Whether a value of this type can refer to engine objects: itself, in its elements or in a record's fields.
bool holdsRefs(const TypeInfo& type);

// Converts an argument as scripts' arguments are converted: numbers to any number kind (towards zero, wrapping), texts,
// objects by class; everything else must be of its kind. Throws InvalidCast.
template <class T>
T argumentFrom(const Value& value);
template <class T>
Value boxed(const T& value);

namespace detail {

int64_t wholeFrom(const Value& v);  // towards zero; throws InvalidCast when this is no number
double numberFrom(const Value& v);
bool boolFrom(const Value& v);
const std::string& textFrom(const Value& v);
bool wholeFits(const Value& v, int64_t low, int64_t high, int64_t& out);
// Both give none for none and throw InvalidCast for an object of another class.
Object* objectFrom(const Value& v, const ClassInfo& wanted);
std::shared_ptr<void> programObjectFrom(const Value& v, const ClassInfo& wanted);
void copyFields(const ClassInfo& type, void* to, const void* from);
[[noreturn]] void throwWrongKind(const char* wanted, const Value& got);

// What a Ref, vector, shared_ptr or optional is of; void when T is no such thing: In<std::vector, T>.
template <template <class...> class Of, class T>
struct Inside {
  using type = void;
};
template <template <class...> class Of, class T, class... More>
struct Inside<Of, Of<T, More...>> {
  using type = T;
};
template <template <class...> class Of, class T>
using In = typename Inside<Of, T>::type;

template <class T>
concept Described = requires(ClassOf<T>& c) {
  T::describe(c);
};
template <class T>
concept EngineObject = std::is_base_of_v<Object, T>;

// Chains of cases read best one a line.
// clang-format off

template <class T>
constexpr Kind kindOf() {
  if constexpr (std::is_same_v<T, bool>) return Kind::Bool;
  else if constexpr (std::is_enum_v<T>) return Kind::Enum;
  else if constexpr (std::is_same_v<T, uint8_t>) return Kind::Byte;
  else if constexpr (std::is_same_v<T, int16_t>) return Kind::Int16;
  else if constexpr (std::is_same_v<T, int32_t>) return Kind::Int32;
  else if constexpr (std::is_same_v<T, uint32_t>) return Kind::UInt32;
  else if constexpr (std::is_same_v<T, int64_t>) return Kind::Int64;
  else if constexpr (std::is_same_v<T, float>) return Kind::Float;
  else if constexpr (std::is_same_v<T, double>) return Kind::Double;
  else if constexpr (std::is_same_v<T, std::string>) return Kind::Text;
  else if constexpr (std::is_same_v<T, Vec2>) return Kind::Vec2;
  else if constexpr (std::is_same_v<T, Vec3>) return Kind::Vec3;
  else if constexpr (std::is_same_v<T, Vec4>) return Kind::Vec4;
  else if constexpr (std::is_same_v<T, Quat>) return Kind::Quat;
  else if constexpr (std::is_same_v<T, Rect>) return Kind::Rect;
  else if constexpr (std::is_same_v<T, Color>) return Kind::Color;
  else if constexpr (std::is_same_v<T, Color32>) return Kind::Color32;
  else if constexpr (std::is_same_v<T, Mat4>) return Kind::Mat4;
  else if constexpr (std::is_same_v<T, Curve>) return Kind::Curve;
  else if constexpr (std::is_same_v<T, Gradient>) return Kind::Gradient;
  else if constexpr (std::is_same_v<T, Value>) return Kind::Value;
  else if constexpr (!std::is_void_v<In<Ref, T>>) return Kind::Ref;
  else if constexpr (!std::is_void_v<In<std::vector, T>>) return Kind::List;
  else if constexpr (Described<T> || Described<In<std::shared_ptr, T>>) return Kind::Record;
  else return Kind::Other;
}

// What stands for a parameter or result of type A: a Ref for an engine object given by pointer or reference, a
// shared_ptr for a program object given so, std::string for a text view, everything else itself.
template <class A>
constexpr auto storedAs() {
  using T = std::remove_cvref_t<A>;
  using Target = std::remove_cv_t<std::remove_pointer_t<T>>;
  constexpr bool changeable = std::is_lvalue_reference_v<A> && !std::is_const_v<std::remove_reference_t<A>>;
  if constexpr (std::is_same_v<T, std::string_view> || std::is_same_v<T, const char*>)
    return std::type_identity<std::string>();
  else if constexpr (EngineObject<Target>) return std::type_identity<Ref<Target>>();
  else if constexpr (std::is_pointer_v<T> || (changeable && Described<T>))
    return std::type_identity<std::shared_ptr<Target>>();
  else return std::type_identity<T>();
}
template <class A>
using StoredAs = typename decltype(storedAs<A>())::type;

// An argument for a parameter of type A. What it refers to lives as long as the value.
template <class A>
decltype(auto) pass(const Value& v) {
  using Stored = StoredAs<A>;
  using Target = std::remove_cv_t<std::remove_pointer_t<std::remove_cvref_t<A>>>;
  if constexpr (std::is_same_v<Stored, std::remove_cvref_t<A>> || std::is_same_v<Stored, std::string>) {
    return argumentFrom<Stored>(v);
  } else {
    Target* target;
    if constexpr (EngineObject<Target>) target = static_cast<Target*>(objectFrom(v, classOf<Target>()));
    else target = static_cast<Target*>(programObjectFrom(v, classOf<Target>()).get());
    if constexpr (std::is_pointer_v<std::remove_cvref_t<A>>) {
      return static_cast<Target*>(target);
    } else {
      if (!target) throwNullReference();
      return static_cast<Target&>(*target);
    }
  }
}

// A program object given by plain pointer or reference is boxed unowned, and a script may keep it. So it must be one
// that lives on: a manager, which has Inst() or Instance().
template <class T>
concept LivesOn = requires { T::Inst(); } || requires { T::Instance(); };

template <class R>
Value boxResult(R&& r) {
  using T = std::remove_cvref_t<R>;
  using Stored = StoredAs<R>;
  if constexpr (std::is_same_v<Stored, T>) return boxed<T>(r);
  else if constexpr (std::is_same_v<Stored, std::string>) return Value(std::string(r));
  else {
    using Target = std::remove_cv_t<std::remove_pointer_t<T>>;
    static_assert(EngineObject<Target> || LivesOn<Target>, "this result could outlive its object: give a shared_ptr");
    Target* target;
    if constexpr (std::is_pointer_v<T>) target = const_cast<Target*>(r);
    else target = const_cast<Target*>(&r);
    if (!target) return {};
    if constexpr (EngineObject<Target>) return Value(Ref<Object>(target));
    else return Value(std::shared_ptr<Target>(std::shared_ptr<void>(), target));
  }
}

}  // namespace detail

template <class T>
T argumentFrom(const Value& v) {
  constexpr Kind kind = detail::kindOf<T>();
  if constexpr (kind == Kind::Value) return v;
  else if constexpr (kind == Kind::Bool) return detail::boolFrom(v);
  else if constexpr (std::is_integral_v<T> || kind == Kind::Enum) return T(detail::wholeFrom(v));
  else if constexpr (std::is_floating_point_v<T>) return T(detail::numberFrom(v));
  else if constexpr (kind == Kind::Text) return detail::textFrom(v);
  else if constexpr (kind == Kind::Ref) {
    using Target = detail::In<Ref, T>;
    return T(static_cast<Target*>(detail::objectFrom(v, classOf<Target>())));
  } else if constexpr (detail::Described<detail::In<std::shared_ptr, T>>) {
    using Target = detail::In<std::shared_ptr, T>;
    return std::static_pointer_cast<Target>(detail::programObjectFrom(v, classOf<Target>()));
  } else if constexpr (!std::is_void_v<detail::In<std::optional, T>>) {
    if (v.isNone()) return T();
    return argumentFrom<detail::In<std::optional, T>>(v);
  } else if constexpr (kind == Kind::List) {
    if (!v.isNone() && v.kind() != Value::Kind::List) detail::throwWrongKind("a list", v);
    T list;
    list.reserve(v.list().size());
    for (const Value& e : v.list()) list.push_back(argumentFrom<detail::In<std::vector, T>>(e));
    return list;
  } else {
    T out{};
    if (!typeOf<T>().unbox(&out, v)) detail::throwWrongKind(typeid(T).name(), v);
    return out;
  }
}

template <class T>
Value boxed(const T& v) {
  constexpr Kind kind = detail::kindOf<T>();
  if constexpr (kind == Kind::Enum || kind == Kind::Byte || kind == Kind::Int16) return Value(int32_t(v));
  else if constexpr (kind == Kind::Quat) return Value(Vec4(v.x, v.y, v.z, v.w));
  else if constexpr (kind == Kind::Rect) return Value(Vec4(v.x, v.y, v.width, v.height));
  else if constexpr (kind == Kind::Color32) return Value(Color{v.r / 255.f, v.g / 255.f, v.b / 255.f, v.a / 255.f});
  else if constexpr (kind == Kind::List) {
    ValueList list;
    list.reserve(v.size());
    for (const auto& e : v) list.push_back(boxed(e));
    return Value(std::move(list));
  } else if constexpr (!std::is_void_v<detail::In<std::shared_ptr, T>>) return v ? Value(v) : Value();
  else if constexpr (!std::is_void_v<detail::In<std::optional, T>>) return v ? boxed(*v) : Value();
  else if constexpr (std::is_constructible_v<Value, const T&>) return Value(v);
  else return Value(std::make_shared<T>(v));
}

namespace detail {

// std::vector always offers ==, whether its elements do or not; a shared_ptr's compares addresses.
template <class T>
constexpr bool comparable() {
  if constexpr (kindOf<T>() == Kind::List) return comparable<In<std::vector, T>>();
  else if constexpr (!std::is_void_v<In<std::shared_ptr, T>>) return false;
  else return requires(const T& a) { { a == a } -> std::convertible_to<bool>; };
}

template <class T>
bool unboxInto(void* to, const Value& v) {
  T& out = *static_cast<T*>(to);
  constexpr Kind kind = kindOf<T>();
  if constexpr (kind == Kind::Value) {
    out = v;
    return true;
  } else if constexpr (kind == Kind::Byte || kind == Kind::Int16 || kind == Kind::Int32 || kind == Kind::UInt32 ||
                       kind == Kind::Int64) {
    int64_t whole;
    if (!wholeFits(v, int64_t(std::numeric_limits<T>::min()), int64_t(std::numeric_limits<T>::max()), whole))
      return false;
    out = T(whole);
    return true;
  } else if constexpr (kind == Kind::Enum) {
    int64_t whole;
    if (const std::string* member = v.as<std::string>()) {
      const int64_t* found = enumOf<T>().find(*member);
      if (!found) return false;
      whole = *found;
    } else if (!wholeFits(v, INT32_MIN, UINT32_MAX, whole))
      return false;
    out = T(whole);
    return true;
  } else if constexpr (kind == Kind::Quat) {
    const Vec4* q = v.as<Vec4>();
    if (q) out = Quat(q->w, q->x, q->y, q->z);
    return q;
  } else if constexpr (kind == Kind::Rect) {
    const Vec4* r = v.as<Vec4>();
    if (r) out = {r->x, r->y, r->z, r->w};
    return r;
  } else if constexpr (kind == Kind::Color32) {
    const Color* c = v.as<Color>();
    if (c) out = toBytes(*c);
    return c;
  } else if constexpr (kind == Kind::Ref) {
    if (v.isNone()) {
      out = nullptr;
      return true;
    }
    const Ref<Object>* object = v.as<Ref<Object>>();
    return object && typeOf<T>().setTarget(to, object->get());
  } else if constexpr (kind == Kind::List) {
    if (v.kind() != platform::Value::Kind::List) return false;
    T list(v.list().size());
    for (size_t i = 0; i < list.size(); ++i)
      if (!unboxInto<In<std::vector, T>>(&list[i], v.list()[i])) return false;
    out = std::move(list);
    return true;
  } else if constexpr (!std::is_void_v<In<std::shared_ptr, T>>) {
    auto held = v.shared<In<std::shared_ptr, T>>();
    if (held || v.isNone()) out = held;
    return held || v.isNone();
  } else if constexpr (!std::is_void_v<In<std::optional, T>>) {
    In<std::optional, T> inner{};
    if (v.isNone()) out.reset();
    else if (!unboxInto<In<std::optional, T>>(&inner, v)) return false;
    else out = std::move(inner);
    return true;
  } else if constexpr (kind == Kind::Record || kind == Kind::Other || kind == Kind::Mat4 || kind == Kind::Curve ||
                       kind == Kind::Gradient) {
    auto held = v.shared<T>();
    if (held) out = *held;
    return held != nullptr;
  } else {
    const T* exact = v.as<T>();
    if (exact) out = *exact;
    return exact;
  }
}

// clang-format on

template <class T>
TypeInfo makeTypeInfo() {
  static_assert(!std::is_same_v<T, std::vector<bool>>, "a list of bools is a std::vector<uint8_t>");
  using Inner = In<std::shared_ptr, T>;
  constexpr bool heldRecord = Described<Inner>;
  TypeInfo t;
  t.kind = kindOf<T>();
  t.size = sizeof(T);
  t.assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
  if constexpr (comparable<T>())
    t.equal = [](const void* a, const void* b) -> bool {
      return *static_cast<const T*>(a) == *static_cast<const T*>(b);
    };
  t.box = [](const void* from) { return boxed(*static_cast<const T*>(from)); };
  t.unbox = &unboxInto<T>;
  t.take = [](void* to, const Value& v) { *static_cast<T*>(to) = argumentFrom<T>(v); };
  if constexpr (std::is_enum_v<T>) t.members = &enumOf<T>;
  if constexpr (requires { typename T::mapped_type; }) t.element = &typeOf<typename T::mapped_type>();
  t.held = heldRecord;
  if constexpr (heldRecord) {
    t.classInfo = &classOf<Inner>;
    t.record = [](void* field, bool make) -> void* {
      T& held = *static_cast<T*>(field);
      if constexpr (std::is_default_constructible_v<Inner>)
        if (!held && make) held = std::make_shared<Inner>();
      return held.get();
    };
    if constexpr (std::is_default_constructible_v<Inner>)
      t.assign = [](void* to, const void* from) {
        const T& source = *static_cast<const T*>(from);
        T copy = source ? std::make_shared<Inner>() : nullptr;
        if (copy) copyFields(classOf<Inner>(), copy.get(), source.get());
        *static_cast<T*>(to) = std::move(copy);
      };
  } else if constexpr (kindOf<T>() == Kind::Record) {
    t.classInfo = &classOf<T>;
    t.record = [](void* field, bool) { return field; };
  }
  if constexpr (kindOf<T>() == Kind::Ref) {
    using Target = In<Ref, T>;
    t.classInfo = &classOf<Target>;
    t.target = [](const void* ref) -> Object* { return static_cast<const T*>(ref)->get(); };
    t.setTarget = [](void* ref, Object* object) {
      if (object && !object->template is<Target>()) return false;
      *static_cast<T*>(ref) = static_cast<Target*>(object);
      return true;
    };
  }
  if constexpr (kindOf<T>() == Kind::List) {
    using Element = In<std::vector, T>;
    t.element = &typeOf<Element>();
    t.count = [](const void* list) { return static_cast<const T*>(list)->size(); };
    t.resize = [](void* list, size_t n) { static_cast<T*>(list)->resize(n); };
    t.at = [](void* list, size_t i) -> void* { return &(*static_cast<T*>(list))[i]; };
    if constexpr (!std::is_void_v<In<std::shared_ptr, Element>>)
      t.assign = [](void* to, const void* from) {
        const T& source = *static_cast<const T*>(from);
        T copy(source.size());
        for (size_t i = 0; i < copy.size(); ++i) typeOf<Element>().assign(&copy[i], &source[i]);
        *static_cast<T*>(to) = std::move(copy);
      };
  }
  return t;
}

}  // namespace detail

template <class T>
const TypeInfo& typeOf() {
  static const TypeInfo info = detail::makeTypeInfo<T>();
  return info;
}

}  // namespace platform
