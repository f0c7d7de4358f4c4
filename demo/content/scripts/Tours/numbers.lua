-- A fight on a slow device: blobs for shadows, numbers over the figures, and more coins than one draw holds.
local Tour = require 'Core.Tour'
local Figures = require 'World.Figures'
local Numbers = require 'World.Numbers'
local common, engine = luaBridge.EngineBridge.CommonBridge, luaBridge.EngineBridge.EngineBridgeManager
local displays = luaBridge.manager.DisplayBridgeManager
local drops = luaBridge.manager.DPItemBridgeManager

local VALLEY, X, Z, COINS, LANTERN = 1, 47, 24, 101, 900

local function figure(kind, x)
  return displays.CreateDisplayObject(kind, x, Z, 180, 1, false, true, CallBacks.add(function() end), 0, 0, 1, 0, true, false)
end

-- What has no bridge is called by its name.
local function call(object, name, ...)
  local result = common.ReflectCallInstObj(object, name, ...)
  Tour.check(type(result) ~= 'string' or not result:find '^error:', result)
  return result
end

-- A plate with a name over a figure.
local function plate(handle, text)
  local floating = common.ReflectCall('FloatStringEffectManager', 'Inst')
  local panel, name = call(floating, 'CreateImage3DPanel'), call(floating, 'CreateImage3DText')
  call(floating, 'SetFontName', 'text')
  call(name, 'SetText', text, 24, 0)
  call(name, 'TextColor', {1, 0.4, 0.9, 1})
  call(name, 'SetLocalPosition', -24, 0)
  call(panel, 'AddText', name)
  call(panel, 'SetTarget', displays.GetDisplayObject(handle), Figures.Bone.head, {0, 0.5, 0})
  return panel
end

return function()
  common.HideFirstLoading(0)
  engine.SetGameQuality(1)
  local hero, bandit, maid = figure(Figures.Kind.hero, X), figure(Figures.Kind.bandit, X - 4), figure(Figures.Kind.maid, X + 2)
  engine.SetVIPObject(hero)
  engine.SetCameraLookAtDistance(10)
  engine.SetCameraLookAtAngle(30)
  engine.GoToMap(VALLEY, X, 0, Z)
  local loaded = false
  Numbers.load(function() loaded = true end)
  Tour.waitFor(function() return loaded and engine.GetLoadProgress(true) >= 1 and displays.IsShowing(maid) end)
  -- A window may use their atlas, too, and let go of it.
  luaBridge.manager.UIObjectBridgeManager.DestroyUIByName('pre_fightword', true)
  common.ReflectCall('ResourceSingleton', 'UnLoadUnRefResource')
  Tour.sleep(1)

  displays.SetPos(bandit, X - 2, Z)
  for id = 1, COINS do
    drops.CreateItem(id)
    drops.SetPos(id, X + (id - 1) % 17 * 0.45 - 3.6, 0, Z - 1.2 - math.floor((id - 1) / 17) * 0.4)
  end
  Numbers.show(hero, 'damage', -120)
  Numbers.show(bandit, 'critical', -3456)
  Numbers.show(maid, 'heal', 789)
  print('they are hit')
  Tour.sleep(1.5)

  for id = 1, COINS - 1 do drops.Release(id) end
  Tour.check(not pcall(drops.SetPos, 1, 0, 0, 0), 'a coin that was picked up is gone')
  local anchors = luaBridge.manager.EmptyDisplayObjectBridge
  local anchor, none = engine.CreateEmptyDisplayObject(0, {X - 3.5, 1, Z}, {0, 0, 0}, 1), {x = 0, y = 0, z = 0}
  Tour.check(anchors.AttachDisplayObject(anchor, LANTERN, none, none, 1) ~= 0, 'a lantern hangs on an anchor')
  Tour.check(anchors.AttachDisplayObject(200, LANTERN, none, none, 1) == 0, 'there is no such anchor')
  Numbers.miss(bandit)
  local above = plate(maid, 'Maid')
  print('one coin is left')
  Tour.sleep(0.5)

  engine.Go(maid, X, 0, Z - 2, 4, 0.1)
  Tour.sleep(1.5)
  print('she has walked')
  Tour.sleep(0.5)
  call(above, 'Destroy')
end
