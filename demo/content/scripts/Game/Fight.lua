-- The hero runs to a wolf and strikes until it falls; the server counts the blows. Its coins are his when he steps on them.
local Effects, Figures, Hero = require 'World.Effects', require 'World.Figures', require 'World.Hero'
local Numbers, Others = require 'World.Numbers', require 'Game.Others'
local displays, drops = luaBridge.manager.DisplayBridgeManager, luaBridge.manager.DPItemBridgeManager

local Fight = {
  player = 0,   -- the hero's id at the server
  target = nil,
  coins = {},   -- their places, by id
  onKill = nil,
}
local REACH, SECONDS_OF_A_BLOW, COINS, WORTH = 5, 1.2, 3, 25
local blows, lastCoin, isStriking, way = 0, 0, false, nil

function Fight.stop() Fight.target = nil end

function Fight.attack(wolf)
  if not wolf or Fight.target == wolf then return end
  Fight.target, way, blows = wolf, nil, 0
  Hero.pick(wolf.figure)
end

-- A bolt from afar, then the sword.
local function strike(wolf)
  blows, isStriking = blows + 1, true
  Timer.after(SECONDS_OF_A_BLOW, function() isStriking = false end)
  Hero.stop()
  Figures.face(Hero.handle, Others.place(wolf))
  local effect = blows == 1 and Effects.bolt or blows % 2 == 0 and Effects.lightning or Effects.slash
  local hasHit = false
  local function hit()
    if hasHit then return end
    hasHit = true
    if effect == Effects.slash then Hero.onWalk(Hero.place()) end  -- it has carried him along
    Socket.send(1005, function(out) out.WriteInt(wolf.id) end)
  end
  Effects.play(effect, {from = Hero.handle, to = wolf.figure, onHit = hit, onHitFrame = hit})
end

local function fight()
  local wolf = Fight.target
  if not wolf or isStriking then return end
  if Hero.picked ~= wolf.figure then return Fight.stop() end  -- he was sent elsewhere
  if Others.distance(wolf) < REACH - Fight.player % 3 then return strike(wolf) end  -- players stand apart
  if way == Hero.way and Hero.isOnHisWay() then return end
  Hero.go(Others.place(wolf))
  way = Hero.way
end

-- Loot

-- They fall behind the wolf.
local function dropCoins(x, z)
  local heroX, heroZ = Hero.place()
  local away = math.atan2(z - heroZ, x - heroX)
  x, z = x + 1.5 * math.cos(away), z + 1.5 * math.sin(away)
  for i = 1, COINS do
    lastCoin = lastCoin + 1
    local coin = {x = x + 0.6 * math.sin(2.1 * i), z = z + 0.6 * math.cos(2.1 * i)}
    coin.sparkle = Effects.play(Effects.sparkle, {at = {coin.x, 0, coin.z}})
    Fight.coins[lastCoin] = coin
    drops.CreateItem(lastCoin)
    drops.SetPos(lastCoin, coin.x, 0.1, coin.z)
  end
end

-- He runs over several within a moment, and one number tells of them.
local toTell = 0
local function tellGold(gold)
  if toTell == 0 then
    Timer.after(0.4, function()
      Numbers.show(Hero.handle, 'heal', toTell)
      toTell = 0
    end)
  end
  toTell = toTell + gold
end

local function pickUpCoins(taken)
  local x, z = Hero.place()
  local gold = 0
  for id, coin in pairs(Fight.coins) do
    if (coin.x - x) ^ 2 + (coin.z - z) ^ 2 < 1.1 then
      Fight.coins[id], gold = nil, gold + WORTH
      Effects.stop(coin.sparkle)
      drops.Release(id)
    end
  end
  if gold == 0 then return end
  tellGold(gold)
  taken(gold)
end

-- What the server says of a blow, whoever struck it.
Socket.on(2007, function(blow)
  local wolf, isMine = Others.all[blow.id], blow.by == Fight.player
  if not wolf then return end
  local striker = isMine and Hero.handle or Others.all[blow.by] and Others.all[blow.by].figure
  wolf.life, wolf.isMine = blow.life, wolf.isMine or isMine  -- whoever has struck it gets his share
  Numbers.show(wolf.figure, blow.damage > 125 and 'critical' or 'damage', -blow.damage)
  displays.StopMove(wolf.figure)
  if striker then
    local x, _, z = displays.GetPosValueXYZ(striker, 0, 0, 0)
    Figures.face(wolf.figure, x, z)
  end
  if striker and not isMine then
    Figures.tell(striker, Figures.Event.cast)
    Timer.after(0.5, function()  -- the blow may carry him along, but one who had set out before it hit runs on
      if displays.IsInPathing(striker) then Figures.setOut(striker, Figures.Event.run) end
    end)
  end
  if blow.life > 0 then return Figures.tell(wolf.figure, Figures.Event.hit) end

  local x, z = Others.place(wolf)
  Figures.tell(wolf.figure, Figures.Event.die)
  local remove = Others.forget(wolf)
  if Effects.play(Effects.sink, {to = wolf.figure, onEnd = remove}) == 0 then remove() end
  if not wolf.isMine then return end
  Timer.after(1, function() dropCoins(x, z) end)
  if Fight.onKill then Fight.onKill() end
end)

-- `taken` is told the gold that he picks up.
function Fight.begin(taken)
  Numbers.height = 1.5  -- clear of the name
  Numbers.load(function() end)
  Timer.eachFrame(function()
    fight()
    if next(Fight.coins) then pickUpCoins(taken) end
  end)
end

return Fight
