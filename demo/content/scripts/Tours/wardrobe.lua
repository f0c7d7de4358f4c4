-- The hero changes his clothes in the village, takes a sword, hides behind a house, dashes and rides.
local Tour = require 'Core.Tour'
local Figures = require 'World.Figures'
local common, engine = luaBridge.EngineBridge.CommonBridge, luaBridge.EngineBridge.EngineBridgeManager
local displays, effects = luaBridge.manager.DisplayBridgeManager, luaBridge.manager.ElementBridgeManager
local Kind, Event, Part, Bone = Figures.Kind, Figures.Event, Figures.Part, Figures.Bone

local VALLEY, DASH = 1, 20
local X, Z = 57.5, 47.5 -- on the square
local GOLD = {1, 0.85, 0.3, 1}

local function nobody() return CallBacks.add(function() end, true) end

local function make(kind, x, z, turn)
  return displays.CreateDisplayObject(kind, x, z, turn, 1, true, true, nobody(), 0, 0, 1, 0, true, false)
end

local function appear(figure) Tour.waitFor(function() return displays.IsShowing(figure) end) end
local function tell(figure, event) displays.PassEvent(figure, event, nobody(), -1, 0, 0) end

local function look(distance, pitch)
  engine.SetCameraLookAtDistance(distance)
  engine.SetCameraLookAtAngle(pitch)
end

local function show(what, seconds)
  Tour.sleep(seconds)
  print(what)
  Tour.sleep(0.2)
end

local function slide(figure, speed, seconds)
  for _ = 1, seconds * 30 do
    local x, _, z = displays.GetPosValueXYZ(figure, 0, 0, 0)
    displays.SetPos(figure, x + speed / 30, z)
    Tour.sleep(0)
  end
end

local function dress(hero)
  -- These two ask before their models are there, and appear dressed.
  local guard, guest = make(Kind.hero, X - 1.6, Z + 0.4, 160), make(Kind.hero, X + 1.6, Z + 0.4, 200)
  Tour.check(not displays.ChangeEquipment(guard, 'suit_guard', Part.all, false), 'a suit waits for the model')
  displays.ChangeEquipment(guest, 'suit_festival', Part.all, false)
  displays.AttachByInfo(guard, Bone.rightHand, 'staff', false, 1, true, 0, 0, 0, false)
  appear(guard)
  appear(guest)
  show('three suits', 2)

  Tour.check(displays.ChangeEquipment(hero, 'suit_guard', Part.helmet, false), 'the helmet is put on')
  displays.ChangeEquipment(hero, 'suit_festival', Part.body, true)
  show('the coat flashes', 0.6)
  show('pieces of both', 2)

  displays.ChangeEquipment(hero, 'suit_guard', Part.all, true)
  Tour.check(displays.AttachByInfo(hero, Bone.rightHand, 'sword', false, 1, true, 0, 0, 0, true), 'he takes the sword')
  Tour.check(not displays.AttachByInfo(hero, Bone.rightHand, 'sword', false, 1, true, 0, 0, 0, true), 'only once')
  Tour.sleep(2.4)
  tell(hero, Event.attack)
  show('a whole suit and a sword', 0.4)

  -- The next one gets the guest's model, without the suit.
  displays.DeleteDisplayObject(guest)
  Tour.sleep(1)
  guest = make(Kind.hero, X + 1.6, Z + 0.4, 200)
  appear(guest)
  displays.RemoveEquipment(guard, Part.helmet)
  displays.SetCastOutline(hero, true, GOLD, GOLD, 3)
  displays.ChangeEquipment(hero, 'suit_festival', Part.all, false)
  show('an outline', 2)
  displays.SetCastOutline(hero, false, GOLD, GOLD, 3)
  displays.DeleteDisplayObject(guard)
  displays.DeleteDisplayObject(guest)
  Tour.sleep(0.2)
end

local function hide(hero)
  Figures.showThroughWalls(hero, true)
  displays.SetPos(hero, 51, 63.6)
  look(12, 12)
  show('behind the house', 4)
  Figures.showThroughWalls(hero, false)
end

local function dash(hero)
  displays.SetPos(hero, X - 3.5, Z + 1.8)
  displays.SetDirection(hero, 90)
  look(5.5, 14)
  Tour.sleep(2)
  tell(hero, Event.run)
  local over
  effects.CreateElementCombine(DASH, hero, hero, 0, 0, 0, 0, 0, 0, 0, 0, true, 0, CallBacks.add(function() over = true end, true),
    0, 1, 1, 1, false, 0, '', '', '', '', false, '', 0, 0, 0, 0, 0, true, 1, 1, 1, 0, '')
  slide(hero, 7, 0.6)
  print('after-images')
  slide(hero, 7, 0.1)
  tell(hero, Event.stand)
  Tour.waitFor(function() return over end)
end

local function ride(hero)
  local horse = make(Kind.horse, X, Z + 1.8, 235)
  appear(horse)
  displays.SetUseAnimationEventTree(hero, true, Figures.Tree.rider)
  displays.AddRefObject(horse, hero, Bone.saddle, true)
  tell(horse, Event.walk)
  displays.ChangeEquipment(hero, 'suit_guard', Part.all, false)
  look(6, 14)
  show('in the saddle', 3)

  displays.RemoveRefObject(horse, hero)
  displays.DeleteDisplayObject(horse)
  displays.SetUseAnimationEventTree(hero, true, Figures.Tree.person)
  displays.SetPos(hero, X, Z)
  displays.SetDirection(hero, 180)
  Tour.check(displays.DetachObject(hero, Bone.rightHand, 'sword'), 'he still had the sword')
  displays.RemoveEquipment(hero, Part.all)
  look(5, 12)
  show('as he came', 2)
  Tour.check(displays.IsShowing(hero) and displays.GetCurAniEventLeaf(hero) == Event.stand, 'he stands again')
end

return function()
  common.HideFirstLoading(0)
  local hero = make(Kind.hero, X, Z, 180)
  engine.SetVIPObject(hero)
  engine.GoToMap(VALLEY, X, 0, Z)
  Tour.waitFor(function() return engine.GetLoadProgress(true) >= 1 end)
  look(5, 12)
  appear(hero)
  for _, scene in ipairs {dress, hide, dash, ride} do scene(hero) end
  Tour.check(not displays.ChangeEquipment(hero, 'suit_emperor', Part.all, false), 'an unknown suit is refused')
  print('the wardrobe is closed')
end
