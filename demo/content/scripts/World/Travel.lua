-- Goes to a map behind a picture with a bar. The player's figure goes along.
--
--   Travel.to(Travel.valley, 47, 24, function(arrived) ... end)      -- false when the map can't be loaded
--
-- A last function is called as soon as the picture covers all.
local Events = require 'Core.Events'
local View = require 'Core.View'
local Hero = require 'World.Hero'
local tr = require 'Core.Translate'
local engine = luaBridge.EngineBridge.EngineBridgeManager

local Travel = {
  valley = {id = 1, name = 'The valley'},
  cave = {id = 2, name = 'The cave'},
  isle = {id = 3, name = 'The isle', flat = true},  -- for 2D games
  progress = 0,  -- what the bar shows, from 0 to 1
}

local failed
Events.on('MapLoadFailed', function(map) failed = map end)

-- Testers time the first journey; see /tools/README.md.
local arrivedOnce
local function milestone(name)
  if not arrivedOnce then luaBridge.EngineBridge.CommonBridge.ReflectCall('RuntimeRecorder', name) end
end

function Travel.to(map, x, z, done, covered)
  milestone 'OnBeforeFirstEnterScene'
  Travel.progress, failed = 0, nil
  View.open('loading', {layer = 'Alert'}, function(view)
    local function watch()
      Travel.progress = engine.GetLoadProgress(true)
      if view then view.bar.value = Travel.progress end
      if Travel.progress < 1 and failed ~= map.id then return Timer.after(0, watch) end
      if view then View.close(view) end
      milestone 'OnAfterFirstEnterScene'
      arrivedOnce = true
      done(failed ~= map.id)
    end
    if view then view.title.text = tr(map.name) end
    if map.flat then engine.SetCameraLookAtAngle(0) end  -- a picture is seen from the front
    if covered then covered() end
    if Hero.handle ~= 0 then  -- the map loads what he sees
      Hero.stop()
      luaBridge.manager.DisplayBridgeManager.SetPos(Hero.mount or Hero.handle, x, z)
    end
    engine.GoToMap(map.id, x, 0, z)
    watch()
  end)
end

return Travel
