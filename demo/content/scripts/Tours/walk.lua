-- Through the valley by taps: up the road, round the well, to the gatekeeper, who opens the gorge. Then into the cave.
local Tour = require 'Core.Tour'
local Figures = require 'World.Figures'
local Hero = require 'World.Hero'
local Travel = require 'World.Travel'
local engine, common = luaBridge.EngineBridge.EngineBridgeManager, luaBridge.EngineBridge.CommonBridge
local scene, displays = luaBridge.manager.SceneBridgeManager, luaBridge.manager.DisplayBridgeManager
local Kind = Figures.Kind

local NORTH_GATE, GORGE, BOLT, DOORS = 1, 1, 1, 2

local function show(what)
  print(what)
  Tour.sleep(0.2)
end

local function place(name, x, height, z)
  local across, up = luaBridge.manager.UICameraBridgeManager.WorldToScreenPoint2XYZ(x, height, z)
  Tour.place(name, across, up)
end

local function objects() return common.ReflectCallInst('ObjectSingleton', 'Inst', nil, 'ObjectNums') end
local came, went  -- props, on his latest way

-- Waits for the end of his way, which must be there and in the middle of the screen.
local function arrive(x, z)
  local last = objects()
  came, went = 0, 0
  Tour.waitFor(function()
    local now = objects()
    came, went, last = came + math.max(now - last, 0), went + math.max(last - now, 0), now
    return not Hero.isOnHisWay()
  end)
  local hisX, hisZ = Hero.place()
  Tour.check(math.abs(hisX - x) + math.abs(hisZ - z) < 0.3, ('the hero is at %g, %g, not %g, %g'):format(x, z, hisX, hisZ))
  Tour.sleep(0.4)
  local middle = scene.RayMap(scene.GetScreenWidth() / 2, scene.GetScreenHeight() / 2, {0, 0, 0})
  Tour.check(middle.x == 1 and math.abs(middle.y - hisX) < 0.1 and math.abs(middle.w - hisZ) < 4, 'the camera has followed')
  Tour.check(displays.GetCurAniEventLeaf(Hero.handle) == Figures.Event.stand, 'he stands again')
end

local function askForTap(name, x, z)
  place(name, x, 0, z)
  print('tap the ' .. name)
  Tour.waitFor(Hero.isOnHisWay)
end

-- Gives a function that waits for the end, and tells whether he got there.
local function travel(map, x, z)
  local arrived
  Travel.to(map, x, z, function(good) arrived = good end)
  return function()
    Tour.waitFor(function() return arrived ~= nil end)
    return arrived
  end
end

local function preload()
  local loaded
  engine.PreLoadElementsResource({BOLT}, false, CallBacks.add(function() loaded = true end))
  engine.PreLoadResource(nil, {Kind.hero}, {BOLT}, true, nil)
  Tour.check(engine.GetPreLoadProgress() < 1, 'the hero has to be loaded')
  Tour.waitFor(function() return loaded and engine.GetPreLoadProgress() >= 1 end)
  Hero.appear(46.5, 25)
  engine.UnLockResource({Hero.handle}, {Kind.hero}, {BOLT})
end

local function enterValley()
  local arrived = travel(Travel.valley, Hero.place())
  local before = 0
  local function loadUntil(share)
    Tour.waitFor(function()
      Tour.check(Travel.progress >= before, 'the bar never goes back')
      before = Travel.progress
      return before >= share
    end)
  end
  loadUntil(0.01)
  common.HideFirstLoading(0)
  loadUntil(0.4)
  Tour.check(Travel.progress < 1, 'the bar is seen on its way')
  print('the valley loads')
  loadUntil(1)
  Tour.check(arrived(), 'the valley has loaded')
  Tour.check(scene.GetMapSizeW() == 96 and scene.CanArrive(Hero.place()), 'one can stand at the start')
  Tour.check(not scene.CanArrive(31, 42) and scene.GetTerrainType(31, 42) == 9, 'the lake is water')
  Tour.check(scene.GetTerrainAreaIndex(66, 80) == GORGE, 'the gorge is an area of its own')
  Tour.check(not pcall(engine.Go, 2000, 1, 0, 1, 1, 1), 'nobody has that handle')
  Tour.sleep(0.6)
  show('this is the road')
end

local function upTheRoad()
  askForTap('road', 50.5, 36.5)
  Tour.waitFor(function() return select(2, Hero.place()) > 26.5 end)
  show('he runs')
  arrive(50.5, 36.5)
  Tour.check(went > 0, 'props that he has passed are gone')
  Figures.tell(Hero.handle, Figures.Event.attack)
  Tour.sleep(0.1)
  Hero.go(56, 52.5)
  Tour.sleep(0.1)
  Tour.check(displays.GetCurAniEventLeaf(Hero.handle) == Figures.Event.run, 'who sets out after a blow runs')
  arrive(56, 52.5)
  show('this is the village')
end

local function roundTheWell()
  Tour.check(scene.IsLineBlock(56, 52.5, 63.5, 53), 'the well is in the way')
  askForTap('far_side', 63.5, 53)
  Tour.check(#Hero.way > 1, 'his way has a corner')
  Tour.waitFor(function() return Hero.place() > 59 end)
  show('he goes round the well')
  arrive(63.5, 53)

  place('well', 59.5, 0.6, 53)
  print('tap the well')
  Tour.waitFor(Hero.isOnHisWay)
  arrive(59.5, 51.4)  -- where it is used
end

local function behindTheHouse()
  Hero.go(51, 63.6)
  arrive(51, 63.6)
  show('he is behind a house')
end

local function openTheGorge(gatekeeper)
  engine.UseDynamicBlock(NORTH_GATE)
  scene.SetEffectParams(0.62, 0.6, 0.78, 0.8, 0.8, 5, 0.36,  -- a violet mist
                        0.02, -80, 13.6, 13.6, 0.05, -0.02, 0.025, 65, 16, 12, 0.05, 0.02,
                        0.9, 0.88, 0.96, 0.35, 0.05, 90, 16, 12, 0, 0)
  scene.SetAreaState(GORGE, false, false, false)
  Hero.go(59, 66)
  arrive(59, 66)
  Tour.check(not engine.GetLimitedAStarPath(59, 66, 62, 76, 100000), 'the gate is shut')
  Tour.check(not engine.ConnectedWithBlockLevel(60, 66, 60, 74, DOORS) and engine.GetLastArrivalY() == 138,
             'a line ends at the gate')
  show('the gorge is locked')
  engine.ToggleDrawBlock()
  show('this is blocked')
  engine.ToggleDrawBlock()

  function Hero.onPick(figure) Figures.tell(figure, Figures.Event.wave) end
  place('gatekeeper', 57.4, 1, 67.4)
  print('tap the gatekeeper')
  Tour.waitFor(function() return Hero.picked end)
  Tour.check(Hero.picked == gatekeeper and not Hero.isOnHisWay(), 'the tap picks him and sends nobody')
  Tour.sleep(0.6)
  show('he is picked')

  engine.ClearDynamicBlock()
  scene.SetAreaState(GORGE, true, true, true)
  local far = engine.GetCameraFar(0)  -- which grows while the camera rises
  Tour.waitFor(function() return engine.GetCameraFar(0) > 1.25 * far end)
  show('the fog vanishes')
  Tour.waitFor(function() return engine.GetCameraFar(0) == far end)
  show('the gorge is open')
  askForTap('gorge', 60, 74)
  Tour.check(not Hero.picked, 'a tap on the ground lets him go')
  arrive(60, 74)
end

local function backToTheLake()
  Hero.speed = 14
  Hero.go(36, 33)
  arrive(36, 33)
  print(('%d props came and %d went'):format(came, went))
  Tour.check(came > 10, 'props come back with the view')
  engine.SetCameraLookAtAngle(9)
  Tour.sleep(1)
  show('this is the lake')
end

local function otherMaps()
  engine.GoToMap(Travel.cave.id, 23, 0, 11)
  Tour.sleep(0.1)
  Tour.check(travel(Travel.valley, 60, 72)(), 'a map can be left in mid-load')
  Tour.check(travel(Travel.cave, 24, 23)(), 'the cave loads')
  engine.SetCameraLookAtAngle(38)
  Tour.sleep(1)
  show('this is the cave')
  Tour.check(not travel({id = 99, name = 'Nowhere'}, 0, 0)(), 'there is no such map')
  Tour.check(scene.CanArrive(Hero.place()) and math.abs(Hero.place() - 24) < 0.1, 'he is back in the cave')
  print('the script has heard of it')
end

return function()
  preload()
  enterValley()
  local villagers = {Figures.create(Kind.gatekeeper, 57.4, 67.4, 150), Figures.create(Kind.farmer, 55.4, 56, 150),
                     Figures.create(Kind.maid, 62.6, 55.6, 205)}
  upTheRoad()
  roundTheWell()
  behindTheHouse()
  openTheGorge(villagers[1])
  backToTheLake()
  for _, one in ipairs(villagers) do displays.DeleteDisplayObject(one) end
  otherMaps()
end
