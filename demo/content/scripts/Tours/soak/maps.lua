-- To and fro between the maps, often before one has loaded and mostly in the middle of a fight, with windows open.
-- The first ten changes show everything once. After thirty what is kept for later is there, and the tour's file first counts.
local Tour, View = require 'Core.Tour', require 'Core.View'
local Bag, Things = require 'Bag.Bag', require 'Bag.Things'
local Screen, Settings = require 'Game.Screen', require 'Game.Settings'
local Effects, Figures, Hero = require 'World.Effects', require 'World.Figures', require 'World.Hero'
local Numbers, Sound, Travel = require 'World.Numbers', require 'Core.Sound', require 'World.Travel'
local Story = require 'World.Story'
local engine, displays = luaBridge.EngineBridge.EngineBridgeManager, luaBridge.manager.DisplayBridgeManager
local drops = luaBridge.manager.DPItemBridgeManager
local Kind = Figures.Kind

local FIRST, COUNTED, CHANGES, LOOT, DRILLS, TYPES = 10, 30, 200, 901, 100, 44
local LACKING = {[30] = true, [36] = true}  -- these types need displays that Effects.play doesn't give
local FOES = {Kind.wolf, Kind.bandit, Kind.farmer, Kind.maid, Kind.gatekeeper}
local PLACES = {{Travel.cave, 24, 23}, {Travel.valley, 67.5, 34}, {Travel.cave, 23, 11}, {Travel.valley, 56, 52.5}}
local owner = {gold = 0, things = Things.some(40), worn = {}}
local change, drill = 0, 0

-- So many seconds at first, and later any part of them.
local function sleepUpTo(seconds) Tour.sleep(change <= FIRST and seconds or seconds * math.random()) end

-- Each of these begins something, and answers the function that ends it.

local function fight()
  local x, z = Hero.place()
  local figures, effects = {Figures.create(LOOT, x + 1, z, 0)}, {}
  for i, kind in ipairs(FOES) do figures[i + 1] = Figures.create(kind, x + 3, z + i - 3, 270) end
  sleepUpTo(0.2)
  for i = 2, #figures do
    local foe = figures[i]
    repeat drill = drill % TYPES + 1 until not LACKING[drill]
    for _, id in ipairs {DRILLS + drill, (drill + i) % Effects.slash + 1} do
      table.insert(effects, Effects.play(id, {from = Hero.handle, to = foe, item = figures[1], lands = {x + 2, 0, z}}))
    end
    Numbers.show(foe, i % 2 == 0 and 'damage' or 'critical', -1234567890)
    drops.CreateItem(i)
    drops.SetPos(i, x + i, 0.1, z)
  end
  Hero.pick(figures[2])
  Hero.go(x - 2, z + 1)
  return function()
    Hero.pick(nil)
    for i, figure in ipairs(figures) do
      Figures.delete(figure)
      if i > 1 then drops.Release(i) end
    end
    for _, effect in ipairs(effects) do Effects.stop(effect) end
  end
end

local dressed
local function bag()
  local opened
  owner.worn = change % 4 == 0 and {body = Things.one 'robe', head = Things.one 'helmet', weapon = Things.one 'jade_sword'} or {}
  dressed = Things.dress(Hero.handle, owner.worn, dressed)
  Bag.open(owner, function(one) opened = one end)
  return function()
    Tour.waitFor(function() return opened end)
    opened:close()
  end
end

local function settings()
  Settings.open()
  return function()
    Tour.waitFor(function() return Settings.view end)
    View.back()
  end
end

local function story()
  Story.play(Story.gate)
  if change <= FIRST then Tour.waitFor(function() return not Story.playing end) end
  return function()
    Story.skip()
    Tour.waitFor(function() return not Story.playing end)
  end
end

-- Every third journey is given up for the next.
local function travel()
  change = change + 1
  local map, x, z = unpack(PLACES[change % #PLACES + 1])
  local arrived
  Hero.stop()
  displays.SetPos(Hero.handle, x, z)
  Sound.music(map == Travel.valley and 'valley' or nil)
  if change % 3 == 1 and change ~= COUNTED and change ~= CHANGES then
    engine.GoToMap(map.id, x, 0, z)
    Tour.sleep(0.5 * math.random() ^ 2)
    return travel()
  end
  Travel.to(map, x, z, function(good) arrived = good end)
  Tour.waitFor(function() return arrived ~= nil end)
  Tour.check(arrived, map.name .. ' has loaded')
end

local function visit()
  for _ = 1, change <= FIRST and TYPES / #FOES or 0 do
    local finish = fight()
    Tour.sleep(1.2)
    finish()
  end
  local ends = {fight(), (change % 2 == 0 and bag or settings)()}
  if change % 12 == 3 then table.insert(ends, story()) end
  sleepUpTo(1.2)
  local isBefore = math.random(3) == 1
  if not isBefore then travel() end
  for _, finish in ipairs(ends) do finish() end
  if isBefore then travel() end
end

-- The same place and dress for both counts.
local function rest()
  Tour.sleep(5)
  dressed = Things.dress(Hero.handle, {}, dressed)
  displays.SetPos(Hero.handle, 24, 23)
  displays.SetDirection(Hero.handle, 0)
  View.hide(Screen.view)
  Tour.sleep(40)  -- views and idle draws are kept for half a minute
  collectgarbage()
  print(('all is quiet after %d changes; the scripts hold %d KB'):format(change, collectgarbage 'count'))
  Tour.sleep(3)
  View.show(Screen.view)
end

return function()
  math.randomseed(Tour.seed)
  luaBridge.EngineBridge.CommonBridge.UnloadFirstLoading()
  Numbers.load(function() end)
  Hero.appear(24, 23)
  Screen.open({}, function() end)
  travel()
  for _ = 1, 40 do Numbers.show(Hero.handle, 'damage', -1234567890) end  -- their batches never shrink
  for _, last in ipairs {COUNTED, CHANGES} do
    while change < last do visit() end
    rest()
  end
end
