-- On the practice field the hero fights a bandit, who drops his sword; then he tries each type of effect element.
local Tour = require 'Core.Tour'
local Figures, Effects = require 'World.Figures', require 'World.Effects'
local Numbers = require 'World.Numbers'
local engine, displays = luaBridge.EngineBridge.EngineBridgeManager, luaBridge.manager.DisplayBridgeManager
local Kind, Event = Figures.Kind, Figures.Event

local VALLEY, LOOT, DRILLS, TYPES = 1, 901, 100, 44
local X, Z = 67.5, 34 -- the hero's place
local APART = 4.5     -- and how far to his right the other one stands
local hero, bandit

local function make(kind, x, turn)
  local nobody = CallBacks.add(function() end)
  local figure = displays.CreateDisplayObject(kind, x, Z, turn, 1, true, true, nobody, 0, 0, 1, 0, true, false)
  Tour.waitFor(function() return displays.IsShowing(figure) end)
  return figure
end

local function stands(figure, x, y)
  local atX, atY, atZ = displays.GetPosValueXYZ(figure, 0, 0, 0)
  return math.abs(atX - x) + math.abs(atY - (y or 0)) + math.abs(atZ - Z) < 0.1
end

local function does(figure, event) return displays.GetCurAniEventLeaf(figure) == event end

-- Each of these answers a table of what has been heard of it so far.
local function tell(figure, event)
  local heard = {}
  displays.PassEvent(figure, event, CallBacks.add(function() heard.onEnd = true end, true), -1, 0, 0)
  return heard
end

local function play(id, how)
  local heard = {}
  for _, name in ipairs {'onHit', 'onHitFrame', 'onAnimationEnd', 'onEnd'} do
    how[name] = function(first) heard[name] = first or true end
  end
  heard.handle = Effects.play(id, how)
  Tour.check(heard.handle ~= 0, 'the combine ' .. id .. ' is played')
  return heard
end

local function await(heard, name) Tour.waitFor(function() return heard[name] end) end

local function show(what, seconds)
  Tour.sleep(seconds)
  print(what)
end

local function events()
  local combo = tell(bandit, Event.combo)
  show('the bandit threatens', 0.3)
  tell(bandit, Event.walk)
  Tour.sleep(0.1)
  Tour.check(does(bandit, Event.combo), 'walking does not interrupt a blow')
  local hit = tell(bandit, Event.hit)
  await(hit, 'onEnd')
  Tour.check(not combo.onEnd and does(bandit, Event.stand), 'being hit does')
end

local function spells()
  local bolt = play(Effects.bolt, {from = hero, to = bandit})
  Tour.sleep(0.05)
  tell(hero, Event.hit)
  show('the hero casts', 0.25)
  Tour.check(not does(hero, Event.hit), 'the beginning of a skill is protected')
  show('the bolt flies', 0.3)
  await(bolt, 'onHit')
  Numbers.show(bandit, 'damage', -120)
  show('the bolt hits', 0.15)
  Tour.check(bolt.onHit == 2, 'it is the flight that has arrived')
  await(bolt, 'onAnimationEnd')
  await(bolt, 'onEnd')

  local lightning = play(Effects.lightning, {from = hero, to = bandit})
  await(lightning, 'onHitFrame')
  Numbers.show(bandit, 'critical', -480)
  show('lightning', 0.1)
  await(lightning, 'onAnimationEnd')
  Tour.sleep(0.3)
end

local function blows()
  await(play(Effects.slash, {from = hero, to = bandit}), 'onHit')
  play(Effects.hit, {from = hero, to = bandit})
  Numbers.show(bandit, 'damage', -65)
  show('the hero strikes', 0.1)
  Tour.sleep(0.7)
  tell(hero, Event.attack)
  Tour.sleep(0.25)
  local back = play(Effects.knockback, {from = hero, to = bandit, towards = {X + APART + 2.5, 0, Z}})
  show('the bandit is thrown back', 0.17)
  await(back, 'onEnd')
  Tour.check(stands(bandit, X + APART + 2.5), 'he lands where he was sent')
  Tour.sleep(0.5)
end

local function death()
  local heal = play(Effects.heal, {from = bandit, to = bandit})
  Numbers.show(bandit, 'heal', 30)
  show('he tries to heal', 0.7)
  tell(bandit, Event.die)
  Tour.sleep(0.5)
  Tour.check(heal.onEnd, 'what follows a figure ends when it dies')

  local loot, lands = make(LOOT, X + APART + 2.5, 0), {X + APART + 0.5, 0, Z}
  displays.DetachObject(bandit, Figures.Bone.rightHand, 'sword')
  local drop = play(Effects.drop, {from = bandit, item = loot, lands = lands})
  show('the sword is dropped', 0.35)
  await(drop, 'onEnd')
  Tour.check(stands(loot, lands[1]), 'the sword lies where it should')
  local sparkle, sink = play(Effects.sparkle, {at = lands}), play(Effects.sink, {to = bandit})
  show('the bandit fades', 1.6)
  await(sink, 'onEnd')
  Tour.check(does(bandit, Event.die) and not sparkle.onEnd, 'the dead stay so, and the sparkle lasts')
  Effects.stop(sparkle.handle)
  displays.DeleteDisplayObject(bandit)
  return loot
end

-- Where the drills leave the two, if not where they stood: x of the hero, x and y of the bandit. By the element's type.
local GOAL = X + APART + 1.5
local leaves = {[6] = {X, GOAL}, [10] = {X + 3}, [14] = {X + 2}, [26] = {GOAL}, [27] = {GOAL}, [29] = {X, nil, -0.8},
  [37] = {X, X}, [40] = {X + 1.6}}

local function drills(loot)
  print('the drills begin')
  for type = 1, TYPES do
    displays.SetPosXYZ(hero, X, 0, Z)
    displays.SetPosXYZ(loot, X + 2, 0, Z - 1)
    displays.SetDirection(hero, 90)
    bandit = make(Kind.bandit, X + APART, 270) -- with the model of the one before
    local drill = play(DRILLS + type, {from = hero, to = bandit, towards = {GOAL, 0, Z}, item = loot, lands = {X + 2, 0, Z}})
    show('drill ' .. type .. '.', 0.35)
    await(drill, 'onEnd')
    local after = leaves[type] or {X}
    Tour.check(stands(hero, after[1]) and stands(bandit, after[2] or X + APART, after[3]), 'the places after ' .. type)
    Tour.check(displays.IsShowing(hero) and displays.IsShowing(bandit), 'both are seen after ' .. type)
    displays.DeleteDisplayObject(bandit)
    Tour.sleep(0.1)
  end
end

return function()
  luaBridge.EngineBridge.CommonBridge.HideFirstLoading(0)
  Numbers.load(function() end)
  engine.GoToMap(VALLEY, X, 0, Z)
  Tour.waitFor(function() return engine.GetLoadProgress(true) >= 1 end)
  hero, bandit = make(Kind.hero, X, 90), make(Kind.bandit, X + APART, 270)
  displays.AttachByInfo(hero, Figures.Bone.rightHand, 'sword', false, 1, true, 0, 0, 0, false)
  engine.SetVIPObject(hero)
  engine.SetLookAtPosBias(1.8, 1, 0)
  engine.SetCameraLookAtDistance(8)
  engine.SetCameraLookAtAngle(18)
  Tour.sleep(3)

  events()
  spells()
  blows()
  drills(death())
  displays.SetCastOutline(hero, true, {1, 0.85, 0.3, 1}, {1, 0.85, 0.3, 1}, 3)
  show('the practice is over', 0.3)
end
