// Classes of other folders that scripts call as they are.
#pragma once

#include "app/log/LogCatch.h"
#include "app/telemetry/ClickStreamType.h"
#include "core/config/BuildConfig.h"
#include "core/config/SplitPackageConst.h"
#include "core/config/StartConfig.h"
#include "core/frame/CustomSingleton.h"
#include "core/log/CLog.h"
#include "core/storage/ChatCacheUtil.h"
#include "core/storage/LoginBridge.h"
#include "core/streams/FileUtils.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "engine/lua/LuaArrAccess.h"
#include "platform/lua/bind.h"
#include "tools/qa/TestComponents.h"

namespace client {

// These overloads differ only in the class that LuaClass is given, so the compiler picks the
// description by type. A class without a declaration here can't be described by a file that relies
// on this header.
void describe(LuaClass<BuildConfig>& c);
void describe(LuaClass<CLog>& c);
void describe(LuaClass<ChatCacheUtil>& c);
// Takes in the entry points listed in engine/lua/LuaCalls.inc, so a new entry there reaches
// scripts without a change here.
void describe(LuaClass<CsCallLuaMgr>& c);
void describe(LuaClass<ClickStreamType>& c);
void describe(LuaClass<FileUtils>& c);
void describe(LuaClass<LogCatch>& c);
void describe(LuaClass<CustomSingleton>& c);
void describe(LuaClass<LuaArrAccess>& c);
void describe(LuaClass<LuaArrAccessAPI>& c);
void describe(LuaClass<LoginBridge>& c);
void describe(LuaClass<MonoParams>& c);
void describe(LuaClass<SplitPackageConst>& c);
void describe(LuaClass<StartConfig>& c);

}  // namespace client
