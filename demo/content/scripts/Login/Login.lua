-- The login: asks the content server which game servers there are, the player who he is, and says hello to his server.
local http = luaBridge.EngineBridge.HttpBridge
local common = luaBridge.EngineBridge.CommonBridge
local BuildConfig = CCore.Config.BuildConfig
local Events = require 'Core.Events'
local Game = require 'Game.Game'
local View = require 'Core.View'
local tr = require 'Core.Translate'

local view  -- none when it can't be loaded: then the loading screen tells how it goes
local player, gate = 'Lin', nil

local function tell(text, more)
  local shown = more and tr(text) .. ' ' .. tr(more) or tr(text)
  if view then
    view.status.text = shown
  elseif not Game.hasBegun then
    common.ShowFirstLoading(shown, true, 0)
  end
  print(more and text .. ' ' .. more or text)
end

-- `servers.txt` has a line for each: "127.0.0.1:9000 The eastern gate", or with a name or "[::1]" in place of these
-- numbers. When it can't be had, or the disk is full, the last one counts. None are told when there is none.
local function askForServers(told)
  local file = BuildConfig.GetWritePath() .. '/servers.txt'
  local function ask(isNew)
    http.DownloadStringFile(BuildConfig.serversUrl, file, CallBacks.add(function(text)
      local servers = {}
      for host, port, name in text:gmatch '%[?([^%s%]]+)%]?:(%d+) *([^\r\n]*)' do
        table.insert(servers, {host = host, port = tonumber(port), name = name ~= '' and name or host .. ':' .. port})
      end
      if isNew and not servers[1] then return ask(false) end
      told(servers)
    end), isNew, isNew)
  end
  ask(true)
end

local function offer(servers)
  if not view then return end  -- he is in already
  if not servers[1] then
    tell('The list of servers can\'t be had.', 'Trying again in 3 seconds.')
    return Timer.after(3, function() askForServers(offer) end)
  end
  for _, server in ipairs(servers) do view.server:AddItem(tr(server.name)) end
  view.server.Value = tr(servers[1].name)
  tell 'The gate is open. Any name and password will do.'
end

-- The cursor goes where something is missing.
local function select(field) Timer.after(0, function() return view and field:SetSelected(true) end) end

local function askFor(field, text)
  tell(text)
  select(field)
end

-- The demo's server keeps no accounts, so the password goes nowhere.
local function submit()
  if not view.enter:GetIsEnabled() then return end
  player = view.player:GetValue():match '^%s*(.-)%s*$'
  if player == '' then return askFor(view.player, 'The gatekeeper asks for your name.') end
  if view.password:GetValue() == '' then return askFor(view.password, 'The gatekeeper asks for your password.') end
  view.player:SaveValue()
  view.enter.IsEnabled = false
  LoginManager.enter()
end

local function show(opened)
  view = opened
  common.ReflectCall('RuntimeRecorder', 'OnAfterCreateAccountUI')
  if view then
    view.news.text = tr(require 'World.News')
    view.enter:onClick(submit)
    view.player:AddSubmitEventHandler(function() select(view.password) end)
    view.password:AddSubmitEventHandler(submit)
    common.UnloadFirstLoading()
  end
  require('Core.Sound').music 'valley'
  if view then askForServers(offer) else LoginManager.enter() end
end

-- The tables are there; the start-up still has a step to go.
function UIShowMgr.InstOpenLogin()
  print('login: ' .. require('World.News'))
end

function LoginManager.open()
  common.ReflectCall('RuntimeRecorder', 'OnBeforeCreateAccountUI')
  View.open('login', {}, show)
end

-- The start-up is over.
function LoginManager.AllFirstMeetComplete()
  -- Files that are missing or have the wrong size are fetched again.
  common.ReflectCall('Game', 'LiteCheck')
  if not require('Core.Tour').start() then LoginManager.open() end
end

-- Whatever goes wrong, the player is let in as soon as the servers are well again.
local tries, entered, isWaiting = 0, false, false

-- Every message that can't be sent meanwhile is another failure, and must not put the next try off.
local function again(what)
  if isWaiting then return end
  tries, isWaiting = tries + 1, true
  tell(what, 'Trying again in 3 seconds.')
  Timer.after(3, function()
    isWaiting = false
    if not entered then LoginManager.enter() end
  end)
end

function LoginManager.enter()
  askForServers(function(servers)
    local chosen = servers[1]
    if not chosen then return again 'The list of servers can\'t be had.' end
    gate = view and view.server:GetValue() or gate  -- he may choose another one while this one doesn't answer
    for _, server in ipairs(servers) do
      if tr(server.name) == gate then chosen = server end
    end
    tell('On the way:', chosen.name)
    Socket.connect(chosen.host, chosen.port)
    local this = tries
    Timer.after(10, function()
      if entered or this ~= tries then return end
      Socket.close()
      again 'The game server says nothing.'
    end)
  end)
end

local function cutOff()
  entered = false
  Game.isCutOff()
  again 'There is no connection to the game server.'
end

Events.on('SocketError', cutOff)

-- A line can die without a word, so the server is asked every other second. The beats count too, or a game that was
-- paused would blame the server.
local unanswered, heardAt = 0, os.time()
local function heard() unanswered, heardAt = 0, os.time() end
Socket.on(2003, heard)

local function beat()
  Timer.after(2, beat)
  if not entered then return heard() end
  heardAt = math.min(heardAt, os.time())  -- somebody may set the clock back
  if unanswered >= 3 and os.time() - heardAt >= 8 then
    Socket.close()
    return cutOff()
  end
  unanswered = unanswered + 1
  Socket.send(1003)
end
beat()

-- The server has told how its messages look.
function LoginManager.SendLogin()
  Socket.send(1001, function(out) out.WriteBigString(player) end)
end

Socket.on(2001, function(me)
  entered = true
  print('login: ' .. me.name)
  if view then view.window:PlayForward() end
  Game.enter(me, function()
    if view then View.close(view) end
    view = nil
  end)
end)
