-- The pages of the gallery; the controls answer the finger, and the tweens run.
local Tour = require 'Core.Tour'
local View = require 'Core.View'

local function place(view, names)
  for name in names:gmatch '%S+' do Tour.place(name, view[name]:onScreen()) end
end

-- What each page needs when it first shows, and what the tour then waits for.
local pages, order = {}, {'sprites', 'labels', 'clips', 'controls', 'tweens'}

function pages.sprites() end

function pages.labels(view)
  view.faces:SetTxt('Hello #f01 #f05 #f03')
  view.link:onClick(function() print('the link leads to the ' .. view.link:GetUrlAtCharacterIndex(24)) end)
  place(view, 'link')
end

function pages.clips(view)
  return 'the third is in the middle', function() return math.abs(view.axe:onScreen() - view.title:onScreen()) < 2 end
end

function pages.controls(view)
  view.locked.IsEnabled = false
  view.experience:DoF_SetValue(30, 100)
  view.gain:onClick(function() view.experience:DoF_SetValue(80, 100) end)
  view.stages:SetStageNum({100}, {0.5, 0.5}, 1000)
  view.stages:F_SetValueEx(80, 400)
  view.leaves:PageSetting(1, 5, false)
  place(view, 'gain shadows night quality slider next amount colour')
  return 'all controls have answered', function()
    return view.shadows:GetValue() and view.night:GetValue() and not view.day:GetValue() and
           view.quality:GetValue() == 'High' and view.slider:GetValue() > 0.7 and view.leaves:GetCurrentPage() == 2 and
           view.amount:GetValue() == '42' and view.experience:GetW1() > 160
  end
end

function pages.tweens(view)
  place(view, 'chest')
  return 'the chest has grown', function() return view.chest:GetValue().x == 1.5 end
end

local function tellWhen(what, isSo)
  if isSo() then print(what) else Timer.after(0, function() tellWhen(what, isSo) end) end
end

local function begin(view, name)
  if not pages[name] then return end
  local what, isSo = pages[name](view)
  pages[name] = nil
  print('the ' .. name .. ' show')
  if what then tellWhen(what, isSo) end
end

return function()
  local view, faces
  View.load('ui_chat_face', function(findId) faces = findId end)
  View.open('gallery', {}, function(opened) view = opened end)
  Tour.waitFor(function() return view and faces end)
  luaBridge.EngineBridge.CommonBridge.UnloadFirstLoading()
  Tour.sleep(0.2)
  place(view, table.concat(order, ' '))
  print('the gallery is called ' .. view.title:text())

  view.tabs:SetSelectHandler(function(index) Timer.after(0.1, function() begin(view, order[index + 1]) end) end)
  view.tabs:SetSelectIndex(0, false)
end
