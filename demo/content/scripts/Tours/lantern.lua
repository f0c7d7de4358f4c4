-- The smallest use of a display: it is made, reports that it is there, and is deleted.
local Tour = require 'Core.Tour'
local displays = luaBridge.manager.DisplayBridgeManager

local LANTERN, WORLD = 900, 0

return function()
  luaBridge.EngineBridge.CommonBridge.UnloadFirstLoading()
  local reported
  local onReady = CallBacks.add(function(handle) reported = handle end)
  -- Without a map the camera stands at 0 and looks along z.
  local lantern = displays.CreateDisplayObject(LANTERN, 0, 4, 0, 1, false, true, onReady, 0, 0, 1, WORLD, false, false)
  Tour.waitFor(function() return displays.IsShowing(lantern) end)
  Tour.waitFor(function() return reported == lantern end)
  print('the lantern is there')
  Tour.sleep(4)

  displays.DeleteDisplayObject(lantern)
  Tour.check(displays.isNullObj(lantern), 'its handle is free')
  print('the lantern is gone')
end
