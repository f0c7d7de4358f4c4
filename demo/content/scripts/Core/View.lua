-- Opens views and gives their parts by name.
--
--   View.open('bag', {mask = true}, function(view)      -- nil when it can't be loaded
--     view.title.text = 'Bag'                           -- UILabelBridge.textSet(findId, componentId, 'Bag')
--     view.title.localPosition = {0, 200, 0}            -- a list gives several arguments
--     view.item.icon:MakePixelPerfect()                 -- `item` has a binder of its own
--     print(view.title:width())
--     view.close:onClick(function() View.close(view) end)
--   end)
--
-- A part's methods are the functions of the bridges of its class and of nodes, without the two numbers; `part.x = v`
-- calls xSet or SetX. Where a function wants a callback id, give a function: it is forgotten when the view closes.
-- `part.findId` and `part.id` are the two numbers. The view itself is the part of its root.
-- A click has the latest function that was given for it, but AddEventHandler of a control keeps the first one until its
-- RemoveEventHandler: give it one that looks up what has changed.
local Display = require 'Core.Display'

local View = {}

local res, show = CCore.UI.UIResFacade, CCore.UI.UIShowFacade
local bridges = luaBridge.UIBridge

-- Parts

local Part, helpers = {}, {}
bridges.ModelSinMotionBridge = bridges.MotionSinModelBridge  -- the only one that isn't called like its component
local ofNodes = 'GameObject Transform UIEventListener GameObjectUtil Component'

local function bridged(part, name)
  for class in (part._classes .. ' ' .. ofNodes):gmatch '%S+' do
    local bridge = bridges[class .. 'Bridge']
    local found = bridge and bridge[name]
    if found then return found end
  end
end

local function call(part, bridge, ...)
  local count, arguments = select('#', ...), {...}
  for i = 1, count do
    if type(arguments[i]) == 'function' then arguments[i] = helpers.callback(part, arguments[i]) end
  end
  return bridge(part.findId, part.id, unpack(arguments, 1, count))
end

function Part.__index(part, name)
  local bridge = not helpers[name] and bridged(part, name)
  local method = helpers[name] or bridge and function(self, ...) return call(self, bridge, ...) end
  return method or error(('%s has no part or function "%s"'):format(part._name, tostring(name)), 2)
end

function Part.__newindex(part, name, value)
  local capital = name:gsub('^%l', string.upper)
  local set = bridged(part, name .. 'Set') or bridged(part, 'Set' .. capital) or bridged(part, 'set' .. capital)
  if not set then error(('%s has nothing to set that is called "%s"'):format(part._name, name), 2) end
  if type(value) == 'table' and value[1] ~= nil then call(part, set, unpack(value)) else call(part, set, value) end
end

-- `ids` is what the packer wrote: a number, or a table for a binder. `id` differs from that in a copy.
local function partOf(instance, name, ids, id)
  local own = type(ids) == 'table' and (ids.id or 0) or ids
  local part = {findId = instance.findId, id = id, _name = name, _ids = ids, _instance = instance,
                _classes = instance.classes[own] or ''}
  for key, inner in pairs(type(ids) == 'table' and ids or {}) do
    if key ~= 'id' and key ~= '_classes' then
      local number = type(inner) == 'table' and inner.id or inner
      part[key] = partOf(instance, name .. '.' .. key, inner, id * 100 + number % 100)
    end
  end
  return setmetatable(part, Part)
end

-- A callback id for this function, as long as the view lives.
function helpers.callback(part, handler)
  local id = CallBacks.add(handler, true)
  table.insert(part._instance.callbacks, id)
  return id
end

-- The part's node needs a BoxCollider2DQuick.
function helpers.onClick(part, handler) part:RegistonClick(handler) end

-- A picture of the atlases items0, items1 ..., as soon as they have loaded. The part is a UISprite.
local items = CCore.UI.UIIconLoadUtils.eItem
res.AddIconTypeAtlas(items, 'items')
function helpers.showItem(part, name) res.SetItemIcon(part.findId, part.id, name, items, false, -1, -1) end

-- Another one beside it, with all its parts. The part is one with a binder of its own.
function helpers.copy(part)
  local id = bridges.PrefabBinderBridge.InstantiateComponent(part.findId, part.id, 'Core.PrefabBinder.PrefabBinder', true)
  return partOf(part._instance, part._name, part._ids, id)
end

-- Where it is on the screen, in pixels from the bottom left: Tour.place('enter', view.enter:onScreen()).
function helpers.onScreen(part)
  local x, y = luaBridge.manager.UICameraBridgeManager.WorldToScreenPointXYZ(part:GetPositionXYZ(0, 0, 0))
  return x, y
end

-- The parts of an instance that somebody else made, like an item of a list. Its callbacks end with the view `owner`.
function View.wrap(name, findId, owner)
  local ids = require('Views.' .. name:lower())
  local instance = {findId = findId, classes = ids._classes, callbacks = owner and owner._instance.callbacks or {}}
  return partOf(instance, name, ids, 0)
end

-- Loading

local root  -- true once it is there; while it loads, the functions that wait for it

-- The first template that is ever copied becomes the root, so nothing is loaded before it.
local function withRoot(go)
  if root == true then return go(true) end
  if root then return table.insert(root, go) end
  root = {go}
  show.InitRoot(CallBacks.add(function(told)
    local waiting, good = root, told[1] ~= -1
    root = good or nil
    for _, one in ipairs(waiting) do one(good) end
  end))
end

-- Makes an instance that is shown on no layer, and tells its find id; nil when it can't be loaded. Its template stays
-- loaded until CCore.UI.UIResFacade.DestroyObject(findId).
function View.load(name, loaded)
  withRoot(function(good)
    if not good then return loaded(nil) end
    res.LoadByPath(0, CallBacks.add(function(told) loaded(told[1] ~= -1 and told[1] or nil) end), false, {name}, false, 0)
  end)
end

-- Views

local open = {}      -- by their find ids, which are their uids too
local closable = {}  -- those that the back key closes, the latest last

local function destroy(findId)
  local view = open[findId]
  if not view then return end
  open[findId] = nil
  for _, id in ipairs(view._instance.callbacks) do CallBacks.remove(id) end
  res.DestroyObject(findId)
end

-- The options may be left out:
--   layer       'MainUI', or another of UIShowFacade: 'DefaultUI' for the main screen's furniture, 'Alert', 'Tip' ...
--   direction   'Left', 'Right', 'Up', 'Down' ...: the node of its layer with which it slides out
--   mask        true, or how dark: it dims what lies below
--   fullScreen  the furniture slides out while it is open, and the view itself slides and fades
--   x, y        its place, from the screen's middle
--   onBack      what the back key does while it is the latest view with such a function; false: the one before decides
function View.open(name, options, opened)
  if type(options) ~= 'table' then options, opened = {}, options or opened end
  View.load(name, function(findId)
    local view = findId and View.wrap(name, findId)
    if view then
      local full, mask = options.fullScreen or false, options.mask == true and 0.6 or options.mask
      open[findId] = view
      view._instance.fades, view._instance.dims = full, mask
      show.OpenView(findId, findId, show[options.layer or 'MainUI'], 0, options.x or 0, options.y or 0, true,
                    mask and true or false, options.direction or 'Default', full, false, true, true, full, mask or 0, -1,
                    0, false)
      -- As fast as the dimmer comes.
      if mask and not full then
        bridges.TweenAlphaBridge.Begin(findId, 0, 0, 0, 0, 0)  -- at once, or its first frame would show all of it
        bridges.TweenAlphaBridge.Begin(findId, 0, 0.1, 0, 1, 0)
      end
      view._instance.onBack = options.onBack
      if options.onBack then table.insert(closable, view._instance) end
    end
    if opened then opened(view) end
  end)
end

-- Who taps a closing window once more doesn't mean what lies below it.
local closedAt = -1
local function now() return luaBridge.EngineBridge.EngineBridgeManager.GetTime() end
function View.hasJustClosed() return now() - closedAt < 0.4 end
function View.noteClosed() closedAt = now() end

-- And destroys it. Twice does nothing.
function View.close(view)
  local instance = view._instance
  if instance.closed then return end
  instance.closed = true
  if instance.dims then View.noteClosed() end
  for i = #closable, 1, -1 do
    if closable[i] == instance then table.remove(closable, i) end
  end
  show.CloseView(view.findId, false, false)
  if not instance.fades then destroy(view.findId) end
end

-- Closes an open drop-down, or tells the latest view. False when nothing wants the back key.
function View.back()
  if luaBridge.EngineBridge.CommonBridge.ReflectCall('UIPopupList', 'isOpen') then
    bridges.UIPopupListBridge.Close(0, 0)
    return true
  end
  for i = #closable, 1, -1 do
    if not closable[i].hidden and closable[i].onBack() ~= false then return true end
  end
  return false
end

-- Whether one of them dims what lies below, and so has the player's attention.
function View.isWindowOpen()
  for _, view in pairs(open) do
    local instance = view._instance
    if instance.dims and not instance.closed and not instance.hidden then return true end
  end
  return false
end

function View.hide(view)
  view._instance.hidden = true
  show.HideView(view.findId)
end
function View.show(view)
  view._instance.hidden = false
  show.ReShowView(view.findId, false)
end

-- A message above everything; `item` is a picture for it. A tap on its button or beside it closes it.
function View.alert(title, message, item, closed)
  local view
  local function close()
    View.close(view)
    if closed then closed() end
  end
  View.open('alert', {layer = 'Alert', mask = true, onBack = close}, function(opened)
    view = opened
    if not view then return closed and closed() end
    view.title.text, view.message.text = title, message
    if item then view.icon:showItem(item) end
    view.ok:onClick(close)
    view.beside:onClick(close)
  end)
end

-- A question of views/question, by its name there. `answered` is told true or false.
function View.ask(question, answered)
  local view
  local function answer(yes)
    return function()
      View.close(view)
      answered(yes)
    end
  end
  View.open('question', {layer = 'Alert', mask = true, onBack = answer(false)}, function(opened)
    view = opened
    if not view then return answered(false) end
    view[question]:SetActive(true)
    view.yes:onClick(answer(true))
    view.no:onClick(answer(false))
    View.question = view
  end)
end

-- A view that fades has done so.
UIShowMgr.CallControlDestroyById = destroy
-- The screen has changed, or the player is back: all views keep to its edges by their anchors. A view whose parts he may
-- have moved would be named here.
function UIShowMgr.GetShieldUIDs() return {} end
function MainViewMgr.UpdateAnchors()
  Display.fit()
  show.inst:UpdateAnchorsWhenFocus()
end

return View
