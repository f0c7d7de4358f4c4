// HttpBridge: files that scripts fetch into a local path. What became of it reaches them as a string under their
// callback id: "ok", "exist" for a file that was there already, "networkerror", "unknow", or the file's text ("ERROR"
// when it can't be had). Main thread.
#pragma once

#include "core/Platform.h"
#include "platform/lua/bind.h"

namespace client {

struct HttpBridge {};
void describe(LuaClass<HttpBridge>& c);

}  // namespace client
