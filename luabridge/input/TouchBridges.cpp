// Fingers on the world. TouchBridgeManager's events reach the scripts with the next delivery; a touch state of
// TouchStateBridgeManager calls them at once, after telling them what lies under the finger.
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "luabridge/input/Bridges.h"
#include "luabridge/world/PickResultBridge.h"
#include "platform/lua/bind.h"
#include "ui/events/TouchManager.h"

namespace client {

namespace {

TouchManager& touches() {
  // Tested at each call and not once at binding, because the functions are bound whether or not
  // there is a manager yet.
  if (!TouchManager::Inst()) throw NullReference("there is no touch manager");
  return *TouchManager::Inst();
}

struct TouchBridgeManager {};

void describe(LuaClass<TouchBridgeManager>& c) {
  c.name("luaBridge.manager.TouchBridgeManager");
// Gives each event in the list an Add, a Remove and a Clear function that forward to the
// TouchManager methods of the same names. An event added to the list is bound here without further
// work, provided the manager has all three methods. This expansion makes no use of ids.
#define EVENT(name, ids)                                                \
  c.fn("Add" #name, [](int32_t id) { touches().Add##name(id); });       \
  c.fn("Remove" #name, [](int32_t id) { touches().Remove##name(id); }); \
  c.fn("Clear" #name, [] { touches().Clear##name(); });
  CLIENT_TOUCH_EVENTS(EVENT)
#undef EVENT
  c.fn("GetFingerIDkPathPots", [](int32_t fingerID) {
    // The manager answers null for a finger it doesn't know. Otherwise the lambda returns the path
    // by value, so the script's copy doesn't change as the finger moves on.
    const std::vector<Vec2>* path = touches().GetFingerIDkPathPots(fingerID);
    if (!path) throw OutOfRange("there is no finger " + std::to_string(fingerID));
    return *path;
  });
}

// --- Touch states

std::unordered_map<uint32_t, int32_t> callbackIdDic;  // by handle

int32_t GetCallbackIdByHandleId(uint32_t handle) {
  // find instead of the index operator, which would add an entry for each unknown handle. Callers
  // get 0 when there is none.
  const auto found = callbackIdDic.find(handle);
  return found == callbackIdDic.end() ? 0 : found->second;
}

// The best of what lies there, then all of it that the scripts know.
void reportPick(Vec3 screenPoint) {
  // The pick must come before GetPickResultList below, which takes no point of its own.
  const PickResultBridge::Ptr best = PickResultBridge::GetPickResult(screenPoint);
  // Finding nothing is reported too, so that the scripts don't go on with the result of an earlier
  // touch.
  if (!best) return CsCallLuaMgr::LuaDisplayBridgeManagerInstSaveNullResultData();

  std::vector<int32_t> types, handles, animationIds, indices;
  std::vector<float> xs, ys, zs;
  // The lists run in parallel, entry i of each belonging to the same hit. A null hit is left out
  // of all seven, which keeps them aligned; a new field needs its push here as well.
  for (const PickResultBridge::Ptr& met : PickResultBridge::GetPickResultList()) {
    if (!met) continue;
    types.push_back(met->type);
    handles.push_back(met->handleId);
    xs.push_back(met->pos.x);
    ys.push_back(met->pos.y);
    zs.push_back(met->pos.z);
    animationIds.push_back(met->animationID);
    indices.push_back(met->index);
  }
  CsCallLuaMgr::LuaDisplayBridgeManagerInstSavePickResultData(best->type, best->handleId, best->pos.x, best->pos.y,
                                                              best->pos.z, best->animationID, best->index);
  CsCallLuaMgr::LuaDisplayBridgeManagerInstSavePickResultList(types, handles, xs, ys, zs, animationIds, indices);
}

bool reportTouch(TouchState& state, Vec3 lastPos, Vec3 curPos, float time, float deltaTime) {
  reportPick(curPos);
  // Looked up at each touch, because the state is bound before its handle is known. The id is also
  // sent inside the message, as m_touchEvent.
  const int32_t callbackId = GetCallbackIdByHandleId(state.m_handle);
  CallBackManager::CallOnTouch(callbackId, {.m_handle = state.m_handle,
                                            .m_uData = state.m_uData,
                                            .m_strDebug = state.m_strDebug,
                                            .m_iFingerId = state.m_iFingerId,
                                            .m_iOutCollideFingerID = state.m_iOutCollideFingerID,
                                            .m_tcType = state.m_tcType,
                                            .m_touchEvent = callbackId,
                                            .value1 = lastPos,
                                            .value2 = curPos,
                                            .value3 = time,
                                            .value4 = deltaTime});
  return true;
}

struct TouchStateBridgeManager {};

void describe(LuaClass<TouchStateBridgeManager>& c) {
  c.name("luaBridge.manager.TouchStateBridgeManager");
  c.fn("AutoRegTouchState", [](int32_t callbackId, eInputTouchState tcType, std::string eventName, int32_t fingerId) {
    auto state = std::make_shared<TouchState>(tcType, fingerId);
    // One function serves all the states; the handle in the state it receives tells them apart.
    state->m_touchEvent = bind<&reportTouch>();
    const uint32_t handle = touches().AutoRegTouchState(std::move(eventName), std::move(state));
    // A handle of 0 means the manager took no state. Throwing before the map is written keeps 0
    // from becoming a key.
    if (handle == 0) throw OutOfRange("there are no touches of the kind " + std::to_string(tcType));
    callbackIdDic[handle] = callbackId;
    return handle;
  });
  c.fn("UnRegTouchState", [](uint32_t iHandle) {
    // The state is withdrawn first and its id forgotten after that, so while it can still report,
    // its callback can be found. Erasing a handle that isn't in the map does nothing.
    touches().UnRegTouchState(iHandle);
    callbackIdDic.erase(iHandle);
  });
  c.fn("GetCallbackIdByHandleId", &GetCallbackIdByHandleId);
}

}  // namespace

void bindTouchBridges(LuaState& lua) {
  bindLua<TouchBridgeManager>(lua);
  bindLua<TouchStateBridgeManager>(lua);
}

}  // namespace client
