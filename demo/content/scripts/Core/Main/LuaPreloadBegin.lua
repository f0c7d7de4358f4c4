-- Runs first. Everything that all scripts use, and the tables that the program calls.
local log = luaBridge and CCore.Log.CLogLib.CLog.Info or print

-- What scripts print stands in the program's log.
function print(...)
  local all = {...}
  for i = 1, select('#', ...) do all[i] = tostring(all[i]) end
  log(table.concat(all, ' '))
end

require 'Core.Tables'
require 'Core.CallBacks'
require 'Core.Timer'
require 'Net.Socket'
