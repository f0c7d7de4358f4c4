-- What the program tells of, to all who want to hear it; /engine/lua/EventMgr.h names the events and their values.
--
--   Events.on('ApplicationPause', function(paused) ... end)
local Events, handlers = {}, {}

function Events.on(name, handler)
  handlers[name] = handlers[name] or {}
  table.insert(handlers[name], handler)
end

local function raised(name, value)
  for _, handler in ipairs(handlers[name] or {}) do attempt(handler, value) end
end
LuaEventMgr.InstRaiseEvent, LuaEventMgr.InstRaiseEventBool, LuaEventMgr.InstRaiseEventInt = raised, raised, raised

return Events
