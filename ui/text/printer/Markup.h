// The tags in square brackets that texts may carry, and what they leave behind for the characters after them.
//
//   [b] [i] [u] [s]  bold, italic, underlined, struck through; [/b] ... end them
//   [FF8000] [FF800080] a colour, without or with alpha, until [-];  [80] the alpha from here on
//   [c] ... [/c]     colours as they are, not tinted;  [g] ... [/g] no gradient (extended labels only)
//   [sub] [sup]      smaller, below or above the line, until [/sub] or [/sup]
//   [url=address] ... [/url]  a link
//
//   MarkupState state{.colors = {tint}};
//   if (const Tag tag = ParseSymbol(text, index)) { state.apply(tag); index += tag.length; }
#pragma once

#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

struct Tag {
  enum Kind { None, Bold, Italic, Underline, Strike, IgnoreColor, IgnoreGradient, Sub, Sup, Link, Rgb, Rgba, Alpha };
  Kind kind = None;
  size_t length = 0;
  bool closes = false;  // "[-]" is a closing Rgb
  Color color;          // an Alpha tag fills only `a`

  explicit operator bool() const { return kind != None; }
};

// The tag that starts at `index`, if any. "[g]" is one only `withGradientTags`.
Tag ParseSymbol(std::u16string_view text, size_t index, bool withGradientTags = false);

struct MarkupState {
  std::vector<Color> colors;  // the open ones over the text's own, which stays
  bool premultiply = false;   // colours are multiplied by their alpha as they come
  float alpha = 1;
  bool bold = false, italic = false, underline = false, strike = false;
  bool ignoreColor = false, ignoreGradient = false;
  bool hasLink = false;  // one was closed

  void apply(const Tag& tag);
};

}  // namespace client
