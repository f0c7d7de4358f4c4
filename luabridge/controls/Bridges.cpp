// The bridges through which scripts drive the controls of their views.
#include "luabridge/Bridges.h"

namespace client {

// A line a file.
void bindButtonBridges(LuaState& lua);
void bindChoiceBridges(LuaState& lua);
void bindBarBridges(LuaState& lua);
void bindAtlasBridges(LuaState& lua);
void bindGrowthBridges(LuaState& lua);
void bindNavigationBridges(LuaState& lua);
void bindTreeBridges(LuaState& lua);
void bindScrollingBridges(LuaState& lua);

void bindControlBridges(LuaState& lua) {
  bindButtonBridges(lua);
  bindChoiceBridges(lua);
  bindBarBridges(lua);
  bindAtlasBridges(lua);
  bindGrowthBridges(lua);
  bindNavigationBridges(lua);
  bindTreeBridges(lua);
  bindScrollingBridges(lua);
}

}  // namespace client
