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
                    CallOnInitedDisplayObject, CallOnEngineSoundPlayEnd, CallOnAEventEnd, CallOnMutilTouchEnd,
                    CallOnMutilTouchOneEnd, CallOnMutilTouchOne, CallOnMutilTouchMove, CallOnMutilTouchStationary,
                    CallOnMoveEnd, ExecuteAction)

DESCRIBE(EventMgr) {
  using M = client::EventMgr;
  c.name("EventMgr").open("Inst", &Inst);
  // Each of these three looks the manager up when it is called, through theInst, so scripts pass
  // only the event's name and never the instance.
  c.fn("HasEvent", +[](const std::string& name) { return theInst<M>().HasEvent(name); });
  c.fn("RemoveAllEventHandler", +[](const std::string& name) { theInst<M>().RemoveAllEventHandler(name); });
  FOR_SCRIPTS(RaiseEvent, RaiseEventBool, RaiseEventInt, RaiseEventString);
}

HELPER_FOR_SCRIPTS(eGlobalEvent, SocketConnect, SocketError, SocketLost, ApplicationFocus, PreventStart,
                   CrossServerConnect, CrossServerConnectError, UITweenStateChanged, ApplicationPause)

HELPER_FOR_SCRIPTS(LuaAdapterException, GenMessage, ThrowIfNeeded)

DESCRIBE(LuaConst) {
  using M = client::LuaConst;
  c.name("LuaConst").open("luaDir", &M::luaDir).open("luaByteCodeOutDir", &M::luaByteCodeOutDir);
  c.open("luaByteCodeDir", &M::luaByteCodeDir).open("luaResDir", &M::luaResDir).open("zbsDir", &M::zbsDir);
  FOR_SCRIPTS(osDir, openLuaSocket, openLuaDebugger);
}

DESCRIBE(LuaFileUtils) {
  // File contents cross to scripts and back as strings of raw bytes. Both functions move them in
  // their scrambled form and nothing here decodes them.
  c.name("LuaFileUtils")
      .fn(
          "AddLuaFile", +[](const std::string& key, std::string_view scrambled) {
            // The view doesn't own its characters, so the bytes are copied before they go into the
            // store under this key.
            client::LuaFileUtils::AddLuaFile(key, ByteView(scrambled).copy());
          });
  c.fn(
      "GetLuaFile", +[](const std::string& key) {
        const Bytes* scrambled = client::LuaFileUtils::GetLuaFile(key);
        // A null pointer means that no file has this key and becomes nullopt. A file that is there
        // but has no bytes still gives an empty string, so callers can tell the two apart.
        return scrambled ? std::optional(std::string(ByteView(*scrambled).text())) : std::nullopt;
      });
  // Each call of this getter makes a new StandIn, so two results are never the same object and
  // nothing can be kept in one for a later read.
  c.open("instance", +[] { return std::make_shared<StandIn>(); });
  FOR_SCRIPTS(ReadFile, searchPaths, beZip);
}

HELPER_FOR_SCRIPTS(LuaJitType, LJ_TNUMX, LJ_TISNUM, LJ_DUALNUM, GC64)

DESCRIBE(LuaLZ4Helper) {
  using M = client::LuaLZ4Helper;
  c.name("LuaLZ4Helper");
  FOR_SCRIPTS(IsUnpackLuaBundle, UnLz4File, UnLz4LuaFile);
  // Scripts give three arguments. The fourth is fixed to false here, so they have no say in it.
  c.fn(
      "LZ4Directory", +[](const std::string& strDirectory, const std::string& lz4File, int32_t level) {
        M::LZ4Directory(strDirectory, lz4File, level, false);
      });
}

void registerEngineHelpers() {
  // Each type described above is named here once. One that gets a description in this file needs
  // its place in this list too.
  registerStandIns<CallBackManager, EventMgr, eGlobalEvent, LuaAdapterException, LuaConst, LuaFileUtils, LuaJitType,
                   LuaLZ4Helper>();
}

}  // namespace client
