// CommonBridge: services of the app that scripts call and that have no bridge of their own. Main thread.
#pragma once

#include <cstdint>
#include <string>

#include "core/Platform.h"
#include "platform/lua/bind.h"

namespace client {

class CommonBridge {
 public:
  // --- Reports of trouble, to the service that ClickStreamMgr knows

  // Adds an error to the reports of this run and sends them all; the number, 1 to 3, says the how manieth it is.
  static void ReportFirstErrorVeyra(const std::string& content, int32_t errorNum);
  // The same, unless the player is in another program.
  static void ReportErrorInFocus(const std::string& content, int32_t errorNum);
  static inline std::string VeyraGlobalStr;  // the reports
  // Sends what was logged up to the server selection, unless that is on its way already.
  static void UpdateLoadClientCLog();

  // Runs a script file by its name.
  static void LuaDoFile(const std::string& fileName);

  // --- Repairs. The player then starts the program anew.

  static void ClearLuaCache();  // deletes the downloaded scripts
  static void ClearGameRes();   // deletes everything that was downloaded or stored
};

void describe(LuaClass<CommonBridge>& c);

// Groups of its functions, a file each.
void describeStartScreens(LuaClass<CommonBridge>& c);
void describeReflection(LuaClass<CommonBridge>& c);
void describeHttp(LuaClass<CommonBridge>& c);
void describeValues(LuaClass<CommonBridge>& c);
void describeDeviceAndSwitches(LuaClass<CommonBridge>& c);

}  // namespace client
