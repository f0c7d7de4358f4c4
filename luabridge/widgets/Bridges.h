// The bridges through which scripts read and change the widgets of their views.
#pragma once

#include "luabridge/Bridges.h"

namespace client {

void bindWidgetBridges(LuaState& lua);

// A line a file.
void bindLabelBridge(LuaState& lua);
void bindChatFaceLabelBridge(LuaState& lua);
void bindFontAndMaterialBridges(LuaState& lua);
void bindInputFieldBridge(LuaState& lua);
void bindEventDelegateBridge(LuaState& lua);
void bindRectBridges(LuaState& lua);
void bindSpriteBridges(LuaState& lua);
void bindUrlLoadTextureBridge(LuaState& lua);
void bindModelBridges(LuaState& lua);
void bindComponentBridges(LuaState& lua);
void bindTweenBridges(LuaState& lua);
void bindPlayBridges(LuaState& lua);
void bindScreenCaptureBridge(LuaState& lua);

}  // namespace client
