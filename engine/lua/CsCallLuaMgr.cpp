/*
 * Connects the program with the loaded scripts and carries its calls into them. InitLuaTable keeps
 * the named tables and two functions in statics and sets the program's hooks; entry points then
 * find their table through LuaFunctionName::find, whose guard decides between a call, no call and
 * an exception. Server messages take a longer way: their values go into lists of SocketPoolData
 * first, then one call passes the scripts the sizes.
 */
#include "engine/lua/CsCallLuaMgr.h"

#include <algorithm>
#include <ranges>
#include <unordered_map>

#include "core/Hooks.h"
#include "core/storage/ChatCacheUtil.h"
#include "engine/lua/LuaArrAccess.h"
#include "engine/lua/LuaSingleton.h"
#include "engine/lua/SystemTimerBridge.h"
#include "platform/base/text.h"

namespace client {

// The tables that the program calls, by name; empty where the scripts had none.
static std::unordered_map<std::string_view, LuaTable> s_tables;
static LuaFunction s_track;

void CsCallLuaMgr::InitLuaTable() {
  LuaSingleton* host = LuaSingleton::Inst();
  if (!host || !host->lua()) throw NullReference("the scripts are not loaded");
  s_globals = host->lua()->globals();
  // Static because s_tables keeps only views of these names as its keys.
  static const std::vector<std::string> names = split(
      "SocketManager ChatCacheMgr LuaEventMgr LuaGlobal UIShowMgr RoleRotateMgr LuaDisplayBridgeManager "
      "LuaOffLineReconnect LuaCallBackMgr CallTimer GameMapManager LuaSoundBridgeMgr LuaGlobalData StoryViewMgr "
      "LuaExtraPackageLoaderController LuaHttpManager LuaPhoneReceive LoginManager ClickStreamMgr CharacterMgr "
      "SocketPoolData LuaUrlLoadTexture MainViewMgr LostHpManager UpLoadLogControl LuaCustomResourceMgr LuaSyloReceive",
      " ");
  std::string missing;
  for (const std::string& name : names)
    if (!(s_tables[name] = s_globals.table(name))) missing += " " + name;
  // Logged before the timer is looked up: that throws without CallTimer, and the log then still
  // names what is missing.
  if (!missing.empty()) logInfo("the scripts lack the tables" + missing);
  s_timer = s_globals.table("CallTimer").function("SingletonUpdate");
  s_track = s_globals.table("debug").function("traceback");

  SystemTimerBridge::s_callTimer = [](float time, float delta) {
    inFrame("CallTimer", [&] { LuaCallCallTimer(time, delta); });
  };
  hooks().luaQualityLevel = [](int32_t level) { OnQualityLevelChange(level); };
  ChatCacheUtil::AddPrivateByJson = [](const std::string& json) { AddPrivateByJson(json); };
}

const LuaTable* LuaFunctionName::find() const {
  if (guard & (Warned | Silent) && !CsCallLuaMgr::IsInitedTable()) {
    if (guard & Warned) logWarning("CsCallLuaMgr is not inited");
    return nullptr;
  }
  // A name that is not in the map gets an empty entry here and so counts as a missing table, as it
  // does before InitLuaTable.
  const LuaTable& owner = s_tables[table];
  if (!owner) {
    if (guard & TableGuarded) return nullptr;
    throw NullReference(std::string("the scripts have no table ") + table);
  }
  // Both bits must be set: TableGuarded alone gives 4 & 12 = 4, and a missing function then shows
  // only in the call itself.
  const bool needsFunction = (guard & Guarded) == Guarded;
  return needsFunction && !owner.function(function) ? nullptr : &owner;
}

void CsCallLuaMgr::SetLongListTable(const LuaTable& to, std::span<const int64_t> list, int32_t count, int32_t first) {
  // Takes a reference so that the view points into the caller's list; with a copy it would point
  // to a dead parameter.
  const auto text = [](const int64_t& v) { return std::string_view(reinterpret_cast<const char*>(&v), sizeof v); };
  // A negative count becomes 0; cast straight to size_t it would be huge.
  to.fill(std::views::transform(list, text), size_t(std::max(count, 0)), first);
}

// Places {0, 3, 3, 2} over the buffer "abcde" give the texts "abc" and "de".
void CsCallLuaMgr::SetStringByteListTableByLen2(const LuaTable& to, ByteView buffer, std::span<const int32_t> places,
                                                int32_t count, int32_t first) {
  const auto text = [&](size_t i) { return buffer.text().substr(size_t(places[2 * i]), size_t(places[2 * i + 1])); };
  to.fill(std::views::transform(std::views::iota(size_t(0), places.size() / 2), text), size_t(std::max(count, 0)),
          first);
}

void CsCallLuaMgr::ReceiveSocketMessage(const LuaMessages& m) {
  // With Plain, find() throws instead of returning nullptr, so its result can be dereferenced at
  // once.
  const LuaTable& pool = *LuaFunctionName{"SocketPoolData", "", Plain}.find();
  const auto list = [&pool](const char* name) {
    LuaTable found = pool.table(name);
    if (!found) throw NullReference(std::string("SocketPoolData has no table ") + name);
    return found;
  };
  const auto texts = int32_t(m.textPlaces.size() / 2);
  fillNumbers(list("poolIntList"), m.ints);
  SetStringByteListTableByLen2(list("poolStringList"), m.text, m.textPlaces, texts);
  fillNumbers(list("poolFloatList"), m.floats);
  fillNumbers(list("poolUIntList"), m.uints);
  // Goes into the same list as the 32-bit numbers, so only one of the two kinds may hold values;
  // the larger size below is then the size of that kind.
  SetLongListTable(list("poolUIntList"), m.longs, int32_t(m.longs.size()));
  fillNumbers(list("poolTypeDataLengthList"), m.counts);

  static constexpr LuaEntryPoint<void(size_t, int32_t, size_t, size_t, size_t)> receive{
      {"SocketManager", "ReceiveSocketMessage", Plain}};
  // Has to follow the filling. fillNumbers can leave zeros behind the last number, so only these
  // sizes tell how far a list counts; for two messages the size of counts is 8.
  receive(m.ints.size(), texts, m.floats.size(), m.counts.size(), std::max(m.uints.size(), m.longs.size()));
}

void CsCallLuaMgr::InstF_CloseSocketCon() {
  static constexpr LuaEntryPoint<void(bool)> close{{"SocketManager", "InstF_CloseSocketCon", Guarded}};
  close(false);
}

void CsCallLuaMgr::LuaCallCallTimer(float fTime, float fDTime) {
  if (s_timer) s_timer.call(fTime, fDTime);
}

void CsCallLuaMgr::OnButtonClickSound(std::string_view sprite) {
  static constexpr LuaEntryPoint<void(std::string_view)> click{{"LuaSoundBridgeMgr", "OnButtonClickSound", Plain}};
  click(sprite);
}

// Logs first, so the text is kept even when the call is left out or throws. Silent covers only the
// time before loading: afterwards a missing LuaGlobal is still an error.
void CsCallLuaMgr::LuaGlobalAlertMessage(std::string_view text) {
  static constexpr LuaEntryPoint<void(std::string_view)> alert{{"LuaGlobal", "GetShouldLockMsg", Silent}};
  logError(text);
  alert(text);
}

void CsCallLuaMgr::CsCallCustomResLoaded(std::string_view name, ByteView bytes) {
  static constexpr LuaEntryPoint<void(std::string_view, ByteView)> loaded{
      {"LuaCustomResourceMgr", "CsCallCustomResLoaded", Plain}};
  // Tests the pointer, not the length: a resource of no bytes still reaches the scripts if its
  // data pointer is set.
  if (!name.empty() && bytes.data()) loaded(name, bytes);
}

std::string CsCallLuaMgr::GetTrack() { return s_track ? s_track.call<std::string>() : "null _trackFunc"; }

}  // namespace client
