-- What the program calls in the course of the scripts' life.
LuaEngineBridge = {}

-- The engine is there, its managers are being made.
function LuaEngineBridge.BeginAddSingleton() end

function LuaEngineBridge.EndAddSingleton()
  print('scripts: started')
end

-- In every frame, after the figures have moved.
function LuaEngineBridge.Update() Timer.frame() end

-- The program ends.
function LuaEngineBridge.End() end
