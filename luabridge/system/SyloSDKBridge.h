// SyloSDKBridge: the publisher's SDK for scripts, one function for each operation of SyloSDKInterface.
#pragma once

#include "core/Platform.h"
#include "platform/lua/bind.h"

namespace client {

struct SyloSDKBridge {};
void describe(LuaClass<SyloSDKBridge>& c);

}  // namespace client
