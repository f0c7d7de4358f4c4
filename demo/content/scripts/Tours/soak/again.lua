-- Players log out at any moment, and in again: what they had begun ends with them, and the next one finds the game as
-- the first did. The tour's file counts what is left.
local Tour, View = require 'Core.Tour', require 'Core.View'
local engine, displays = luaBridge.EngineBridge.EngineBridgeManager, luaBridge.manager.DisplayBridgeManager
local touches, drops = luaBridge.manager.TouchStateBridgeManager, luaBridge.manager.DPItemBridgeManager

local KEPT, LIVES = 20, 60  -- after the first ones what is kept for later is there

local begun = {}  -- what the game has, with the functions that end it
local function note(owner, beginning, ending)
  local begin, finish = owner[beginning], owner[ending]
  owner[beginning] = function(first, ...)
    local handle = begin(first, ...)
    local id = handle or first
    begun[ending .. id] = function() finish(id) end
    return handle
  end
  owner[ending] = function(id, ...)
    begun[ending .. id] = nil
    return finish(id, ...)
  end
end

local life = 0  -- the player's number
local function ofThisLife(call)
  local this = life
  return function(...) return this == life and call(...) end
end

local function noteTimers()
  local after, eachFrame = Timer.after, Timer.eachFrame
  function Timer.after(seconds, call) after(seconds, ofThisLife(call)) end
  function Timer.eachFrame(call) eachFrame(ofThisLife(call)) end
end

-- Their answers may come in the next one's life.
local function noteDownloads()
  local http = luaBridge.EngineBridge.HttpBridge
  local download = http.DownloadStringFile
  function http.DownloadStringFile(url, file, id, ...)
    begun[id] = function() CallBacks.remove(id) end
    return download(url, file, id, ...)
  end
end

local function noteViews()
  local load, open = View.load, View.open
  function View.load(name, loaded)
    local this = life
    load(name, function(findId)
      if this == life then return loaded(findId) end
      if findId then CCore.UI.UIResFacade.DestroyObject(findId) end
    end)
  end
  function View.open(name, options, opened)
    open(name, options, function(view)
      if view then begun[view] = function() View.close(view) end end
      if opened then opened(view) end
    end)
  end
end

-- The scripts of the game begin anew, too.
local function logOut()
  life = life + 1
  Socket.close()
  local Story = require 'World.Story'
  if Story.playing then Story.skip() end
  for name in pairs(package.loaded) do
    if name:find '^Game%.' or name:find '^World%.' or name:find '^Bag%.' or name:find '^Login%.' then package.loaded[name] = nil end
  end
  for _, finish in pairs(begun) do finish() end
  begun = {}
  engine.ClearAllElementCombine()
  engine.UnloadCurrentScene()
  require 'Login.Login'
end

-- Until he is there, or for some seconds only.
local function logIn(seconds)
  LoginManager.open()
  if seconds then Tour.sleep(seconds * math.random() ^ 2) end
  LoginManager.enter()
  if seconds then return Tour.sleep(seconds * math.random()) end
  local Screen, Travel = require 'Game.Screen', require 'World.Travel'
  Tour.waitFor(function() return Screen.view and Travel.progress >= 1 end)
end

local function play()
  if not require('Game.Screen').view then return end
  local Game, Fight, Others = require 'Game.Game', require 'Game.Fight', require 'Game.Others'
  local Figures, Hero, Story = require 'World.Figures', require 'World.Hero', require 'World.Story'
  local things = {
    function() Hero.go(50 + 12 * math.random(), 36 + 12 * math.random()) end,
    function() Fight.attack((Others.nearest(Figures.Kind.wolf))) end,
    function() require('Game.Settings').open() end,
    function() Story.play(Story.gate) end,
    function() View.alert('The valley', 'has news') end,
    function() engine.SetGameQuality(math.random(0, 2)) end,
    function() require('Bag.Bag').open(Game.hero, function() end) end,
  }
  for _ = 1, math.random(0, 4) do
    things[math.random(#things)]()
    Tour.sleep(math.random() ^ 2)
  end
end

local function rest()
  engine.SetGameQuality(require('Core.Display').suitable())
  print 'all have left'
  Tour.sleep(3)  -- the tour's file ends the idle figures, which keep the animations that they have played
  logIn()
  displays.SetPos(require('World.Hero').handle, 54, 42.5)
  Tour.sleep(40)  -- views and idle draws are kept for half a minute
  collectgarbage()
  print(('player %d is there'):format(life))
  Tour.sleep(5)
  logOut()
end

return function()
  math.randomseed(Tour.seed)
  note(displays, 'CreateDisplayObject', 'DeleteDisplayObject')
  note(touches, 'AutoRegTouchState', 'UnRegTouchState')
  note(drops, 'CreateItem', 'Release')
  noteDownloads()
  noteViews()
  noteTimers()
  for _, last in ipairs {0, KEPT, LIVES} do
    while life < last do
      logIn(math.random(3) > 1 and 6 or nil)
      play()
      logOut()
    end
    rest()
  end
end
