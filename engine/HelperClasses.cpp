// What scripts reach by name of the helpers and managers of this folder that have no description of their own.
#include "core/Classes.h"
#include "core/pools/CommonRecyclePool.h"
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CallBackRecords.h"
#include "engine/lua/EventMgr.h"
#include "engine/lua/LuaArrAccess.h"
#include "engine/lua/LuaFileUtils.h"
#include "engine/lua/LuaLZ4Helper.h"
#include "platform/base/value.h"

namespace client {

MANAGER_FOR_SCRIPTS(CallBackManager, CallEventCallback, CallTabSelectHandler, CallOnDragStartNotification,
                    CallOnDragFinishedNotification, CallOnDragingNotification, CallOnFinished, CallStringDelegate,
                    CallOnInitedDisplayObject, CallOnEngineSoundPlayEnd, CallOnAEventEnd, CallOnElementBeAttacked,
                    CallOnElementConfigTime, CallOnPlayCombineCom, CallOnMutilTouchEnd, CallOnMutilTouchOneEnd,
                    CallOnMutilTouchOne, CallOnMutilTouchMove, CallOnMutilTouchStationary, CallOnTouch,
                    CallOnListLoadComplete, CallOnMoveEnd, ExecuteAction)

MANAGER_FOR_SCRIPTS(EventMgr, RaiseEvent, RaiseEventBool, RaiseEventInt, RaiseEventString)

HELPER_FOR_SCRIPTS(LuaAdapterException, GenMessage, ThrowIfNeeded)

HELPER_FOR_SCRIPTS(LuaConst, luaDir, luaByteCodeOutDir, luaByteCodeDir, luaResDir, zbsDir, openLuaSocket,
                   openLuaDebugger)

DESCRIBE(LuaFileUtils) {
  c.name("LuaFileUtils")
      .fn(
          "AddLuaFile", +[](const std::string& key, std::string_view scrambled) {
            client::LuaFileUtils::AddLuaFile(key, ByteView(scrambled).copy());
          });
  c.open("instance", +[] { return std::make_shared<StandIn>(); });
  FOR_SCRIPTS(ReadFile, searchPaths, beZip);
}

HELPER_FOR_SCRIPTS(LuaJitType, LJ_TNUMX, LJ_TISNUM, LJ_DUALNUM, GC64)

DESCRIBE(LuaLZ4Helper) {
  using M = client::LuaLZ4Helper;
  c.name("LuaLZ4Helper");
  FOR_SCRIPTS(IsUnpackLuaBundle);
  // Scripts name the bundle first, which the file's name tells, too.
  using Text = const std::string&;
  c.fn("UnLz4File", +[](Text, Text zipedFile, Text strDirectory) { return M::UnLz4File(zipedFile, strDirectory); });
  c.fn("UnLz4LuaFile", +[](Text, Text zipedFile, Text luapath) { return M::UnLz4LuaFile(zipedFile, luapath); });
  c.fn(
      "LZ4Directory",
      +[](Text strDirectory, Text lz4File, int32_t level) { M::LZ4Directory(strDirectory, lz4File, level); });
}

void registerEngineHelpers() {
  registerStandIns<CallBackManager, EventMgr, LuaAdapterException, LuaConst, LuaFileUtils, LuaJitType, LuaLZ4Helper>();
}

}  // namespace client
