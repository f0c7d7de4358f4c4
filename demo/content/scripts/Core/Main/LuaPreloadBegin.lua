-- Runs first. Everything that all scripts use, and the tables that the program calls.
local log = luaBridge and CCore.Log.CLogLib.CLog.Info or print

-- What scripts print stands in the program's log.
function print(...)
  local all = {...}
  for i = 1, select('#', ...) do all[i] = tostring(all[i]) end
  log(table.concat(all, ' '))
end

-- Calls it. An error is logged with its place and costs nothing else: whoever has more to call goes on.
function attempt(call, ...)
  local done, why = xpcall(call, debug.traceback, ...)
  if not done then luaBridge.EngineBridge.CommonBridge.ReflectCall('LDebug', 'Error', tostring(why), '') end
end

require 'Core.Tables'
require 'Core.CallBacks'
require 'Core.Timer'
require 'Net.Socket'
