/*
 * Serves glyphs from two kinds of font: one with an open FreeType face, which renders characters
 * into an atlas on request, and one with a fixed, sorted list of records. For the first kind,
 * requestCharacters must come before characterInfo, which only looks up. When a request makes the
 * atlas grow or drop other sizes, textureRebuilt fires and earlier texture coordinates are void.
 * Faces that cannot be used throw BadData, which the functions that make fonts catch and log.
 */
#include "platform/gfx/text/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <filesystem>
#include <unordered_map>

#include "platform/base/log.h"
#include "platform/gfx/text/glyph_atlas.h"
#include "platform/gfx/text/other_fonts.h"
#include "platform/registry/registry.h"

namespace platform {
namespace {

constexpr int kDefaultSize = 16, kLargestSize = 512;

FT_Library library() {
  // Opened on first use and kept. If this throws, the static stays unset and the next call tries
  // again.
  static const FT_Library one = [] {
    FT_Library l = nullptr;
    if (FT_Init_FreeType(&l) != 0) throw Error("The font library does not start");
    return l;
  }();
  return one;
}

// Requests and lookups both pass through here, so their keys agree: 0 becomes 16, and 600 becomes
// 512.
int usedSize(int size) { return size <= 0 ? kDefaultSize : std::min(size, kLargestSize); }

// Reads one code point and moves pos past it; pos must be inside the text. D83D DE00 gives 0x10000
// + 0xF400 + 0x200 = 0x1F600. A surrogate without its partner is returned as it stands, and the
// unit after it is read next time.
char32_t nextCharacter(std::u16string_view text, size_t& pos) {
  const char32_t first = text[pos++];
  if (first < 0xD800 || first > 0xDBFF || pos >= text.size()) return first;
  const char32_t second = text[pos];
  if (second < 0xDC00 || second > 0xDFFF) return first;
  ++pos;
  return 0x10000 + ((first - 0xD800) << 10) + (second - 0xDC00);
}

}  // namespace

class Font::Face {
 public:
  // FreeType reads from these bytes without copying them, so file_ is filled first and must stay
  // unchanged until the face is closed.
  explicit Face(std::vector<uint8_t> file, int index) : file_(std::move(file)) {
    open(FT_New_Memory_Face(library(), file_.data(), FT_Long(file_.size()), index, &face_));
  }
  Face(const std::string& path, int index) { open(FT_New_Face(library(), path.c_str(), index, &face_)); }
  ~Face() {
    if (face_) FT_Done_Face(face_);
  }
  // A copy would close the same face a second time.
  Face(const Face&) = delete;

  // Draws missing characters. True when positions in the texture became void. `mayDrop`: other sizes may lose their
  // room.
  bool request(std::u16string_view text, int size, FontStyle style, bool mayDrop);
  bool find(char32_t character, CharacterInfo& info, int size, FontStyle style) const;
  // The same answer as that of request.
  bool growEarly();

  // In pixels for a size of one pixel.
  float ascent() const { return float(face_->ascender) / float(face_->units_per_EM); }
  float height() const { return float(face_->height) / float(face_->units_per_EM); }
  const char* family() const { return face_->family_name ? face_->family_name : ""; }
  Texture2D& texture() const { return atlas_.texture(); }

 private:
  struct Glyph {
    bool drawn = false;                       // false: no font has it
    int x = 0, y = 0, width = 0, height = 0;  // in the texture
    int left = 0, bottom = 0;                 // from the pen position
    int advance = 0;
  };
  static constexpr int kBorder = 1;  // clear pixels around a glyph, so that neighbours don't shine in

  static uint64_t key(char32_t c, int size, FontStyle style) {
    // The style takes the lowest two bits and the size those above, up to the character at bit 32.
    // 'A' at size 16 in bold is 0x41 << 32 | 64 | 1. dropAllBut takes the size out again, so both
    // must change together.
    return uint64_t(c) << 32 | uint64_t(size) << 2 | uint64_t(style);
  }
  // Runs inside the constructors, where a throw skips the destructor, so it closes the face
  // itself. What passes has outlines, a Unicode character map and a units_per_EM other than zero,
  // by which ascent and height divide.
  void open(FT_Error error) {
    const bool hasPictures = !error && !FT_IS_SCALABLE(face_);
    if (error || hasPictures || face_->units_per_EM == 0 || FT_Select_Charmap(face_, FT_ENCODING_UNICODE)) {
      if (face_) FT_Done_Face(face_);
      face_ = nullptr;
      throw BadData(hasPictures ? "its signs are pictures, not outlines" : "this is no usable font file");
    }
  }
  // This one, or one of the machine's others; nullptr when all lack the character.
  FT_Face faceWith(char32_t c);
  // False when there is no room.
  bool draw(char32_t c, int size, FontStyle style, Glyph& glyph);
  // Of the others, whoever shows them asks for few again: one by one they would leave gaps that don't fit those.
  bool dropAllBut(int size);

  std::vector<uint8_t> file_;  // read while the face is open
  FT_Face face_ = nullptr;
  // The size last set on face_, which saves setting it again for each character.
  int facePixels_ = 0;
  std::unordered_map<char32_t, FT_Face> others_;
  GlyphAtlas atlas_;
  std::unordered_map<uint64_t, Glyph> glyphs_;
  // Keeps the warning to one until dropping other sizes makes room again.
  bool full_ = false;
};

bool Font::Face::request(std::u16string_view text, int size, FontStyle style, bool mayDrop) {
  bool moved = false, drawn = false;
  for (size_t i = 0; i < text.size();) {
    const char32_t c = nextCharacter(text, i);
    // Characters that no font could draw are in the map too, so they are not tried again.
    if (c < ' ' || glyphs_.contains(key(c, size, style))) continue;
    Glyph glyph;
    bool fits = draw(c, size, style, glyph);
    // Growing comes first, since it keeps all glyphs. Dropping returns false once no other size is
    // left, which ends the loop. The glyph is rendered anew after each step.
    while (!fits && (atlas_.grow() || (mayDrop && dropAllBut(size)))) {
      moved = true;
      fits = draw(c, size, style, glyph);
    }
    if (!fits) {
      if (!full_) logWarning(std::string("The glyphs of ") + family() + " no longer fit into their texture");
      full_ = true;
      // The rest of the text is given up; what was drawn before it still gets applied below.
      break;
    }
    glyphs_.emplace(key(c, size, style), glyph);
    drawn = true;
  }
  if (moved || drawn) atlas_.texture().apply();
  return moved;
}

bool Font::Face::growEarly() {
  if (!atlas_.isHalfFull() || !atlas_.grow()) return false;
  atlas_.texture().apply();
  return true;
}

bool Font::Face::dropAllBut(int size) {
  // With nothing to erase the atlas stays as it is, and the caller learns that no room can be won.
  if (std::erase_if(glyphs_, [size](const auto& g) { return int(uint32_t(g.first) >> 2) != size; }) == 0) return false;
  atlas_.dropAllBut(size);
  full_ = false;
  return true;
}

FT_Face Font::Face::faceWith(char32_t c) {
  if (FT_Get_Char_Index(face_, c)) return face_;
  // A failed search is remembered as nullptr, so the other fonts are searched once for each
  // character.
  const auto [other, isNew] = others_.try_emplace(c);
  if (isNew) other->second = otherFontWith(c, family(), library());
  return other->second;
}

bool Font::Face::draw(char32_t c, int size, FontStyle style, Glyph& glyph) {
  const FT_Face face = faceWith(c);
  // Here and below, true with `drawn` still false means that there is nothing to show and no use
  // in retrying. False is kept for a full atlas, which request can answer by making room.
  if (!face) return true;
  // Other faces get their size each time, because only that of face_ is remembered.
  if ((face != face_ || facePixels_ != size) && FT_Set_Pixel_Sizes(face, 0, FT_UInt(size))) return true;
  if (face == face_) facePixels_ = size;
  if (FT_Load_Glyph(face, FT_Get_Char_Index(face, c), FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP)) return true;
  FT_GlyphSlot slot = face->glyph;
  FT_Pos advance = slot->advance.x;
  if (slot->format == FT_GLYPH_FORMAT_OUTLINE) {
    if (int(style) & int(FontStyle::Bold)) {
      // In 64ths of a pixel: size 24 gives 64, one pixel more, and size 48 gives two.
      const FT_Pos stronger = FT_Pos(size) * 64 / 24;
      FT_Outline_Embolden(&slot->outline, stronger);
      // Characters without an advance, such as combining marks, must not start to move the pen.
      if (advance) advance += stronger;
    }
    if (int(style) & int(FontStyle::Italic)) {
      // In 16.16 fixed point: x grows by 0x3700 / 0x10000, about 0.21, of y, so a point 100 up
      // moves some 21 to the right.
      const FT_Matrix lean{0x10000, 0x3700, 0, 0x10000};  // about 12 degrees
      FT_Outline_Transform(&slot->outline, &lean);
    }
  }
  if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL)) return true;

  const FT_Bitmap& bitmap = slot->bitmap;
  const int width = int(bitmap.width), height = int(bitmap.rows);
  // A space has no pixels and takes no cell, but it still counts as drawn and keeps its advance.
  if (width > 0 && height > 0) {
    const int cellWidth = width + 2 * kBorder, cellHeight = height + 2 * kBorder;
    // Such a glyph would not fit even into the largest atlas, so other sizes are not dropped for
    // it.
    if (cellWidth > GlyphAtlas::kLastSide || cellHeight > GlyphAtlas::kLastSide) return true;
    if (!atlas_.place(cellWidth, cellHeight, size, glyph.x, glyph.y)) return false;
    std::vector<Color32> cell(size_t(cellWidth) * size_t(cellHeight));
    for (int row = 0; row < height; ++row) {
      const uint8_t* from = bitmap.buffer + ptrdiff_t(row) * bitmap.pitch;  // counts from the top
      // Turns the rows over, as the texture counts from the bottom: with height 3, row 0 goes to
      // cell row 3 and row 2 to cell row 1, while cell rows 0 and 4 stay clear.
      Color32* to = &cell[size_t(height - 1 - row + kBorder) * size_t(cellWidth) + kBorder];
      for (int x = 0; x < width; ++x) to[x].r = from[x];
    }
    atlas_.texture().setPixels32(glyph.x, glyph.y, cellWidth, cellHeight, cell);
    // From the cell's corner to the glyph's, so that texture coordinates leave the border out.
    glyph.x += kBorder;
    glyph.y += kBorder;
  }
  glyph.drawn = true;
  glyph.width = width;
  glyph.height = height;
  glyph.left = slot->bitmap_left;
  // Negative below the baseline: a top of 12 and a height of 15 give -3.
  glyph.bottom = slot->bitmap_top - height;
  // Rounds 64ths to whole pixels: 600 gives 9, 620 gives 10.
  glyph.advance = int((advance + 32) >> 6);
  return true;
}

bool Font::Face::find(char32_t character, CharacterInfo& info, int size, FontStyle style) const {
  const auto found = glyphs_.find(key(character, size, style));
  if (found == glyphs_.end() || !found->second.drawn) return false;
  const Glyph& g = found->second;
  // Uses the side of the atlas at this moment, which is why results from before a growth no longer
  // hold.
  const float pixel = 1.0f / float(atlas_.side());
  const float u0 = float(g.x) * pixel, u1 = float(g.x + g.width) * pixel;
  const float v0 = float(g.y) * pixel, v1 = float(g.y + g.height) * pixel;
  info = {int32_t(character),
          size,
          style,
          float(g.left),
          float(g.left + g.width),
          float(g.bottom),
          float(g.bottom + g.height),
          float(g.advance),
          {u0, v0},
          {u1, v0},
          {u0, v1},
          {u1, v1}};
  return true;
}

Font::Font() = default;
Font::~Font() = default;

void Font::onDestroy() {
  // The material goes first, as it may refer to the texture inside the face.
  destroyNow(material_);
  face_.reset();
}

static std::vector<Ref<Font>> dynamicFonts;

Font* Font::make(std::unique_ptr<Face> face, const std::string& name) {
  Font* font = create<Font>();
  font->setName(name);
  // Must read the face before it is moved away below.
  font->families_ = {face->family()};
  font->fontSize_ = kDefaultSize;
  font->face_ = std::move(face);
  findOtherFonts();
  std::erase(dynamicFonts, nullptr);
  dynamicFonts.push_back(font);
  return font;
}

Font* Font::fromBytes(std::vector<uint8_t> file, const std::string& name, int face) {
  try {
    return make(std::make_unique<Face>(std::move(file), face), name);
  } catch (const BadData& e) {
    logError("The font \"" + name + "\" cannot be read: " + e.what());
    return nullptr;
  }
}

Font* Font::fromCharacters(const std::vector<std::string>& familyNames, Material* material,
                           std::vector<CharacterInfo> characters) {
  Font* font = create<Font>();
  if (!familyNames.empty()) font->setName(familyNames.front());
  font->families_ = familyNames;
  font->material_ = material;
  // Taken before sorting, so it is the size of the first record as given.
  font->fontSize_ = characters.empty() ? 0 : characters.front().size;
  // characterInfo searches by halves and depends on this order.
  std::sort(characters.begin(), characters.end(), [](const auto& a, const auto& b) { return a.index < b.index; });
  font->characters_ = std::move(characters);
  return font;
}

Font& Font::builtIn() {
  static Ref<Font> font;
  if (font) return *font;
  // Face 2 of the collections is Simplified Chinese. The last one has no Chinese, but menus stay readable.
  static constexpr std::pair<const char*, int> files[] = {
      {"/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc", 2},
      {"/usr/share/fonts/noto-cjk/NotoSansCJK-Regular.ttc", 2},
      {"/usr/share/fonts/google-noto-cjk/NotoSansCJK-Regular.ttc", 2},
      {"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 0},
  };
  for (const auto& [path, face] : files) {
    // Paths are tried in order; one that is absent is passed over, and one that cannot be read is
    // logged before the next is tried.
    if (!std::filesystem::exists(path)) continue;
    try {
      font = make(std::make_unique<Face>(std::string(path), face), "built-in");
      keepLoaded(*font);
      return *font;
    } catch (const BadData& e) {
      logError(std::string(path) + ": " + e.what());
    }
  }
  throw Error("There is no font for the start screens; install the package fonts-noto-cjk");
}

// A font made from characters has one size, so the argument is ignored.
float Font::lineHeight(int size) const { return face_ ? face_->height() * float(usedSize(size)) : float(fontSize_); }

float Font::ascent(int size) const {
  if (face_) return face_->ascent() * float(usedSize(size));
  float highest = 0;
  for (const CharacterInfo& c : characters_) highest = std::max(highest, c.maxY);
  return highest;
}

void Font::requestCharacters(std::u16string_view text, int size, FontStyle style) {
  if (!face_) return;
  // Listeners ask for their texts again. Two that don't fit together would drop each other for ever.
  static int telling = 0;
  // Only the outermost request may drop other sizes. One made by a listener during the event can
  // still let the atlas grow.
  if (!face_->request(text, usedSize(size), style, telling == 0)) return;
  struct Telling {
    Telling() { ++telling; }
    // Counts down even when a listener throws; otherwise no later request could drop anything.
    ~Telling() { --telling; }
  } now;
  textureRebuilt()(*this);
}

bool isInvisible(char32_t c) {
  return (c >= 0x200B && c <= 0x200F) || c == 0x2060 || (c >= 0xFE00 && c <= 0xFE0F) || (c >= 0x1F3FB && c <= 0x1F3FF);
}

bool Font::characterInfo(char32_t character, CharacterInfo& info, int size, FontStyle style) const {
  // The other kind of font below ignores size and style and returns the record as it was given.
  if (face_) return face_->find(character, info, usedSize(size), style);
  const auto found = std::lower_bound(characters_.begin(), characters_.end(), int32_t(character),
                                      [](const CharacterInfo& c, int32_t index) { return c.index < index; });
  if (found == characters_.end() || found->index != int32_t(character)) return false;
  info = *found;
  return true;
}

Material& Font::material() {
  // Made on first use for a font with a face; a font made from characters must have been given
  // one.
  if (!material_ && face_) {
    material_ = create<Material>(Shader::find("GUI/Text Shader"));
    material_->setName(name());
    material_->setMainTexture(&face_->texture());
  }
  return *material_;
}

Texture2D* Font::glyphTexture() const { return face_ ? &face_->texture() : nullptr; }

Event<void(Font&)>& Font::textureRebuilt() {
  // One event for all fonts; listeners tell them apart by the argument.
  static Event<void(Font&)> event;
  return event;
}

void Font::growEarly() {
  const std::vector<Ref<Font>> fonts = dynamicFonts;  // listeners may make some
  // A listener may also destroy a font, so each Ref is tested when its turn comes.
  for (const Ref<Font>& font : fonts)
    if (font && font->face_->growEarly()) textureRebuilt()(*font);
}

void Font::describe(ClassOf<Font>& c) {
  c.name("Font").base<Object>();
  c.open("fontSize", &Font::fontSize);
}

}  // namespace platform
