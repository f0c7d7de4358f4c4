// The immediate interface of developers' tools: called anew in every frame, from a component's onGui().
//
//   if (gui::button({10, 10, 100, 30}, "Next map")) nextMap();
//
// Rectangles are pixels from the top left of the screen. What is called without one takes the next place in its row or
// column, and as much room as its text needs.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "platform/base/math.h"

namespace platform::gui {

struct Style {
  float size = 16;  // of the letters
  Color color = Color::white();
  int alignX = -1, alignY = 1;  // -1 left/bottom, 0 centre, 1 right/top
};
float lineHeight(const Style& style);

void label(const Rect& at, std::string_view text, const Style& style = {});
void box(const Rect& at, std::string_view text = {}, const Style& style = {});
bool button(const Rect& at, std::string_view text);  // true when it is clicked

void beginRow();
void endRow();
void beginColumn();
void endColumn();
void space(float pixels);

// 0: as the text needs it; in a given width it breaks its lines.
struct Size {
  float width = 0, height = 0;
};
void label(std::string_view text, const Style& style = {}, Size size = {});
void box(std::string_view text, const Style& style = {}, Size size = {});
bool button(std::string_view text, const Style& style = {.alignX = 0, .alignY = 0}, Size size = {});
bool toggle(bool on, std::string_view text);  // whether it is on now
// A click begins to edit the text; Return or a click elsewhere ends that, changes it and answers true. Escape leaves
// it.
bool textField(std::string& text, float width);
// Buttons in a row, one of them chosen; the one that is chosen now.
int toolbar(int chosen, std::span<const std::string> texts, float height = 0, float minWidth = 0);

// A window on whatever is called until its end; both bars are always there.
void beginScroll(Size size);
void beginScrollAt(const Rect& at);
void endScroll();

// Colours boxes and buttons that follow in this frame; white changes nothing.
void setTint(const Color& tint);

// Whether a finger came down on a button or a scroll view and is there, or has just left.
bool isTouched();

}  // namespace platform::gui
