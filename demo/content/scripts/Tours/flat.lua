local Tour = require 'Core.Tour'
local Travel = require 'World.Travel'
local engine, common = luaBridge.EngineBridge.EngineBridgeManager, luaBridge.EngineBridge.CommonBridge
return function()
  local arrived
  engine.SetCameraLookAtAngle(0)
  Travel.to(Travel.isle, 12, 9.5, function(good) arrived = good end)
  Tour.waitFor(function() return arrived ~= nil end)
  common.HideFirstLoading(0)
  Tour.sleep(1)
  print('this is the isle')
end
