-- A text from another player, cut to so many letters: his server may not limit it, and a long one fills whole panels.
--
--   print(short(message.text, 500))
return function(text, most)
  local letters = 0
  for at in text:gmatch '()[^\128-\191]' do  -- where one begins
    letters = letters + 1
    if letters > most then return text:sub(1, at - 1) .. ' ...' end
  end
  return text
end
