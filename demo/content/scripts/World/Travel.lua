-- Goes to a map behind a picture with a bar. The player's figure goes along.
--
--   Travel.to(Travel.valley, 47, 24, function(arrived) ... end)      -- false when the map can't be loaded
--
-- Then he is back where he was, if there was a map around him. A last function is called as soon as the picture covers
-- all.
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

local here  -- the map around him

function Travel.to(map, x, z, done, covered)
  milestone 'OnBeforeFirstEnterScene'
  Travel.progress = 0
  View.open('loading', {layer = 'Alert'}, function(view)
    local back
    local function watch()
      Travel.progress = engine.GetLoadProgress(true)
      if view then view.bar.value = Travel.progress end
      if Travel.progress < 1 and failed ~= map.id then return Timer.after(0, watch) end
      local arrived = failed ~= map.id
      local function close() return view and View.close(view) end
      if not arrived and back then return Travel.to(back[1], back[2], back[3], function() done(false) end, close) end
      here = arrived and map
      close()
      milestone 'OnAfterFirstEnterScene'
      arrivedOnce = true
      done(arrived)
    end
    if view then view.title.text = tr(map.name or '') end
    local function leave()
      if map.flat then engine.SetCameraLookAtAngle(0) end  -- a picture is seen from the front
      if covered then covered() end
      if Hero.handle ~= 0 then  -- the map loads what he sees
        Hero.stop()
        back = here and {here, Hero.place()}
        luaBridge.manager.DisplayBridgeManager.SetPos(Hero.mount or Hero.handle, x, z)
      end
      here, failed = nil, nil
      engine.GoToMap(map.id, x, 0, z)
      watch()
    end
    Timer.after(0, function() Timer.after(0, leave) end)  -- the picture is seen from the next frame on
  end)
end

return Travel
