// Value: a boxed value of one of the kinds that scripts, messages, tables and events pass around.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <typeinfo>
#include <variant>
#include <vector>

#include "platform/base/math.h"
#include "platform/object/ref.h"

namespace platform {

class Value;
using ValueList = std::vector<Value>;

// Any program object that is held by shared_ptr, with its exact type.
struct SharedAny {
  std::shared_ptr<void> object;
  const std::type_info* type = nullptr;
  bool operator==(const SharedAny& o) const { return object == o.object; }
};

class Value {
 public:
  // The order of the kinds is the order of the alternatives below.
  enum class Kind { None, Bool, Int32, UInt32, Int64, Float, Double, Text, Vec2, Vec3, Vec4, Color, Object, Shared, List };

  Value() = default;
  Value(std::nullptr_t) {}
  template <class T>
    requires std::is_same_v<T, bool>  // pointers and numbers must not become one
  Value(T v) : data_(v) {}
  Value(int32_t v) : data_(v) {}
  Value(uint32_t v) : data_(v) {}
  Value(int64_t v) : data_(v) {}
  Value(float v) : data_(v) {}
  Value(double v) : data_(v) {}
  Value(std::string v) : data_(std::move(v)) {}
  Value(const char* v) : data_(std::string(v)) {}
  Value(Vec2 v) : data_(v) {}
  Value(Vec3 v) : data_(v) {}
  Value(Vec4 v) : data_(v) {}
  Value(Color v) : data_(v) {}
  template <class T>
  Value(const Ref<T>& v) : data_(Ref<Object>(v)) {}
  template <class T>
    requires std::is_convertible_v<T*, Object*>
  Value(T* object) : data_(Ref<Object>(object)) {}
  template <class T>
  Value(std::shared_ptr<T> v) : data_(SharedAny{std::move(v), &typeid(T)}) {}
  Value(ValueList v) : data_(std::make_shared<const ValueList>(std::move(v))) {}

  Kind kind() const { return Kind(data_.index()); }
  bool isNone() const { return data_.index() == 0; }
  bool isNumber() const { return kind() >= Kind::Int32 && kind() <= Kind::Double; }

  // The value when it is exactly of this kind, else nullptr: `if (const int32_t* id = v.as<int32_t>())`.
  template <class T>
  const T* as() const { return std::get_if<T>(&data_); }
  // The program object when it was boxed as exactly this type, else empty.
  template <class T>
  std::shared_ptr<T> shared() const {
    const SharedAny* s = as<SharedAny>();
    return s && s->type && *s->type == typeid(T) ? std::static_pointer_cast<T>(s->object) : nullptr;
  }
  // The elements; empty when this is no list.
  const ValueList& list() const;

  // Any number as double, a bool as 0 or 1; `otherwise` for the other kinds.
  double number(double otherwise = 0) const;
  // Text form: numbers as toText() writes them, "True"/"False", "" for none and program objects, an object's name.
  std::string text() const;

  bool operator==(const Value& other) const;

 private:
  std::variant<std::monostate, bool, int32_t, uint32_t, int64_t, float, double, std::string, Vec2, Vec3, Vec4, Color,
               Ref<Object>, SharedAny, std::shared_ptr<const ValueList>>
      data_;
};

}  // namespace platform
