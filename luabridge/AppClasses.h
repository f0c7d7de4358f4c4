// The app's own helpers that scripts call as they are.
#pragma once

#include "app/log/CLog.h"
#include "app/storage/ChatCacheUtil.h"
#include "app/storage/LoginBridge.h"
#include "app/util/FileUtils.h"
#include "platform/lua/bind.h"

namespace client {

void describe(LuaClass<CLog>& c);
void describe(LuaClass<ChatCacheUtil>& c);
void describe(LuaClass<FileUtils>& c);
void describe(LuaClass<LoginBridge>& c);

}  // namespace client
