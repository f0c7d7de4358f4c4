-- The bag: a tap tells of a thing, a drag up or down scrolls, and a drag to the left carries a thing to the hero.
--
--   Bag.open({things = Things.some(40), worn = {}, gold = 0}, function(bag) ... end)    -- nil when it can't be loaded
local Figures = require 'World.Figures'
local List = require 'Core.List'
local Portrait = require 'World.Portrait'
local Things = require 'Bag.Things'
local View = require 'Core.View'
local tr = require 'Core.Translate'

local dragging = luaBridge.UIBridge.UIDragDropItemBridge
local SIDEWAYS = 1
local ROOM, STAGE = 1200, 1
local TABS = {'all', 'arms', 'armour', 'potions', 'treasure'}
local NOUNS = {arms = 'weapon', armour = 'armour', potions = 'remedy', treasure = 'treasure'}
local SLOTS = {'head', 'body', 'feet', 'weapon', 'shield', 'charm'}

local Bag = {}
Bag.__index = Bag

local function indexIn(list, thing)
  for index, one in ipairs(list) do
    if one == thing then return index end
  end
end

-- Showing

function Bag:showHero()
  local view, traits = self.view, {Attack = 310, Defence = 180, Life = 2400}
  for _, slot in ipairs(SLOTS) do
    local thing = self.hero.worn[slot]
    Things.show(view[slot], thing)
    view[slot].hint:SetActive(not thing)
    if thing then traits[thing.kind.trait] = traits[thing.kind.trait] + Things.bonus(thing) end
  end
  if self.figure then self.dressed = Things.dress(self.figure, self.hero.worn, self.dressed) end
  view.name.text = self.hero.name or 'Lin 林'
  view.power.text = tr('Power %d'):format(3 * traits.Attack + 2 * traits.Defence + traits.Life)
  view.values.text = table.concat({traits.Attack, traits.Defence, traits.Life}, '\n')
  view.gold.text = tostring(self.hero.gold)
  view.room.text = ('%d / %d'):format(#self.hero.things, ROOM)
end

-- With a tab the list begins anew; without one it stays where it is.
function Bag:showThings(tab)
  self.tab, self.things = tab or self.tab, {}
  for _, thing in ipairs(self.hero.things) do
    if self.tab == 'all' or self.tab == thing.kind.tab then table.insert(self.things, thing) end
  end
  for _, name in ipairs(TABS) do
    self.view[name].back.spriteName = name == self.tab and 'tab_on' or 'tab'
    self.view[name].label.color = name == self.tab and {1, 0.95, 0.76, 1} or {0.6, 0.72, 0.76, 1}
  end
  self.chosen = nil
  self.view.tip:SetActive(false)
  if tab then self.list:set(#self.things) else self.list:resize(#self.things) end
  self:showHero()
end

function Bag:showCell(cell, index)
  local thing = self.things[index]
  Things.show(cell, thing)
  cell.chosen:SetActive(thing == self.chosen)
  dragging.AddComponent(cell.findId, 0, cell.findId, cell.icon.id, thing.number, self.putBack, self.putBack)
  dragging.SetRestriction(cell.findId, 0, SIDEWAYS)
end

-- The tip lies on the shelf beside the cell, on the side that has room. Without a cell, or with the same one again, it goes.
function Bag:choose(cell)
  local thing, tip = cell and self.things[self.list:indexOf(cell)], self.view.tip
  self.chosen = thing ~= self.chosen and thing or nil
  self.list:refresh()
  tip:SetActive(self.chosen ~= nil)
  if not self.chosen then return end

  local rank = Things.ranks[thing.rank]
  local bonus = thing.kind.trait and ('[7CE690]%s +%d[-]\n'):format(tr(thing.kind.trait), Things.bonus(thing)) or ''
  Things.show(tip, thing)
  tip.title.text = ('[%s]%s[-]'):format(rank.text, tr(thing.kind.name))
  tip.kind.text = ('%s %s'):format(tr(rank.name), tr(NOUNS[thing.kind.tab]))
  tip.story.text = bonus .. tr(thing.kind.story)
  tip.hint:SetActive(thing.kind.slot ~= nil)
  tip.price.text = Things.isForSale(thing) and tr('Sell for %d'):format(Things.price(thing)) or tr 'Not for sale'
  local x, y = self.view:InverseTransformPointXYZ(cell.icon:GetPositionXYZ(0, 0, 0))
  tip.localPosition = {math.floor(x + (x < 130 and 214 or -214)), math.floor(math.max(y - 110, -87)), 0}
end

-- What the player does

local function refuse(title, why, thing)
  View.alert(tr(title), tr(why):format(tr(thing.kind.name):lower()), thing.kind.icon)
end

-- Without a slot it goes where it belongs.
function Bag:wear(slot, thing)
  if not thing then return end
  slot = slot or thing.kind.slot
  if not slot or thing.kind.slot ~= slot then return refuse('That does not fit', 'The %s is not worn there.', thing) end
  local things, worn = self.hero.things, self.hero.worn
  local index = indexIn(things, thing)
  if worn[slot] then things[index] = worn[slot] else table.remove(things, index) end
  worn[slot] = thing
  self:showThings()
end

function Bag:takeOff(slot)
  if not self.hero.worn[slot] then return end
  table.insert(self.hero.things, 1, self.hero.worn[slot])
  self.hero.worn[slot] = nil
  self:showThings()
end

function Bag:sell(thing)
  if not thing then return end
  if not Things.isForSale(thing) then return refuse('Not for sale', 'No merchant could pay for this %s.', thing) end
  table.remove(self.hero.things, indexIn(self.hero.things, thing))
  self.hero.gold = self.hero.gold + Things.price(thing)
  self:showThings()
end

function Bag:sort()
  table.sort(self.hero.things, Things.isBefore)
  self:showThings(self.tab)
end

-- Opening

local function connect(bag, view)
  bag.putBack = view:callback(function() end)
  bag.list = List.new(view.grid, 'bag_item', {
    made = function(cell) cell:onClick(function() bag:choose(cell) end) end,
    show = function(cell, index) bag:showCell(cell, index) end,
  })
  local function closeTip() bag:choose(nil) end
  view.list:RegistonDragStarted(closeTip)
  view.shelf:onClick(closeTip)
  view.blocker:onClick(closeTip)
  for _, name in ipairs(TABS) do
    view[name]:onClick(function() bag:showThings(name) end)
  end
  local function takeDrops(part, slot)
    local dropped = view:callback(function(number)  -- the list may have changed meanwhile
      for _, thing in ipairs(bag.hero.things) do
        if thing.number == number then return bag:wear(slot, thing) end
      end
    end)
    dragging.AddComponent(view.findId, part.id, 0, 0, 0, dropped, -1)
    dragging.SetInteractable(view.findId, part.id, false)
  end
  takeDrops(view.photo)
  for _, slot in ipairs(SLOTS) do
    takeDrops(view[slot], slot)
    view[slot]:onClick(function() bag:takeOff(slot) end)
  end
  view.coin:showItem 'coin'
  view.tip.sell:onClick(function() bag:sell(bag.chosen) end)
  view.sort:onClick(function() bag:sort() end)
  view.close:onClick(function() bag:close() end)
  bag.leaveStage = Portrait.show(view, view.photo, STAGE, Figures.Kind.hero, function(figure)
    bag.figure = figure
    bag:showHero()
  end)
end

function Bag:close()
  self.leaveStage()
  View.close(self.view)
  if self.onClose then self.onClose() end
end

function Bag.open(hero, opened)
  local bag
  View.open('bag', {mask = true, onBack = function() bag:close() end}, function(view)
    bag = view and setmetatable({view = view, hero = hero}, Bag)
    if bag then
      connect(bag, view)
      bag:showThings 'all'
    end
    if opened then opened(bag) end
  end)
end

return Bag
