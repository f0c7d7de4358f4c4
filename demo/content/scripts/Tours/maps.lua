-- Carries a lantern through the valley and the cave, and asks for a map that isn't there.
local Tour = require 'Core.Tour'
local engine = luaBridge.EngineBridge.EngineBridgeManager
local scene = luaBridge.manager.SceneBridgeManager
local displays = luaBridge.manager.DisplayBridgeManager

local VALLEY, CAVE, LANTERN, WORLD = 1, 2, 900, 0
local lantern

local function enter(map, x, z)
  displays.SetPos(lantern, x, z)
  engine.GoToMap(map, x, 0, z)
  Tour.waitFor(function() return engine.GetLoadProgress(true) >= 1 end)
end

-- What comes into view after the load is made one thing a frame.
local function show(name, x, z, pitch)
  displays.SetPos(lantern, x, z)
  engine.SetCameraLookAtAngle(pitch)
  Tour.sleep(4)
  print('this is the ' .. name)
  Tour.sleep(0.2)
end

return function()
  luaBridge.EngineBridge.CommonBridge.HideFirstLoading(0)
  lantern = displays.CreateDisplayObject(LANTERN, 0, 0, 0, 1, false, true, 0, 0, 0, 1, WORLD, false, false)
  engine.SetVIPObject(lantern)
  engine.SetCameraLookAtDistance(15)

  enter(VALLEY, 47, 24)
  Tour.check(scene.GetMapSizeW() == 96 and scene.CanArrive(47, 24), 'one can stand at the start')
  Tour.check(not scene.CanArrive(31, 42) and scene.GetTerrainType(31, 42) == 9, 'the lake is water')
  Tour.check(not scene.CanArrive(51, 60), 'houses are in the way')
  Tour.check(scene.GetTerrainAreaIndex(66, 80) == 1, 'the gorge is an area of its own')
  show('road', 47, 24, 24)
  local middle = scene.RayMap(scene.GetScreenWidth() / 2, scene.GetScreenHeight() / 2, {0, 0, 0})
  Tour.check(middle.x == 1 and math.abs(middle.y - 47) < 0.1, 'the middle of the screen is where the lantern is')
  show('village', 57, 50, 24)
  show('lake', 36, 33, 9)

  -- Left in mid-load.
  engine.GoToMap(CAVE, 23, 0, 11)
  Tour.sleep(0.1)
  enter(VALLEY, 60, 72)
  show('gorge', 61, 74, 24)
  enter(CAVE, 24, 23)
  show('cave', 24, 23, 38)

  local failed
  function LuaEventMgr.InstRaiseEventInt(event, map)
    if event == 'MapLoadFailed' then failed = map end
  end
  engine.GoToMap(99, 0, 0, 0)
  Tour.waitFor(function() return failed == 99 end)
  print('the script has heard of it')
end
