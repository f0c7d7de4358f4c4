-- Calls a function later.
--
--   Timer.after(3, function() print 'three seconds have gone' end)
Timer = {}

local waiting, always = {}, {}

function Timer.after(seconds, call)
  if type(seconds) ~= 'number' or type(call) ~= 'function' then error('Timer.after wants seconds and a function', 2) end
  waiting[#waiting + 1] = {left = seconds, call = call}
end

function Timer.eachFrame(call) always[#always + 1] = call end

function Timer.frame()
  for _, call in ipairs(always) do attempt(call) end
end

-- The program calls this in each logic frame, about every second one. The delta that it adds is that of one frame only.
local before
function CallTimer.SingletonUpdate(time)
  local delta = time - (before or time)
  before = time
  local due = {}
  for i = #waiting, 1, -1 do
    local one = waiting[i]
    one.left = one.left - delta
    if one.left <= 0 then table.insert(due, 1, table.remove(waiting, i)) end
  end
  for _, one in ipairs(due) do attempt(one.call) end
end
