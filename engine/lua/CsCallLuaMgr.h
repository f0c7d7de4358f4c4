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
#include "platform/base/log.h"
#include "platform/lua/call.h"

namespace client {

// For calls that a frame makes: a script's error is logged, and the managers' share of the frame goes on.
template <class F>
void inFrame(const char* name, const F& call) {
  try {
    call();
  } catch (const std::exception& e) {
    logException(name, e);
  }
}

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
  // Connects the program with the scripts, once they are loaded; before, only what a call's guard says happens. A table
  // that they make later is not found until the next call. Throws NullReference when they lack the table CallTimer.
  static void InitLuaTable();
  static bool IsInitedTable() { return bool(s_globals); }

  // Hands the messages to the scripts. The caller empties its lists afterwards, also when this throws.
  static void ReceiveSocketMessage(const LuaMessages& messages);

  // Lists as scripts get 64-bit numbers, texts of 8 bytes, and texts that lie in one buffer, each given by position and
  // length: the first `count` of them into the table, from an index on.
  static void SetLongListTable(const LuaTable& to, std::span<const int64_t> list, int32_t count, int32_t first = 1);
  static void SetStringByteListTableByLen2(const LuaTable& to, ByteView buffer, std::span<const int32_t> places,
                                           int32_t count, int32_t first = 1);

  // The first `len` elements, or all, from index 0 on.
  template <class List>
  static void SetArrayTableByLen(const LuaTable& to, const List& array, int32_t len) {
    if (len > 0) to.fill(array, size_t(len), 0);
  }
  template <class List>
  static void SetArrayTable(const LuaTable& to, const List& array) {
    to.fill(array, array.size(), 0);
  }

  static void InstF_CloseSocketCon();
  static void LuaCallCallTimer(float fTime, float fDTime);
  // The normal sprite of the button; scripts give the button.
  static void OnButtonClickSound(std::string_view sprite);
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
  friend struct LuaFunctionName;
  // Empty again when the machine has ended.
  static inline LuaTable s_globals;
  static inline LuaFunction s_timer;
};

}  // namespace client
