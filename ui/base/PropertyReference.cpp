/*
 * Reads and writes a member of a component through the class registry, knowing only its name.
 * GetPropertyType looks the name up and caches the field or property it finds, and Get and
 * Set(Value) both go through it first. A new target or name drops that cache, since the pointers
 * belong to the old member. In loading, UnSerializable leaves only a number for the target, and
 * BuildRef turns it into the component once the objects can be looked up.
 */
#include "ui/base/PropertyReference.h"

#include "core/Classes.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/rounding.h"
#include "platform/base/value.h"
#include "platform/object/component.h"
#include "platform/registry/registry.h"
#include "platform/registry/types.h"

namespace client {

namespace {

// The kind that values of this type are boxed as.
Value::Kind boxedAs(const TypeInfo& type) {
  using Box = Value::Kind;
  // Small integers and enums share the Int32 box, and Quat and Rect travel as Vec4, so a kind of
  // box doesn't tell the exact type.
  static constexpr std::pair<Kind, Box> kinds[] = {
      {Kind::Bool, Box::Bool},  {Kind::Byte, Box::Int32},    {Kind::Int16, Box::Int32},   {Kind::Int32, Box::Int32},
      {Kind::Enum, Box::Int32}, {Kind::UInt32, Box::UInt32}, {Kind::Int64, Box::Int64},   {Kind::Float, Box::Float},
      {Kind::Text, Box::Text},  {Kind::Double, Box::Double}, {Kind::Vec2, Box::Vec2},     {Kind::Vec3, Box::Vec3},
      {Kind::Vec4, Box::Vec4},  {Kind::Quat, Box::Vec4},     {Kind::Rect, Box::Vec4},     {Kind::Color, Box::Color},
      {Kind::Ref, Box::Object}, {Kind::List, Box::List},     {Kind::Color32, Box::Color},
  };
  for (const auto& [kind, box] : kinds)
    if (kind == type.kind) return box;
  return Box::Shared;
}

std::string wordFor(Value::Kind kind) {
  static constexpr const char* words[] = {"null",    "bool",   "int",    "uint",    "long",
                                          "float",   "double", "string", "Vector2", "Vector3",
                                          "Vector4", "Color",  "Object", "record",  "list"};
  return words[size_t(kind)];
}

Value emptyValue(const TypeInfo& type) {
  if (type.kind == Kind::Text) return "";
  if (type.kind == Kind::Bool) return false;
  // Relies on the order of Kind: whatever lies from Byte to Enum gets a whole zero.
  if (type.kind >= Kind::Byte && type.kind <= Kind::Enum) return 0;
  const std::pair<Value::Kind, Value> others[] = {{Value::Kind::Vec2, Vec2()},
                                                  {Value::Kind::Vec3, Vec3()},
                                                  {Value::Kind::Vec4, Vec4()},
                                                  {Value::Kind::Color, Color{0, 0, 0, 0}}};
  // Compared by box, so that a Rect or Quat gets Vec4() and a Color32 the color with alpha 0.
  for (const auto& [kind, value] : others)
    if (kind == boxedAs(type)) return value;
  return {};
}

}  // namespace

void PropertyReference::Set(Component* target, std::string name) {
  mTarget = target;
  mName = std::move(name);
  Reset();
}

void PropertyReference::Reset() {
  mField = nullptr;
  mProperty = nullptr;
}

const TypeInfo* PropertyReference::GetPropertyType() {
  if (!isValid()) {
    Reset();
  } else if (!mField && !mProperty) {
    // A property hides a field of the same name, and a field that isn't open counts as missing. A
    // miss isn't cached, so the next call searches again.
    mProperty = mTarget->classInfo().property(mName);
    const Field* field = mProperty ? nullptr : mTarget->classInfo().field(mName);
    if (field && field->open) mField = field;
  }
  return mProperty ? mProperty->type : mField ? mField->type : nullptr;
}

Value PropertyReference::Get() {
  if (!GetPropertyType()) return {};
  Object* self = target();
  return mProperty ? mProperty->get(self, *mProperty) : mField->type->box(mField->in(self));
}

bool PropertyReference::Set(const Value& value) {
  const TypeInfo* type = GetPropertyType();
  if (!type) return false;
  Value converted = value.isNone() ? emptyValue(*type) : value;
  if (!value.isNone() && !Convert(converted, *type)) {
    logError("Unable to convert " + wordFor(value.kind()) + " to " + wordFor(boxedAs(*type)));
    return false;
  }
  // Comes after the conversion, so a value that doesn't fit is logged even for a read-only
  // property.
  if (mProperty && !mProperty->set) return false;
  Object* self = target();
  if (mProperty)
    mProperty->set(self, *mProperty, converted);
  else
    type->take(mField->in(self), converted);
  return true;
}

bool PropertyReference::Convert(Value& value, const TypeInfo& to) {
  if (value.isNone() || to.kind == Kind::Value) return true;
  if (value.kind() == boxedAs(to)) {
    // Null for a value that is no object. An empty reference passes for any reference type; a
    // filled one must be of the wanted class or derive from it.
    const Ref<Object>* object = value.as<Ref<Object>>();
    return !object || !*object || (*object)->classInfo().isA(to.classInfo());
  }
  // Writes only on success, so a text such as "abc" stays in place when it can't become a number.
  const auto become = [&value](const auto& number) {
    if (number) value = *number;
    return number.has_value();
  };
  const std::string* text = value.as<std::string>();
  // UInt32 and Int64 aren't counted, so they can become texts but not other numbers.
  const bool number = value.as<int32_t>() || value.as<float>() || value.as<double>();
  if (to.kind == Kind::Text) return become(std::optional(value.text()));
  if (!text && !number) return false;
  // Halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
  if (to.kind == Kind::Int32) return become(text ? parseInt32(*text) : roundHalfEven(value.number()));
  if (to.kind == Kind::Float) return become(text ? parseFloat(*text) : float(value.number()));
  if (to.kind == Kind::Double) return become(text ? parseDouble(*text) : value.number());
  return false;
}

// Judges by type alone, so text to number is refused here, though the other Convert may succeed
// with a certain text.
bool PropertyReference::Convert(const TypeInfo& from, const TypeInfo& to) {
  if (&from == &to || to.kind == Kind::Text || to.kind == Kind::Value) return true;
  return from.kind == Kind::Ref && to.kind == Kind::Ref && from.classInfo().isA(to.classInfo());
}

bool PropertyReference::Equals(const PropertyReference* other) const {
  return other ? target() == other->target() && mName == other->mName : !isValid();
}

std::optional<std::string> PropertyReference::ToString(const Component* component, const std::string& member) {
  if (!component) return std::nullopt;
  const std::string& type = component->classInfo().name();
  // "a.b.UILabel" leaves "UILabel". Without a dot rfind gives npos, and npos + 1 is 0, which keeps
  // the whole name.
  return type.substr(type.rfind('.') + 1) + "." + (member.empty() ? "[property]" : member);
}

bool PropertyReference::UnSerializable(KerrowStream& stream) {
  targetIdVx = stream.ReadInt();
  setName(stream.ReadString());
  return !stream.Overrun();
}

bool PropertyReference::BuildRef(const UIObjectsById& objects) {
  // -1 stands for no target in the stream, and the present one stays.
  if (targetIdVx == -1) return true;
  if (!objects.contains(targetIdVx)) throw Error("the target " + toText(targetIdVx) + " of " + mName + " is missing");
  setTarget(as<Component>(objects.get(targetIdVx)));
  return true;
}

void PropertyReference::describe(ClassOf<PropertyReference>& c) {
  c.name("Varnel.CommonSystem.UICommon.Internal.PropertyReference");
  c.save("mTarget", &PropertyReference::mTarget).save("mName", &PropertyReference::mName);
  // Both setters go through Set, so a change from a script drops the cached member too.
  c.open("target", &PropertyReference::target, &PropertyReference::setTarget);
  c.open("name", &PropertyReference::name, &PropertyReference::setName);
  c.msg("Set", static_cast<void (PropertyReference::*)(Component*, std::string)>(&PropertyReference::Set));
  c.msg("Clone", +[](const PropertyReference& reference) { return std::make_shared<PropertyReference>(reference); });
  FOR_SCRIPTS(Clear, Reset, isValid, isEnabled, Get, Equals);
}

}  // namespace client
