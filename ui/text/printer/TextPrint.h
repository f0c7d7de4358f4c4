// Printing: a wrapped text becomes vertices, texture coordinates and colours. Lines also break where they are full;
// a character that is wider than the whole region ends the text. Bold characters are drawn four times.
#pragma once

#include <string_view>
#include <vector>

#include "ui/text/printer/TextSettings.h"

namespace client {

// Where it is appended; the three lists stay of one length.
struct TextVertices {
  std::vector<Vec3>& verts;
  std::vector<Vec2>& uvs;
  std::vector<Color>& cols;
};

struct PrintResult {
  bool hasLink = false;
};

// A quad for each character. Tags' colours replace the tint, or with `multiplyColor` are multiplied by it.
PrintResult Print(const TextSettings& settings, std::u16string_view text, TextVertices out, bool multiplyColor = false);

// Six vertices for each character: two parts that meet at the middle of the line, where `gradientMiddle` lies.
PrintResult PrintForGradient3(const TextSettings& settings, std::u16string_view text, TextVertices out,
                              bool multiplyColor = false);

// What extended labels ask for besides; tags can add these styles but not take them away.
struct ExtStyle {
  bool bold = false, italic = false, reverseItalic = false;
};
// A quad for each character; tags' colours are multiplied by the tint.
void PrintTwoExt(const TextSettings& settings, std::u16string_view text, TextVertices out, ExtStyle style = {});
// Two quads for each character; `gradientMiddle` lies at `colorPos`, between 0 (bottom) and 1.
void PrintThreeExt(const TextSettings& settings, std::u16string_view text, TextVertices out, float colorPos,
                   ExtStyle style = {});

}  // namespace client
