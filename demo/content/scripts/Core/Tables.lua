-- The global tables in which the program calls the scripts. A function that no script has written yet exists all the
-- same: it prints how it was called, the first time.
local names = {
  'CallTimer', 'CharacterMgr', 'ChatCacheMgr', 'ClickStreamMgr', 'GameMapManager', 'LoginManager', 'LostHpManager',
  'LuaCustomResourceMgr', 'LuaDisplayBridgeManager', 'LuaEventMgr', 'LuaExtraPackageLoaderController', 'LuaGlobal',
  'LuaGlobalData', 'LuaHttpManager', 'LuaOffLineReconnect', 'LuaPhoneReceive', 'LuaSoundBridgeMgr', 'LuaSyloReceive',
  'LuaUrlLoadTexture', 'MainViewMgr', 'RoleRotateMgr', 'SocketManager', 'StoryViewMgr', 'UIShowMgr',
  'UpLoadLogControl',
}

local function described(value)
  return type(value) == 'table' and '{...}' or tostring(value)
end

for _, name in ipairs(names) do
  _G[name] = setmetatable({}, {__index = function(self, what)
    local function quiet() end
    local function tell(...)
      local all = {}
      for i = 1, select('#', ...) do all[i] = described((select(i, ...))) end
      print(name .. '.' .. what .. '(' .. table.concat(all, ', ') .. ')')
      rawset(self, what, quiet)
    end
    rawset(self, what, tell)
    return tell
  end})
end

-- Those that the program expects an answer from.
function UIShowMgr.IsStoryOut_Get() return false end
function UIShowMgr.GetShieldUIDs() return {} end
function GameMapManager.Get_MapMask_TransparentMapID() return {} end
function LuaGlobal.GetShouldLockMsg() return false end
function LuaGlobal.collectgarbage_count() return math.floor(collectgarbage('count')) end
-- The back key. A game that also asks whether to leave writes its own, like Game/Game.lua.
function LuaGlobal.ShowExit() require('Core.View').back() end
