-- The figures that the game server tells of, each with its name over its head.
--
--   local wolf, distance = Others.nearest(Figures.Kind.wolf)      -- {id, kind, name, life, wears, figure}
local Figures, Hero, Travel = require 'World.Figures', require 'World.Hero', require 'World.Travel'
local Things, View = require 'Bag.Things', require 'Core.View'
local short, tr = require 'Core.Short', require 'Core.Translate'
local engine, displays = luaBridge.EngineBridge.EngineBridgeManager, luaBridge.manager.DisplayBridgeManager
local cameras = luaBridge.manager.UICameraBridgeManager

local Others = {all = {}}  -- by the server's ids
local STROLLING, FULL_LIFE, PLATE_DISTANCE = 1.5, 300, 22
local COLORS = {[Figures.Kind.hero] = {0.6, 0.85, 1, 1}, [Figures.Kind.wolf] = {1, 0.62, 0.5, 1}, other = {1, 0.93, 0.7, 1}}

function Others.place(other)
  local x, _, z = displays.GetPosValueXYZ(other.figure, 0, 0, 0)
  return x, z
end

function Others.distance(other)
  local x, z = Others.place(other)
  local heroX, heroZ = Hero.place()
  return math.sqrt((x - heroX) ^ 2 + (z - heroZ) ^ 2)
end

function Others.nearest(kind)
  local best, least = nil, math.huge
  for _, other in pairs(Others.all) do
    local distance = other.kind == kind and Others.distance(other) or math.huge
    if distance < least then best, least = other, distance end
  end
  return best, least
end

function Others.of(figure)
  for _, other in pairs(Others.all) do
    if other.figure == figure then return other end
  end
end

-- Plates

local plates, spare = nil, {}
local ahead = {x = 0, y = 0, z = 0}  -- how far the camera, which follows the hero after the scripts, will go in this frame

local function lookAhead()
  local x, y, z = displays.GetPosValueXYZ(Hero.handle, 0, 0, 0)
  local before = ahead.hero or {x = x, y = y, z = z}
  ahead = {x = x - before.x, y = y - before.y, z = z - before.z, hero = {x = x, y = y, z = z}}
end

local function hidePlate(other)
  if not other.plate then return end
  other.plate:SetActive(false)
  table.insert(spare, other.plate)
  other.plate = nil
end

local function movePlate(other)
  local x, z = Others.place(other)
  local across, up, depth = cameras.WorldToScreenPoint2XYZ(x - ahead.x, displays.GetHeadNameHeight(other.figure) - ahead.y,
                                                          z - ahead.z)
  if depth < 1 or Hero.isHeld or Others.distance(other) > PLATE_DISTANCE then return hidePlate(other) end
  if not other.plate then
    other.plate, other.shownLife = table.remove(spare) or plates.plate:copy(), nil
    other.plate:SetActive(true)
    other.plate.name.text, other.plate.name.color = other.name, COLORS[other.kind] or COLORS.other
    other.plate.life:SetActive(other.life > 0)
    other.plate.name.localPosition = {0, other.life > 0 and 22 or 8, 0}
  end
  if other.life ~= other.shownLife then other.shownLife, other.plate.life.value = other.life, other.life / FULL_LIFE end
  local uiX, uiY = cameras.ScreenToWorldPointXYZ(math.floor(across), math.floor(up), 0)
  other.plate:SetPosition(uiX, uiY, 0)
end

local function openPlates()
  plates = false
  View.open('plates', {layer = 'Head'}, function(view)
    plates = view
    if not view then return end
    Timer.eachFrame(function()
      lookAhead()
      for _, other in pairs(Others.all) do movePlate(other) end
    end)
  end)
end

-- Coming, walking and going

-- The server knows it no more; its figure stays until the function that is answered is called.
function Others.forget(other)
  Others.all[other.id] = nil
  hidePlate(other)
  if Hero.picked == other.figure then Hero.pick(nil) end
  displays.SetCanPick(other.figure, false)
  return function() Figures.delete(other.figure) end
end

local function dress(other, wears)
  other.dressed = Things.dress(other.figure, Things.wornFromText(wears), other.dressed)
end

local function appear(other)
  other.name = other.kind == Figures.Kind.hero and short(other.name, 30) or tr(other.name)
  other.figure = Figures.create(other.kind, other.x, other.z, 160, function()
    if not displays.IsInPathing(other.figure) then Figures.tell(other.figure, Figures.Event.stand) end
  end)
  Others.all[other.id] = other
  dress(other, other.wears)
end

local function told(news)
  local other = Others.all[news.id]
  if not other then return appear(news) end
  dress(other, news.wears)
  local hasMap = Travel.progress >= 1  -- without it there are no ways
  if not hasMap or not displays.IsShowing(other.figure) then return displays.SetPos(other.figure, news.x, news.z) end
  local isPlayer = other.kind == Figures.Kind.hero
  local way = engine.Go(other.figure, news.x, 0, news.z, isPlayer and Hero.speed or STROLLING, 0.3)
  if #way > 0 then return Figures.setOut(other.figure, isPlayer and Figures.Event.run or Figures.Event.walk) end
  displays.StopMove(other.figure)  -- he is there already, and would follow his old way
  Figures.tell(other.figure, Figures.Event.stand)
end

function Others.replace(figures)
  if plates == nil then openPlates() end
  for _, other in pairs(Others.all) do Others.forget(other)() end
  for _, other in ipairs(figures) do appear(other) end
end

Socket.on(2006, told)
Socket.on(2009, function(news) Others.replace(news.figures) end)
Socket.on(2008, function(news) return Others.all[news.id] and Others.forget(Others.all[news.id])() end)

return Others
