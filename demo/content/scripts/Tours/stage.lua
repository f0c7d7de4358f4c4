-- The way into the game: a movie, the choice of a role with a photo, and the first steps with the stick.
local Tour = require 'Core.Tour'
local Photo = require 'Core.Photo'
local View = require 'Core.View'
local Roles = require 'Login.Roles'
local Hero = require 'World.Hero'
local Stick = require 'World.Stick'
local Travel = require 'World.Travel'
local movies, stick = luaBridge.manager.MovieBridgeManager, luaBridge.joystick.JoystickBridge

-- Calls a function that ends with a callback, and gives what that is told.
local function await(begin, ...)
  local told
  local arguments = {...}
  arguments[#arguments + 1] = function(...) told = {...} end
  begin(unpack(arguments))
  Tour.waitFor(function() return told end)
  return unpack(told)
end

local function show(what)
  print(what)
  Tour.sleep(0.3)
end

local function beginOf(path)
  local file = assert(io.open(path, 'rb'))
  local begin = file:read(4)
  file:close()
  return begin
end

local function movie()
  local ends = 0
  movies.PlayVideo('dawn', CallBacks.add(function() ends = ends + 1 end, true), true, false)
  luaBridge.EngineBridge.CommonBridge.HideFirstLoading(0)
  print('the movie plays')
  Tour.waitFor(function() return ends > 0 end)
  movies.SkipMovie()
  Tour.sleep(0.3)
  print('the movie has ended ' .. ends .. ' time')
end

local function roles()
  local view = await(View.open, 'roles', {onBack = function() return Roles.back() end})
  await(Photo.prepare)
  view.album:SetActive(true)
  Tour.sleep(0.2)
  for _, name in ipairs {'swordsman', 'healer', 'photo', 'enter', 'close', 'keep', 'share'} do Tour.place(name, view[name]:onScreen()) end
  view.album:SetActive(false)
  Tour.sleep(0.2)
  show 'the stage is empty'
  local role = await(Roles.choose, view)
  Tour.check(beginOf(CCore.Config.BuildConfig.GetWritePath() .. '/PomexShareTemp.png') == '\137PNG', 'a PNG file is shared')
  Tour.sleep(0.3)
  show('the ' .. role.name .. ' sets out')
  View.close(view)
end

local function steps()
  Tour.check(await(Travel.to, Travel.valley, 54, 50), 'the valley loads')
  Hero.appear(54, 50)
  await(Stick.show)
  Tour.sleep(0.5)
  print('he waits for the stick')
  Tour.waitFor(function() return Hero.place() > 57 end)
  local way = stick.GetDirXY()
  print(('the stick points to %.2f %.2f at the rate %.2f'):format(way.x, math.abs(way.y), stick.GetMoveRate()))
  Tour.waitFor(function() return not stick.IsDraging() and not Hero.isOnHisWay() end)
  print('he stands')
end

return function()
  movie()
  roles()
  steps()
end
