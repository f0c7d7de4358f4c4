/*
 * Holds an argument either as a value or as an object, the value coming first. A stream gives only
 * the field name; obj and mValue stay as they are.
 */
#include "ui/base/UIParameter.h"

#include "core/Classes.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/value.h"
#include "platform/registry/registry.h"

namespace client {

platform::Value UIParameter::Value() const { return !mValue.isNone() || !obj ? mValue : platform::Value(obj); }

std::string UIParameter::type() const {
  // A described class gives its own name, and the words below serve the rest. obj isn't looked at,
  // so with obj alone this says "null" while Value() gives the object.
  if (const ClassInfo* described = actualClass(mValue)) return described->name();
  // In the order of Value::Kind.
  static constexpr const char* kNames[] = {"null", "bool", "int32", "uint32", "int64",  "float",  "double", "string",
                                           "Vec2", "Vec3", "Vec4",  "Color",  "Object", "Record", "List"};
  return kNames[size_t(mValue.kind())];
}

bool UIParameter::UnSerializable(KerrowStream& stream) {
  field = stream.ReadString();
  return true;
}

void UIParameter::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  // A copy of another class gets no fields here, but the base still does its part.
  if (auto* copy = dynamic_cast<UIParameter*>(other)) {
    copy->field = field;
    copy->mValue = mValue;
  }
  IUIScriptDataStruct::CloneTo(other, bShallowCopy);
}

void UIParameter::describe(ClassOf<UIParameter>& c) {
  c.name("Varnel.CommonSystem.UICommon.Internal.UIParameter").base<IUIScriptDataStruct>();
  c.open("obj", &UIParameter::obj).open("field", &UIParameter::field);
  FOR_SCRIPTS(mValue, Value, type);
}

}  // namespace client
