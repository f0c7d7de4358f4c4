// PropertyReference: a public field or property of a component, by name.
//
//   PropertyReference width(&sprite, "width");
//   width.Set(Value("120"));      // texts and numbers are converted
#pragma once

#include <optional>
#include <string>

#include "platform/base/value.h"
#include "platform/object/component.h"
#include "ui/base/IUIScriptDataStruct.h"

namespace platform {
struct Field;
struct Property;
struct TypeInfo;
}  // namespace platform

namespace client {

class PropertyReference {
 public:
  PropertyReference() = default;
  PropertyReference(Component* target, std::string name) : mTarget(target), mName(std::move(name)) {}

  Component* target() const { return mTarget.get(); }
  const std::string& name() const { return mName; }
  void setTarget(Component* target) { Set(target, mName); }
  void setName(std::string name) { Set(target(), std::move(name)); }
  void Set(Component* target, std::string name);
  void Clear() { Set(nullptr, ""); }
  // Looks the member up again when it is next needed.
  void Reset();

  bool isValid() const { return mTarget && !mName.empty(); }
  bool isEnabled() const { return mTarget && mTarget->enabled(); }

  // nullptr when there is no such member.
  const TypeInfo* GetPropertyType();
  // None when there is no such member.
  Value Get();
  // False when there is no such member, it can only be read or the value can't be converted, which is logged. None
  // stores an empty value.
  bool Set(const Value& value);

  // Makes the value one of this type: anything becomes a text, numbers and texts become numbers. False when it can't.
  static bool Convert(Value& value, const TypeInfo& to);
  // Whether all values of the one type can become the other.
  static bool Convert(const TypeInfo& from, const TypeInfo& to);

  // An invalid reference equals none.
  bool Equals(const PropertyReference* other) const;
  // "UILabel.text"; none without a component.
  static std::optional<std::string> ToString(const Component* component, const std::string& member);
  std::optional<std::string> ToString() const { return ToString(target(), mName); }

  // See IUIScriptDataStruct.
  bool UnSerializable(KerrowStream& stream);
  bool BuildRef(const UIObjectsById& objects);

  static void describe(ClassOf<PropertyReference>& c);

 private:
  int32_t targetIdVx = -1;  // the target's number in a stream
  Ref<Component> mTarget;
  std::string mName;
  const Field* mField = nullptr;
  const Property* mProperty = nullptr;
};

}  // namespace client
