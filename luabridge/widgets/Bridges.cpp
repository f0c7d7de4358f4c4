#include "luabridge/widgets/Bridges.h"

namespace client {

void bindWidgetBridges(LuaState& lua) {
  bindRectBridges(lua);
  bindSpriteBridges(lua);
  bindUrlLoadTextureBridge(lua);
  bindModelBridges(lua);
}

}  // namespace client
