-- The login: asks the content server where the game server is, and says hello to it.
local http = luaBridge.EngineBridge.HttpBridge
local BuildConfig = CCore.Config.BuildConfig

-- The program wants the login view. This world prints what the server has to say instead.
function UIShowMgr.InstOpenLogin()
  print('login: ' .. require('World.News'))
end

-- The start-up is over.
function LoginManager.AllFirstMeetComplete()
  -- Files that are missing or have the wrong size are fetched again.
  luaBridge.EngineBridge.CommonBridge.ReflectCall('Game', 'LiteCheck')

  local file = BuildConfig.GetWritePath() .. '/servers.txt'
  http.DownloadStringFile(BuildConfig.serversUrl, file, CallBacks.add(function(text)
    local host, port = text:match '^([%d.]+):(%d+)'
    if not host then return print('login: the list of servers can\'t be had') end
    Socket.connect(host, tonumber(port))
  end), true, true)
end

-- The server has told how its messages look.
function LoginManager.SendLogin()
  Socket.send(1001, function(out) out.WriteBigString('Lin') end)
end

Socket.on(2001, function(me)
  print(('login: %s, with %d figures around and %d kinds of things in the bag')
        :format(me.name, #me.figures, (function(n) for _ in pairs(me.bag) do n = n + 1 end return n end)(0)))
end)

-- There is no view to enter the valley with yet, so the loading screen tells what the server says.
Socket.on(2002, function(message)
  local text = message.from .. ': ' .. message.text
  luaBridge.EngineBridge.CommonBridge.ShowFirstLoading(text, true, 0)
  print(text)
end)
