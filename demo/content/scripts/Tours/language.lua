-- A view in Chinese: translated, styled and lettered; what is typed into it comes back with its faces.
local Tour = require 'Core.Tour'
local View = require 'Core.View'
local tr = require 'Core.Translate'

return function()
  local talk, faces
  View.load('ui_chat_face', function(findId) faces = findId end)
  View.open('talk', {}, function(view) talk = view end)
  Tour.waitFor(function() return talk and faces end)
  luaBridge.EngineBridge.CommonBridge.UnloadFirstLoading()
  Tour.sleep(0.2)
  Tour.check(talk.title:text() == '山谷闲谈', 'the title is translated')
  Tour.check(talk.title:fontSize() == 30, 'the title has the style of its language')
  Tour.check(talk.title:GetLocalSize().x == 560, 'the title stays between its anchors')
  Tour.check(talk.field:GetDefaultText() == '说点什么', 'the placeholder is translated')
  Tour.check(tr 'Wolf' == '狼' and tr 'Fox' == 'Fox', 'scripts find what is translated')
  Tour.check(tr 'Attack\nDefence\nLife' == '攻击\n防御\n生命', 'scripts find texts of several lines')

  local news = '[FFD802]守门人[-]：欢迎 #f01 来到山谷，铁匠在 &PS* 东门等你 $VE* 还有一个红包 $VT* 给你，#f32 只是文字 #f03\n'
  talk.message:SetTxt(news)
  talk.field:AddSubmitEventHandler(function()
    talk.message:Clear()
    talk.message:SetTxt(news .. '[9CE0D4]林[-]：' .. talk.field:GetValue())
    talk.field:SetValue('')
    print('it was said in ' .. talk.message:GetLineNum() .. ' lines')
  end)
  Tour.place('field', talk.field:onScreen())
  print('the talk is open')
end
