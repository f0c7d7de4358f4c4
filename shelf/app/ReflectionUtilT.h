// ReflectionUtilT: classes, their members and the kinds of these by name, for developers' tools. It also reaches what
// scripts can't: stored fields that are not open. Everything comes from the class registry (platform/registry).
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/Platform.h"
#include "platform/registry/registry.h"

namespace client {

struct ReflectionUtilT {
  // --- Classes

  // By the full name, or unless `useFullName` also the first whose short name it is. An unknown one is logged and gives
  // nullptr.
  static const ClassInfo* GetType(std::string_view fullName, bool useFullName);
  // The same without a word. The program is all of one piece, so the second name never matters.
  static const ClassInfo* GetTypeByName(std::string_view FullName, std::string_view AssemblyName) {
    return findClass(FullName);
  }
  static bool IsSubclassOf(const ClassInfo& sub, const ClassInfo& parent, bool includeSelf);
  static bool IsSubclassOfByName(const ClassInfo& sub, std::string_view parent, bool includeSelf);
  // Whether the class or a member of it carries the mark, and the nearest class above that does, or nullptr.
  static bool HasAttribute(const ClassInfo& t, std::string_view attribute, bool inherit, std::string_view member = "");
  static const ClassInfo* GetHasAttributeBaseType(const ClassInfo& t, std::string_view attribute, bool includeSelf);
  // A new object that the caller owns (engine objects: until it destroys them); none for no class or an abstract one.
  static Value CreateClass(const ClassInfo* t);

  // --- Kinds of fields, arguments and results

  static bool IsListType(const TypeInfo& t) { return t.kind == Kind::List; }
  // Arrays are lists here.
  static bool IsArrayType(const TypeInfo& t) { return IsListType(t); }
  static bool IsListOrArrayType(const TypeInfo& t) { return IsListType(t); }
  static bool IsDictType(const TypeInfo& t) { return t.kind == Kind::Other && t.element; }
  static bool IsEnumType(const TypeInfo& t) { return t.kind == Kind::Enum; }
  // Texts and structs too, but no objects that several may hold.
  static bool IsValueType(const TypeInfo& t);
  // Of a list's items or a dictionary's values; nullptr for all others.
  static const TypeInfo* GetElementType(const TypeInfo& t) { return t.element; }
  // The member's number; throws Error for a name that the enumeration lacks.
  static int32_t CreateEnum(const TypeInfo& t, std::string_view EnumName);

  // --- Objects

  static bool IsObjectNull(const Ref<Object>& obj) { return obj == nullptr; }
  static const ClassInfo* GetObjType(const Value& obj) { return actualClass(obj); }

  // A missing member is logged and gives none. Static ones need no instance.
  static Value ReflectInvok(const ClassInfo& t, std::string_view mName, const Value& instance = {},
                            const ValueList& parms = {});
  static Value ReflectFieldGet(const ClassInfo& t, std::string_view mName, const Value& instance = {});
  static void ReflectFieldSet(const ClassInfo& t, std::string_view mName, const Value& instance, const Value& v);
  // As a T: nothing for none, InvalidCast for another kind. Only the fields of objects are written this way.
  template <class T>
  static std::optional<T> ReflectFieldGet(const ClassInfo& t, std::string_view mName, const Value& instance = {}) {
    return argumentFrom<std::optional<T>>(ReflectFieldGet(t, mName, instance));
  }
  template <class T>
  static void ReflectFieldSet(const ClassInfo& t, std::string_view mName, const Value& instance,
                              const std::type_identity_t<T>& v) {
    t.field(mName) ? ReflectFieldSet(t, mName, instance, boxed(v)) : logMissing(mName);
  }

  // Fields, properties and static variables alike; none, and false, when there is no such member.
  static Value GetFieldValue(const Value& obj, std::string_view FieldName);
  static bool SetFieldValue(const Value& obj, std::string_view FieldName, const Value& val);

 private:
  static void logMissing(std::string_view name);
};

}  // namespace client
