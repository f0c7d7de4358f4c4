// The scripts feed the movement stick with touches and read where it points.
#include "luabridge/input/Bridges.h"
#include "platform/base/geometry.h"
#include "platform/lua/bind.h"
#include "render/RenderSingleton.h"
#include "ui/events/Joystick.h"

namespace client {

namespace {

// The stick's right and up become those of the main world's camera; with a tilted camera that leaves the ground.
Vec3 GetMoveDir() {
  const Vec2 direction = Joystick::GetDirXY();
  if (direction == Vec2()) return {};
  return normalized(transformDirection(RenderSingleton::Inst()->_GetCameraWorldMatByWorldType(0), Vec3(direction, 0)));
}

struct JoystickBridge {};

void describe(LuaClass<JoystickBridge>& c) {
  using J = Joystick;
  c.name("luaBridge.joystick.JoystickBridge");
  c.fn("ClickBegin", &J::ClickBegin).fn("TouchDragProcess", &J::TouchDragProcess).fn("SetPos", &J::SetPos);
  c.fn("ResetIfRelease", &J::ResetIfRelease).fn("GetCurFingerId", &J::GetCurFingerId).fn("IsDraging", &J::IsDragging);
  c.fn("GetDirXY", &J::GetDirXY).fn("GetMoveDir", &GetMoveDir).fn("GetMoveRate", &J::GetMoveRate);
  c.fn("GetThumbX", &J::GetThumbX).fn("GetThumbY", &J::GetThumbY);
}

}  // namespace

void bindJoystickBridge(LuaState& lua) { bindLua<JoystickBridge>(lua); }

}  // namespace client
