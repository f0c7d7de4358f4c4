// LuaSingleton: the Lua machine that runs the game's scripts, started when the scripts have arrived.
//
//   LuaSingleton host;                       // the facade owns and registers it
//   host.ReBoot_Begin();                     // loads the scripts and calls their BeginAddSingleton
//   CsCallLuaMgr::InitLuaTable();            // from here on the program can call them
//   host.ReBoot_End();                       // calls their EndAddSingleton
//
// What the scripts must bring: the modules Varnel.LuaEngineBridge, Core.Main.LuaPreloadBegin and
// Core.Main.LuaPreloadEnd, and the global table LuaEngineBridge with the functions BeginAddSingleton, EndAddSingleton,
// End, and if they like UpdatePre, Update (both with real time, engine time and delta in seconds) and PrepareRender.
//
// Script errors reach the caller as LuaError. Main thread only.
#pragma once

#include <memory>
#include <string>

#include "core/frame/Singleton.h"
#include "platform/lua/ref.h"

namespace platform {
class LuaState;
}

namespace client {

class LuaSingleton : public SingletonOf<LuaSingleton> {
 public:
  LuaSingleton();
  ~LuaSingleton() override;

  // The machine; none before the first start and after the end.
  LuaState* lua() const { return m_lua.get(); }
  bool LuaZaiDone() const { return m_done; }  // it runs

  // Starts the scripts, in this machine if one is given. When they run already, nothing is loaded twice. After an error
  // it can be tried again.
  void ReBoot_Begin(std::unique_ptr<LuaState> lua = nullptr);
  void ReBoot_End() { LuaEndAddSingleton(); }
  // The scripts' own managers are made between these two.
  void LuaBeginAddSingleton();
  void LuaEndAddSingleton();
  // Runs a script file by its name, with or without ".lua".
  void DoFile(const std::string& fileName);

  // The scripts' share of a frame, before and after the managers' update. The frame loop calls them; a script's error
  // is logged and the frame goes on, here and in PrepareRender.
  void LuaCustomUpdatePre(float fRealTime, float fTime, float dTime);
  void LuaCustomUpdate(float fRealTime, float fTime, float dTime);
  // Tells the scripts that the program ends; before the managers end.
  void LuaCustomEnd();

  // Runs in every frame once the scripts are loaded, logic frame or not.
  bool IsAutoUpdate(bool bLogic) override { return m_done; }
  bool IsNeedCleanup() override { return false; }
  void InitSingleton() override;
  void UnInitSingleton() override;
  void SingletonUpdate(float fTime, float fDTime) override;
  void PrepareRender() override;

 private:
  void call(const char* function);

  std::unique_ptr<LuaState> m_lua;
  bool m_done = false, m_bound = false;
  LuaTable m_luaEngineBridge;
  LuaFunction m_funcUpdatePre, m_funcUpdate, m_funcPrepareRender;
};

}  // namespace client
