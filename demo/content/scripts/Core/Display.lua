-- The game begins with the quality that suits the device. At high quality edges are smooth, and the picture has as many
-- pixels as the display; below that it has 720 lines and is enlarged.
local util = CCore.UI.UIUtilBridge
local common, engine = luaBridge.EngineBridge.CommonBridge, luaBridge.EngineBridge.EngineBridgeManager
local HIGH, WIDTH, HEIGHT = 2, 1280, 720

local Display = {}
local width, height = WIDTH, HEIGHT

-- To be called when the display's size has changed.
function Display.fit()
  local w, h = WIDTH, HEIGHT
  if engine.GetGameQuality() == HIGH then
    local x = common.ReflectCall('SafeAreaUtils', 'GetDeviceScreenWidth')
    local y = common.ReflectCall('SafeAreaUtils', 'GetDeviceScreenHeight')
    w, h = math.max(w, x, y), math.max(h, math.min(x, y))  -- the picture is wide in an upright window, too
  end
  if w == width and h == height then return end
  width, height = w, h
  util.SetFitWidthHeight(w, h, 0)
end

LuaGlobal.OnQualityLevelChange = Display.fit

-- The quality that suits the device. Without a graphics chip the processor draws, however good it is.
function Display.suitable()
  local device = common.ReflectCall('GlobalConfig', 'GetSystemInfo'):lower()
  for _, driver in ipairs {'llvmpipe', 'softpipe', 'swrast'} do
    if device:find(driver, 1, true) then return 1 end
  end
  return engine.GetDeviceLevel()
end

engine.SetGameQuality(Display.suitable())
Display.fit()  -- nobody is told of the quality while the scripts are being loaded

return Display
