// A bitmap font with round numbers: lines are 20 high, and every character is an 8 x 12 block that advances by 10.
#pragma once

#include "platform/registry/registry.h"
#include "ui/text/fonts/UIFont.h"

inline client::UIFont& addBlockFont(platform::SceneObject& object) {
  client::UIFont& font = object.add<client::UIFont>();
  client::BMFont& glyphs = *font.bmFont();
  glyphs.setCharSize(20);
  glyphs.setTexWidth(100);
  glyphs.setTexHeight(100);
  std::u16string characters = u"你好世界";
  for (char16_t c = ' '; c < 127; ++c) characters += c;
  for (const char16_t c : characters) {
    client::BMGlyph& glyph = *glyphs.GetGlyph(c, true);
    glyph.x = 10, glyph.y = 20, glyph.width = 8, glyph.height = 12;
    glyph.offsetX = 1, glyph.offsetY = 4, glyph.advance = 10;
  }
  return font;
}
