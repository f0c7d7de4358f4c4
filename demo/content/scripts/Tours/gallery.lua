-- The pages of the gallery; the controls answer the finger, and the tweens run.
local Tour = require 'Core.Tour'
local View = require 'Core.View'

local function place(view, names)
  for name in names:gmatch '%S+' do Tour.place(name, view[name]:onScreen()) end
end

-- What each page needs when it first shows, and what the tour then waits for.
local pages, order = {}, {'sprites', 'labels', 'clips', 'controls', 'tweens', 'extras', 'motion'}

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

-- The tree lays out rows for what is open, and the script fills them. A tap on a title opens that one alone.
local quests = {{'The valley', 'Find the mill', 'Light the lanterns'}, {'The cave', 'Follow the river', 'Wake the guardian'}, {'The lake', 'Mend the boat'}}
local rows = {}

local function showQuests(view, open)
  local offsets, ids, parents, expanded = {}, {}, {}, {}
  for number, names in ipairs(quests) do
    for i, name in ipairs(names) do
      local at = #ids + 1
      offsets[at], ids[at], parents[at], expanded[at] = 26, name, i == 1 and '0' or names[1], number == open
    end
  end
  local found = view.quests:SetData(offsets, ids, parents, ids, expanded)
  for number, names in ipairs(quests) do
    if not rows[number] then
      rows[number] = View.wrap('tree_title', found[number], view)
      rows[number]:onClick(function() showQuests(view, number) end)
    end
    rows[number].row:SetData(26, names[1], '0', names[1], number == open, '', '', true, false)
  end
  for i = 2, #quests[open] do
    local name = quests[open][i]
    View.wrap('tree_item', found[#quests + i], view).row:SetMyTreeData(26, name, quests[open][1], 1, name, false)
  end
end

function pages.extras(view)
  view.quests:SetTitleAndItemName('tree_title', 'tree_item')
  showQuests(view, 1)
  view.friend:onClick(function() view.menu:DoMenuActive(true) end)
  view.guided:onClick(function() view.guide:SetActive(true) end)
  view.shade:onClick(function() view.guide:SetActive(false) end)
  view.merged:onClick(function()
    luaBridge.EngineBridge.CommonBridge.SetUIMergerCall(view.merged:GetValue())
    print('draw calls are ' .. (view.merged:GetValue() and 'merged' or 'apart'))
  end)
  place(view, 'friend guided merged')
  return 'the menu is open, the second quest too, and Bo has spoken', function()
    return view.menu:GetState() and rows[2].row:GetMyTreeExpand() and view.lines:text():find 'On my way'
  end
end

function pages.motion(view)
  view.shining:SetIconFlowColor(0xFFE080, 0x80FFE0, 0xFF90D0)
  view.leaper:PlayUIAnim 'joy'
  view.counter:SetOnUpdate(function(_, factor) view.count.text = tostring(math.floor(factor * 1000)) end)
  local _, ground = view.gem:onScreen()
  local start = view.second:onScreen()
  return 'everything has moved', function()
    return select(2, view.gem:onScreen()) > ground + 30 and view.second:onScreen() > start + 30 and
           tonumber(view.count:text()) > 300 and tonumber(view.angle:text()) > 60 and tonumber(view.extent:text()) < 150
  end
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
  local view
  local templates, loaded = {'ui_chat_face', 'tree_title', 'tree_item'}, 0
  for _, name in ipairs(templates) do View.load(name, function(findId) loaded = loaded + (findId and 1 or 0) end) end
  View.open('gallery', {}, function(opened) view = opened end)
  Tour.waitFor(function() return view and loaded == #templates end)
  luaBridge.EngineBridge.CommonBridge.UnloadFirstLoading()
  Tour.sleep(0.2)
  place(view, table.concat(order, ' '))
  print('the gallery is called ' .. view.title:text())

  view.tabs:SetSelectHandler(function(index) Timer.after(0.1, function() begin(view, order[index + 1]) end) end)
  view.tabs:SetSelectIndex(0, false)
end
