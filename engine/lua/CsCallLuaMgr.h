// CsCallLuaMgr: the program calls the scripts. What it can call stands in LuaCalls.inc, a line a function:
//
//   CsCallLuaMgr::OnHttpResponse(session, text);
//   if (CsCallLuaMgr::GetIsStoryOut()) ...
//
// A script error reaches the caller as LuaError, a missing table or function as NullReference; what else may happen
// without them is the line's last word. Main thread only.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/lua/call.h"

namespace client {

// A function of a global Lua table, and what happens when it can't be called.
struct LuaFunctionName {
  enum Guard : uint8_t {
    Plain = 0,         // an error
    Warned = 1,        // a warning and no call as long as the scripts are not loaded
    Silent = 2,        // the same without the warning
    TableGuarded = 4,  // no call without the table
    Guarded = 8 | 4,   // no call without the table or the function
  };
  const char *table, *function;
  int guard;

  // The table to call it in; nullptr when it is not to be called.
  const LuaTable* find() const;
};

template <class Signature>
struct LuaEntryPoint;
template <class R, class... A>
struct LuaEntryPoint<R(A...)> : LuaFunctionName {
  R operator()(const A&... arguments) const {
    const LuaTable* owner = find();
    return owner ? owner->call<R>(function, arguments...) : R();
  }
};

// Decoded server messages as the scripts take them: the values of all messages end to end, by kind.
struct LuaMessages {
  std::span<const int32_t> ints;
  std::span<const float> floats;
  std::span<const uint32_t> uints;
  std::span<const int64_t> longs;  // in place of the former, when scripts want 64 bits: texts of 8 bytes
  ByteView text;
  std::span<const int32_t> textPlaces;  // position and length in it, for each text
  std::span<const int32_t> counts;      // four for each message: ints, floats, texts, uints
};

class CsCallLuaMgr {
  using enum LuaFunctionName::Guard;

 public:
  // Finds the scripts' tables, and connects the clock and the quality setting to them. Once they are loaded.
  static void InitLuaTable();
  static bool IsInitedTable() { return bool(s_globals); }

  // Hands the messages to the scripts. The caller empties its lists afterwards, also when this throws.
  static void ReceiveSocketMessage(const LuaMessages& messages);

  static void InstF_CloseSocketCon();
  static void LuaCallCallTimer(float fTime, float fDTime);
  // For the player; the scripts decide whether they show it. Logged in any case.
  static void LuaGlobalAlertMessage(std::string_view text);
  static void CsCallCustomResLoaded(std::string_view name, ByteView bytes);
  // Where the scripts are at the moment.
  static std::string GetTrack();

#define LUA_CALL(name, signature, table, function, guard) \
  static constexpr LuaEntryPoint<signature> name{{#table, #function, guard}};
#include "engine/lua/LuaCalls.inc"
#undef LUA_CALL

 private:
  // Empty again when the machine has ended.
  static inline LuaTable s_globals;
  static inline LuaFunction s_timer;
};

}  // namespace client
