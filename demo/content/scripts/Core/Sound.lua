-- What the player hears. Sounds are the events of content/sounds, by their names.
--
--   Sound.music 'valley'
--   Sound.play('chime', function() print 'it is over' end)
--   Sound.bridge.SoundSetGroupVolume(Sound.MUSIC, 0.5)
local bridge = luaBridge.manager.SoundBridgeManager
local Sound = {bridge = bridge, EFFECTS = 0, MUSIC = 1, STORIES = 8}

bridge.SetSoundGroupVCAPath(Sound.EFFECTS, 'Effects')
bridge.SetSoundGroupVCAPath(Sound.MUSIC, 'Music')
bridge.SetSoundGroupVCAPath(Sound.STORIES, 'Stories')

function Sound.play(name, onEnd)
  return bridge.SoundPlay2D(name, Sound.EFFECTS, 1, 0, false, true, CallBacks.add(function(handle)
    bridge.SoundStop(handle, 0, true)  -- it stays until it is told to go
    if onEnd then onEnd() end
  end), nil)
end

function LuaSoundBridgeMgr.OnButtonClickSound() Sound.play 'click' end
bridge.OnButtonPress()

local playing, handle

-- In place of the one that plays; nil for silence.
function Sound.music(name)
  if name == playing then return end
  if handle then bridge.SoundStop(handle, 1, true) end
  playing, handle = name, name and bridge.SoundPlay2D(name, Sound.MUSIC, 1, 1, true, true, CallBacks.add(function() end), nil)
end

return Sound
