-- The main screen, with the talk of the valley. Until it is loaded, nothing is shown and the talk is kept.
local View = require 'Core.View'
local short, tr = require 'Core.Short', require 'Core.Translate'

local Screen = {
  view = nil,
  isCutOff = false,  -- the server is gone, or doesn't know yet who he is
}
local KEPT, ROW, GREETER = 40, 25, 'The gatekeeper'
local LONGEST_NAME, LONGEST_TEXT, QUIET_SECONDS = 20, 500, 10
local talk = {}  -- what was said before the screen was there
local lines, below = {}, 0  -- the latest is the last; where the next one begins

function Screen.showHero(hero)
  if Screen.view then Screen.view.name.text, Screen.view.gold.text = hero.name, tostring(hero.gold) end
end

function Screen.showTask(task)
  for name in ('meet hunt done'):gmatch '%a+' do Screen.view[name]:SetActive(name == task) end
end

function Screen.showStick(isDragged) Screen.view.rest:SetActive(not isDragged) end

function Screen.showCutOff(isSo)
  Screen.isCutOff = isSo
  if Screen.view then Screen.view.cutOff:SetActive(isSo) end
end

local function readsOlder() return Screen.view.history:shouldMoveVertically() and Screen.view.bar:GetScrollValue() < 0.99 end

-- The talk fades when nobody has said anything for a while, so that the world is seen there; but not while the player
-- writes or reads.
local shown = 0  -- how often
local function uncover()
  shown = shown + 1
  local this, talkOf = shown, Screen.view.spoken
  local function unlessShown(call) return function() return this == shown and call() end end
  talkOf:SetActive(true)
  talkOf:PlayReverse()
  Timer.after(QUIET_SECONDS, unlessShown(function()
    if Screen.view.say:GetIsSelected() or readsOlder() then return uncover() end
    talkOf:PlayForward()
    Timer.after(0.5, unlessShown(function() talkOf:SetActive(false) end))  -- or it would catch taps
  end))
end

-- The name has a label of its own, over blanks: behind its eastern letters English words would break anywhere.
-- Goes on to the latest message, unless the player reads older ones.
local function showTalk(message)
  uncover()
  local view, isReading = Screen.view, readsOlder()
  local line = #lines < KEPT and view.line:copy() or table.remove(lines, 1)
  table.insert(lines, line)
  line:SetActive(true)
  line.from.text = message.from .. ':'
  local function width(text) return line.words:CalculateTxtSize(text, 1000, 0).x end
  line.words:Clear()
  line.words:SetTxt((' '):rep(math.floor(width(message.from .. ':') / width ' ' + 1.5)) .. message.text)
  line.localPosition = {0, below, 0}
  below = below - ROW * line.words:GetLineNum()
  if isReading then view.history:UpdateScrollbars(true) else view.history:ResetPosition() end
end

Socket.on(2002, function(message)
  message = {from = short(message.from, LONGEST_NAME), text = short(message.text, LONGEST_TEXT)}
  print(message.from .. ': ' .. message.text)
  if message.from == GREETER then message = {from = tr(GREETER), text = tr(message.text)} end  -- players' words stay
  -- Brackets would be markup, and markers icons: a red packet that nobody has given.
  local function plain(text)
    return (text:gsub('%[', '('):gsub('%]', ')'):gsub('([&$]%u%u)%*', '%1 *'):gsub('#f(3[34])', '#f %1'))
  end
  message = {from = plain(message.from), text = plain(message.text)}
  if Screen.view then showTalk(message) else table.insert(talk, message) end
end)

local function say()
  local text = Screen.view.say:GetValue()
  if not text:find '%S' or Screen.isCutOff then return end
  if not Socket.send(1002, function(out) out.WriteBigString(text) end) then return end
  Screen.view.say:SetValue ''
  Screen.view.history:ResetPosition()  -- he wants to see it
  Timer.after(0, function() Screen.view.say:SetSelected(true) end)  -- and may go on
end

-- `buttons` has a function for each, by its name.
function Screen.open(buttons, opened)
  View.load('ui_chat_face', function()
    View.open('main', {layer = 'DefaultUI'}, function(view)
      if not view then return end
      Screen.view = view
      for name, tapped in pairs(buttons) do view[name]:onClick(function() return View.hasJustClosed() or tapped() end) end
      view.say:AddSubmitEventHandler(say)
      view.say:onClick(uncover)
      for _, message in ipairs(talk) do showTalk(message) end
      opened()
    end)
  end)
end

return Screen
