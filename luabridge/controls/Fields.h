// Fields of controls that scripts read as one value, but set by an array or by single numbers.
#pragma once

#include "luabridge/Widgets.h"

namespace client {

template <class W, auto field, class Bridge>
void colorField(LuaClass<Bridge>& c, const char* getName, const char* setName) {
  c.fn(getName, [](Ui<W> widget) { return (*widget).*field; });
  c.fn(setName, [](Ui<W> widget, ColorArray color) { (*widget).*field = color; });
}

template <class W, auto field, class Bridge>
void vectorField(LuaClass<Bridge>& c, const char* getName, const char* setName) {
  c.fn(getName, [](Ui<W> widget) { return (*widget).*field; });
  c.fn(setName, [](Ui<W> widget, float x, float y, float z) { (*widget).*field = {x, y, z}; });
}

}  // namespace client
