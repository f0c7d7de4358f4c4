-- Plays tones whose levels the tour's file measures, and sends a voice message through both servers.
local Tour, Events = require 'Core.Tour', require 'Core.Events'
local Sound = require 'Core.Sound'
local displays, effects = luaBridge.manager.DisplayBridgeManager, luaBridge.manager.ElementBridgeManager
local voices = luaBridge.manager.VoiceBridgeManager

local function listen(what)
  Tour.sleep(1)
  print('listen: ' .. what)
  Tour.sleep(0.2)
end

local function groups()
  local ends = 0
  Sound.play('beep', function() ends = ends + 1 end)
  Tour.waitFor(function() return ends > 0 end)  -- the bank is there now
  Sound.music 'drone'
  listen 'full'
  Sound.bridge.SoundSetGroupMute(Sound.MUSIC, true)
  listen 'muted'
  Sound.bridge.SoundSetGroupMute(Sound.MUSIC, false)
  Sound.bridge.ActiveSnapshot 'Talking'
  listen 'beneath a snapshot'
  Sound.bridge.DeactiveSnapshot 'Talking'
  Sound.music(nil)
  listen 'stopped'
  Tour.check(ends == 1, 'an end is told once')
end

local function places()
  local hero = displays.CreateDisplayObject(1, 0, 0, 0, 1, false, true, CallBacks.add(function() end), 0, 0, 1, 0, false, false)
  luaBridge.EngineBridge.EngineBridgeManager.SetVIPObject(hero)
  Tour.waitFor(function() return displays.IsShowing(hero) end)
  for _, side in ipairs {{'left', -60}, {'right', 60}} do
    effects.CreateElementCombine(90, hero, 0, 0, 0, 0, side[2], 0, 0, 0, 0, true, 0, 0, 0, 1, 1, 1, false, 0,
                                 '', '', '', '', false, '', 0, 0, 0, 0, 0, true, 1, 1, 1, 0, '')
    listen(side[1])
    Tour.sleep(1.2)
  end
end

local function voice()
  local entered, message
  local events = {}
  require('Game.Game').enter = function() end     -- he stays outside
  Socket.on(2002, function() entered = true end)  -- the greeting
  Socket.on(2005, function(one) message = one end)
  for _, name in ipairs {'PlayVoiceSuccess', 'StopPlayVoice'} do Events.on(name, function() events[name] = true end) end
  LoginManager.enter()
  Tour.waitFor(function() return entered end)

  voices.InitGmeSdk('7', 1, 10000, '', '')
  Tour.check(voices.StartRecord(0, 1, 0, 0, 0) == 0, 'it records')
  Tour.sleep(2.2)
  voices.StopRecord(true)
  Tour.waitFor(function() return message end)
  Tour.check(message.seconds == 2, 'the message tells its length')
  voices.ClearAllData()  -- as another player, who has to fetch it
  voices.PlayVoice(message.url)
  Tour.waitFor(function() return events.PlayVoiceSuccess end)
  listen 'a voice'
  Tour.waitFor(function() return events.StopPlayVoice end)
end

return function()
  luaBridge.EngineBridge.CommonBridge.UnloadFirstLoading()
  groups()
  places()
  voice()
  Sound.music 'valley'
  for _, name in ipairs {'click', 'step', 'step', 'whoosh', 'hit', 'chime'} do
    Tour.sleep(1)
    Sound.play(name)
  end
  Tour.sleep(2)
  print('all was heard')
end
