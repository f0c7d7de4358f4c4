-- Shows a figure on a photo stage in a window, where a finger turns it. One at a time.
--
--   Portrait.open('Lin', Figures.Kind.hero, function(view, figure) ... dress the figure ... end, function() ... closed ... end)
local View = require 'Core.View'
local photos, displays = luaBridge.manager.PhotoBridgeManager, luaBridge.manager.DisplayBridgeManager
local turning = luaBridge.manager.RoleRotateBridgeManager

local Portrait = {stage = 0, direction = 0}  -- the row of photostage.csv; degrees away from the camera
local PLACE = 0

function RoleRotateMgr.GetDirection() return Portrait.direction end
function RoleRotateMgr.InstRotate(_, degrees)
  photos.SetDirection(Portrait.stage, PLACE, math.rad(degrees - Portrait.direction))
  Portrait.direction = degrees
end

-- Puts a figure on that stage and the stage into `photo`, a UITexture of the view. `shown` is called when the figure is
-- there. Answers a function that ends it all.
function Portrait.show(view, photo, stage, kind, shown)
  Portrait.stage, Portrait.direction = stage, 0
  photos.ActiveStage(stage)
  local world = photos.GetStageWorldType(stage)
  local figure = displays.CreateDisplayObject(kind, 0, 0, 0, 1, true, true, view:callback(shown), 0, 0, 1, world, true, false)
  photos.SetDisplayObject(stage, figure, PLACE)
  photo:SetMainTextureByPhoto(stage)
  local gesture = turning.RegDrag(view.findId, photo.id, 0)
  photo:RegistOnPress(function(_, isDown) if not isDown then turning.DoEndDragHandler() end end)
  return function()
    turning.UnregDrag(gesture)
    displays.DeleteDisplayObject(figure)
    photos.DeactiveStage(stage, view.findId, photo.id)
  end
end

-- The same in a window of its own.
function Portrait.open(title, kind, shown, closed)
  View.open('portrait', {mask = true}, function(view)
    if not view then return closed and closed() end
    local leave = Portrait.show(view, view.photo, 0, kind, function(figure) return shown and shown(view, figure) end)
    view.title.text = title
    view.ok:onClick(function()
      leave()
      View.close(view)
      if closed then closed() end
    end)
  end)
end

return Portrait
