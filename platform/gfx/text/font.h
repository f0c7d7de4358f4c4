// Font: glyphs of a TrueType file, or of a picture with a list of character records, drawn from one growing texture.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/delegate.h"
#include "platform/base/math.h"
#include "platform/gfx/material/material.h"
#include "platform/object/object.h"

namespace platform {

class Texture2D;

enum class FontStyle : int32_t { Normal = 0, Bold = 1, Italic = 2, BoldItalic = 3 };

// Pixels from the baseline, y up. The corners are named, because a glyph may lie turned in the texture.
struct CharacterInfo {
  int32_t index = 0;  // the UTF-16 unit, or code point above it
  int32_t size = 0;
  FontStyle style = FontStyle::Normal;
  float minX = 0, maxX = 0, minY = 0, maxY = 0, advance = 0;
  Vec2 uvBottomLeft, uvBottomRight, uvTopLeft, uvTopRight;
};

// The zero-width space, joiners and directions, and what chooses a variant or the skin of the sign before it. Fonts may
// have a box for them.
bool isInvisible(char32_t character);

class Font final : public Object {
 public:
  Font();
  // From the bytes of a .ttf, .otf or .ttc file (`face` picks one of a collection); nullptr when they are damaged.
  static Font* fromBytes(std::vector<uint8_t> file, const std::string& name, int face = 0);
  // From a picture's material, which ends with the font, and its characters.
  static Font* fromCharacters(const std::vector<std::string>& familyNames, Material* material,
                              std::vector<CharacterInfo> characters);
  // The one that is always there; covers Chinese.
  static Font& builtIn();

  const std::vector<std::string>& familyNames() const { return families_; }
  bool dynamic() const { return face_ != nullptr; }
  int fontSize() const { return fontSize_; }
  float lineHeight(int size) const;
  float ascent(int size) const;

  // Draws the missing characters into the texture. May fire textureRebuilt() before it returns.
  void requestCharacters(std::u16string_view text, int size, FontStyle style = FontStyle::Normal);
  // False when it was not requested or the font lacks it.
  bool characterInfo(char32_t character, CharacterInfo& info, int size = 0, FontStyle style = FontStyle::Normal) const;

  // "_MainTex" is the glyph texture, coverage in alpha.
  Material& material();
  // That texture; nullptr for fonts made from characters.
  Texture2D* glyphTexture() const;

  // The texture grew or was filled anew: positions in it are void.
  static Event<void(Font&)>& textureRebuilt();
  // Textures that are more than half full grow now. It takes long, so this is for when a picture covers the game.
  static void growEarly();

  static void describe(ClassOf<Font>& c);

 protected:
  ~Font() override;
  void onDestroy() override;

 private:
  class Face;  // the open file and its glyphs
  static Font* make(std::unique_ptr<Face> face, const std::string& name);
  std::unique_ptr<Face> face_;
  std::vector<std::string> families_;
  std::vector<CharacterInfo> characters_;  // sorted by index
  Ref<Material> material_;
  int fontSize_ = 0;
};

}  // namespace platform
