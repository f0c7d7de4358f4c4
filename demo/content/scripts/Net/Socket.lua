-- The connection to the game server.
--
--   Socket.on(2002, function(message) print(message.from .. ': ' .. message.text) end)    -- the latest handler counts
--   Socket.connect('127.0.0.1', 9000)
--   Socket.send(1002, function(out) out.WriteBigString('hello') end)
--
-- Messages.lua tells what is in them.
local bridge = luaBridge.EngineBridge.SocketBridge
local layouts = require 'Net.Messages'

Socket = {}

local handlers = {}
function Socket.on(id, handler) handlers[id] = handler end

function Socket.connect(host, port) bridge.F_Connect(host, port, true, false, true) end

function Socket.close() bridge.F_Close(false, false, true) end

-- False without a connection. One that is still being made would end with a message.
function Socket.send(id, write)
  if bridge.IsCreateThread(true) and not bridge.IsConnected(true) then return false end
  bridge.ResetWriteProtoStreamBuffer()
  if write then write(ProtoBridge) end
  return bridge.F_Send(id, true)
end

-- The program fills these with the values of all messages that came, by kind.
SocketPoolData = {poolIntList = {}, poolStringList = {}, poolFloatList = {}, poolUIntList = {},
                  poolTypeDataLengthList = {}}

-- Takes the values in the order in which a message holds them.
local Reader = {}
Reader.__index = Reader
local function taker(list, kind)
  return function(self)
    self[kind] = self[kind] + 1
    return SocketPoolData[list][self[kind]]
  end
end
Reader.int, Reader.float = taker('poolIntList', 1), taker('poolFloatList', 2)
Reader.text, Reader.half = taker('poolStringList', 3), taker('poolUIntList', 4)

function Reader:long()
  local high = self:half()
  return luaBridge.EngineBridge.CommonBridge.LongToNum(high, self:half())
end

function Reader:bool() return self:int() ~= 0 end

-- Without an id it stands before the fields, and is -1 when the server has none.
function Reader:message(id)
  id = id or self:int()
  if id == -1 then return nil end
  local layout = assert(layouts[id], 'Messages.lua lacks message ' .. tostring(id))
  local message = {}
  for _, field in ipairs(layout) do message[field[1]] = self[field[2]](self) end
  return message
end

-- What lists and maps hold, by the numbers of the server's layout. Others are messages.
local items = {[-2] = 'bool', [-3] = 'int', [-5] = 'int', [-6] = 'int', [-7] = 'long', [-8] = 'float', [-18] = 'text'}
function Reader:item(kind) return self[items[kind] or 'message'](self, kind) end

function Reader:list()
  if self:int() == -1 then return {} end  -- its own kind, or that the server has none
  local count, list = self:int(), {}
  if count == 0 then return list end
  self:int()  -- all items are of one kind
  local kind = self:int()
  for i = 1, count do list[i] = self:item(kind) end
  return list
end

function Reader:map()
  if self:int() == -1 then return {} end
  local count, map = self:int(), {}
  if count == 0 then return map end
  self:int()  -- one kind of keys, one of values
  local keys, values = self:int(), self:int()
  for _ = 1, count do
    local key = self:item(keys)
    map[key] = self:item(values)
  end
  return map
end

for id, layout in pairs(layouts) do
  for _, field in ipairs(layout) do
    if not Reader[field[2]] then
      error(('Messages.lua: message %d: %s has the kind "%s", which doesn\'t exist'):format(id, field[1], field[2]), 0)
    end
  end
end

function SocketManager.ReceiveSocketMessage(ints, strings, floats, counts, uints)
  local read, ends = setmetatable({0, 0, 0, 0}, Reader), {0, 0, 0, 0}
  local received = {}
  for m = 0, counts - 1, 4 do
    for kind = 1, 4 do ends[kind] = ends[kind] + SocketPoolData.poolTypeDataLengthList[m + kind] end
    local id = read:int()
    if layouts[id] then
      local fits, message = pcall(read.message, read, id)
      local fault = not fits and message
      for kind = 1, 4 do
        if read[kind] ~= ends[kind] then fault = fault or 'Messages.lua and the server\'s layout tell of different fields' end
      end
      if fault then print(('message %d: %s'):format(id, fault)) else received[#received + 1] = {id, message} end
    else
      print('a message that Messages.lua lacks: ' .. tostring(id))
    end
    for kind = 1, 4 do read[kind] = ends[kind] end
  end
  for _, one in ipairs(received) do
    local handler = handlers[one[1]]
    if handler then attempt(handler, one[2]) else print('nobody waits for message ' .. one[1]) end
  end
end
