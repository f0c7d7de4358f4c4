-- A finger that drags on the world steers the hero, and so do the arrow keys while no window is open. He slides along
-- what is in his way.
--
--   Stick.show(function() ... it is ready ... end)
local Hero, View = require 'World.Hero', require 'Core.View'
local stick, ui = luaBridge.joystick.JoystickBridge, luaBridge.UIBridge.UICameraBridge
local engine = luaBridge.EngineBridge.EngineBridgeManager

local Stick = {onDrag = nil}  -- told true when a finger takes it, and false when that lets go
local BEGAN, ENDED, MOVED, STRIDE, SECONDS_OF_A_STRIDE = 1, 2, 4, 1.2, 0.1
local isSteering, nextStride, ignoresKeys = false, 0, false

-- Whoever steers must let go of stick and keys before he steers again.
function Stick.release()
  stick.ResetIfRelease(stick.GetCurFingerId())
  isSteering, ignoresKeys = false, true
end

-- Right and up on the screen are +x and +z, as the demo's camera is never turned.
local function direction()
  if stick.IsDraging() then return stick.GetThumbX(), stick.GetThumbY() end
  local right, up = ui.GetAxis 'Horizontal', ui.GetAxis 'Vertical'
  ignoresKeys = ignoresKeys and (right ~= 0 or up ~= 0)
  if ignoresKeys or Hero.isHeld or View.isWindowOpen() or ui.inputHasFocus() then return 0, 0 end
  return right, up
end

local function steer()
  local right, up = direction()
  local wasSteering = isSteering
  isSteering = right ~= 0 or up ~= 0
  if not isSteering then return wasSteering and Hero.stop() end
  if not wasSteering then Hero.pick(nil) end
  if wasSteering and engine.GetTime() < nextStride then return end
  nextStride = engine.GetTime() + SECONDS_OF_A_STRIDE
  local x, z = Hero.place()
  for _, aside in ipairs {0, 30, -30, 60, -60} do
    local angle = math.atan2(up, right) + math.rad(aside)
    if Hero.goStraight(x + STRIDE * math.cos(angle), z + STRIDE * math.sin(angle)) then return end
  end
  Hero.stop()
end

local function listen()
  Stick.release()  -- a new one is finger 0's
  Hero.onTouch(BEGAN, function(finger, at)
    local isTaken = stick.GetCurFingerId() >= 0  -- also by a thumb that only rests
    return isTaken or stick.ClickBegin(at.x, at.y, 0, finger)
  end)
  Hero.onTouch(MOVED, function(finger, at) stick.TouchDragProcess(at.x, at.y, 0, finger) end)
  Hero.onTouch(ENDED, function(finger) stick.ResetIfRelease(finger) end)
  local isDragging = false
  Timer.eachFrame(function()
    steer()
    if isDragging == stick.IsDraging() then return end
    isDragging = not isDragging
    if Stick.onDrag then Stick.onDrag(isDragging) end
  end)
end

-- After the hero has appeared.
function Stick.show(shown)
  local function begin()
    if stick.GetCurFingerId() < 0 then return Timer.after(0, begin) end  -- it has yet to start
    listen()
    if shown then shown() end
  end
  View.open('stick', {layer = 'DefaultUI'}, function(view) return view and begin() end)
end

return Stick
