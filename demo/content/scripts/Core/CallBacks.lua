-- The program reports what happens under numbers that scripts choose. It waits for a frame's end and tells all reports
-- of one kind at once, their values in columns.
--
--   local id = CallBacks.add(function(text) print('it says ' .. text) end)
--   http.DownloadStringFile(url, path, id, true, true)
CallBacks = {}

local waiting, last = {}, 0

-- The number under which this function is called; `keep`: more than once.
function CallBacks.add(call, keep)
  if type(call) ~= 'function' then error('a callback is a function, not ' .. type(call), 2) end
  last = last + 1
  waiting[last] = {call = call, keep = keep}
  return last
end

function CallBacks.remove(id) waiting[id] = nil end

local function deliver(kind, id, ...)
  local one = waiting[id]
  if not one then return print(kind .. ' for ' .. tostring(id) .. ', which nobody waits for') end
  if not one.keep then waiting[id] = nil end
  attempt(one.call, ...)
end

-- The values of each kind behind the number. "vector" are two floats of one column, "list" is a length in one column
-- and as many whole numbers in the next.
local kinds = {
  CallVoidDelegateList = 'int int',
  CallParam2Dic = 'int int',
  CallOnAEventEndDic = '',
  CallOnElementBeAttackedDic = 'uint int uint int int',
  CallOnElementConfigTimeDic = 'uint int uint int int',
  CallOnPlayCombineComDic = 'int uint',
  CallBoolDelegateDic = 'int bool',
  CallFloatDelegateDic = 'int float',
  CallFloat2DelegateDic = 'float float',
  CallObjectDelegateDic = 'int int',
  CallKeyCodeDelegateDic = 'int int',
  CallOnFinishedDic = '',
  CallEventCallbackDic = '',
  CallTabSelectHandlerDic = 'int',
  CallOnEngineSoundPlayEndDic = 'int',
  CallLoadCompleteDic = 'list',
  CallIntArrDic = 'list',
  CallOnDragStartNotificationDic = '',
  CallOnDragFinishedNotificationDic = '',
  CallOnDragingNotification = 'vector vector',
  CallOnInitedDisplayObjectDic = 'uint',
  CallStringDelegateList = 'string',
  CallOnVoiceDelegateList = '',
  CallOnMutilTouchEndList = 'int',
  CallOnMutilTouchOneEndList = 'int',
  CallOnMutilTouchList = 'int float float',
  CallOnMutilTouchMoveList = 'int float float float float',
  CallOnMutilTouchStationaryList = 'int float float',
}

LuaCallBackMgr = {}
for type, count in pairs {int = 6, uint = 5, string = 5, float = 5, bool = 5} do
  for i = 0, count - 1 do LuaCallBackMgr['CallOnTouchDic_' .. type .. 'Buffer' .. i] = {} end
end

local function column(type, number) return LuaCallBackMgr['CallOnTouchDic_' .. type .. 'Buffer' .. number] end

for kind, types in pairs(kinds) do
  LuaCallBackMgr[kind] = function(count)
    local reports, taken = {}, 0  -- of a list's column
    for i = 1, count do
      local report, used = {column('int', 0)[i]}, {int = 1}
      local function next(type)
        local number = used[type] or 0
        used[type] = number + 1
        return column(type, number)
      end
      for type in types:gmatch '%a+' do
        if type == 'vector' then
          local both = next 'float'
          report[#report + 1] = {x = both[2 * i - 1], y = both[2 * i]}
        elseif type == 'list' then
          local length, all, list = next('int')[i], next 'int', {}
          for k = 1, length do list[k] = all[taken + k] end
          taken = taken + length
          report[#report + 1] = list
        else
          report[#report + 1] = next(type)[i]
        end
      end
      reports[i] = report
    end
    -- A handler may cause reports that use the columns again.
    for _, report in ipairs(reports) do deliver(kind, unpack(report)) end
  end
end

-- These are told at once.
for _, kind in ipairs {
  'ForceCallOnTouch', 'CallListLoadComplete', 'CallOnMoveEndDicWithOutDelay',
  'CallPagehandler', 'CallBoolDelegate', 'CallOnDragStartNotification', 'CallOnDragFinishedNotification',
} do
  LuaCallBackMgr[kind] = function(...) deliver(kind, ...) end
end

-- A load that was called off is not reported.
LuaCallBackMgr.RemoveCallBackLoadComplete = CallBacks.remove

function LuaCallBackMgr.CallOnScreenResizeDic(ids)
  for _, id in ipairs(ids) do deliver('CallOnScreenResizeDic', id) end
end
