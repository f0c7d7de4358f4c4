-- The volumes and the language, which the device keeps. The client takes its language when it starts.
local Sound, View = require 'Core.Sound', require 'Core.View'
local saved = luaBridge.utils.SettingBridge

local Settings = {view = nil}  -- false while it is on its way
local GROUPS = {music = Sound.MUSIC, sounds = Sound.EFFECTS}
local spoken = saved.ReadValue 'Language'

local function volume(name) return tonumber(saved.ReadValue(name)) or 1 end
for name, group in pairs(GROUPS) do Sound.bridge.SoundSetGroupVolume(group, volume(name)) end

local function close()
  local view = Settings.view
  if not view then return end  -- while the question about the language was on its way
  Settings.view = nil
  for name in pairs(GROUPS) do saved.SetValue(name, ('%.2f'):format(view[name]:GetValue())) end
  View.close(view)
end

local function choose(language)
  if language == saved.ReadValue 'Language' then return end
  saved.SetValue('Language', language)
  if language == spoken then return end
  View.ask('restart', function(yes)
    if not yes then return end
    close()
    luaBridge.phonebridge.PhoneHelperBridge.RestartApplication()
  end)
end

function Settings.open()
  if Settings.view ~= nil then return end
  Settings.view = false
  View.open('settings', {mask = true, onBack = close}, function(view)
    Settings.view = view
    if not view then return end
    for name, group in pairs(GROUPS) do
      view[name].value = volume(name)
      view[name]:AddEventHandler(function() Sound.bridge.SoundSetGroupVolume(group, view[name]:GetValue()) end)
    end
    for _, language in ipairs {'english', 'zh'} do
      view[language].value = language == saved.ReadValue 'Language'
      view[language]:onClick(function() choose(language) end)
    end
    view.close:onClick(close)
  end)
end

return Settings
