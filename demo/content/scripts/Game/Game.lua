-- What follows the login: the hero in the valley, his task, his bag, and the way out.
local Bag, Things = require 'Bag.Bag', require 'Bag.Things'
local Fight, Others, Screen = require 'Game.Fight', require 'Game.Others', require 'Game.Screen'
local Settings, Stick = require 'Game.Settings', require 'World.Stick'
local Figures, Hero, Travel = require 'World.Figures', require 'World.Hero', require 'World.Travel'
local Story = require 'World.Story'
local Sound, View = require 'Core.Sound', require 'Core.View'
local tr = require 'Core.Translate'

local Game = {
  hasBegun = false,
  task = nil,  -- 'meet', 'hunt', 'done'
  hero = nil,  -- his name, gold, things and what he wears
  bag = nil,   -- while it is open
}
local GOLD, THINGS, TALKING_DISTANCE = 1, 2, 3.5
local displays = luaBridge.manager.DisplayBridgeManager
local isAsking = false  -- whether to leave

-- His place in the row: players arrive and talk side by side.
local function rank() return (Fight.player - 1) % 3 end

local function tellPlace(x, z)
  if Screen.isCutOff then return end  -- he tells it when he is back
  Socket.send(1004, function(out)
    out.WriteFloat(x)
    out.WriteFloat(z)
  end)
end

local function tellWorn()
  Socket.send(1007, function(out) out.WriteBigString(Things.wornToText(Game.hero.worn)) end)
end

-- The task

local function setTask(task)
  Game.task = task
  Screen.showTask(task)
end

local function meetGatekeeper()
  local gatekeeper, distance = Others.nearest(Figures.Kind.gatekeeper)
  if Game.task ~= 'meet' or not gatekeeper or distance > TALKING_DISTANCE then return end
  if Game.bag ~= nil or Settings.view ~= nil or isAsking then return end
  setTask 'hunt'
  Fight.stop()
  Hero.pick(nil)
  Hero.stop()
  Stick.release()
  Hero.isHeld = true
  Screen.view.say:SetSelected(false)  -- or the back key would only leave the field
  Story.play(Story.gate, function() Hero.isHeld = false end)
end

-- Whoever is greeted on the way stops for it; the server's next word sends him on. Players run on.
local function approach(other)
  if not other then return end
  if Hero.picked ~= other.figure then return Hero.pick(other.figure) end  -- who tells of it here
  Stick.release()
  if other.life > 0 then return Fight.attack(other) end
  if other.kind ~= Figures.Kind.hero then displays.StopMove(other.figure) end
  local x, z = Others.place(other)
  if not displays.IsInPathing(other.figure) then
    Figures.face(other.figure, Hero.place())
    Figures.face(Hero.handle, x, z)
    Figures.tell(other.figure, Figures.Event.wave)
  end
  Hero.go(x + 1 + rank() * 0.8, z - 1.5)
end

local function followTask()
  approach(Others.nearest(Game.task == 'meet' and Figures.Kind.gatekeeper or Figures.Kind.wolf))
end

local function takeLoot(gold)
  Game.hero.gold = Game.hero.gold + gold
  Screen.showHero(Game.hero)
  if Game.bag then Game.bag:showHero() end
  Sound.play 'chime'
end

-- The bag

local dressed
local function showHero()
  dressed = Things.dress(Hero.handle, Game.hero.worn, dressed)
  tellWorn()
  Screen.showHero(Game.hero)
end

local function openBag()
  if Game.bag ~= nil or Hero.isHeld then return end
  Game.bag = false  -- on its way
  Bag.open(Game.hero, function(bag)
    Game.bag = bag
    if not bag then return end
    function bag.onClose()
      Game.bag = nil
      showHero()
    end
  end)
end

-- Coming and going

local function begin(x, z)
  Hero.appear(x, z)
  Hero.onWalk = tellPlace
  function Hero.onPick(figure) approach(Others.of(figure)) end
  function Fight.onKill() return Game.task == 'hunt' and setTask 'done' end
  Fight.begin(takeLoot)
  Screen.open({
    task = followTask, bag = openBag, settings = Settings.open,
    attack = function() approach(Others.nearest(Figures.Kind.wolf)) end,
  }, function()
    showHero()
    setTask 'meet'
    Stick.onDrag = Screen.showStick
    Stick.show()
    Timer.eachFrame(meetGatekeeper)
  end)
end

-- Until he is there. `covered` is called when the login may go.
local function enterValley(x, z, covered)
  Travel.to(Travel.valley, x, z, function(arrived)
    if arrived then return end
    View.alert(tr 'The valley is closed', tr 'Its map can\'t be loaded. We\'ll try again.', nil, function() enterValley(x, z) end)
  end, covered)
end

-- The server has let the player in, for the first time or again. `covered` is called when the login may go.
function Game.enter(me, covered)
  Fight.player = me.playerId % 2 ^ 32
  Screen.showCutOff(false)
  if Game.hasBegun then
    if Hero.handle == 0 then return end  -- he tells it as he appears
    tellPlace(Hero.place())
    return tellWorn()
  end
  Game.hasBegun = true
  local x, z = 54 + rank(), 42.5
  Game.hero = {name = me.name, gold = me.bag[GOLD], things = Things.some(me.bag[THINGS]), worn = {}}
  Game.hero.worn.weapon = Things.one 'jade_sword'
  table.insert(Game.hero.things, 1, Things.one 'helmet')
  table.insert(Game.hero.things, 1, Things.one 'robe')
  enterValley(x, z, function()
    covered()
    luaBridge.EngineBridge.CommonBridge.UnloadFirstLoading()
    begin(x, z)
    tellPlace(x, z)
  end)
end

function Game.isCutOff()
  Screen.showCutOff(true)
  Fight.stop()
end

-- The back key skips a story or closes the latest window. Else it asks, but not who meant what has just gone, nor on the
-- way to the valley.
function LuaGlobal.ShowExit()
  if Story.playing then return Story.skip() end
  if View.back() or isAsking or View.hasJustClosed() or (Game.hasBegun and Travel.progress < 1) then return end
  isAsking = true
  View.ask('leave', function(yes)
    isAsking = false
    if yes then luaBridge.EngineBridge.CommonBridge.ApplicationQuit() end
  end)
end

return Game
