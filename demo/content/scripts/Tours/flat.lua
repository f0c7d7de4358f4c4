-- The 2D game: a tap sends the hero round the wall of the isle; he hides behind a tree, turns, and goes to the jetty.
local Tour = require 'Core.Tour'
local Hero = require 'World.Hero'
local Travel = require 'World.Travel'
local engine, common = luaBridge.EngineBridge.EngineBridgeManager, luaBridge.EngineBridge.CommonBridge
local scene, displays = luaBridge.manager.SceneBridgeManager, luaBridge.manager.DisplayBridgeManager

local JETTY_GATE, DOORS, RUN = 0, 2, 7

local function show(what)
  Tour.sleep(0.2)
  print(what)
  Tour.sleep(0.5)
end

local function travel(map)
  local arrived
  Travel.to(map, 12, 9.5, function(good) arrived = good end)
  Tour.waitFor(function() return arrived ~= nil end)
  return arrived
end

local function arrive(x, y, within)
  Tour.waitFor(function() return not Hero.isOnHisWay() end)
  local hisX, hisY = Hero.place()
  Tour.check(math.abs(hisX - x) + math.abs(hisY - y) < (within or 0.1),
             ('the hero is at %g, %g, not %g, %g'):format(x, y, hisX, hisY))
end

local function tellWay()
  local corners = {}
  for i, corner in ipairs(Hero.way) do corners[i] = ('%.1f %.1f'):format(corner.x, corner.y) end
  print('his way: ' .. table.concat(corners, ', '))
end

local function roundTheWall()
  Tour.check(scene.CanArrive(12, 14) and not scene.CanArrive(12, 12), 'the wall is in the way')
  local across, up = luaBridge.manager.UICameraBridgeManager.WorldToScreenPoint2XYZ(13, 14, 0)
  Tour.place('far_side', across, up)
  print('tap the far side')
  Tour.waitFor(Hero.isOnHisWay)
  tellWay()
  Tour.check(#Hero.way > 2, 'his way has corners')
  Tour.waitFor(function() return select(2, Hero.place()) > 11.5 end)
  print('he goes round the wall')
  Tour.waitFor(function()
    local x, y = Hero.place()
    Tour.check(x > 15.5 or math.abs(y - 12.2) > 0.9, 'he keeps off the wall')
    return not Hero.isOnHisWay()
  end)
  arrive(13, 14)
end

local function poses()
  for _, degrees in ipairs {135, 225} do
    displays.SetDirection(Hero.handle, degrees)
    show('he faces ' .. degrees)
  end
  displays.SetDirection(Hero.handle, 90)
  displays.SetAnimationRate(Hero.handle, 0)
  displays.PlayAnim(Hero.handle, RUN, 0, true)
  show('the first frame')
  displays.SetAnimationRate(Hero.handle, 0.1)
  Tour.sleep(1.7)
  displays.SetAnimationRate(Hero.handle, 0)
  show('a later frame')
  displays.SetAnimationRate(Hero.handle, 1)
end

local function toTheJetty()
  Hero.go(14.7, 15.6)
  arrive(14.7, 15.6)
  show('the tree covers him')
  Hero.go(10, 20)
  arrive(10, 20)

  Hero.speed = 8
  Hero.go(12, 1.6)  -- far enough for the roads
  tellWay()
  arrive(12, 1.6, 0.5)
  show('this is the jetty')
  engine.UseDynamicBlock(JETTY_GATE)
  Tour.check(#engine.GetPath(12, 1.6, 12, 6) == 0, 'the gate is shut')
  Tour.check(not engine.ConnectedWithBlockLevel(12, 1.6, 12, 6, DOORS) and engine.GetLastArrivalY() == 3,
             'a line ends at the gate')
  engine.ClearDynamicBlock()
  Tour.check(#engine.GetPath(12, 1.6, 12, 6) == 1, 'the gate is open')
  show('resize the window')
  show('the view stays on the map')
end

return function()
  Tour.check(common.ReflectCall('GlobalConfig', 'GameType') == 0, 'this is the 2D game')
  common.HideFirstLoading(0)
  Tour.check(not travel {id = 98, name = 'The wreck'}, 'a broken map fails')
  print('the script has heard of it')

  Hero.speed = 4
  Hero.appear(12, 9.5)
  Tour.check(travel(Travel.isle), 'the isle has loaded')
  displays.SetDirection(Hero.handle, 180)
  Tour.waitFor(function() return displays.IsShowing(Hero.handle) end)
  Tour.sleep(0.5)
  show('this is the isle')
  roundTheWall()
  poses()
  toTheJetty()
end
