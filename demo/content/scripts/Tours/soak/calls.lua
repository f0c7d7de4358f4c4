-- Calls everything that scripts can reach with wrong values, while the game runs. Errors are fine; the client must live.
-- A new class is shaken at once, as `Catalogue` (/platform/lua/catalogue.h) lists them all.
--
-- Each call is written to calls.txt in the tour's folder before it is made, so the last lines tell what led to a crash.
-- ONLY and SKIP in the environment are Lua patterns for "Class.member", with blanks between; TRIES is calls of each (24).
local Tour, Scene, Wild = require 'Core.Tour', require 'Tours.soak.Scene', require 'Tours.soak.Wild'
local common = luaBridge.EngineBridge.CommonBridge

local TRIES = tonumber(os.getenv 'TRIES') or 24
local CALLS_A_FRAME, CALLS_A_SCENE = 30, 600
local TOO_LONG = 60  -- seconds of the processor for a call or a frame

-- What ends the client or leads to that, starts programs, or writes and deletes files by name.
local excluded = [[
  %.ApplicationQuit$ %.Exit$ %.RestartApplication$ %.ForceCrash %.ClearGameRes$ %.ClearLuaCache$
  ^BuildConfig%.Cache%a+ersion$
  %.InstallApk$ %.OpenUrl$ %.OpenMovie$ KvWebDialog %.CallStatic
  ^FileUtil.*%.Write ^FileUtil.*%.Create ^FileUtil.*%.Append ^FileUtil.*%.Delete ^FileUtil.*%.Ensure ^FileUtil.*%.Copy
  ^FileUtil.*%.ReName ^FileUtil.*%.Find ^FileHelper%. ^LoginBridge%.%a+Info$ ^LoginBridge%.DeleteFile ^HttpBridge%.Download
  %.UnPackDiff$ %.UnLz4 %.LZ4Directory$ %.ZipFile$ %.PackXorFile$ %.SaveDataToJson$ %.AppendLogFile$ %.AddCacheToFile$ %.CheckCreateDir$ %.ShowWebView$
  ^PlumeTools%.Destroy ^PlumeTools%.Deactivate ^PlumeTools%.SetActive
  %.Save%a*File %.ShareImage ^ScreenCapture.*%.Save %.UploadFiles$ %.OnHttpBack$ ^VarnelCameraHelper
  ^Catalogue%. ^CommonBridge%.ReflectCall ]]
-- Variables that say where files are written, and the switch of all scripts.
local onlyRead = '^GameImpl%.enabled$ Path$ %.MESSAGE_ %.Project$ Folder$ Dir$'

local function matches(name, patterns)
  for pattern in (patterns or ''):gmatch '%S+' do
    if name:find(pattern) then return true end
  end
end

local function shuffled(list)
  for i = #list, 2, -1 do
    local k = math.random(i)
    list[i], list[k] = list[k], list[i]
  end
  return list
end

-- The journal

local journal = assert(io.open(os.getenv 'CLIENT_SETTINGS':gsub('[^/]*$', '') .. 'calls.txt', 'w'))
journal:setvbuf 'line'

local function shown(value)
  if type(value) == 'string' then return ('%q'):format(value:sub(1, 24)):gsub('\n', 'n') .. (#value > 24 and '...' or '') end
  if type(value) == 'userdata' then return 'object' end
  if type(value) ~= 'table' then return tostring(value) end
  local all = {}
  for i, each in ipairs(value.x and {value.x, value.y, value.z, value.w} or value) do all[i] = i <= 4 and shown(each) or nil end
  return '{' .. table.concat(all, ', ') .. (#value > 4 and ' ...}' or '}')
end

local function timed(what, action, ...)
  journal:write(what, '\n')
  local began = os.clock()
  local ok, result = action(...)
  local seconds = os.clock() - began
  if seconds > 1 then journal:write(('-- that took %.1f s\n'):format(seconds)) end
  Tour.check(seconds < TOO_LONG, what .. ' ends in time')
  return ok, result
end

local function frame() timed('-- a frame', coroutine.yield) end

-- What there is to call

-- The bridges of single things come first: what reaches the whole client may leave it beyond repair.
local entries, early, late, groupOf = {}, {}, {}, {}

local function enlist(entry, group)
  entry.title = entry.class:match '[^.]*$' .. '.' .. entry.name
  if matches(entry.title, excluded) or matches(entry.title, os.getenv 'SKIP') then return end
  if not matches(entry.title, os.getenv 'ONLY' or '.') then return end
  if entry.isVariable and matches(entry.title, onlyRead) then entry.parameters = {} end
  if not groupOf[group] then
    groupOf[group] = {}
    local isEarly = group:find '^luaBridge' and not matches(group, 'CommonBridge EngineBridgeManager UIObjectBridge')
    table.insert(isEarly and early or late, groupOf[group])
  end
  table.insert(groupOf[group], entry)
  table.insert(entries, entry)
end

-- The calls that the game's own scripts make are the examples which are spoilt.
local examples = {}
local function watch(entry)
  local key, real = entry.class .. entry.name, entry.table[entry.name]
  entry.call = examples[key] and examples[key].real or real
  if examples[key] or entry.class == 'Catalogue' then return end
  examples[key] = {real = real}
  rawset(entry.table, entry.name, function(...)
    examples[key].arguments = {...}
    return real(...)
  end)
end

local function enlistAll()
  for _, entry in ipairs(Catalogue.bound()) do
    entry.table = _G
    for name in entry.class:gmatch '[^.]+' do entry.table = entry.table[name] end
    if not entry.isVariable then watch(entry) end
    enlist(entry, entry.class)
  end
  for _, entry in ipairs(Catalogue.described()) do enlist(entry, 'reflected ' .. entry.class) end
end

-- The members of an object that a call has answered are called, too.
local met = {}
local game = common.ReflectCallInstObj(common.ReflectCall('Game', 'Instance'), 'object')  -- the client ends with it
local function meet(entry, result)
  if rawequal(result, game) then return end
  local class = Wild.learn(entry, result)
  if not class or met[class] then return end
  met[class] = true
  for _, member in ipairs(Catalogue.membersOf(type(result) == 'table' and result[1] or result)) do
    member.ofObject = class:match '[^.]*$'
    enlist(member, 'objects of ' .. class)
  end
end

-- Calling

local refusals = {' alone', ' expected', 'several methods', ' is no ', 'instObj null', 'has no public member'}
local function wasRefused(result)
  if type(result) ~= 'string' or not result:find '^error:___' then return false end
  for _, refusal in ipairs(refusals) do
    if result:find(refusal, 1, true) then return true end
  end
end

local function access(entry, object, ...)
  if entry.call then return entry.call(...) end
  if entry.ofObject then return common.ReflectCallInstObj(object, entry.name, ...) end
  if not entry.table then return common.ReflectCall(entry.class, entry.name, ...) end
  if select('#', ...) == 0 then return entry.table[entry.name] end
  entry.table[entry.name] = ...
end

local calls, entered, restore = 0, 0, {}

local function call(entry)
  local object = entry.ofObject and Wild.oneOf(Wild.objects[entry.ofObject])
  local example = entry.call and math.random() < 0.5 and examples[entry.class .. entry.name].arguments
  local arguments = Wild.arguments(entry, example or nil)
  if entry.isVariable then
    local ok, value = timed(entry.title, pcall, access, entry, object)
    meet(entry, value)
    if entry.parameters[1] == '?' then arguments[1] = Wild.like(value, entry) end
    -- Settings get their values back, or the rest would be shaken in a client that does nothing any more.
    if ok and arguments.n > 0 then
      if not entry.table and type(value) == 'number' and value % 1 == 0 and not entry.parameters[1]:find '^[fd]' then value = 0LL + value end
      table.insert(restore, function() access(entry, object, value) end)
    end
  end
  local words = {}
  for i = 1, arguments.n do words[i] = shown(arguments[i]) end
  local before = entry.id and Catalogue.entered(entry.id)
  local ok, result = timed(('%s(%s)'):format(entry.title, table.concat(words, ', ')), pcall, access, entry, object,
                           unpack(arguments, 1, arguments.n))
  calls = calls + 1
  if before and Catalogue.entered(entry.id) > before or not before and ok and not wasRefused(result) then
    entered, entry.wasEntered = entered + 1, true
  end
  if ok then return meet(entry, result) end
  -- Some bridges tell their kinds only when they refuse.
  local at, wanted = tostring(result):match 'argument (%d+): a (%a+) expected'
  if at and entry.parameters[tonumber(at)] == 'Value' then
    entry.parameters[tonumber(at)] = ({number = 'int', boolean = 'bool', string = 'string'})[wanted] or 'Value'
  end
end

local scenes, wholeScenes = 0, 0

local function wait(condition)
  for _ = 1, scenes > 1 and 60 or 600 do
    if condition() then return true end
    frame()
  end
  return false
end

local function renew()
  journal:write '-- the scene is renewed\n'
  scenes = scenes + 1
  local missing = Scene.renew(wait)
  if missing then journal:write('-- it lacks ', missing, '\n') else wholeScenes = wholeScenes + 1 end
  pcall(Scene.show, function(object) meet({class = 'Scene'}, object) end)
end

local function settle()
  frame()
  if #restore > 0 then frame() end  -- the managers run in every second one
  while #restore > 0 do pcall(table.remove(restore)) end
end

local function shake(group)
  local turns = {}
  for _, entry in ipairs(group) do
    local hasChoice = #entry.parameters > 0
    for _ = 1, not hasChoice and 1 or entry.isVariable and math.ceil(TRIES / 3) or TRIES do table.insert(turns, entry) end
  end
  for _, entry in ipairs(shuffled(turns)) do
    call(entry)
    if calls % CALLS_A_FRAME == 0 then settle() end
    if calls % CALLS_A_SCENE == 0 then renew() end
  end
end

-- So that there are objects for the functions that want one.
local function gatherObjects()
  for i = 1, #entries do
    local entry = entries[i]
    if entry.isVariable or #entry.parameters == 0 and matches(entry.name, '^Get ^Create') then
      meet(entry, select(2, timed(entry.title, pcall, access, entry)))
    end
  end
end

local function report()
  local reached = 0
  for _, entry in ipairs(entries) do
    if entry.wasEntered then reached = reached + 1 else journal:write('-- never entered: ', entry.title, '\n') end
  end
  luaBridge.log.BridgeDebuger.SetCorvaLoggerEnable(true)
  print(('%d of %d members were entered, by %d of %d calls; %d of %d scenes were whole'):format(
    reached, #entries, entered, calls, wholeScenes, scenes))
  Tour.check(reached > 0.9 * #entries and wholeScenes > scenes / 2, 'the calls have met a living world')
end

local function run()
  math.randomseed(Tour.seed)
  common.UnloadFirstLoading()
  enlistAll()
  -- From a wild call's callback the next is made, in the middle of whatever the client is doing.
  table.insert(Scene.ids, CallBacks.add(function() if math.random() < 0.2 then call(Wild.oneOf(entries)) end end, true))
  renew()
  gatherObjects()
  for _, groups in ipairs {early, late} do
    while #groups > 0 do shake(table.remove(groups, math.random(#groups))) end
  end
  settle()
  renew()
  report()
  print 'all is shaken'
end

-- By a component of its own, not by Tour.sleep: wild calls stop the clock, and the managers.
local routine
return function()
  if routine then return end  -- a wild call has said again that the start-up is over
  routine = coroutine.create(run)
  common.CreateLuaMono('', 'calls', {Update = function()
    if coroutine.status(routine) ~= 'suspended' then return end
    local ok, why = coroutine.resume(routine)
    if ok then return end
    io.stderr:write(debug.traceback(routine, why), '\n')
    common.ApplicationQuit()
  end})
end
