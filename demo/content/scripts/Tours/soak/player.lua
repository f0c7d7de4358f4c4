-- The game for a random player: it names the places that are worth a tap, keeps him from leaving and counts what he does.
local Tour, View = require 'Core.Tour', require 'Core.View'
local Game, Fight = require 'Game.Game', require 'Game.Fight'
local Screen, Settings = require 'Game.Screen', require 'Game.Settings'
local Bag, Hero, Things = require 'Bag.Bag', require 'World.Hero', require 'Bag.Things'
local cameras = luaBridge.manager.UICameraBridgeManager

local FRAMES, FRAMES_OF_A_CONNECTION, FEW_THINGS = 20000, 6000, 12
local counts = {}

local function count(what, owner, name, instead)
  local call = instead or owner[name]
  counts[what] = 0
  owner[name] = function(...)
    counts[what] = counts[what] + 1
    return call(...)
  end
end

local function countAll()
  local function stay() end
  count('ways out', luaBridge.EngineBridge.CommonBridge, 'ApplicationQuit', stay)
  count('new starts', luaBridge.phonebridge.PhoneHelperBridge, 'RestartApplication', stay)
  count('ways', Hero, 'go')
  count('strides', Hero, 'goStraight')
  count('bags', Bag, 'open')
  count('things chosen', Bag, 'choose')
  count('things dropped on slots', Bag, 'wear')
  count('things sold', Bag, 'sell')
  count('settings', Settings, 'open')
  count('questions', View, 'ask')
  count('stories', require 'World.Story', 'play')
  count('logins', Game, 'enter')
  local send, sent = Socket.send, {[1002] = 'sayings', [1005] = 'blows'}
  for _, what in pairs(sent) do counts[what] = 0 end
  function Socket.send(id, write)
    if sent[id] then counts[sent[id]] = counts[sent[id]] + 1 end
    return send(id, write)
  end
end

-- Aims

local function isOpen(view) return view and not view._instance.closed end

local function aims()
  local all = {}
  local function add(view, names)
    for name in names:gmatch '%S+' do all[name] = {view[name]:onScreen()} end
  end
  if isOpen(View.question) then
    add(View.question, 'yes no')
  elseif Settings.view then
    add(Settings.view, 'music sounds english zh close')
  elseif Game.bag then
    add(Game.bag.view, 'all arms armour head body feet weapon photo sort close')
    if Game.bag.chosen then add(Game.bag.view.tip, 'sell') end
    for index, cell in pairs(Game.bag.list.shown) do all['cell' .. index % 10] = {cell.icon:onScreen()} end
  else
    add(Screen.view, 'task attack say bag settings')
    for i = 2, 3 do all['task' .. i], all['attack' .. i], all['say' .. i] = all.task, all.attack, all.say end
    local _, coin = next(Fight.coins)
    local x, z = Hero.place()
    if coin and math.abs(coin.x - x) + math.abs(coin.z - z) < 6 then all.coin = {cameras.WorldToScreenPoint2XYZ(coin.x, 0, coin.z)} end
  end
  return all
end

local named = {}
local function nameAims()
  local before = named
  named = aims()
  for name in pairs(before) do
    if not named[name] then print('place ' .. name .. ' gone') end
  end
  for name, at in pairs(named) do
    if not before[name] or before[name][1] ~= at[1] or before[name][2] ~= at[2] then Tour.place(name, at[1], at[2]) end
  end
end

return function()
  countAll()
  require('Core.Sound').music 'valley'
  LoginManager.enter()
  Tour.waitFor(function() return Screen.view end)
  print 'this is the valley'

  local frames = 0
  Timer.eachFrame(function()
    frames = frames + 1
    if frames % FRAMES_OF_A_CONNECTION == 0 then Socket.send(1006) end
  end)
  while frames < FRAMES do
    nameAims()
    if Game.task == 'done' then Game.task = 'meet' end
    if #Game.hero.things < FEW_THINGS and Game.bag == nil then Game.hero.things = Things.some(80) end
    Tour.sleep(0.1)
  end

  local told = {}
  for what, times in pairs(counts) do table.insert(told, times .. ' ' .. what) end
  print('he has made ' .. table.concat(told, ', '))
  for _, what in ipairs {'ways', 'strides', 'blows', 'bags', 'things dropped on slots', 'settings', 'sayings'} do
    Tour.check(counts[what] > 0, 'there were some ' .. what)
  end
  Tour.check(counts.logins > FRAMES / FRAMES_OF_A_CONNECTION, 'he got back in each time')
  print 'he got around'
end
