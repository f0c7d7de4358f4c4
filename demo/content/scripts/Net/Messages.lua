-- What the server's messages hold, in the order in which it tells: the fields with their kinds int, float, text, long,
-- list (of messages that stand here too) and numbers (numbers by numbers).
return {
  [2001] = {{'playerId', 'long'}, {'name', 'text'}, {'figures', 'list'}, {'bag', 'numbers'}},
  [2002] = {{'from', 'text'}, {'text', 'text'}},
  [2003] = {{'time', 'long'}},
  [2005] = {{'from', 'text'}, {'seconds', 'int'}, {'url', 'text'}, {'text', 'text'}},
  [3001] = {{'id', 'int'}, {'name', 'text'}, {'x', 'float'}, {'z', 'float'}, {'hp', 'int'}},
}
