/*
 * Reads a boxed value back without the caller knowing its kind: as a list, a number, a text or by
 * comparison. number() and text() visit the variant, so the alternative that is held picks the
 * branch, and the text of a list asks each element for its own.
 */
#include "platform/base/value.h"

#include "platform/base/number.h"
#include "platform/object/object.h"

namespace platform {

const ValueList& Value::list() const {
  // One empty list serves all values that hold none, so the reference never points to a temporary.
  static const ValueList none;
  const auto* held = as<std::shared_ptr<const ValueList>>();
  return held && *held ? **held : none;
}

double Value::number(double otherwise) const {
  return std::visit(
      [&](const auto& v) -> double {
        // A bool is arithmetic as well, which is what turns true into 1.
        if constexpr (std::is_arithmetic_v<std::remove_cvref_t<decltype(v)>>) return double(v);
        return otherwise;
      },
      data_);
}

namespace {

template <class... Number>
std::string row(Number... parts) {
  std::string out = "(";
  ((out += toText(parts) + ", "), ...);
  // Cuts the last ", ", so there must be at least one part: "(1, 2, " becomes "(1, 2".
  out.resize(out.size() - 2);
  return out + ")";
}

struct TextForm {
  std::string operator()(std::monostate) const { return {}; }
  std::string operator()(const std::string& v) const { return v; }
  std::string operator()(Vec2 v) const { return row(v.x, v.y); }
  std::string operator()(Vec3 v) const { return row(v.x, v.y, v.z); }
  std::string operator()(Vec4 v) const { return row(v.x, v.y, v.z, v.w); }
  std::string operator()(Color v) const { return row(v.r, v.g, v.b, v.a); }
  std::string operator()(const Ref<Object>& v) const { return v ? v->name() : std::string(); }
  std::string operator()(const SharedAny&) const { return {}; }
  std::string operator()(const std::shared_ptr<const ValueList>& v) const {
    std::string out;
    // `out` is empty only before the first element; an empty list therefore still needs its "["
    // below and gives "[]".
    for (const Value& element : *v) out += (out.empty() ? "[" : ",") + element.text();
    return (out.empty() ? "[" : out) + "]";
  }
  template <class Number>
  std::string operator()(Number v) const {
    return toText(v);
  }
};

}  // namespace

std::string Value::text() const { return std::visit(TextForm(), data_); }

bool Value::operator==(const Value& other) const {
  // The variant would compare the pointers; two lists boxed apart are equal when their elements
  // are.
  if (kind() == Kind::List && other.kind() == Kind::List) return list() == other.list();
  return data_ == other.data_;
}

}  // namespace platform
