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

-- `shown` is called when the figure is there.
function Portrait.open(title, kind, shown, closed)
  View.open('portrait', {mask = true}, function(view)
    if not view then return closed and closed() end
    local stage = Portrait.stage
    Portrait.direction = 0
    photos.ActiveStage(stage)
    local there = view:callback(function(figure) return shown and shown(view, figure) end)
    local world = photos.GetStageWorldType(stage)
    local figure = displays.CreateDisplayObject(kind, 0, 0, 0, 1, true, true, there, 0, 0, 1, world, true, false)
    photos.SetDisplayObject(stage, figure, PLACE)
    view.title.text = title
    view.photo:SetMainTextureByPhoto(stage)

    local gesture = turning.RegDrag(view.findId, view.photo.id, 0)
    view.ok:onClick(function()
      turning.UnregDrag(gesture)
      displays.DeleteDisplayObject(figure)
      photos.DeactiveStage(stage, view.findId, view.photo.id)
      View.close(view)
      if closed then closed() end
    end)
  end)
end

return Portrait
