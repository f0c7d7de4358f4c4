-- What the program calls in the course of the scripts' life. Update and UpdatePre would run in every frame.
LuaEngineBridge = {}

-- The engine is there, its managers are being made.
function LuaEngineBridge.BeginAddSingleton() end

function LuaEngineBridge.EndAddSingleton()
  print('scripts: started')
end

-- The program ends.
function LuaEngineBridge.End() end
