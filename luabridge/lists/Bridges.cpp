// Scroll views, grids, list controls, and dragging things between them.
#include "luabridge/Bridges.h"

namespace client {

void bindDragDropBridge(LuaState& lua);
void bindListControlBridges(LuaState& lua);
void bindScrollViewBridges(LuaState& lua);

void bindListBridges(LuaState& lua) {
  bindDragDropBridge(lua);
  bindListControlBridges(lua);
  bindScrollViewBridges(lua);
}

}  // namespace client
