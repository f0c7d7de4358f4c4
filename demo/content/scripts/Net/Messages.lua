-- What the server's messages hold, in the order in which it tells: the fields with their kinds bool, int (bytes and
-- shorts, too), float, text, long (exact up to 2^53), message, list and map. Messages within others stand here, too.
return {
  [2001] = {{'playerId', 'long'}, {'name', 'text'}, {'bag', 'map'}},
  [2002] = {{'from', 'text'}, {'text', 'text'}},
  [2003] = {{'time', 'long'}},
  [2005] = {{'from', 'text'}, {'seconds', 'int'}, {'url', 'text'}, {'text', 'text'}},
  [2006] = {{'id', 'int'}, {'kind', 'int'}, {'name', 'text'}, {'x', 'float'}, {'z', 'float'}, {'life', 'int'},
            {'wears', 'text'}},
  [2007] = {{'by', 'int'}, {'id', 'int'}, {'damage', 'int'}, {'life', 'int'}},
  [2008] = {{'id', 'int'}},
  [2009] = {{'figures', 'list'}},
}
