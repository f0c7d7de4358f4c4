// FontUsers: which shown labels print with which dynamic font. When a font's texture grows or is filled anew, their
// texture coordinates are void; they print again at once, so that no frame shows the wrong glyphs.
#pragma once

#include <cstddef>
#include <cstdint>

namespace platform {
class Font;
}

namespace client {

class TextWidget;

class FontUsers {
 public:
  // Fonts by their instance id.
  static void add(int32_t font, TextWidget& label);
  static void remove(int32_t font, const TextWidget& label);
  static size_t count(int32_t font);

 private:
  static void OnFontChanged(platform::Font& font);
};

}  // namespace client
