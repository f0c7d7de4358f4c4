-- The login: asks the content server where the game server is, and says hello to it.
local http = luaBridge.EngineBridge.HttpBridge
local common = luaBridge.EngineBridge.CommonBridge
local BuildConfig = CCore.Config.BuildConfig
local View = require 'Core.View'

local view  -- none when it can't be loaded: then the loading screen tells how it goes

local function tell(text)
  if view then view.status.text = text else common.ShowFirstLoading(text, true, 0) end
  print(text)
end

local function show(opened)
  view = opened
  if view then
    view.news.text = require 'World.News'
    common.UnloadFirstLoading()
  end
  LoginManager.enter()
end

-- The tables are there; the start-up still has a step to go.
function UIShowMgr.InstOpenLogin()
  print('login: ' .. require('World.News'))
end

-- The start-up is over.
function LoginManager.AllFirstMeetComplete()
  -- Files that are missing or have the wrong size are fetched again.
  common.ReflectCall('Game', 'LiteCheck')
  if not require('Core.Tour').start() then View.open('login', {}, show) end
end

-- Whatever goes wrong, the player is let in as soon as the servers are well again.
local tries, entered = 0, false

local function again(what)
  tries = tries + 1
  local this = tries
  tell(what .. ' Trying again in 3 seconds.')
  Timer.after(3, function() if this == tries then LoginManager.enter() end end)
end

function LoginManager.enter()
  local file = BuildConfig.GetWritePath() .. '/servers.txt'
  http.DownloadStringFile(BuildConfig.serversUrl, file, CallBacks.add(function(text)
    local host, port = text:match '^([%d.]+):(%d+)'
    if not host then return again 'The list of servers can\'t be had.' end
    if view then view.server.text = host .. ':' .. port end
    Socket.connect(host, tonumber(port))
    local this = tries
    Timer.after(10, function()
      if entered or this ~= tries then return end
      Socket.close()
      again 'The game server says nothing.'
    end)
  end), true, true)
end

function LuaEventMgr.InstRaiseEvent(event)
  if event ~= 'SocketError' then return end
  entered = false
  again 'There is no connection to the game server.'
end

-- The server has told how its messages look.
function LoginManager.SendLogin()
  Socket.send(1001, function(out) out.WriteBigString('Lin') end)
end

Socket.on(2001, function(me)
  entered = true
  if view then view.player.text = me.name end
  print(('login: %s, with %d figures around and %d kinds of things in the bag')
        :format(me.name, #me.figures, (function(n) for _ in pairs(me.bag) do n = n + 1 end return n end)(0)))
end)

Socket.on(2002, function(message) tell(message.from .. ': ' .. message.text) end)
