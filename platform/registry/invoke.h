// Reaching any described member by name: how scripts and tools call what has no function of its own.
//
// A member is looked for as a method first, then as a public field or variable, then as a property. Arguments:
//   none or an empty list: a method is called without any, a field or property is read;
//   otherwise a method takes as many as it has parameters, a field or property takes the first as its new value.
// Whole-number and single-float parameters and properties also take other numbers (2.5 becomes 2, 3.5 becomes 4), texts
// that are numbers, and bools. Scripts hold the members of enumerations as numbers, and vectors, colours, boxes, rays,
// planes and lists as tables: these fit, too. Every other value must fit as it is. So must a field's, but a script's
// number fits a float and an enumeration; it fits no whole number.
#pragma once

#include <string>
#include <string_view>

#include "platform/base/value.h"

namespace platform {

class ClassInfo;
struct TypeInfo;

// Gives what a script's table stands for where this type is wanted, any other value as it is. The Lua layer sets it.
extern Value (*valueOfTable)(const TypeInfo& type, const Value& v);
// The same, also where there is no Lua layer.
Value asHeld(const TypeInfo& type, const Value& v);

// The kind as it is told to authors of scripts: "int", "vector<string>", "Camera*".
std::string kindText(const TypeInfo& type);

// By its full name, or else by the last word of it: scripts know namespaces that this program doesn't have.
const ClassInfo* classNamed(std::string_view name);

// Both throw when the class or member is missing, a name has several methods, or an argument doesn't fit.
Value accessStatic(std::string_view className, std::string_view member, const ValueList& arguments = {});
// On the class that the object was made as; static members too.
Value access(const Value& object, std::string_view member, const ValueList& arguments = {});

// How a failed access is answered to scripts: "error:___" and the message.
std::string accessError(const std::exception& e);

}  // namespace platform
