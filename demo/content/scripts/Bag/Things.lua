-- What a bag can hold. A thing is {kind = one of the kinds, rank = 1 to 5, count = how many, number = its own}.
local Figures = require 'World.Figures'
local displays = luaBridge.manager.DisplayBridgeManager
local Things = {}

Things.ranks = {
  {name = 'Common', color = {0.62, 0.68, 0.72, 0.45}, text = 'E6EEF0'},
  {name = 'Fine', color = {0.36, 0.84, 0.46, 1}, text = '7CE690'},
  {name = 'Rare', color = {0.32, 0.64, 1, 1}, text = '74B8FF'},
  {name = 'Precious', color = {0.76, 0.44, 1, 1}, text = 'D39CFF'},
  {name = 'Legendary', color = {1, 0.68, 0.2, 1}, text = 'FFC04D'},
}

Things.kinds = {}
local function add(tab, slot, trait, story, names)
  for icon, name in names:gmatch '([%w_]+)=([^,]+)' do
    table.insert(Things.kinds, {icon = icon, name = name, tab = tab, slot = slot, trait = trait, story = story,
                                order = #Things.kinds})
  end
end
add('arms', 'weapon', 'Attack', 'Forged at the eastern gate, and never yet blunt.',
    'jade_sword=Jade sword, sword=Long sword, axe=War axe, spear=Spear, bow=Horn bow, staff=Monk\'s staff, fan=Iron fan')
add('armour', 'head', 'Defence', 'It has more dents than its last owner.', 'helmet=Guard\'s helmet')
add('armour', 'body', 'Defence', 'Light as mist, and warmer.', 'robe=Silk robe')
add('armour', 'feet', 'Life', 'They know the way over the pass.', 'boots=Cloud boots')
add('armour', 'shield', 'Defence', 'Oak from the valley, bound in bronze.', 'shield=Round shield')
add('armour', 'charm', 'Life', 'It grows warm when danger is near.', 'pendant=Jade pendant, ring=Ruby ring')
add('potions', nil, nil, 'The herbalist swears by it. Best taken before the fight.',
    'potion_red=Red draught, potion_blue=Blue draught, potion_green=Green draught, potion_violet=Night draught, ' ..
    'gourd=Wine gourd, herb=Spirit herb, peach=Peach of long life')
add('treasure', nil, nil, 'Somebody in town will pay well for this.',
    'gem_red=Ruby, gem_blue=Sapphire, gem_green=Emerald, gem_violet=Amethyst, ingot=Gold ingot, coin=Old coin, ' ..
    'pouch=Silk pouch, chest=Sealed chest, key=Temple key, scroll=Scroll, book=Book of forms, lantern=Paper lantern')

local made = 0
local function make(kind, rank, count)
  made = made + 1
  return {kind = kind, rank = rank, count = count, number = made}
end

function Things.one(icon)
  for _, kind in ipairs(Things.kinds) do
    if kind.icon == icon then return make(kind, 3, 1) end
  end
end

-- What somebody wears, as the server passes it on, 'robe jade_sword'; and by slots again.
function Things.wornToText(worn)
  local icons = {}
  for _, thing in pairs(worn) do table.insert(icons, thing.kind.icon) end
  return table.concat(icons, ' ')
end

function Things.wornFromText(text)
  local worn = {}
  for icon in text:gmatch '%S+' do
    local thing = Things.one(icon)
    if thing and thing.kind.slot then worn[thing.kind.slot] = thing end
  end
  return worn
end

-- The same ones every time.
function Things.some(count)
  local things, seed = {}, 7
  local function roll(sides)
    seed = seed * 16807 % 2147483647
    return seed % sides + 1
  end
  for i = 1, count do
    local kind = Things.kinds[roll(#Things.kinds)]
    things[i] = make(kind, math.min(roll(5), roll(6)), kind.slot and 1 or roll(99))
  end
  return things
end

-- What wearing it adds to its trait.
function Things.bonus(thing) return 40 * thing.rank * thing.rank + 7 * thing.kind.order end
function Things.price(thing) return 25 * thing.rank * thing.rank * thing.count end
function Things.isForSale(thing) return thing.rank < #Things.ranks end

-- The best first.
function Things.isBefore(a, b)
  if a.rank ~= b.rank then return a.rank > b.rank end
  if a.kind ~= b.kind then return a.kind.order < b.kind.order end
  return a.count > b.count
end

-- `field` has the parts of views/parts/thing; without a thing it is empty.
function Things.show(field, thing)
  field.icon:SetActive(thing ~= nil)
  field.rank:SetActive(thing ~= nil)
  field.count.text = thing and thing.count > 1 and tostring(thing.count) or ''
  if not thing then return end
  field.icon:showItem(thing.kind.icon)
  field.rank.color = Things.ranks[thing.rank].color
end

-- The models of weapons; the others have none yet.
local models = {jade_sword = 'sword', sword = 'sword', axe = 'axe', staff = 'staff', fan = 'fan'}

-- What is seen of the things that a figure wears: a robe, a helmet, a weapon. Takes what it answered the last time.
function Things.dress(figure, worn, before)
  local weapon = worn.weapon and models[worn.weapon.kind.icon]
  local now = {suit = worn.body and 'suit_festival', helmet = worn.head and 'suit_guard', weapon = weapon}
  before = before or {}
  local function wear(suit, part)
    if suit then displays.ChangeEquipment(figure, suit, part, false) else displays.RemoveEquipment(figure, part) end
  end
  if now.suit ~= before.suit or now.helmet ~= before.helmet then
    for _, part in ipairs {'body', 'hands', 'legs', 'shoes'} do wear(now.suit, Figures.Part[part]) end
    wear(now.helmet or now.suit, Figures.Part.helmet)
  end
  if weapon ~= before.weapon then
    if before.weapon then displays.DetachObject(figure, Figures.Bone.rightHand, before.weapon) end
    if weapon then displays.AttachByInfo(figure, Figures.Bone.rightHand, weapon, false, 1, true, 0, 0, 0, false) end
  end
  return now
end

return Things
