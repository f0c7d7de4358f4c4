/*
 * Passes a component's events on to the functions of a Lua table, which setLuaObj looks up once
 * and release lets go of.
 */
#include "engine/lua/LuaMonoBehaviour.h"

#include "platform/base/log.h"
#include "platform/lua/call.h"
#include "platform/object/scene_object.h"

namespace client {

// In the order of Phase, whose values index both this list and m_functions.
static constexpr const char* c_names[] = {"Awake",  "Start",     "OnEnable",   "OnDisable",
                                          "Update", "OnDestroy", "LateUpdate", "FixedUpdate"};

void LuaMonoBehaviour::setLuaObj(const LuaTable& value) {
  if (_luaObj) logError("重复设置 table");
  std::array<LuaFunction, PhaseCount> functions;
  for (int i = 0; i < PhaseCount; ++i) functions[size_t(i)] = value.function(c_names[i]);
  _luaObj = value;
  m_functions = std::move(functions);
  _luaObj.set("gameObject", &object());
  m_isHidden = !object().activeInHierarchy();
  call(Awake);
}

void LuaMonoBehaviour::onEnabled() {
  if (std::exchange(m_isHidden, false)) call(Awake);
  call(OnEnable);
}

void LuaMonoBehaviour::call(Phase phase) {
  const LuaFunction function = m_functions[phase];  // it may end this component
  if (function) function.call();
}

void LuaMonoBehaviour::onDestroyed() {
  release();
  for (LuaMonoBehaviour* each : object().getAllInChildren<LuaMonoBehaviour>(true)) each->release();
}

// Takes OnDestroy out before calling it, so it runs once even when a parent's onDestroyed has
// released this component before its own comes. An error is logged and doesn't keep the table from
// being let go.
void LuaMonoBehaviour::release() {
  const LuaFunction last = std::exchange(m_functions[OnDestroy], {});
  if (last) try {
      last.call();
    } catch (const std::exception& e) {
      logException("OnDestroy", e);
    }
  m_functions = {};
  _luaObj = {};
}

void LuaMonoBehaviour::describe(ClassOf<LuaMonoBehaviour>& c) { c.name("LuaMonoBehaviour").base<Component>(); }

}  // namespace client
