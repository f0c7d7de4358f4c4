-- The login: asks the content server where the game server is, and says hello to it.
local http = luaBridge.EngineBridge.HttpBridge
local common = luaBridge.EngineBridge.CommonBridge
local BuildConfig = CCore.Config.BuildConfig

-- There is no view to enter the valley with yet, so the loading screen tells how it goes.
local function tell(text)
  common.ShowFirstLoading(text, true, 0)
  print(text)
end

-- The program wants the login view. This world prints what the server has to say instead.
function UIShowMgr.InstOpenLogin()
  print('login: ' .. require('World.News'))
end

-- The start-up is over.
function LoginManager.AllFirstMeetComplete()
  -- Files that are missing or have the wrong size are fetched again.
  common.ReflectCall('Game', 'LiteCheck')
  if not require('Core.Tour').start() then LoginManager.enter() end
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
  print(('login: %s, with %d figures around and %d kinds of things in the bag')
        :format(me.name, #me.figures, (function(n) for _ in pairs(me.bag) do n = n + 1 end return n end)(0)))
end)

Socket.on(2002, function(message) tell(message.from .. ': ' .. message.text) end)
