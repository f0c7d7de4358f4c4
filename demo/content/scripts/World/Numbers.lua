-- What pops up over figures in a fight.
--
--   Numbers.load(function() Numbers.show(wolf, 'damage', -120) end)
--   Numbers.miss(wolf)
local Figures = require 'World.Figures'
local displays = luaBridge.manager.DisplayBridgeManager
local Numbers = {height = 0.4}  -- above the head

-- The third word in the names of the sprites of atlases/pre_fightword. A sprite's key is 100 times that, and its sign.
local types = {number = 1, miss = 2}
local signs = {['+'] = 10, ['-'] = 11, ['0'] = 12}
function LostHpManager.getFightResultKeyByType(name) return types[name] or 0 end

-- Once, before the first is shown.
function Numbers.load(onLoaded)
  CCore.LostHpBridgeManager.Ins:SetFlowEffect(CallBacks.add(onLoaded))
end

local function float(figure, effect, keys)
  displays.SetFlowEffect(keys, effect, figure, Figures.Bone.head, 0, Numbers.height, 0)
end

-- The effect is a row of tables/floatstring.csv.
function Numbers.show(figure, effect, amount)
  local keys = {}
  for sign in ('%+d'):format(amount):gmatch '.' do keys[#keys + 1] = types.number * 100 + (signs[sign] or tonumber(sign)) end
  float(figure, effect, keys)
end

function Numbers.miss(figure) float(figure, 'miss', {types.miss * 100}) end

return Numbers
