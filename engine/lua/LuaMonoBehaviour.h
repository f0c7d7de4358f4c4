// LuaMonoBehaviour: a component whose behaviour is a Lua table. Of the functions Awake, Start, OnEnable, OnDisable,
// Update, LateUpdate, FixedUpdate and OnDestroy it calls those that the table has, without arguments.
#pragma once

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

  void onCreated() override { call(_fAwake); }
  void onStarted() override { call(_fStart); }
  void onEnabled() override { call(_fOnEnable); }
  void onDisabled() override { call(_fOnDisable); }
  void onUpdate() override { call(_fUpdate); }
  void onLate() override { call(_fLateUpdate); }
  void onFixed() override { call(_fFixedUpdate); }
  // Calls OnDestroy and lets go of the table, also for those on objects below that never were active.
  void onDestroyed() override;

  static void describe(ClassOf<LuaMonoBehaviour>& c);

 private:
  static void call(const LuaFunction& function);
  void release();

  LuaTable _luaObj;
  LuaFunction _fAwake, _fStart, _fOnEnable, _fOnDisable, _fUpdate, _fOnDestroy, _fLateUpdate, _fFixedUpdate;
};

}  // namespace client
