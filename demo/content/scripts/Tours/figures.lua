-- All figures side by side: they stand, then each does something, and the hero gets on the horse.
local Tour = require 'Core.Tour'
local Figures = require 'World.Figures'
local displays = luaBridge.manager.DisplayBridgeManager
local Event, tell = Figures.Event, Figures.tell

return function()
  luaBridge.EngineBridge.CommonBridge.UnloadFirstLoading()
  local all = {}
  for name, kind in pairs(Figures.Kind) do
    -- Without a map the camera stands at 0 and looks along z.
    all[name] = Figures.create(kind, kind * 1.4 - 5.9, 9, 200)
    displays.SetHeightOffset(all[name], -1.2)
  end
  displays.AttachByInfo(all.hero, Figures.Bone.rightHand, 'sword', false, 1, true, 0, 0, 0, false)
  for _, figure in pairs(all) do Tour.waitFor(function() return displays.IsShowing(figure) end) end
  print('they stand')
  Tour.sleep(1)

  local done = false
  tell(all.hero, Event.cast, function() done = true end)
  tell(all.farmer, Event.walk)
  tell(all.maid, Event.wave)
  tell(all.gatekeeper, Event.die)
  tell(all.bandit, Event.attack)
  tell(all.wolf, Event.run)
  displays.SetCastOutline(all.maid, true, {1, 0.9, 0.3, 1}, {1, 0.9, 0.3, 1}, 3)
  print('they act')
  Tour.waitFor(function() return done end)
  Tour.check(displays.GetCurAniEventLeaf(all.hero) == Event.stand, 'the hero stands again')

  displays.SetHeightOffset(all.hero, 0)
  displays.SetUseAnimationEventTree(all.hero, true, Figures.Tree.rider)
  displays.AddRefObject(all.horse, all.hero, Figures.Bone.saddle, false)
  displays.SetDirection(all.horse, 250)
  tell(all.horse, Event.run)
  Tour.sleep(2)
  print('the hero rides')
end
