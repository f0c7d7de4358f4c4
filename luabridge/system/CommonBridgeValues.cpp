// Scripts and events by name, and what Lua lacks for texts and numbers.
#include <algorithm>
#include <cmath>

#include "core/math/KerrowLong.h"
#include "engine/lua/EventMgr.h"
#include "engine/lua/LuaMonoBehaviour.h"
#include "engine/lua/LuaSingleton.h"
#include "luabridge/Widgets.h"
#include "luabridge/system/CommonBridge.h"
#include "platform/app/wall_clock.h"
#include "platform/base/crypto.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/object/find.h"
#include "platform/object/transform.h"

namespace client {
namespace {

EventMgr& events() {
  if (EventMgr* all = EventMgr::Inst()) return *all;
  throw NullReference("the events are not there yet");
}
void raise(const std::string& name, const Value& value) { events().RaiseEvent(name, value); }

void makeLuaMono(SceneObject* parent, const std::optional<std::string>& objName, const LuaTable& table) {
  if (!objName) throw NullReference("a scene object needs a name");
  SceneObject* const object = SceneObject::make(*objName);
  // Before it hangs on a page that may be hidden: who was never awake hears of no end.
  auto& behaviour = object->add<LuaMonoBehaviour>();
  if (parent) object->transform().setParent(&parent->transform(), Transform::Keep::World);
  behaviour.setLuaObj(table);
}

void CreateLuaMono(const std::string& parentPath, const std::optional<std::string>& objName, const LuaTable& table) {
  makeLuaMono(parentPath.empty() ? nullptr : findActive(parentPath), objName, table);
}

// A view that is gone has no root; asking it for another node is an error.
void CreateLuaMonoByParentId(int32_t findId, int32_t componentId, const std::optional<std::string>& objName,
                             const LuaTable& table) {
  const bool isRoot = componentId == 0 || componentId == -1;
  if (!isRoot && !uiDirectory().exists(findId)) throw NullReference("there is no interface " + toText(findId));
  makeLuaMono(isRoot ? uiDirectory().root(findId) : uiDirectory().node(findId, componentId), objName, table);
}

// 64-bit numbers come in halves.
int64_t whole(uint32_t high, uint32_t low) { return int64_t(KerrowBinary64{low, high}.value()); }

}  // namespace

void CommonBridge::LuaDoFile(const std::string& fileName) {
  LuaSingleton* const host = LuaSingleton::Inst();
  if (!host) throw NullReference("the scripts are not there yet");
  host->DoFile(fileName);
  logInfo("执行LuaDoFile " + fileName);
}

void describeValues(LuaClass<CommonBridge>& c) {
  c.fn("LuaDoFile", &CommonBridge::LuaDoFile);
  c.fn("CreateLuaMono", &CreateLuaMono).fn("CreateLuaMonoByParentId", &CreateLuaMonoByParentId);
  c.fn("LuaCallCSEvent", &raise).fn("LuaCallCSEventString", &raise);
  c.fn("LuaCallCSEventInt", [](const std::string& name, int32_t value) { events().RaiseEventInt(name, value); });

  c.fn("GetMD5", [](std::string_view text) { return md5(ByteView(text)); });
  c.fn("GetUTF8Str", [](std::string_view text) { return validUtf8(text); });
  c.fn("GetRoundDouble", [](double value) { return std::nearbyint(value) + 0.0; });  // 0 for -0, which texts show
  c.fn("ToFillInt", [](int32_t value, uint32_t n) { return padded(value, int(std::min(n, 1000u))); });
  c.fn("TryParseDouble", [](std::string_view text) { return parseAnyNumber(text).has_value(); });
  c.fn("IsNaN", [](double value) { return !std::isfinite(float(value)); });
  c.fn("LongToString", [](uint32_t high, uint32_t low) { return toText(whole(high, low)); });
  c.fn("LongToNum", [](uint32_t high, uint32_t low) { return double(whole(high, low)); });
  c.fn("LongToInt", [](uint32_t, uint32_t low) { return int32_t(low); });
  c.fn("LongToLong", [](uint32_t high, uint32_t low) { return LuaInt64{whole(high, low)}; });
  c.fn("GetTimeStamp", [] { return toText(unixMilliseconds()); });
}

}  // namespace client
