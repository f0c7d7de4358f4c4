-- A list of any length in a MyReusableGrid. The grid tells only which index it shows or hides; this keeps the same queue
-- of items as the grid does, and so knows which item that is.
--
--   local list = List.new(view.grid, 'bag_item', {
--     made = function(item) item:onClick(function() print(list:indexOf(item)) end) end,    -- may be left out
--     show = function(item, index) item.title.text = names[index] end,                     -- indices count from 1
--   })
--   list:set(#names)
local View = require 'Core.View'

local List = {}
List.__index = List

function List.new(grid, template, on)
  local list = setmetatable({grid = grid, on = on, queue = {}, shown = {}}, List)
  grid:DoOnDestroy()  -- an earlier list's items, which this one would never hear of
  grid:SetItemLoadPath(template)
  list.ids = {
    grid:callback(function(findIds)
      for _, findId in ipairs(findIds) do
        local item = View.wrap(template, findId, grid)
        table.insert(list.queue, item)
        if on.made then on.made(item) end
      end
    end),
    grid:callback(function(_, index)
      list.shown[index + 1] = table.remove(list.queue, 1)
      on.show(list.shown[index + 1], index + 1)
    end),
    grid:callback(function(_, index)
      table.insert(list.queue, list.shown[index + 1])
      list.shown[index + 1] = nil
    end),
  }
  return list
end

-- The grid does the same whenever it is given a count.
local function putBack(list)
  local indices = {}
  for index in pairs(list.shown) do table.insert(indices, index) end
  table.sort(indices)
  for _, index in ipairs(indices) do table.insert(list.queue, list.shown[index]) end
  list.shown = {}
end

-- A new list, from its top.
function List:set(count)
  putBack(self)
  self.grid:SetData(count, unpack(self.ids))
end

-- The same list with another length; it stays where it is scrolled to, if it still reaches there.
function List:resize(count)
  for index in pairs(self.shown) do
    if index > count then
      self:set(count)
      return count > 0 and self:scrollTo(count)
    end
  end
  putBack(self)
  self.grid:AddSomeData(count)
end

-- Fills the items that show again.
function List:refresh()
  for index, item in pairs(self.shown) do self.on.show(item, index) end
end

function List:scrollTo(index) self.grid:ScrollTo(index - 1) end

-- Both are nil for what doesn't show.
function List:itemAt(index) return self.shown[index] end
function List:indexOf(item)
  for index, one in pairs(self.shown) do
    if one == item then return index end
  end
end

return List
