-- The second player of the tour "company", in a client of his own. He does what the first one says.
local Tour = require 'Core.Tour'
local Fight, Others, Screen = require 'Game.Fight', require 'Game.Others', require 'Game.Screen'
local Figures, Hero, Travel = require 'World.Figures', require 'World.Hero', require 'World.Travel'

local heard = {}
Socket.on(2002, function(message) heard[message.text] = true end)
local function waitFor(text) Tour.waitFor(function() return heard[text] end) end
local function say(text) Socket.send(1002, function(out) out.WriteBigString(text) end) end

function LoginManager.SendLogin() Socket.send(1001, function(out) out.WriteBigString 'Mei' end) end

return function()
  LoginManager.enter()
  Tour.waitFor(function() return Screen.view and Travel.progress >= 1 end)
  waitFor 'strike'
  local wolf = Others.nearest(Figures.Kind.wolf)
  Fight.attack(wolf)
  Tour.waitFor(function() return wolf.life == 0 end)
  Tour.sleep(1)
  say(('I stand at %.2f %.2f'):format(Hero.place()))
  waitFor 'farewell'
  luaBridge.EngineBridge.CommonBridge.ApplicationQuit()
end
