-- The game with 200 more figures around the hero. They have names, and a third of them stroll at any time.
local Tour, Others, Screen = require 'Core.Tour', require 'Game.Others', require 'Game.Screen'
local Figures, Hero, Travel = require 'World.Figures', require 'World.Hero', require 'World.Travel'
local engine, displays = luaBridge.EngineBridge.EngineBridgeManager, luaBridge.manager.DisplayBridgeManager

local COUNT, KINDS, FIRST_ID = 200, 6, 1000

local function nearHero()
  local heroX, heroZ = Hero.place()
  local x, z = heroX + 24 * (math.random() - 0.5), heroZ + 18 * (math.random() - 0.3)
  if luaBridge.manager.SceneBridgeManager.CanArrive(x, z) then return x, z end
  return nearHero()
end

return function()
  math.randomseed(Tour.seed)
  LoginManager.enter()
  Tour.waitFor(function() return Screen.view and Travel.progress >= 1 end)
  engine.Debug_SetMaxShowComplexObjectNum(2 * COUNT)  -- else 80 are shown at most
  require('Game.Game').task = 'hunt'  -- no gatekeeper among them shall begin his story
  local crowd = {}
  for i = 1, COUNT do
    local x, z = nearHero()
    local kind = i % KINDS + 1
    crowd[i] = {id = FIRST_ID + i, kind = kind, name = 'Guest ' .. i, x = x, z = z, life = kind == Figures.Kind.wolf and 300 or 0,
      wears = kind == Figures.Kind.hero and 'robe helmet jade_sword' or ''}
  end
  Others.replace(crowd)
  Timer.eachFrame(function()
    if math.random(3) > 1 then return end
    local figure, x, z = crowd[math.random(COUNT)].figure, nearHero()
    if #engine.Go(figure, x, 0, z, 1.5, 0.3) > 0 then Figures.tell(figure, Figures.Event.walk) end
  end)
  Tour.sleep(15)
  local shown = 0
  for _, one in ipairs(crowd) do shown = shown + (displays.IsShowing(one.figure) and 1 or 0) end
  print(('the crowd is there: %d of %d are shown'):format(shown, COUNT))
end
