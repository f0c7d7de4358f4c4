// LuaMonoBehaviour: a component whose behaviour is a Lua table. Of the functions Awake, Start, OnEnable, OnDisable,
// Update, LateUpdate, FixedUpdate and OnDestroy it calls those that the table has, without arguments.
#pragma once

#include <array>

#include "core/Platform.h"
#include "platform/lua/ref.h"
#include "platform/object/component.h"

namespace client {

class LuaMonoBehaviour : public Component {
 public:
  const LuaTable& LuaObj() const { return _luaObj; }
  // Binds the table: looks up its functions, sets its field gameObject to the scene object and calls its Awake. Under
  // an inactive parent Awake runs again when the object becomes active.
  void setLuaObj(const LuaTable& value);

  void onStarted() override { call(Start); }
  void onEnabled() override;
  void onDisabled() override { call(OnDisable); }
  void onUpdate() override { call(Update); }
  void onLate() override { call(LateUpdate); }
  void onFixed() override { call(FixedUpdate); }
  // Calls OnDestroy and lets go of the table, also for those on objects below that never were active.
  void onDestroyed() override;

  static void describe(ClassOf<LuaMonoBehaviour>& c);

 private:
  enum Phase { Awake, Start, OnEnable, OnDisable, Update, OnDestroy, LateUpdate, FixedUpdate, PhaseCount };
  void call(Phase phase);
  void release();

  LuaTable _luaObj;
  bool m_isHidden = false;                          // since it was bound
  std::array<LuaFunction, PhaseCount> m_functions;  // the table's own; empty where it has none
};

}  // namespace client
