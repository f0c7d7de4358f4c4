-- The world in which wild calls are made: the valley with figures, effects, sounds and open views.
--
--   Scene.renew(wait)      -- makes again what is missing, and replaces some of what has been shaken for long
--   Scene.part 'UILabel'   -- {findId, id}
--   Scene.show(take)       -- gives take() the objects that scripts reach only by name
local Bag, Things, View, Sound = require 'Bag.Bag', require 'Bag.Things', require 'Core.View', require 'Core.Sound'
local Effects, Figures, Numbers = require 'World.Effects', require 'World.Figures', require 'World.Numbers'
local Portrait, Story, Hero = require 'World.Portrait', require 'World.Story', require 'World.Hero'
local engine, displays = luaBridge.EngineBridge.EngineBridgeManager, luaBridge.manager.DisplayBridgeManager
local binders = luaBridge.UIBridge.PrefabBinderBridge

local Scene = {figures = {}, findIds = {}, stale = {}, ids = {20000001, 20000010, 30000101, 40000001, 70000002, 900, 115000003}}
Scene.names = {'Hello #f01', '12'}
for name in ([[hero sword staff suit_guard lantern fx_bolt fx_heal glow backdrop lake common items0 items text alert bag_item
    tree_title tree_item ui_chat_face portrait halo chime click valley music Effects gate_meet gate_bless dawn terrace damage stand
    joy frame _Color _MainTex MainUI Alert Left Default title custom_1 SceneObject Transform]]):gmatch '%S+' do
  table.insert(Scene.names, name)
end

local random = math.random
local function oneOf(list) return list[random(#list)] end
local X, Z = 47, 24

local function retire(number) Scene.stale[#Scene.stale < 30 and #Scene.stale + 1 or random(30)] = number end

-- Views

local views, parts = {}, {}  -- by name; by class

local function collect(part)
  for class in (part._classes .. ' any'):gmatch '%S+' do
    parts[class] = parts[class] or {}
    table.insert(parts[class], {findId = part.findId, id = part.id})
  end
  local names = {}
  for name in pairs(part._ids ~= tonumber(part._ids) and part._ids or {}) do table.insert(names, name) end
  table.sort(names)
  for _, name in ipairs(names) do
    if name ~= 'id' and name ~= '_classes' then collect(part[name]) end
  end
end

local function open(name, opened)
  if name ~= 'bag' then return View.open(name, {}, opened) end
  Bag.open({things = Things.some(100), worn = {}, gold = 1}, function(bag) opened(bag and bag.view) end)
end

local dress = {}
function dress.gallery(view)
  view.tabs:SetSelectIndex(random(0, 6), false)
  view.quests:SetTitleAndItemName('tree_title', 'tree_item')
  view.quests:SetData({26, 26, 26}, {'a', 'b', 'c'}, {'0', 'a', 'a'}, {'a', 'b', 'c'}, {true, true, true})
  view.faces:SetTxt 'Hello #f01 #f05'
end
function dress.portrait(view) Portrait.show(view, view.photo, 0, Figures.Kind.hero, function() end) end

local viewNames, templates = {'gallery', 'bag', 'main', 'portrait', 'settings'}, {'ui_chat_face', 'tree_title', 'tree_item'}

local function renewViews(wait)
  local worn, waiting = oneOf(viewNames), 0
  for _, name in ipairs(templates) do
    if not CCore.UI.UIResFacade.IsResLoaded(name) then View.load(name, function() end) end
  end
  for _, name in ipairs(viewNames) do
    local old = views[name]
    if not old or name == worn or not binders.HasBinder(old.findId) then
      if old then
        retire(old.findId)
        pcall(View.close, old)
      end
      waiting, views[name] = waiting + 1, nil
      open(name, function(view)
        waiting, views[name] = waiting - 1, view
        if view and dress[name] then dress[name](view) end
      end)
    end
  end
  wait(function() return waiting == 0 end)
  parts, Scene.findIds = {}, {}
  for _, name in ipairs(viewNames) do
    if views[name] then
      collect(views[name])
      table.insert(Scene.findIds, views[name].findId)
    end
  end
  return #Scene.findIds == #viewNames
end

function Scene.has(part) return part and binders.HasBinder(part.findId) end

-- A class that no view has is added to some node; else it is any part.
local fullNames = {}
for _, name in ipairs(Catalogue.classes()) do fullNames[name:match '[^.]*$'] = name end
function Scene.part(class)
  local any = parts.any and oneOf(parts.any) or {findId = 0, id = 0}
  if parts[class] and (random() < 0.9 or not fullNames[class]) then return oneOf(parts[class]) end
  if not fullNames[class] then return any end
  local added, id = pcall(binders.AddComponent, any.findId, any.id, fullNames[class], false)
  return added and id ~= 0 and {findId = any.findId, id = id} or any
end

-- The map and what stands on it

function GameMapManager.SetBoxShowHandler() return true end  -- asked about every cell once the logic check is on

local function renewMap(wait)
  local function isThere() return engine.GetLoadProgress(true) >= 1 and #engine.GetPath(X, Z, X + 1, Z + 1) > 0 end
  if not isThere() then engine.GoToMap(1, X, 0, Z) end
  return wait(isThere)
end

local function renewFigures(wait)
  local worn = random(6)
  for i, kind in ipairs {1, 1, 3, 5, 6, 7} do
    local old = Scene.figures[i]
    if not old or i == worn or displays.isNullObj(old) then
      if old then
        retire(old)
        displays.DeleteDisplayObject(old)
      end
      Scene.figures[i] = Figures.create(kind, X + i - 3, Z + 1, 180)
    end
  end
  Scene.anchor = engine.CreateEmptyDisplayObject(0, {X, 0, Z}, {0, 0, 1}, 1)
  Hero.handle = Scene.figures[1]
  engine.SetVIPObject(Hero.handle)
  return wait(function() return displays.IsInited(Scene.figures[worn]) end)
end

local function act()
  local one, other = oneOf(Scene.figures), oneOf(Scene.figures)
  displays.AttachByInfo(one, Figures.Bone.rightHand, 'sword', false, 1, true, 0, 0, 0, false)
  Figures.tell(other, random(9))
  engine.Go(one, X + random(-4, 4), 0, Z + random(0, 6), 4, 0.1)
  for _ = 1, 3 do Effects.play(random() < 0.3 and random(9) or random(101, 144), {from = one, to = other}) end
  Numbers.show(other, 'damage', -12)
  Sound.play 'chime'
  if random() < 0.05 then Story.play(Story.gate) end
end

-- Switches that wild calls leave so that nothing comes any more.
local function renewSwitches()
  engine.UseLogicCheck(false)
  engine.OpenRender()
  engine.SetInstObjectLimit(50)
  engine.SetMaxShowComplexObjectNum(50, 50, 50)
  engine.SetMaxSameTimeElementCombineNums(100, 100, 100)
  engine.SetMaxSameTimeCreatedEleNums(100, 100, 100)
  engine.SetCameraLookAtDistance(14)
  engine.SetCameraLookAtAngle(40)
  engine.SetCameraRotateAngle(0)
  engine.SetLookAtPosBias(0, 0, 0)
  engine.SetLookAtHeightBias(1)
end

-- `wait(condition)` lets frames pass, and is false when it has given up. Answers what stays missing, or nothing.
function Scene.renew(wait)
  if not Scene.figures[1] then Numbers.load(function() end) end
  local missing
  for _, step in ipairs {{renewSwitches}, {renewMap, 'the map'}, {renewViews, 'views'}, {renewFigures, 'figures'}, {act}} do
    local ran, result = pcall(step[1], wait)
    if not ran or result == false then missing = missing or result or step[2] end
  end
  return missing
end

-- A figure and what is drawn of it, the map with what its file says, an effect's definition, and parts of views.
function Scene.show(take)
  local common = luaBridge.EngineBridge.CommonBridge
  local function took(object)
    take(object)
    return object
  end
  local figure = took(common.ReflectCallInst('ObjectSingleton', 'Inst', nil, 'GetDisplayObject', 0LL + oneOf(Scene.figures)))
  took(common.ReflectCallInstObj(figure, 'GetInnerObject'))
  local map = took(common.ReflectCallInst('SceneSingleton', 'Inst', nil, 'GetCurMap'))
  took(common.ReflectCallInstObj(map, 'GetHeightMap'))
  for block in ('s_PointLight s_LightMap s_Heights s_TType s_Skybox s_RenderSetting s_PostEffect s_DynamicBlock'):gmatch '%S+' do
    took(common.ReflectCallInstObj(map, 'GetDataBlock', common.ReflectCall('SceneDBType3D', block)))
  end
  took(common.ReflectCallInst('ElementCombineSingleton', 'Inst', nil, 'GetElementCombineData', 0LL + random(9)))
  for class in ('UILabel UISprite UITexture UIPanel UIScrollView UIGrid'):gmatch '%S+' do
    local part = Scene.part(class)
    took(binders.GetComponent(part.findId, part.id, false, false))
  end
end

return Scene
