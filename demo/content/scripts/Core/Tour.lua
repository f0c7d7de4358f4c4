-- For the scripts of tours. Each is a routine that may wait:
--
--   local Tour = require 'Core.Tour'
--   return function()
--     Tour.waitFor(function() return scene.GetLoadProgress() >= 1 end)
--     Tour.check(hero:height() == 0, 'the hero stands on the ground')
--     print('arrived')                          -- what the tour's file waits for
--     Tour.sleep(0.5)
--   end
local Tour = {name = os.getenv 'CLIENT_TOUR', seed = tonumber(os.getenv 'SEED') or 1}

local function resume(routine)
  local ok, why = coroutine.resume(routine)
  if not ok then error(debug.traceback(routine, why), 0) end
end

-- Starts the script of the tour that is played; false when there is none.
function Tour.start()
  if not Tour.name then return false end
  local found, script = pcall(require, 'Tours.' .. Tour.name:gsub('/', '.'))
  if not found and script:find("module 'Tours.", 1, true) then return false end
  if not found then error(script, 0) end
  resume(coroutine.create(script))
  return true
end

function Tour.sleep(seconds)
  local routine = coroutine.running()
  Timer.after(seconds, function() resume(routine) end)
  coroutine.yield()
end

function Tour.waitFor(condition)
  while not condition() do Tour.sleep(0) end
end

-- An error, which fails the tour, unless it is so.
function Tour.check(isSo, what)
  if not isSo then error('it is not so: ' .. what, 2) end
end

-- Gives the tour's file a name for a point of the screen: pixels from the bottom left.
function Tour.place(name, x, y) print(('place %s %d %d'):format(name, x, y)) end

return Tour
