-- A bag of a thousand things. The tour's file plays the player; this names the places and checks what comes of it.
local Bag = require 'Bag.Bag'
local Things = require 'Bag.Things'
local Tour = require 'Core.Tour'
local View = require 'Core.View'
local show = CCore.UI.UIShowFacade

local hero = {things = Things.some(1000), worn = {}, gold = 12800}
local bag

local function open()
  bag = nil
  Bag.open(hero, function(opened) bag = opened end)
  Tour.waitFor(function() return bag and bag.list:itemAt(1) and CCore.UI.UIResFacade.IsResLoaded 'items1' end)
  Tour.sleep(0.4)
end

local function cells()
  local count = #bag.list.queue
  for _ in pairs(bag.list.shown) do count = count + 1 end
  return count
end

-- Names the first cell whose thing is so.
local function placeCell(name, isSo)
  for index, thing in ipairs(bag.things) do
    if isSo(thing) then return thing, Tour.place(name, bag.list:itemAt(index).icon:onScreen()) end
  end
end

local function reached(what, condition)
  Tour.waitFor(condition)
  Tour.sleep(0.2)
  print(what)
end

return function()
  local curtain
  View.open('curtain', {layer = 'DefaultUI'}, function(view) curtain = view end)
  Tour.waitFor(function() return curtain end)
  luaBridge.EngineBridge.CommonBridge.UnloadFirstLoading()
  open()
  local view = bag.view
  for _, name in ipairs {'all', 'arms', 'armour', 'weapon', 'body', 'sort', 'close'} do Tour.place(name, view[name]:onScreen()) end
  print('the bag is open')

  reached('it has scrolled', function() return not bag.list:itemAt(15) end)
  reached('it is at its end', function() return bag.list:itemAt(1000) end)
  Tour.check(cells() < 70, 'a few cells show all things')

  Tour.waitFor(function() return bag.tab == 'arms' end)
  bag.list:scrollTo(#bag.things)
  Tour.sleep(0.1)
  for _ = 1, 400 do table.remove(hero.things) end
  bag:showThings()
  Tour.sleep(0.1)
  Tour.check(bag.list:itemAt(#bag.things), 'whoever sells what is at the end sees the rest')
  bag:showThings 'arms'
  local sword = placeCell('sword', function(thing) return thing.rank > 2 end)
  print('the arms show')
  reached('the sword is worn', function() return hero.worn.weapon == sword end)
  Tour.check(#hero.things == 599, 'it has left the bag')
  Tour.check(luaBridge.UIBridge.UIDragDropItemBridge.GetDraggedItemsCount() == 0, 'nothing is dragged any more')

  Tour.waitFor(function() return bag.tab == 'armour' end)
  local robe = placeCell('robe', function(thing) return thing.kind.slot == 'body' end)
  print('the armour shows')
  reached('the robe is worn', function() return hero.worn.body == robe end)

  Tour.waitFor(function() return bag.tab == 'all' end)
  local legend = placeCell('legend', function(thing) return thing.rank == 5 end)
  print('all show')
  Tour.waitFor(function() return bag.chosen == legend end)
  Tour.place('sell', view.tip.sell:onScreen())
  print('the tip shows')

  local function hasAlert() return show.GetLayerMaxDepth(show.Alert) > 8001 end
  reached('the alert is open', hasAlert)
  reached('the alert is closed', function() return not hasAlert() end)
  Tour.check(#hero.things == 598, 'nothing was sold')

  Tour.waitFor(function() return view._instance.closed end)
  Tour.sleep(0.2)
  Tour.check(not luaBridge.UIBridge.PrefabBinderBridge.HasBinder(bag.list.queue[1].findId), 'the cells end with the bag')
  print('the bag is closed')
end
