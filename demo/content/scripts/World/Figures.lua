-- The numbers by which scripts name figures and what they do, and the calls that all of them need.
local displays = luaBridge.manager.DisplayBridgeManager
local flat = luaBridge.EngineBridge.CommonBridge.ReflectCall('GlobalConfig', 'Is2DGame')  -- there the ground is x and y

local Figures = {
  -- Rows of tables/displayconfig.csv.
  Kind = {hero = 1, farmer = 2, maid = 3, gatekeeper = 4, bandit = 5, wolf = 6, horse = 7},
  Flat = {wanderer = 50, puff = 51, ball = 52},  -- of the 2D games
  -- Of animevent.json.
  Event = {stand = 1, run = 2, attack = 3, walk = 4, combo = 5, cast = 6, hit = 7, die = 8, wave = 9},
  Tree = {person = 1, animal = 2, rider = 3},
  Bone = {back = 4, leftHand = 5, rightHand = 6, head = 7, saddle = 15},
  -- For ChangeEquipment.
  Part = {body = 17, helmet = 18, hands = 19, legs = 20, shoes = 21, all = 22},
  -- What a tap on a figure is reported as.
  PICK_TYPE = 1,
}

local nobody = CallBacks.add(function() end, true)
local arrivals = {}  -- their callbacks, by handle

-- Gives its handle. `arrived` is called at the end of each of its ways.
function Figures.create(kind, x, z, degrees, arrived)
  local arrival = arrived and CallBacks.add(arrived, true)
  local figure = displays.CreateDisplayObject(kind, x, z, degrees, 1, false, true, nobody, 0, arrival or nobody,
                                              Figures.PICK_TYPE, 0, true, false)
  arrivals[figure] = arrival
  return figure
end

function Figures.delete(figure)
  displays.DeleteDisplayObject(figure)
  if arrivals[figure] then CallBacks.remove(arrivals[figure]) end
  arrivals[figure] = nil
end

-- `onEnd` is called when the event has been played to its end: not when it is refused or interrupted, and not for a
-- request that only begins it anew.
function Figures.tell(figure, event, onEnd)
  displays.PassEvent(figure, event, onEnd and CallBacks.add(onEnd, true) or nobody, -1, 0, 0)
end

-- For who sets out, with `run` or `walk`: a blow that isn't over would refuse that, and he would slide along.
function Figures.setOut(figure, event)
  local current = displays.GetCurAniEventLeaf(figure)
  if current ~= event and current ~= Figures.Event.stand then displays.ReSetEvent(figure, 0.1) end
  Figures.tell(figure, event)
end

function Figures.face(figure, x, z) displays.RotateTo(figure, x, flat and z or 0, flat and 0 or z, 0.1) end

-- Whatever hides it shows its silhouette, even grass.
function Figures.showThroughWalls(figure, isSo)
  luaBridge.EngineBridge.CommonBridge.ReflectCallInstObj(displays.GetDisplayObject(figure), 'SetXRayView', isSo)
end

return Figures
