-- The main screen, with the talk of the valley. Until it is loaded, nothing is shown and the talk is kept.
local View = require 'Core.View'
local tr = require 'Core.Translate'

local Screen = {view = nil}
local LINES, GREETER = 3, 'The gatekeeper'
local talk = {}

function Screen.showHero(hero)
  if Screen.view then Screen.view.name.text, Screen.view.gold.text = hero.name, tostring(hero.gold) end
end

function Screen.showTask(task)
  for name in ('meet hunt done'):gmatch '%a+' do Screen.view[name]:SetActive(name == task) end
end

function Screen.showStick(isDragged) Screen.view.rest:SetActive(not isDragged) end

function Screen.showCutOff(isSo)
  if Screen.view then Screen.view.cutOff:SetActive(isSo) end
end

-- The latest messages that fit.
local function showTalk()
  local lines = Screen.view and Screen.view.lines
  while lines do
    lines:Clear()
    lines:SetTxt(table.concat(talk, '\n'))
    if #talk <= 1 or lines:GetLineNum() <= LINES then return end
    table.remove(talk, 1)
  end
end

Socket.on(2002, function(message)
  print(message.from .. ': ' .. message.text)
  if message.from == GREETER then message = {from = tr(GREETER), text = tr(message.text)} end  -- players' words stay
  -- Brackets would be markup, and markers icons: a red packet that nobody has given.
  local function plain(text) return (text:gsub('%[', '('):gsub('%]', ')'):gsub('([&$]%u%u)%*', '%1 *')) end
  table.insert(talk, ('[FFD978]%s[-]: %s'):format(plain(message.from), plain(message.text)))
  showTalk()
end)

local function say()
  local text = Screen.view.say:GetValue()
  if text ~= '' and Socket.send(1002, function(out) out.WriteBigString(text) end) then Screen.view.say:SetValue '' end
end

-- `buttons` has a function for each, by its name.
function Screen.open(buttons, opened)
  View.load('ui_chat_face', function()
    View.open('main', {layer = 'DefaultUI'}, function(view)
      if not view then return end
      Screen.view = view
      for name, tapped in pairs(buttons) do view[name]:onClick(function() tapped() end) end
      view.say:AddSubmitEventHandler(say)
      showTalk()
      opened()
    end)
  end)
end

return Screen
