// CommonBridge's way to members by their names.
#include "engine/lua/LuaSingleton.h"
#include "luabridge/system/CommonBridge.h"
#include "platform/base/log.h"
#include "platform/registry/invoke.h"

namespace client {

namespace {

// The member's value, or the text of the error, which is logged.
template <class F>
Value reflected(const std::string& what, const F& call) {
  // The work has to happen inside call. Whatever a caller computes before it, such as the
  // arguments of reflected, isn't covered by this try.
  try {
    return call();
  } catch (const std::exception& e) {
    logError(what + "\n" + e.what());
    return accessError(e);
  }
}

bool isDescribed(const std::string& type, const std::string& member) {
  const ClassInfo* found = findClass(type);
  // A class that the registry doesn't know counts as not described, and so does a known one
  // without such a member.
  return found &&
         (found->method(member) || found->field(member) || found->staticVariable(member) || found->property(member));
}

// What the class registry knows, else what scripts can call anyway.
Value accessAny(const std::string& type, const std::string& member, const ValueList& arguments) {
  const LuaSingleton* host = LuaSingleton::Inst();
  // The registry goes first. The bindings are asked only for a member it lacks, and only if the
  // singleton and its Lua state exist. If they have no such member either, accessStatic below
  // decides.
  if (!isDescribed(type, member) && host && host->lua())
    if (std::optional<Value> bound = accessBound(*host->lua(), type, member, arguments)) return *bound;
  return accessStatic(type, member, arguments);
}

Value reflect(const char* function, const std::string& type, const std::string& member, const ValueList& arguments) {
  return reflected(std::string(function) + " Error " + type + "." + member,
                   [&] { return accessAny(type, member, arguments); });
}

Value accessObject(const char* function, const Value& object, const std::string& member, const ValueList& arguments) {
  // Thrown rather than returned, so callers have to run this inside reflected, which turns it into
  // the error text.
  if (object.isNone()) throw NullReference(std::string(function) + " instObj null");
  return access(object, member, arguments);
}

}  // namespace

void describeReflection(LuaClass<CommonBridge>& c) {
  // ReflectCall("Game", "LiteCheck").
  c.fn("ReflectCall", [](const std::string& type, const std::string& member, Rest arguments) {
    return reflect("ReflectCall", type, member, arguments.values);
  });
  c.fn("ReflectCallArgsArr",
       [](const std::string& type, const std::string& member, const std::optional<ValueList>& arguments) {
         // A missing list counts as a call without arguments.
         return reflect("ReflectCallArgsArr", type, member, arguments.value_or(ValueList()));
       });
  c.fn("ReflectCallInst",
       [](const std::string& type, const std::string& instance, const std::optional<ValueList>& instanceArguments,
          const std::string& member, Rest arguments) {
         // Tells success from failure. reflected returns a Value in both cases, so its result
         // alone wouldn't show which it was; object stays unset if accessAny throws.
         std::optional<Value> object;
         const Value failure = reflected("ReflectCallArgsArr Error " + type + "." + instance, [&] {
           object = accessAny(type, instance, instanceArguments.value_or(ValueList()));
           return Value();
         });
         // Only a failed first step ends here. An instance that was found but is none goes on, and
         // accessObject reports it as "ReflectCallInst instObj null".
         if (!object) return failure;
         return reflected("ReflectCallInst Error " + type + "." + member,
                          [&] { return accessObject("ReflectCallInst", *object, member, arguments.values); });
       });
  c.fn("ReflectCallInstObj", [](const Value& object, const std::string& member, Rest arguments) {
    return reflected("ReflectCallInstObj Error " + member, [&] {
      // Logs the bare error and throws it on unchanged, so the outer reflected logs it once more
      // with the member's name and makes the result from the same exception.
      try {
        return accessObject("ReflectCallInstObj", object, member, arguments.values);
      } catch (const std::exception& e) {
        logError(e.what());
        throw;
      }
    });
  });
}

}  // namespace client
