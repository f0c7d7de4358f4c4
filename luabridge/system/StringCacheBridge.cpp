#include "luabridge/system/StringCacheBridge.h"

#include <algorithm>

#include "platform/base/log.h"
#include "platform/lua/shared.h"

namespace client {

// Far beyond any script's numbers: a wrong one must not take the memory of the whole client.
static constexpr int32_t c_mostSlots = 1 << 24;

static bool isSlot(int32_t id) { return id >= 0 && size_t(id) < StringCacheBridge::s_cacheStrArr.size(); }

StringCacheBridge::Text StringCacheBridge::GetString(int32_t id) {
  if (useStringArr) return GetStringFromArr(id);
  const std::string* text = s_cacheStr.find(id);
  return text ? Text(*text) : std::nullopt;
}

StringCacheBridge::Text StringCacheBridge::GetStringFromArr(int32_t id) {
  return isSlot(id) ? s_cacheStrArr[size_t(id)] : std::nullopt;
}

int32_t StringCacheBridge::GetStringId(const std::string& text) {
  const int32_t* id = s_cacheStrToId.find(text);
  return id ? *id : -1;
}

void StringCacheBridge::AddString(int32_t id, Text text) {
  if (useStringArr)
    AddStringToArr(id, std::move(text));
  else
    AddToDictionary(id, text);
}

void StringCacheBridge::AddStringToArr(int32_t id, Text text) {
  if (id < 0 || id >= c_mostSlots) throw OutOfRange("no text can be stored under " + std::to_string(id));
  size_t size = std::max<size_t>(s_cacheStrArr.size(), 1);
  while (size <= size_t(id)) size *= 2;
  s_cacheStrArr.resize(size);
  s_cacheStrArr[size_t(id)] = std::move(text);
}

void StringCacheBridge::AddToDictionary(int32_t id, const Text& text) {
  if (!text) throw NullReference("there is no text to store under " + std::to_string(id));
  const std::string* before = s_cacheStr.find(id);
  if (!before)
    s_cacheStr[id] = *text;
  else if (*before != *text)
    logError("StringCacheBridge  AddString Error1 " + *before + " " + *text);
}

void StringCacheBridge::AddStringToId(int32_t id, Text text) {
  AddToDictionary(id, text);
  s_cacheStrToId[s_cacheStr[id]] = id;
}

void StringCacheBridge::RemoveStringFromArr(int32_t id) {
  if (isSlot(id)) s_cacheStrArr[size_t(id)].reset();
}

void StringCacheBridge::RemoveStringToId(int32_t id) {
  const std::string* text = s_cacheStr.find(id);
  if (!text) return;
  s_cacheStrToId.erase(*text);
  s_cacheStr.erase(id);
}

void describe(LuaClass<StringCacheBridge>& c) {
  using S = StringCacheBridge;
  c.name("StringCacheBridge");
  c.fn("GetString", &S::GetString).fn("GetStringFromArr", &S::GetStringFromArr).fn("GetStringId", &S::GetStringId);
  c.fn("AddString", &S::AddString).fn("AddStringToArr", &S::AddStringToArr).fn("AddStringToId", &S::AddStringToId);
  c.fn("RemoveString", &S::RemoveString).fn("RemoveStringFromArr", &S::RemoveStringFromArr);
  c.fn("RemoveStringToId", &S::RemoveStringToId).fn("TestStr", [](std::string_view) {});
  shareVariable(c, "s_cacheStrArr", &S::s_cacheStrArr);
  shareVariable(c, "s_cacheStr", &S::s_cacheStr);
  shareVariable(c, "s_cacheStrToId", &S::s_cacheStrToId);
  c.var("useStringArr", &S::useStringArr);
}

}  // namespace client
