-- Arguments of the right kinds with wrong values, for the types that the Catalogue names.
--
--   Wild.arguments(entry, example)     -- a list with `n`; `example` is one of a call that worked, to be spoilt
--   Wild.learn(entry, result)          -- objects and numbers that calls answer become arguments of later ones
local Scene = require 'Tours.soak.Scene'
local Wild = {objects = {}}  -- the latest objects, by their classes and the bases of these

local random = math.random
local function chance(share) return random() < share end
local function oneOf(list) return list[random(math.max(#list, 1))] end

local NAN, HUGE = 0 / 0, math.huge
local usualFloats = {0, 0.1, 0.5, 1, 1, 2, 10, 45, 50, 200}
local wildFloats = {0, -1, NAN, NAN, HUGE, -HUGE, 3e38, -3e38, 1e18, 1e9, -1e9, 1e5, -1e5, 1e-9, 1e-40}
local usualWholes = {0, 1, 1, 1, 2, 2, 3, 4, 5, 6, 7, 10, 17, 30, 100}
local wildWholes = {0, -1, -1, -2, -1000, 31, 32, 255, 256, 65536, 1e6, 1e9, 2 ^ 31 - 1, 2 ^ 31 - 1, -2 ^ 31}
-- None of them leads out of a folder or names a host.
local wildTexts = {'', '', ' ', '0', '-1', 'nan', '1e99', '%s%n{0}', '\0', '\255\254\192', '星垣\n\n😀', '[', '{"a":[', ',,;;||__##',
  '1,2;3|4_5#6', '[ff0000][b][url=x][sub]a[-][-][/url]#f01#f99', ('x'):rep(70000), ('wide 字\n'):rep(2000), ('[b]#f01'):rep(300)}

local answered = {}  -- whole numbers, by the class that has answered them
local function remember(lists, key, value)
  local list = lists[key] or {}
  lists[key] = list
  list[#list < 12 and #list + 1 or random(12)] = value
end

function Wild.learn(entry, result)
  if type(result) == 'number' and result > 0 and result % 1 == 0 then
    remember(answered, entry.class, result)
  elseif type(result) == 'table' then
    Wild.learn(entry, rawget(result, 1))
  elseif type(result) == 'userdata' then
    local isObject, classes = pcall(Catalogue.classesOf, result)
    if not isObject then return end
    remember(Wild.objects, 'any', result)
    remember(Wild.objects, 'from ' .. entry.class, result)
    for _, class in ipairs(classes) do remember(Wild.objects, class:match '[^.]*$', result) end
    return classes[1]
  end
end

local function float(isWild) return oneOf(isWild and wildFloats or usualFloats) end

local function whole(isWild, entry)
  if isWild then return chance(0.8) and oneOf(wildWholes) or oneOf(Scene.stale) or 0 end
  if chance(0.6) then return oneOf(usualWholes) end
  return oneOf(oneOf {answered[entry.class] or usualWholes, answered[entry.class] or Scene.figures, Scene.ids, Scene.findIds}) or 0
end

local function handle(isWild, entry)
  if entry.class:find 'EmptyDisplay' and chance(0.5) then return Scene.anchor end
  return not isWild and chance(0.8) and oneOf(Scene.figures) or whole(isWild, entry)
end

local function text(isWild) return oneOf(isWild and wildTexts or Scene.names) end

local function fields(isWild)
  local all, one = {}, isWild and chance(0.5) and float(true)
  for name in ('x y z w r g b a width height'):gmatch '%a+' do all[name] = one or float(isWild and chance(0.4)) end
  return all
end

local function object(isWild, entry, kind)
  if isWild and chance(0.5) then return chance(0.5) and oneOf(Wild.objects.any or {}) or nil end
  return oneOf(Wild.objects[kind:gsub(' const', ''):match '([%w_]+)[*&>]*$'] or Wild.objects['from ' .. entry.class] or {})
end

local function anything(isWild, entry)
  local make = oneOf {float, whole, whole, text, text, fields, function() return chance(0.5) end,
                      function() return object(isWild, entry, 'any') end}
  return make(isWild, entry)
end

local valueOf

local function list(isWild, entry, kind)
  local element, size = kind:match '^%a+<(.*)', tonumber(kind:match '^array<.*, (%d+)ul>')
  local all = {}
  for i = 1, size or oneOf(isWild and {0, 1, 2, 3, 4, 7, 300} or {1, 2, 3, 4, 4}) do
    all[i] = valueOf(element, isWild and chance(0.5), entry)
  end
  return all
end

-- By the beginning of a type's name. What is not here is an object.
local makers = {
  {'^bool', function() return chance(0.5) end},
  {'^float', float}, {'^double', float},
  {'^unsigned int', handle}, {'^Handle<', handle},
  {'^int', whole}, {'^long', whole}, {'^short', whole}, {'^unsigned', whole}, {'^enum', whole}, {'^Key', whole}, {'^e%u', whole},
  {'^string', text}, {'^basic_string', text}, {'^ByteView', text}, {'^vector<unsigned char', text},
  {'^vector<', list}, {'^array<', list},
  {'^ColorArray', function(isWild, entry) return list(isWild, entry, 'array<float, 4ul>') end},
  {'^[Vv]ec', fields}, {'^[Qq]ua', fields}, {'^Color', fields}, {'^Rect', fields}, {'^InOut<', fields},
  {'^optional<', function(isWild, entry, kind)
    if not (isWild and chance(0.2)) then return valueOf(kind:match '<(.*)', isWild, entry) end
  end},
  {'^Opt<', function(isWild, entry, kind) return valueOf(kind:match '<(.*)', isWild, entry) end},
  {'^map<', function(isWild) return {[text(isWild)] = text(isWild)} end},
  {'^LuaTable', function(isWild, entry) return list(isWild, entry, 'vector<Value>') end},
  {'^LuaFunction', function() return function() end end},
  {'^Self', function(_, entry) return entry.table.new() end},
  {'^Value', anything}, {'^Skip', anything}, {'^Rest', anything},
}

function valueOf(kind, isWild, entry)
  kind = kind:gsub('%(anonymous namespace%)::', ''):gsub('[%w_]+::', '')
  for _, maker in ipairs(makers) do
    if kind:find(maker[1]) then return maker[2](isWild, entry, kind) end
  end
  return object(isWild, entry, kind)
end

local function isAddress(kind) return kind:find 'DemandedWidget' or kind:find '::Ui%a*<' or kind:find '^client::%a*Node' end

-- A find id and a component id. Calls come in runs on one part, as what one sets wrongly is met by the next.
local favourites = {}
local function address(entry, class)
  if chance(0.06) then return whole(chance(0.5), entry), whole(chance(0.5), entry) end
  if chance(0.06) then return oneOf(Scene.findIds), whole(chance(0.5), entry) end
  if chance(0.15) or not Scene.has(favourites[class]) then favourites[class] = Scene.part(class) end
  local part = chance(0.95) and favourites[class] or Scene.part()
  return part.findId, part.id
end

function Wild.arguments(entry, example)
  local all, kinds = {n = 0}, entry.parameters
  local function add(value) all.n, all[all.n + 1] = all.n + 1, value end
  -- Many functions take the two numbers of a part as plain ones.
  local plainAddress = entry.class:find 'UI' and kinds[1] == 'int' and chance(0.85)
  local class = entry.subject or entry.class:gsub('Bridge$', '')
  local share = oneOf {0, 0.7, 1, 1.5, 3} / math.max(#kinds - (entry.subject and 1 or 0), 1)
  for i, kind in ipairs(kinds) do
    local isWild = chance(example and math.max(share, 1 / #kinds) or share)
    if isAddress(kind) or (plainAddress and i == 1 and kinds[2] == 'int') then
      local findId, id = address(entry, (kind:match '::Ui%a*<%a+::(%w+)' or class):match '[^.]*$')
      add(findId)
      add(id)
    elseif plainAddress and i == 1 then
      add(oneOf(Scene.findIds))
    elseif all.n < i or isAddress(kinds[1]) or kinds[1] ~= 'int' then
      local value = valueOf(kind, isWild, entry)
      if example and not isWild then value = example[all.n + 1] end
      -- Reflection takes most whole numbers only as a kind that can have no fraction.
      if not entry.table and type(value) == 'number' and kind ~= 'float' and kind ~= 'double' and kind ~= 'Value' then
        value = 0LL + value
      end
      add(value)
    end
  end
  all.n = math.min(all.n, entry.most or all.n)
  return all
end

-- For a variable whose type only its value tells.
function Wild.like(value, entry)
  local make = ({number = oneOf {float, whole}, string = text, table = fields, boolean = function() return not value end})[type(value)]
  return (make or anything)(chance(0.8), entry)
end

Wild.oneOf = oneOf
return Wild
