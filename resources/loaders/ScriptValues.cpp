/*
 * Turns a token and the bytes behind it into a script value. ReadScriptValue reads single values
 * itself; for a list's token it takes the element's token from kLists, reads the count and hands
 * over to ReadScriptValues, which calls it back for each element. As the elements in kLists are
 * all tokens of single values, this goes no deeper than one list.
 */
#include "resources/loaders/ScriptValues.h"

#include "core/streams/KerrowStream.h"
#include "resources/loaders/ResourceToken.h"

namespace client {

namespace {

using T = ResourceToken;

// The token of a list and that of its elements.
constexpr std::pair<int32_t, int32_t> kLists[] = {
    {T::FLAG_GAMEOBJECT_CUSTOM_SHORT_ARRAY_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_SHORT_TOKEN},
    {T::FLAG_GAMEOBJECT_CUSTOM_INT_ARRAY_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_INT_TOKEN},
    {T::FLAG_GAMEOBJECT_CUSTOM_FLOAT_ARRAY_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_FLOAT_TOKEN},
    {T::FLAG_GAMEOBJECT_CUSTOM_DOUBLE_ARRAY_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_DOUBLE_TOKEN},
    {T::FLAG_GAMEOBJECT_CUSTOM_STRING_ARRAY_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_STRING_TOKEN},
    {T::FLAG_GAMEOBJECT_CUSTOM_COLOR_ARRAY_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_COLOR_TOKEN},
    {T::FLAG_GAMEOBJECT_CUSTOM_BOOL_ARRAY_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_BOOL_TOKEN},
    {T::FLAG_GAMEOBJECT_CUSTOM_VECTOR2_ARRAY_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_VECTOR2_TOKEN},
    {T::FLAG_GAMEOBJECT_CUSTOM_VECTOR3_ARRAY_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_VECTOR3_TOKEN},
    {T::FLAG_GAMEOBJECT_CUSTOM_VECTOR4_ARRAY_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_VECTOR4_TOKEN},
    {T::FLAG_GAMEOBJECT_CUSTOM_QUATERNION_ARRAY_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_QUATERNION_TOKEN},
};

}  // namespace

Value ReadScriptValue(KerrowStream& stream, int32_t token) {
  switch (token) {
    case T::FLAG_GAMEOBJECT_CUSTOM_SHORT_TOKEN:
      return int32_t(stream.ReadShort());
    case T::FLAG_GAMEOBJECT_CUSTOM_INT_TOKEN:
      return stream.ReadInt();
    case T::FLAG_GAMEOBJECT_CUSTOM_FLOAT_TOKEN:
      return stream.ReadFloat();
    case T::FLAG_GAMEOBJECT_CUSTOM_DOUBLE_TOKEN:
      return stream.ReadDouble();
    case T::FLAG_GAMEOBJECT_CUSTOM_STRING_TOKEN:
      return stream.ReadString();
    case T::FLAG_GAMEOBJECT_CUSTOM_COLOR_TOKEN:
      return stream.ReadCorvaColor();
    case T::FLAG_GAMEOBJECT_CUSTOM_VECTOR2_TOKEN:
      return stream.ReadVector2();
    case T::FLAG_GAMEOBJECT_CUSTOM_VECTOR3_TOKEN:
      return stream.ReadVector3();
    // All three are four components in a row, so the value itself doesn't tell a rotation or a
    // rectangle from a vector.
    case T::FLAG_GAMEOBJECT_CUSTOM_VECTOR4_TOKEN:
    case T::FLAG_GAMEOBJECT_CUSTOM_QUATERNION_TOKEN:
    case T::FLAG_GAMEOBJECT_CUSTOM_RECT_TOKEN:
      return stream.ReadVector4();
    case T::FLAG_GAMEOBJECT_CUSTOM_BOOL_TOKEN:
      return stream.ReadBool();
  }
  for (const auto& [list, element] : kLists)
    if (token == list) return ReadScriptValues(stream, element, stream.ReadCount(1));
  // Nothing has been read at this point, so the stream still stands right behind the unknown
  // token.
  return {};
}

ValueList ReadScriptValues(KerrowStream& stream, int32_t token, int32_t count) {
  // A negative count gives an empty list; cast straight to size_t, -1 would ask for the largest
  // size there is.
  ValueList values(size_t(std::max(count, 0)));
  for (Value& value : values) {
    value = ReadScriptValue(stream, token);
    // Only bools within a list turn into numbers; ReadScriptValue on its own hands out a real
    // bool.
    if (const bool* flag = value.as<bool>()) value = int32_t(*flag);
  }
  return values;
}

}  // namespace client
