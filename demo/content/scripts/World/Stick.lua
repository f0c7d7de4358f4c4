-- A finger that drags in the left half of the screen steers the hero, as seen from the camera.
--
--   Stick.show()
local View = require 'Core.View'
local Figures = require 'World.Figures'
local Hero = require 'World.Hero'
local stick, touches = luaBridge.joystick.JoystickBridge, luaBridge.manager.TouchBridgeManager
local scene, displays = luaBridge.manager.SceneBridgeManager, luaBridge.manager.DisplayBridgeManager

local Stick = {}
local AHEAD, EVERY = 3, 0.15  -- he is sent so far, so often
local steering = false

local function steer()
  steering = stick.IsDraging()
  if not steering then
    displays.StopMove(Hero.handle)
    return Figures.tell(Hero.handle, Figures.Event.stand)
  end
  local way, x, z = stick.GetMoveDir(), Hero.place()
  local length = math.sqrt(way.x ^ 2 + way.z ^ 2)
  if length > 0 then Hero.go(x + way.x / length * AHEAD, z + way.z / length * AHEAD) end
  Timer.after(EVERY, steer)
end

local function touched(finger, x, y)
  if x < scene.GetScreenWidth() / 2 and not stick.IsDraging() then stick.ClickBegin(x, y, 0, finger) end
end

local function moved(finger, _, _, x, y)
  stick.TouchDragProcess(x, y, 0, finger)
  if stick.IsDraging() and not steering then steer() end
end

function Stick.show(shown)
  View.open('stick', {layer = 'DefaultUI'}, function(view)
    if not view then return end
    touches.AddMutilTouchHandler(view:callback(touched))
    touches.AddMutilTouchMoveHandler(view:callback(moved))
    touches.AddMutilTouchOneEndHandler(view:callback(stick.ResetIfRelease))
    if shown then shown(view) end
  end)
end

return Stick
