-- The hero in a window, turned by a finger; then post effects over the village.
local Tour = require 'Core.Tour'
local Figures = require 'World.Figures'
local Portrait = require 'World.Portrait'
local engine = luaBridge.EngineBridge.EngineBridgeManager
local displays, photos = luaBridge.manager.DisplayBridgeManager, luaBridge.manager.PhotoBridgeManager
local effects = luaBridge.manager.ElementBridgeManager

local VALLEY, LANTERN, HAZE, SHOCKWAVE, WORLD = 1, 900, 920, 40, 0
local Post = {bloom = 1, distortion = 3, grey = 5, depthOfField = 7, glow = 11, depthDistortion = 12}

local function make(kind, x, z)
  local display = displays.CreateDisplayObject(kind, x, z, 180, 1, false, true, 0, 0, 0, 1, WORLD, false, false)
  Tour.waitFor(function() return displays.IsShowing(display) end)
  return display
end

local function tell(what)
  Tour.sleep(0.2)
  print('this is ' .. what)
  Tour.sleep(0.2)
end

local function with(effect, what)
  engine.OpenPostEffect(effect, WORLD)
  tell(what)
  engine.ClosePostEffect(effect, WORLD)
end

local function portrait()
  local view, figure, closed
  Portrait.open('Lin of the valley', Figures.Kind.hero, function(...) view, figure = ... end, function() closed = true end)
  Tour.waitFor(function() return figure end)
  displays.ChangeEquipment(figure, 'suit_guard', Figures.Part.all, false)
  displays.AttachByInfo(figure, Figures.Bone.rightHand, 'sword', false, 1, true, 0, 0, 0, false)
  Tour.sleep(2)
  Tour.place('close', view.ok:onScreen())
  tell 'his front'
  Tour.waitFor(function() return Portrait.direction >= 175 end)
  photos.UseBackground(Portrait.stage, 1)
  Tour.sleep(1)
  tell 'his back'
  Tour.waitFor(function() return closed end)
end

return function()
  luaBridge.EngineBridge.CommonBridge.HideFirstLoading(0)
  engine.SetGameQuality(2)
  engine.GoToMap(VALLEY, 57, 0, 50)
  Tour.waitFor(function() return engine.GetLoadProgress(true) >= 1 end)
  local hero = make(Figures.Kind.hero, 57, 50)
  displays.SetHeightOffset(make(LANTERN, 55, 49), 1.2)
  engine.SetVIPObject(hero)
  engine.SetCameraLookAtDistance(15)
  engine.SetCameraLookAtAngle(24)
  Tour.sleep(2)
  portrait()

  tell 'the village'
  with(Post.grey, 'grey')
  with(Post.bloom, 'bloom')
  with(Post.glow, 'glow')
  with(Post.depthOfField, 'depth of field')

  local haze = make(HAZE, 59, 50)
  displays.SetLayer(haze, 18)
  with(Post.distortion, 'distortion')
  displays.SetLayer(haze, 19)
  with(Post.depthDistortion, 'depth distortion')
  displays.DeleteDisplayObject(haze)

  local wave = effects.CreateElementCombine(SHOCKWAVE, hero, hero, 0, 0, 0, 0, 0, 0, 0, 0, true, 0, 0, 0, 1, 1, 1, false,
                                            WORLD, '', '', '', '', false, '', 0, 0, 0, 0, 0, true, 1, 1, 1, 0, '')
  Tour.check(wave ~= 0, 'the shockwave plays')
  tell 'a shockwave'
  Tour.sleep(2)

  engine.SetGameQuality(0)
  with(Post.bloom, 'no bloom on a slow phone')
end
