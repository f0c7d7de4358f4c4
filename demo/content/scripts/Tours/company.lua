-- Two players in one valley. The other one has a client of his own, with the script company/guest.lua.
local Tour = require 'Core.Tour'
local Fight, Others, Screen = require 'Game.Fight', require 'Game.Others', require 'Game.Screen'
local Figures, Hero, Travel = require 'World.Figures', require 'World.Hero', require 'World.Travel'
local displays = luaBridge.manager.DisplayBridgeManager

local standsAt
Socket.on(2002, function(message)
  local x, z = message.text:match 'I stand at (%S+) (%S+)'
  if x then standsAt = {x = tonumber(x), z = tonumber(z)} end
end)
local function say(text) Socket.send(1002, function(out) out.WriteBigString(text) end) end
local function guest() return (Others.nearest(Figures.Kind.hero)) end

-- A line dies without a word, and somebody sets the clock back.
local function loseTheLine()
  local before, send, time = Fight.player, Socket.send, os.time
  function Socket.send(id, write) return id ~= 1003 and send(id, write) end
  function os.time() return time() - 3600 end
  Tour.waitFor(function() return Fight.player ~= before end)
  Socket.send = send
end

return function()
  LoginManager.enter()
  Tour.waitFor(function() return Screen.view and Travel.progress >= 1 and guest() end)
  print 'the guest is there'
  Hero.go(61, 35)  -- to look on
  Tour.waitFor(function() return not Hero.isOnHisWay() end)
  say 'strike'
  Tour.waitFor(function() return standsAt end)
  Tour.sleep(0.5)
  Tour.waitFor(function() return not displays.IsInPathing(guest().figure) end)  -- his own client may be ahead
  local x, z = Others.place(guest())
  Tour.check(math.abs(x - standsAt.x) + math.abs(z - standsAt.z) < 0.5, 'the blow has carried him there, too')
  print 'the guest is seen where he stands'
  say 'farewell'
  Tour.waitFor(function() return not guest() end)
  print 'the guest has left'
  loseTheLine()
  print 'the line is mended'
end
