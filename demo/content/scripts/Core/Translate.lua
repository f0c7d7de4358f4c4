-- A line of text in the player's language, by the `texts` of content/languages; as it is when they lack it.
--
--   local tr = require 'Core.Translate'
--   view.price.text = tr('Sell for %d'):format(25)
local common = luaBridge.EngineBridge.CommonBridge

return function(text) return common.ReflectCallInst('Localization', 'Inst', nil, 'Get', text) end
