// The bridges through which scripts read and change the widgets of their views.
#pragma once

#include "luabridge/Bridges.h"

namespace client {

class UITexture;

void bindWidgetBridges(LuaState& lua);

// It gets another picture now: one from the web that is still on its way no longer covers it.
void forgetWebPicture(const UITexture& widget);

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
