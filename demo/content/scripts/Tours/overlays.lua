-- The developers' overlays over the village. The tour's file presses their buttons.
local Tour = require 'Core.Tour'
local Figures = require 'World.Figures'
local View = require 'Core.View'
local engine = luaBridge.EngineBridge.EngineBridgeManager
local displays = luaBridge.manager.DisplayBridgeManager

local VALLEY, WORLD = 1, 0

local function show(what, seconds)
  Tour.sleep(0.2)
  print('this is ' .. what)
  Tour.sleep(seconds or 0.3)
end

return function()
  luaBridge.EngineBridge.CommonBridge.HideFirstLoading(0)
  engine.GoToMap(VALLEY, 57, 0, 50)
  Tour.waitFor(function() return engine.GetLoadProgress(true) >= 1 end)
  local hero = displays.CreateDisplayObject(Figures.Kind.hero, 57, 50, 180, 1, false, true, 0, 0, 0, 1, WORLD, false, false)
  Tour.waitFor(function() return displays.IsShowing(hero) end)
  engine.SetVIPObject(hero)
  engine.SetCameraLookAtDistance(15)
  engine.SetCameraLookAtAngle(24)
  Tour.sleep(1)
  show 'the village'

  engine.ToggleShowPerformance()
  show('the performance', 1)
  print 'a line for the console'
  show('the console', 1.5)
  engine.DebugPrintDisplayInfo()
  show 'the report of the displays'
  engine.ToggleShowDebugInfo 'Scripts may show\nwhatever they like.'
  show 'a text'
  engine.ToggleShowDebugInfo ''
  show 'the village without the overlay'

  local view
  View.open('alert', {}, function(opened) view = opened end)
  Tour.waitFor(function() return view end)
  engine.ToggleShowOverDrawView()
  show('the overdraw behind a view', 1)
  View.close(view)
  show('the overdraw', 1)
  engine.ToggleShowOverDrawView()
  show 'the village again'
end
