-- The player's figure. The camera follows him; a tap on the ground sends him there, and one on a figure picks it.
-- Taps on the interface are none of his.
--
--   Hero.appear(47, 24)
--   function Hero.onPick(figure) ... end
--   function Hero.onWalk(x, z) ... end        -- he sets out for there, or stops there
local View = require 'Core.View'
local Figures = require 'World.Figures'
local engine = luaBridge.EngineBridge.EngineBridgeManager
local scene, displays = luaBridge.manager.SceneBridgeManager, luaBridge.manager.DisplayBridgeManager

local Hero = {
  handle = 0,
  mount = nil,   -- the figure that he rides: his ways are for it
  speed = 6,     -- units a second
  way = {},      -- the corners of his latest way
  picked = nil,  -- the figure with the outline
  isHeld = false,  -- a story has him: touches don't reach him
}
local BEGAN, CLICK, ANY_FINGER, TURN_SECONDS, OUTLINE = 1, 3, -1, 0.12, {1, 0.85, 0.3, 1}
local STAND, RUN = 1, 7  -- rows of tables/animation.csv
local MAP_AND_DOORS = 3

-- In the 2D game he is a sprite without an event tree, and the ground is x and y.
local flat = luaBridge.EngineBridge.CommonBridge.ReflectCall('GlobalConfig', 'Is2DGame')
local function onGround(x, y, z) return x, flat and y or z end

local function walker() return Hero.mount or Hero.handle end

local function setRunning(running)
  if flat then return displays.PlayAnim(Hero.handle, running and RUN or STAND, 0, false) end
  if running then return Figures.setOut(walker(), Figures.Event.run) end
  Figures.tell(walker(), Figures.Event.stand)
end

function Hero.place() return onGround(displays.GetPosValueXYZ(walker(), 0, 0, 0)) end

function Hero.isOnHisWay() return displays.IsInPathing(walker()) end

-- What he and his mount call at the end of a way.
function Hero.arrive()
  if not Hero.isOnHisWay() then setRunning(false) end
end

local stepping = false
local function step()
  stepping = Hero.isOnHisWay()
  if not stepping then return end
  require('Core.Sound').play 'step'
  Timer.after(0.3, step)
end

local function setOut(way)
  Hero.way = way
  setRunning(#way > 0)
  if not stepping then step() end
  if Hero.onWalk and way[1] then Hero.onWalk(onGround(way[#way].x, way[#way].y, way[#way].z)) end
end

-- To that place, or to the nearest one on the line towards him that he can reach. When there is none that is worth a
-- step, he goes on with what he does.
function Hero.go(x, z)
  local fromX, fromZ = Hero.place()
  x, z = math.max(0, math.min(x, scene.GetMapSizeW())), math.max(0, math.min(z, scene.GetMapSizeH()))
  local distance = math.max(1, math.sqrt((fromX - x) ^ 2 + (fromZ - z) ^ 2))
  for short = 0, distance - 1, 0.5 do
    local goalX, goalZ = x + (fromX - x) * short / distance, z + (fromZ - z) * short / distance
    if scene.CanArrive(goalX, goalZ) then
      local way = engine.Go(walker(), goalX, flat and goalZ or 0, flat and 0 or goalZ, Hero.speed, TURN_SECONDS)
      if #way > 0 then return setOut(way) end
    end
  end
end

-- In a straight line; false when something is in the way.
function Hero.goStraight(x, z)
  local fromX, fromZ = Hero.place()
  if not scene.CanArrive(x, z) then return false end
  if not engine.ConnectedWithBlockLevel(fromX, fromZ, x, z, MAP_AND_DOORS) then return false end
  local way = {{x = x, y = flat and z or 0, z = flat and 0 or z}}
  engine.GotoPath(walker(), way, Hero.speed, TURN_SECONDS)
  setOut(way)
  return true
end

function Hero.stop()
  if not Hero.isOnHisWay() then return end
  displays.StopMove(walker())
  setRunning(false)
  if Hero.onWalk then Hero.onWalk(Hero.place()) end
end

function Hero.pick(figure)
  if Hero.picked then displays.SetCastOutline(Hero.picked, false, OUTLINE, OUTLINE, 3) end
  Hero.picked = figure
  if not figure then return end
  local inside = flat and {1, 1, 1, 1} or OUTLINE  -- a sprite is painted in the first colour
  displays.SetCastOutline(figure, true, inside, OUTLINE, 3)
  if Hero.onPick then Hero.onPick(figure) end
end

-- The program tells what lies under a finger just before it tells of the tap.
local under
function LuaDisplayBridgeManager.InstSaveNullResultData() under = nil end
function LuaDisplayBridgeManager.InstSavePickResultList() end
function LuaDisplayBridgeManager.InstSavePickResultData(type, handle, x, _, z)
  under = type == Figures.PICK_TYPE and {figure = handle} or {x = x, z = z}  -- a thing is used from that place
end

-- Calls `touched(finger, at)` for the touches of that kind that have begun on the world.
local isOnWorld = {}
function Hero.onTouch(kind, touched)
  local function told(_, _, _, _, _, _, finger, _, at)
    if kind == BEGAN then isOnWorld[finger] = not luaBridge.UIBridge.UICameraBridge._Raycast(at.x, at.y, 0) end
    if isOnWorld[finger] and not Hero.isHeld then touched(finger, at) end
  end
  luaBridge.manager.TouchStateBridgeManager.AutoRegTouchState(CallBacks.add(told, true), kind, 'hero', ANY_FINGER)
end

local function tapped(_, at)
  if View.hasJustClosed() then return end
  Hero.pick(under and under.figure)
  if Hero.picked then return end
  if under then return Hero.go(under.x, under.z) end
  local ground = scene.RayMap(at.x, at.y, {0, 0, 0})
  if ground.x == 1 then Hero.go(onGround(ground.y, ground.z, ground.w)) end
end

function Hero.appear(x, z)
  Hero.handle = Figures.create(flat and Figures.Flat.wanderer or Figures.Kind.hero, x, z, 0, Hero.arrive)
  displays.SetCanPick(Hero.handle, false)
  engine.SetVIPObject(Hero.handle)
  if not flat then
    Figures.showThroughWalls(Hero.handle, true)
    engine.SetCameraLookAtDistance(15)
  end
  Hero.onTouch(BEGAN, function() end)
  Hero.onTouch(CLICK, tapped)
end

return Hero
