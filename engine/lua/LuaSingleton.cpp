/*
 * Starts the Lua machine and passes the frame's calls on to the global table LuaEngineBridge.
 * ReBoot_Begin raises m_done and runs InitSingleton, which makes or reuses the machine, binds it
 * once, loads the modules and keeps the frame functions. m_done gates starting, ending and the
 * calls by name; m_bound tells whether the present machine has its bindings. UnInitSingleton
 * undoes all this.
 */
#include "engine/lua/LuaSingleton.h"

#include "core/GF.h"
#include "core/Hooks.h"
#include "core/LDebug.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "engine/lua/LuaArrAccess.h"
#include "engine/lua/LuaFileUtils.h"

namespace client {

LuaSingleton::LuaSingleton()
    : SingletonOf(true, eSingletonInitDeclare::eLuaSingleton, eSingletonDeclare::eLuaSingleton) {
  hooks().luaUpdatePre = bind<&LuaSingleton::LuaCustomUpdatePre>(this);
  hooks().luaUpdate = bind<&LuaSingleton::LuaCustomUpdate>(this);
}

LuaSingleton::~LuaSingleton() {
  // If another instance has taken over, the hooks are its own and stay.
  if (Inst() == this) hooks().luaUpdatePre = hooks().luaUpdate = nullptr;
}

static void logTime(const std::string& what) { LDebug::Log("lua px " + what + " time", GF::RealTimer(), "", 1); }

void LuaSingleton::ReBoot_Begin(std::unique_ptr<LuaState> lua) {
  // Decides what an error does: a failed first start is torn down, while one on top of running
  // scripts leaves m_done and the machine in place.
  const bool wasRunning = m_done;
  if (lua) {
    m_lua = std::move(lua);
    m_bound = false;
  }
  // Raised first, because InitSingleton and call() do nothing without it.
  m_done = true;
  try {
    InitSingleton();
    LuaBeginAddSingleton();
  } catch (const std::exception&) {
    // A module that failed can't be required again; the next start needs a new machine.
    if (!wasRunning) UnInitSingleton();
    throw;
  }
}

void LuaSingleton::InitSingleton() {
  if (!m_done) return;
  LuaFileUtils::beZip = false;
  logTime("open and bind start");
  if (!m_lua) m_lua = std::make_unique<LuaState>();
  m_lua->setLoader(bind<&LuaFileUtils::ReadFile>());
  if (!m_bound) {
    LuaFileUtils::InitSearchPaths();
    LuaArrAccessAPI::Probe(*m_lua);
    hooks().bindBridges(*m_lua);
  }
  // Reached only when the bindings got through; if one throws, the next start on this machine
  // binds again.
  m_bound = true;

  logTime("preload start");
  // The global table is read right after this, so it must exist before the preload modules run.
  m_lua->require("Varnel.LuaEngineBridge");
  m_luaEngineBridge = m_lua->globals().table("LuaEngineBridge");
  m_funcUpdatePre = m_luaEngineBridge.function("UpdatePre");
  m_funcUpdate = m_luaEngineBridge.function("Update");
  m_funcPrepareRender = m_luaEngineBridge.function("PrepareRender");
  m_lua->require("Core.Main.LuaPreloadBegin");
  m_lua->require("Core.Main.LuaPreloadEnd");
  logTime("preload end");
}

void LuaSingleton::UnInitSingleton() {
  if (!m_done) return;
  m_done = m_bound = false;
  // The references into the machine are dropped before the machine itself.
  m_luaEngineBridge = {};
  m_funcUpdatePre = m_funcUpdate = m_funcPrepareRender = {};
  m_lua.reset();
}

void LuaSingleton::DoFile(const std::string& fileName) {
  if (!m_lua) throw NullReference("the scripts are not loaded");
  const std::optional<Bytes> code = LuaFileUtils::ReadFile(fileName);
  if (!code) throw Error("there is no script " + fileName);
  m_lua->run(*code, "@" + fileName);
}

void LuaSingleton::call(const char* function) {
  if (m_done) m_luaEngineBridge.call(function);
}

void LuaSingleton::LuaBeginAddSingleton() {
  logTime("BeginAddSingleton script start");
  call("BeginAddSingleton");
  logTime("BeginAddSingleton script end");
}

void LuaSingleton::LuaEndAddSingleton() {
  logTime("EndAddSingleton script start");
  call("EndAddSingleton");
  logTime("EndAddSingleton script end");
}

void LuaSingleton::LuaCustomEnd() { call("End"); }

void LuaSingleton::LuaCustomUpdatePre(float fRealTime, float fTime, float dTime) {
  if (m_funcUpdatePre) m_funcUpdatePre.call(fRealTime, fTime, dTime);
}

void LuaSingleton::LuaCustomUpdate(float fRealTime, float fTime, float dTime) {
  if (m_funcUpdate) m_funcUpdate.call(fRealTime, fTime, dTime);
}

void LuaSingleton::PrepareRender() {
  if (m_funcPrepareRender) m_funcPrepareRender.call();
}

void LuaSingleton::SingletonUpdate(float fTime, float fDTime) {
  if (m_lua) m_lua->endFrame();
}

}  // namespace client
