/*
 * Calls the binder of each widget bridge once on the same Lua state, so a bridge whose binder
 * isn't called here stays unknown to scripts.
 */
#include "luabridge/widgets/Bridges.h"

namespace client {

void bindWidgetBridges(LuaState& lua) {
  bindLabelBridge(lua);
  bindChatFaceLabelBridge(lua);
  bindFontAndMaterialBridges(lua);
  bindInputFieldBridge(lua);
  bindEventDelegateBridge(lua);
  bindRectBridges(lua);
  bindSpriteBridges(lua);
  bindUrlLoadTextureBridge(lua);
  bindModelBridges(lua);
  bindComponentBridges(lua);
  bindTweenBridges(lua);
  bindPlayBridges(lua);
  bindScreenCaptureBridge(lua);
}

}  // namespace client
