-- What the server's messages hold, in the order in which it tells: the fields with their kinds int, float, text, long,
-- list (of messages that stand here too) and numbers (numbers by numbers).
return {
  [2001] = {{'playerId', 'long'}, {'name', 'text'}, {'bag', 'numbers'}},
  [2002] = {{'from', 'text'}, {'text', 'text'}},
  [2003] = {{'time', 'long'}},
  [2005] = {{'from', 'text'}, {'seconds', 'int'}, {'url', 'text'}, {'text', 'text'}},
  [2006] = {{'id', 'int'}, {'kind', 'int'}, {'name', 'text'}, {'x', 'float'}, {'z', 'float'}, {'life', 'int'},
            {'wears', 'text'}},
  [2007] = {{'by', 'int'}, {'id', 'int'}, {'damage', 'int'}, {'life', 'int'}},
  [2008] = {{'id', 'int'}},
  [2009] = {{'figures', 'list'}},
}
