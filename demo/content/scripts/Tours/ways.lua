-- The hero finds his ways through the valley: round the houses, and into the gorge once its gate and its fog are gone.
local Tour = require 'Core.Tour'
local Figures = require 'World.Figures'
local engine = luaBridge.EngineBridge.EngineBridgeManager
local scene = luaBridge.manager.SceneBridgeManager
local displays = luaBridge.manager.DisplayBridgeManager

local VALLEY, NORTH_GATE, GORGE, BOLT, DOORS = 1, 1, 1, 1, 2
local hero

local function walk(x, z)
  local way = engine.Go(hero, x, 0, z, 12, 0.1)
  Tour.waitFor(function() return #engine.GetMovePath(hero) == 0 end)
  return way
end

local function show(what)
  print(what)
  Tour.sleep(0.2)
end

return function()
  luaBridge.EngineBridge.CommonBridge.HideFirstLoading(0)
  local loaded
  engine.PreLoadElementsResource({BOLT}, false, CallBacks.add(function() loaded = true end))
  engine.PreLoadResource(nil, {Figures.Kind.hero}, {BOLT}, true, nil)
  Tour.check(engine.GetPreLoadProgress() < 1, 'the hero has to be loaded')
  Tour.waitFor(function() return loaded and engine.GetPreLoadProgress() >= 1 end)
  hero = displays.CreateDisplayObject(Figures.Kind.hero, 51, 55, 0, 1, false, true, CallBacks.add(function() end), 0,
                                      CallBacks.add(function() end, true), 1, 0, true, false)
  engine.SetVIPObject(hero)
  engine.SetCameraLookAtDistance(15)
  engine.GoToMap(VALLEY, 51, 0, 55)
  Tour.waitFor(function() return engine.GetLoadProgress(true) >= 1 end)
  engine.UnLockResource({hero}, {Figures.Kind.hero}, {BOLT})
  Tour.check(not pcall(engine.Go, 2000, 1, 0, 1, 1, 1), 'nobody has that handle')

  engine.UseDynamicBlock(NORTH_GATE)
  scene.SetEffectParams(0.62, 0.6, 0.78, 0.8, 0.8, 5, 0.36,  -- a violet mist
                        0.02, -80, 13.6, 13.6, 0.05, -0.02, 0.025, 65, 16, 12, 0.05, 0.02,
                        0.9, 0.88, 0.96, 0.35, 0.05, 90, 16, 12, 0, 0)
  scene.SetAreaState(GORGE, false, false, false)
  local way = walk(59, 66)
  Tour.check(#way > 1 and way[#way].x == 59, 'the way leads round a house')
  Tour.check(not engine.GetLimitedAStarPath(59, 66, 62, 76, 100000), 'the gate is shut')
  Tour.check(not engine.ConnectedWithBlockLevel(60, 66, 60, 74, DOORS) and engine.GetLastArrivalY() == 138,
             'a line ends at the gate')
  Tour.sleep(2)
  show('the gorge is locked')
  engine.ToggleDrawBlock()
  show('this is blocked')
  engine.ToggleDrawBlock()

  engine.ClearDynamicBlock()
  scene.SetAreaState(GORGE, true, true, true)
  Tour.waitFor(function() return engine.GetCameraLookAtDistance() > 19 end)
  show('the fog vanishes')
  Tour.waitFor(function() return engine.GetCameraLookAtDistance() == 15 end)
  show('the gorge is open')
  way = walk(66, 80)
  Tour.check(way[#way].z == 80, 'the hero gets there')
  print('he has arrived')
end
