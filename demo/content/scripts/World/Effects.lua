-- Plays the combines of effects/.
--
--   Effects.play(Effects.bolt, {from = hero, to = wolf, onHit = function(element) ... end})
local Effects = {bolt = 1, hit = 2, heal = 3, drop = 4, sparkle = 5, lightning = 6, knockback = 7, sink = 8, slash = 9}
local bridge, displays = luaBridge.manager.ElementBridgeManager, luaBridge.manager.DisplayBridgeManager

local playing = {}  -- by handle, the function that forgets its callbacks

local function placeOf(figure) return {displays.GetPosValueXYZ(figure, 0, 0, 0)} end

-- `how` may have the figures `from` and `to`; places {x, y, z} `at` and `towards`, which else are those of the figures;
-- a display `item` and the place where it `lands`; and the functions onHit (something has arrived) and
-- onHitFrame, which get the element's number, onAnimationEnd and onEnd.
-- Answers a handle for Effects.stop, or 0 when the combine is refused.
function Effects.play(id, how)
  if not id then error('there is no such effect: World/Effects.lua names their numbers', 2) end
  local from, to = how.from or 0, how.to or 0
  local at, towards, lands = how.at or placeOf(from), how.towards or placeOf(to), how.lands or {0, 0, 0}
  local function callback(call) return call and CallBacks.add(call) or 0 end
  local function ofElements(call)
    return call and CallBacks.add(function(_, _, _, element) call(element) end, true) or 0
  end
  local hit, hitFrame = ofElements(how.onHit), ofElements(how.onHitFrame)
  local ended, handle
  local function forget()
    for _, told in ipairs {hit, hitFrame, ended} do CallBacks.remove(told) end
    if playing[handle] == forget then playing[handle] = nil end
  end
  ended = callback(function()
    Timer.after(0, forget) -- a hit of the same frame may be told after the end
    if how.onEnd then how.onEnd() end
  end)
  handle = bridge.CreateElementCombine(id, from, to, at[1], at[2], at[3], towards[1], towards[2], towards[3],
    displays.GetDirection(from), displays.GetDirection(to), false, callback(how.onAnimationEnd), ended, hit, 1, 1, 1,
    false, 0, '', '', '', '', false, '', lands[1], lands[2], lands[3], how.item or 0, hitFrame, true, 1, 1, 1, 0, '')
  playing[handle] = forget
  if handle == 0 then forget() end
  return handle
end

function Effects.stop(handle)
  bridge.DeleteElementCombine(handle, true)
  if playing[handle] then Timer.after(0, playing[handle]) end
end

return Effects
