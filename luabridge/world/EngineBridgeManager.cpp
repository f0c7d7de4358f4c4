// The scripts' door to the engine facade.
#include "app/Global.h"
#include "engine/EngineBridge.h"
#include "platform/lua/bind.h"
#include "render/RenderSingleton.h"

namespace client {

namespace {

struct EngineBridgeManager {};
using Engine = EngineBridge;

// A map that can't be loaded raises the event "MapLoadFailed" with its number.
void describeMaps(LuaClass<EngineBridgeManager>& c) {
  c.fn("GoToMap", [](int32_t id, float x, float y, float z) { Global::m_Engine->GoToMap(id, {x, y, z}); });
  c.fn("UnloadCurrentScene", [] { Engine::UnloadCurrentScene(); });
  c.fn("GetLoadProgress", &Engine::GetLoadProgress);
  c.fn("HasResourceBySceneId", &Engine::HasResourceBySceneId);
  c.fn("UseLogicCheck", &Engine::UseLogicCheck);
}

void describeCamera(LuaClass<EngineBridgeManager>& c) {
  c.fn("SetVIPObject", &Engine::SetVIPObject);  // whom it follows
  c.fn("SetCameraLookAtDistance", &Engine::SetCameraLookAtDistance);
  c.fn("GetCameraLookAtDistance", &Engine::GetCameraLookAtDistance);
  c.fn("SetCameraLookAtAngle", &Engine::SetCameraLookAtAngle);
  c.fn("GetCameraLookAtAngle", &Engine::GetCameraLookAtAngle);
  c.fn("SetCameraRotateAngle", &Engine::SetCameraRotateAngle);
  c.fn("GetCameraRotateAngle", &Engine::GetCameraRotateAngle);
  c.fn("SetLookAtHeightBias", [](float height) { RenderSingleton::Inst()->SetLookAtHeightBias(height); });
  c.fn("GetLookAtHeightBias", [] { return RenderSingleton::Inst()->GetLookAtHeightBias(); });
}

void describe(LuaClass<EngineBridgeManager>& c) {
  c.name("luaBridge.EngineBridge.EngineBridgeManager");
  describeMaps(c);
  describeCamera(c);
}

}  // namespace

void bindEngineBridge(LuaState& lua) { bindLua<EngineBridgeManager>(lua); }

}  // namespace client
