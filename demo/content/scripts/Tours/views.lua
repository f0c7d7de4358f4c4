-- The road of a view: loaded, opened, stacked, tapped, closed; and one that doesn't exist.
local Tour = require 'Core.Tour'
local View = require 'Core.View'
local show = CCore.UI.UIShowFacade

local function open(name, options)
  local told
  View.open(name, options, function(view) told = {view} end)
  Tour.waitFor(function() return told end)
  Tour.sleep(0.2)
  return told[1]
end

return function()
  local login = open('login', {})
  luaBridge.EngineBridge.CommonBridge.UnloadFirstLoading()
  login.news.text = 'The valley 山谷 is open.'
  Tour.check(login.news:text() == 'The valley 山谷 is open.', 'a label keeps its text')
  Tour.check(show.GetObjRootPanelDepth(login.findId) == 6012, 'the first view lies at the bottom of its layer')
  Tour.check(open('nowhere', {}) == nil, 'a view that is missing is told as nil')
  print('the login is open')

  for _, item in ipairs {'jade_sword', 'gourd'} do
    local closed
    Tour.sleep(2)
    View.alert('A gift', 'The smith has left something at the gate for you.', item, function() closed = true end)
    Tour.waitFor(show.GetCurMaskState)
    Tour.waitFor(function() return CCore.UI.UIResFacade.IsResLoaded 'items1' end)
    print('the alert is open')
    Tour.waitFor(function() return closed end)
    Tour.check(not show.GetCurMaskState(), 'the mask goes with the alert')
  end
  print('both were closed')
end
