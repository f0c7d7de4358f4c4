-- The login scene, on which the player looks at the roles and chooses one.
--
--   View.open('roles', {onBack = function() return Roles.back() end}, function(view)
--     Roles.choose(view, function(role) ... end)
--   end)
local Photo = require 'Core.Photo'
local tr = require 'Core.Translate'
local stage = luaBridge.manager.OriginSceneBridgeManager

local Roles = {
  -- By their keys in installation/scenes/terrace; a button of the view has each one's name.
  {name = 'swordsman', title = 'A swordsman of the eastern gate'},
  {name = 'healer', title = 'A healer from the mill'},
  back = function() return false end,  -- the back key throws a photo away
}
local BACK, REST = 2, 0  -- of the figures' parameter playState

local function record(milestone) luaBridge.EngineBridge.CommonBridge.ReflectCall('RuntimeRecorder', milestone) end

local function entering(clip) print('the clip ' .. clip .. ' begins') end

local function entered(clip)
  print('the clip ' .. clip .. ' has ended')
  stage.SetIntState(BACK, 'playState')
end

local function album(view)
  local function open(isOpen)
    view.album:SetActive(isOpen)
    view.choice:SetActive(not isOpen)
  end
  function Roles.back()
    if not view.album:activeSelf() then return false end
    open(false)
  end
  view.close:onClick(Roles.back)
  view.photo:onClick(function()
    view.choice:SetActive(false)
    Photo.take(view.picture, view.frame, function()
      open(true)
      print('the photo is taken')
    end)
  end)
  view.keep:onClick(function()
    Photo.keep()
    open(false)
  end)
  view.share:onClick(function() Photo.share(function(path) print('the picture to share is ' .. path) end) end)
end

function Roles.choose(view, done)
  record 'OnBeforeCreateChoosePlayerUI'
  local chosen
  view.enter.IsEnabled = false
  for key, role in ipairs(Roles) do
    view[role.name]:onClick(function()
      if chosen == role then return end
      if chosen then view[chosen.name].normalSprite = 'button_dark' end
      view[role.name].normalSprite = 'button'
      chosen, view.title.text, view.enter.IsEnabled = role, tr(role.title), true
      stage.Select(key)
      stage.SetIntState(REST, 'playState')
    end)
  end
  album(view)
  view.enter:onClick(function()
    Photo.forget()
    stage.UnloadScene()
    done(chosen)
  end)
  stage.InitShowCreateRole(view:callback(entering), view:callback(entered))
  stage.LoadScene('terrace', view:callback(function()
    record 'OnAfterCreateChoosePlayerUI'
    print('the stage is set')
  end))
end

return Roles
