// Models and effects that a view holds.
#include "luabridge/Widgets.h"
#include "luabridge/widgets/Bridges.h"
#include "ui/views/UIMaterial.h"

namespace client {

namespace {

struct MotionSinModelBridge {};
void describe(LuaClass<MotionSinModelBridge>& c) {
  c.name("luaBridge.UIBridge.MotionSinModelBridge");
  // The motion is switched through the component's own enabled state, and the bridge keeps no flag
  // of its own that could differ from it.
  Widgets<ModelSinMotion>(c).rw("GetModelMotionEnabled", "SetModelMotionEnabled", &ModelSinMotion::enabled,
                                &ModelSinMotion::setEnabled, Guard::Both);
}

struct MyRenderItemBridge {};
void describe(LuaClass<MyRenderItemBridge>& c) {
  c.name("luaBridge.UIBridge.MyRenderItemBridge");
  Widgets<MyRenderItem>(c).fn("SetAlpha", &MyRenderItem::SetAlpha, Guard::Both);
}

}  // namespace

// Describing a bridge above doesn't register it. A new one needs its own line here too.
void bindModelBridges(LuaState& lua) {
  bindLua<MotionSinModelBridge>(lua);
  bindLua<MyRenderItemBridge>(lua);
}

}  // namespace client
