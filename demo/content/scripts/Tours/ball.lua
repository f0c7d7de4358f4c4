-- The ball game: a figure with a skeleton waves and rushes about, and a ball grows. Then it rains.
local Figures = require 'World.Figures'
local Tour = require 'Core.Tour'
local Travel = require 'World.Travel'
local displays = luaBridge.manager.DisplayBridgeManager
local engine, common = luaBridge.EngineBridge.EngineBridgeManager, luaBridge.EngineBridge.CommonBridge

local STAND, RUN, WAVE = 1, 7, 8

-- What only balls can do; see DisplayObjectPelq::describe.
local function tell(ball, what, ...) common.ReflectCallInstObj(displays.GetDisplayObject(ball), what, ...) end

local function create(kind, x, y, size, arrived)
  local ball = Figures.create(kind, x, y, 0, arrived)
  tell(ball, 'SetAbsoluteSize', size, size, size)
  Tour.waitFor(function() return displays.IsShowing(ball) end)
  return ball
end

local function show(what)
  print(what)
  Tour.sleep(1)
end

-- It begins to rain, and there is a bush to hide behind.
local function shelter()
  local THICKET, IN_FRONT = 1, 10
  local function elements(...) return common.ReflectCall('TerrainElementManagerSingleton', ...) end
  local function weather(...) return common.ReflectCallInst('EnvironmentSingleton', 'Inst', nil, ...) end
  local thicket = elements('CreateTerrainElementObject', THICKET, 12.7, 4.4, 0, 0, IN_FRONT)
  weather('ApplyEnvironment', Travel.isle.id)
  Tour.sleep(2.5)
  show 'it rains'
  elements('DeleteTerrainElementObject', thicket)
  weather('ApplyEffects', nil)
  Tour.sleep(2.5)
  show 'the sun is back'
end

return function()
  local arrived
  engine.SetCameraLookAtAngle(0)
  Travel.to(Travel.isle, 12, 8, function(good) arrived = good end)
  Tour.waitFor(function() return arrived ~= nil end)
  common.HideFirstLoading(0)

  local there
  local puff = create(Figures.Flat.puff, 12, 8, 2.4, function() there = true end)
  engine.SetVIPObject(puff)
  local ball = create(Figures.Flat.ball, 16.5, 6.5, 1)
  for _, at in ipairs {{8.5, 6}, {7.6, 5.4}, {9.2, 5}} do create(Figures.Flat.ball, at[1], at[2], 0.6) end
  Tour.sleep(1.5)

  displays.SetAnimationRate(puff, 0)
  displays.PlayAnim(puff, RUN, 0, false)
  show 'its wings are still'
  displays.SetAnimationRate(puff, 1)
  displays.PlayAnim(puff, WAVE, 0, false)
  Tour.sleep(1.3)
  show 'it has waved'

  tell(ball, 'SetAbsoluteSizeTo', 3, 3, 3, 1)
  Tour.sleep(1.3)
  show 'the ball has grown'

  displays.PlayAnim(puff, RUN, 0.2, false)
  tell(puff, 'SetWarpParams', {0, -1}, 3, 0.3)
  tell(puff, 'ChangeWarpState', true)
  Tour.sleep(0.6)
  show 'it takes a run-up'
  engine.GotoPath(puff, {{x = 12, y = 6, z = 0}}, 3, 0)  -- no map finds ways for balls
  Tour.waitFor(function() return there end)
  tell(puff, 'ChangeWarpState', false)
  displays.PlayAnim(puff, STAND, 0.2, false)
  Tour.sleep(1)
  local x, y = displays.GetPosValueXYZ(puff, 0, 0, 0)
  Tour.check(math.abs(x - 12) < 0.5 and math.abs(y - 6) < 0.5, ('it has arrived, and is not at %g, %g'):format(x, y))
  show 'it is round again'
  shelter()
end
