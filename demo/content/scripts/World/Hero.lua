-- The player's figure. The camera follows him; a tap on the ground sends him there, and one on a figure picks it.
--
--   Hero.appear(47, 24)
--   function Hero.onPick(figure) ... end
local Figures = require 'World.Figures'
local engine = luaBridge.EngineBridge.EngineBridgeManager
local scene, displays = luaBridge.manager.SceneBridgeManager, luaBridge.manager.DisplayBridgeManager

local Hero = {
  handle = 0,
  speed = 6,     -- units a second
  way = {},      -- the corners of his latest way
  picked = nil,  -- the figure with the outline
}
local CLICK, ANY_FINGER, TURN_SECONDS, OUTLINE = 3, -1, 0.12, {1, 0.85, 0.3, 1}

function Hero.place()
  local x, _, z = displays.GetPosValueXYZ(Hero.handle, 0, 0, 0)
  return x, z
end

function Hero.isOnHisWay() return displays.IsInPathing(Hero.handle) end

local stepping = false
local function step()
  stepping = Hero.isOnHisWay()
  if not stepping then return end
  require('Core.Sound').play 'step'
  Timer.after(0.3, step)
end

-- As near to that place as he can get.
function Hero.go(x, z)
  Hero.way = engine.Go(Hero.handle, x, 0, z, Hero.speed, TURN_SECONDS)
  Figures.tell(Hero.handle, #Hero.way > 0 and Figures.Event.run or Figures.Event.stand)
  if not stepping then step() end
end

local function pick(figure)
  if Hero.picked then displays.SetCastOutline(Hero.picked, false, OUTLINE, OUTLINE, 3) end
  Hero.picked = figure
  if not figure then return end
  displays.SetCastOutline(figure, true, OUTLINE, OUTLINE, 3)
  if Hero.onPick then Hero.onPick(figure) end
end

-- The program tells what lies under a finger just before it tells of the tap.
local under
function LuaDisplayBridgeManager.InstSaveNullResultData() under = nil end
function LuaDisplayBridgeManager.InstSavePickResultList() end
function LuaDisplayBridgeManager.InstSavePickResultData(type, handle, x, _, z)
  under = type == Figures.PICK_TYPE and {figure = handle} or {x = x, z = z}  -- a thing is used from that place
end

local function tapped(_, _, _, _, _, _, _, _, at)
  pick(under and under.figure)
  if Hero.picked then return end
  if under then return Hero.go(under.x, under.z) end
  local ground = scene.RayMap(at.x, at.y, {0, 0, 0})
  if ground.x == 1 then Hero.go(ground.y, ground.w) end
end

function Hero.appear(x, z)
  Hero.handle = Figures.create(Figures.Kind.hero, x, z, 0, function()
    if not Hero.isOnHisWay() then Figures.tell(Hero.handle, Figures.Event.stand) end
  end)
  displays.SetCanPick(Hero.handle, false)
  engine.SetVIPObject(Hero.handle)
  engine.SetCameraLookAtDistance(15)
  luaBridge.manager.TouchStateBridgeManager.AutoRegTouchState(CallBacks.add(tapped, true), CLICK, 'hero', ANY_FINGER)
end

return Hero
