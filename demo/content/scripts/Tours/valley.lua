-- The game as it is played. The tour's file is the player; this only names places and checks what comes of it.
local Tour, View = require 'Core.Tour', require 'Core.View'
local Game, Fight, Others = require 'Game.Game', require 'Game.Fight', require 'Game.Others'
local Screen, Settings = require 'Game.Screen', require 'Game.Settings'
local Figures, Hero, Travel = require 'World.Figures', require 'World.Hero', require 'World.Travel'
local displays, saved = luaBridge.manager.DisplayBridgeManager, luaBridge.utils.SettingBridge

local function reached(what, condition)
  Tour.waitFor(condition)
  Tour.sleep(0.3)
  print(what)
end

local function places(view, names)
  for name in names:gmatch '%S+' do Tour.place(name, view[name]:onScreen()) end
end

-- Nobody who happens to stroll by shall catch the tap.
local function placeInWorld(name, x, height, z)
  for _, other in pairs(Others.all) do displays.SetCanPick(other.figure, false) end
  local across, up = luaBridge.manager.UICameraBridgeManager.WorldToScreenPoint2XYZ(x, height, z)
  Tour.place(name, across, up)
end

local function stands() return not Hero.isOnHisWay() end

local function walk()
  Tour.waitFor(function() return Screen.view and Travel.progress >= 1 and displays.IsShowing(Hero.handle) end)
  print 'the loading screen is gone'
  Tour.sleep(1)
  places(Screen.view, 'task bag settings attack say')
  placeInWorld('road', 56, 0, 46)
  print 'this is the valley'
  Tour.waitFor(Hero.isOnHisWay)
  reached('he has followed the tap', stands)
  local x, z = Hero.place()
  Tour.check(math.abs(x - 56) + math.abs(z - 46) < 0.5, 'he is where the tap was')
  reached('he follows the stick', function() return select(2, Hero.place()) > z + 2 end)
  reached('he has stopped', stands)
  Tour.check(Hero.place() > x, 'he has gone to the right, too')
  reached('the server moves somebody', function()
    local farmer, maid = Others.nearest(Figures.Kind.farmer), Others.nearest(Figures.Kind.maid)
    return displays.IsInPathing(farmer.figure) or displays.IsInPathing(maid.figure)
  end)
end

local function hunt()
  Tour.waitFor(function() return Hero.isHeld end)
  Tour.check(not Screen.view.say:GetIsSelected(), 'the back key is the story\'s')
  reached('he has met the gatekeeper', function() return Game.task == 'hunt' and not Hero.isHeld end)
  reached('he runs towards the edge', Hero.isOnHisWay)
  Tour.waitFor(function() return Fight.target end)
  local wolf, gold = Fight.target, Game.hero.gold
  Tour.waitFor(function() return wolf.life < 200 end)
  print 'the wolf is hurt'
  Tour.waitFor(function() return next(Fight.coins) end)
  Tour.check(Game.task == 'done', 'the task is done')
  Tour.sleep(2)
  local _, coin = next(Fight.coins)
  placeInWorld('coin', coin.x, 0.25, coin.z)
  print 'coins lie there'
  Tour.waitFor(function() return Game.hero.gold > gold end)
  reached('he has picked them up', stands)
end

local function dress()
  Tour.waitFor(function() return Game.bag and Game.bag.figure and Game.bag.list:itemAt(1) end)
  Tour.sleep(1)
  places(Game.bag.view, 'body')
  for index, thing in ipairs(Game.bag.things) do
    if thing.kind.slot == 'body' then Tour.place('robe', Game.bag.list:itemAt(index).icon:onScreen()) end
  end
  print 'the bag is open'
  Tour.waitFor(function() return Game.hero.worn.body end)
  Tour.sleep(1.5)
  print 'he wears the robe'
  reached('the bag is closed', function() return not Game.bag end)
end

local function question(what)
  Tour.waitFor(function() return View.question and not View.question._instance.closed end)
  places(View.question, 'yes no')
  reached(what, function() return true end)
  Tour.waitFor(function() return View.question._instance.closed end)
end

local function settle()
  Tour.waitFor(function() return Settings.view end)
  local other = saved.ReadValue 'Language' == 'zh' and 'english' or 'zh'
  places(Settings.view, 'music sounds close')
  Tour.place('language', Settings.view[other]:onScreen())
  reached('the settings are open', function() return true end)
  question 'it asks for a new start'
  reached('the settings are closed', function() return not Settings.view end)
  Tour.check(saved.ReadValue 'Language' == other and saved.ReadValue 'music' == '0.00', 'the settings are kept')
end

local function loseTheServer()
  local before = Fight.player
  Socket.send(1006)
  reached('he is back', function() return Fight.player ~= before end)
  Tour.check(Others.nearest(Figures.Kind.gatekeeper), 'the others are back, too')
end

return function()
  LoginManager.open()
  walk()
  hunt()
  dress()
  settle()
  loseTheServer()
  question 'it asks whether to leave'
end
