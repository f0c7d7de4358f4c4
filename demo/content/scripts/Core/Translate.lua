-- A line of text in the player's language, by the `texts` of content/languages; as it is when they lack it.
--
--   local tr = require 'Core.Translate'
--   view.price.text = tr('Sell for %d'):format(25)
--
-- Call it where the text is shown: the top of a file runs before an update brings its words.
local common = luaBridge.EngineBridge.CommonBridge

-- The dictionary holds line ends as \n.
return function(text)
  local found = common.ReflectCallInst('Localization', 'Inst', nil, 'Get', (text:gsub('\n', '\\n')))
  return (found:gsub('\\n', '\n'))
end
