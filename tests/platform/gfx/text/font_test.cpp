/*
 * Checks how fonts measure characters and how their glyphs share one texture that grows, fills up
 * and is built anew. A test requests characters at a size and style, then reads their records,
 * which hold measures and texture coordinates. When the texture is rebuilt an event goes out; the
 * fixture counts it, and some tests answer it by requesting their texts again. Records read before
 * a rebuild are out of date after it. Further tests cover damaged font files and fonts made from
 * ready records.
 */
#include "platform/gfx/text/font.h"

#include <cmath>
#include <filesystem>

#include "platform/base/text.h"
#include "platform/gfx/text/glyph_atlas.h"
#include "platform/registry/registry.h"
#include "tests/picture_test.h"

using namespace platform;

namespace {

// If the file is missing this returns no bytes, from which no font is made, so the tests that need
// one stop at their ASSERT_TRUE.
Bytes smallFont() {
  std::ifstream file("/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf", std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

// Global because the handler is a plain function without state; SetUp sets it back to 0 for each
// test.
int rebuilds = 0;
void countRebuild(Font&) { ++rebuilds; }

class FontTest : public PictureTest {
 protected:
  void SetUp() override {
    PictureTest::SetUp();
    rebuilds = 0;
    Font::textureRebuilt().add(bind<&countRebuild>());
  }
  void TearDown() override {
    Font::textureRebuilt().remove(bind<&countRebuild>());
    PictureTest::TearDown();
  }
  // The glyph as it lies in the texture.
  static std::vector<Color32> glyph(const Font& font, const CharacterInfo& c) {
    // The width serves for both directions, so the texture is taken to be square. Rounding brings
    // the coordinates back to whole pixels.
    const float side = float(font.glyphTexture()->width());
    return font.glyphTexture()->getPixels32(int(std::lround(c.uvBottomLeft.x * side)),
                                            int(std::lround(c.uvBottomLeft.y * side)), int(c.maxX - c.minX),
                                            int(c.maxY - c.minY));
  }
};

TEST_F(FontTest, MeasuresFromTheBaseline) {
  Font& font = Font::builtIn();
  font.requestCharacters(u"Hg 国", 40);
  CharacterInfo tall, deep, blank, full;
  ASSERT_TRUE(font.characterInfo('H', tall, 40) && font.characterInfo('g', deep, 40) &&
              font.characterInfo(' ', blank, 40) && font.characterInfo(U'国', full, 40));
  EXPECT_EQ(tall.minY, 0);
  // Capitals are about 0.73 of the size high, here 29 pixels.
  EXPECT_NEAR(tall.maxY, 40 * 0.73f, 1);
  EXPECT_LT(deep.minY, -5);
  EXPECT_EQ(full.advance, 40);
  EXPECT_EQ(blank.maxX, blank.minX);
  EXPECT_GT(blank.advance, 0);
  // Size and style are part of what a glyph is found by, so a near size does not stand in for it.
  EXPECT_FALSE(font.characterInfo('H', tall, 41)) << "another size was not requested";
  EXPECT_FALSE(font.characterInfo('H', tall, 40, FontStyle::Bold)) << "nor another style";
}

TEST_F(FontTest, WhatItLacksComesFromTheMachinesOtherFonts) {
  Font* font = Font::fromBytes(smallFont(), "small");
  ASSERT_TRUE(font);
  font->requestCharacters(u"国\xFFFF", 40);
  CharacterInfo c;
  ASSERT_TRUE(font->characterInfo(U'国', c, 40));
  // A full-width character advances by the whole size, also when it comes from another font.
  EXPECT_EQ(c.advance, 40);
  EXPECT_FALSE(font->characterInfo(0xFFFF, c, 40)) << "no font has it";
  destroyNow(font);
}

TEST_F(FontTest, ManySizesShareTheTexture) {
  Font* font = Font::fromBytes(smallFont(), "small");
  ASSERT_TRUE(font);
  // What the windows of a game show: a few words in each of many sizes.
  for (int size = 12; size < 60; size += 2) font->requestCharacters(u"Strength 1234567890 Agility, Luck", size);
  EXPECT_EQ(rebuilds, 0);
  EXPECT_EQ(font->glyphTexture()->width(), GlyphAtlas::kFirstSide);
  destroyNow(font);
}

TEST_F(FontTest, BoldIsHeavierAndItalicLeans) {
  Font& font = Font::builtIn();
  const auto ink = [&](FontStyle style) {
    font.requestCharacters(u"l", 48, style);
    CharacterInfo c;
    EXPECT_TRUE(font.characterInfo('l', c, 48, style));
    int sum = 0;
    // The red channel serves as the measure of ink.
    for (Color32 p : glyph(font, c)) sum += p.r;
    return std::pair(sum, c.maxX - c.minX);
  };
  const auto plain = ink(FontStyle::Normal), bold = ink(FontStyle::Bold), italic = ink(FontStyle::Italic);
  EXPECT_GT(bold.first, plain.first * 1.2);
  // Leaning moves ink sideways without adding much, so the sum stays within a tenth while the box
  // gets wider.
  EXPECT_NEAR(italic.first, plain.first, plain.first * 0.1);
  EXPECT_GT(italic.second, plain.second + 4);
}

TEST_F(FontTest, TheTextureGrowsOnceAndKeepsItsGlyphs) {
  Font* font = Font::fromBytes(smallFont(), "small");
  ASSERT_TRUE(font);
  EXPECT_EQ(font->material().shader().name(), "GUI/Text Shader");
  font->requestCharacters(u"F", 100);
  CharacterInfo before, after;
  ASSERT_TRUE(font->characterInfo('F', before, 100));
  const auto pixels = glyph(*font, before);
  ASSERT_EQ(font->glyphTexture()->width(), GlyphAtlas::kFirstSide);

  std::u16string letters;
  for (char16_t c = 'A'; c < 'A' + 300; ++c) letters += c;
  // 300 large glyphs do not fit into the first side, which forces the growth.
  font->requestCharacters(letters, 200);
  EXPECT_EQ(rebuilds, 1);
  EXPECT_EQ(font->glyphTexture()->width(), 2 * GlyphAtlas::kFirstSide);
  ASSERT_TRUE(font->characterInfo('F', after, 100));
  // The same pixels take a smaller share of a larger texture, so the coordinates have to change
  // although the glyph does not.
  EXPECT_NE(after.uvTopRight, before.uvTopRight);
  EXPECT_EQ(glyph(*font, after), pixels);
  // Asking again for what is already there must not rebuild, or listeners that repeat their
  // requests would never come to rest.
  font->requestCharacters(letters, 200);
  EXPECT_EQ(rebuilds, 1) << "everything is there";
  EXPECT_EQ(font->material().mainTexture(), font->glyphTexture());
  destroyNow(font);
}

TEST_F(FontTest, ATextureThatIsHalfFullGrowsBehindTheLoadingScreen) {
  Font* font = Font::fromBytes(smallFont(), "small");
  ASSERT_TRUE(font);
  std::u16string letters;
  for (char16_t c = 'A'; c < 'A' + 190; ++c) letters += c;
  font->requestCharacters(u"A", 200);
  // One letter leaves the texture less than half full, so nothing happens yet.
  Font::growEarly();
  EXPECT_EQ(font->glyphTexture()->width(), GlyphAtlas::kFirstSide);
  // These 190 letters still fit, but fill more than half; the next call therefore grows the
  // texture before a request has to.
  font->requestCharacters(letters, 200);
  EXPECT_EQ(rebuilds, 0);
  Font::growEarly();
  EXPECT_EQ(rebuilds, 1);
  EXPECT_EQ(font->glyphTexture()->width(), 2 * GlyphAtlas::kFirstSide);
  CharacterInfo c;
  EXPECT_TRUE(font->characterInfo('A', c, 200));
  destroyNow(font);
}

TEST_F(FontTest, AFullTextureKeepsTheSizeThatNeedsRoom) {
  Font* font = Font::fromBytes(smallFont(), "small");
  ASSERT_TRUE(font);
  // As many as a full texture holds once at this size, but not twice.
  static std::u16string letters;
  for (char16_t c = 0xA1; c < 0x1A0; ++c) letters += c;
  font->requestCharacters(u"F", 20);
  // Each size brings 255 glyphs. The second does not fit beside the first even at the last side,
  // so older glyphs, the small F among them, make way.
  for (int size : {300, 301}) font->requestCharacters(letters, size);
  CharacterInfo c;
  EXPECT_EQ(font->glyphTexture()->width(), GlyphAtlas::kLastSide);
  EXPECT_FALSE(font->characterInfo('F', c, 20));
  EXPECT_TRUE(font->characterInfo(0xA1, c, 301));

  // Listeners that ask for their texts again end up with what fits.
  const Event<void(Font&)>::Handler again = [](Font& f) { f.requestCharacters(letters, 301); };
  Font::textureRebuilt().add(again);
  // The listener asks for size 301 in the middle of this request. Both sizes cannot stay, and the
  // one asked for here has to win without the two driving each other out forever.
  font->requestCharacters(letters, 300);
  Font::textureRebuilt().remove(again);
  EXPECT_TRUE(font->characterInfo(letters.back(), c, 300));
  font->requestCharacters(u"F", 20);
  EXPECT_TRUE(font->characterInfo('F', c, 20));
  destroyNow(font);
}

TEST_F(FontTest, WhatIsShownFindsRoomWheneverTheTextureIsFull) {
  Font* font = Font::fromBytes(smallFont(), "small");
  ASSERT_TRUE(font);
  // Kept in a variable because the same handler is needed to remove it again.
  const Event<void(Font&)>::Handler showAgain = [](Font& f) {
    for (int size = 20; size < 260; size += 20) f.requestCharacters(u"Shown", size);
  };
  // Called directly the first time, as no rebuild has happened yet that would call it.
  showAgain(*font);
  Font::textureRebuilt().add(showAgain);
  std::u16string letters;
  for (char16_t c = 0xA1; c < 0x1A0; ++c) letters += c;
  for (int i = 0; i < 12; ++i) {
    // The remainder is taken before the addition, so the sizes jump about between 20 and 259: 20,
    // 87, 154, 221, 48 and so on.
    font->requestCharacters(letters, 20 + i * 67 % 240);
    CharacterInfo c;
    // Each of the 12 shown sizes must be there after every request, whether or not it led to a
    // rebuild.
    for (int size = 20; size < 260; size += 20) ASSERT_TRUE(font->characterInfo('w', c, size)) << i << " " << size;
  }
  Font::textureRebuilt().remove(showAgain);
  destroyNow(font);
}

TEST_F(FontTest, DamagedFilesGiveNoFont) {
  const Bytes whole = smallFont();
  const auto cut = [&](size_t length) { return Bytes(whole.begin(), whole.begin() + ptrdiff_t(length)); };
  Bytes noTables = whole;
  // The first 12 bytes, the header, stay as they are, so the file still begins like a font while
  // its table directory is useless.
  std::fill(noTables.begin() + 12, noTables.begin() + 400, uint8_t(0xFF));
  const std::pair<const char*, Bytes> files[] = {{"empty", {}},
                                                 {"a text", ByteView("this is no font").copy()},
                                                 {"only a head", cut(100)},
                                                 {"cut in its tables", cut(5000)},
                                                 {"directory overwritten", noTables}};
  for (const auto& [what, file] : files) EXPECT_EQ(Font::fromBytes(file, what), nullptr) << what;
  // The last argument picks a face within the file, and this file has no face 7.
  EXPECT_EQ(Font::fromBytes(whole, "no such face", 7), nullptr);

  // Damage among the outlines costs glyphs, nothing more.
  Bytes scratched = whole;
  // Flipping bits with a value other than 0 changes each byte it meets. Either result is accepted,
  // a font or none; what counts is that drawing 992 characters from it ends well.
  for (size_t i = whole.size() / 3; i < whole.size(); i += 97) scratched[i] ^= 0x55;
  if (Font* font = Font::fromBytes(scratched, "scratched")) {
    std::u16string letters;
    for (char16_t c = ' '; c < 0x400; ++c) letters += c;
    font->requestCharacters(letters, 30);
    destroyNow(font);
  }
}

TEST_F(FontTest, AFontOfCharacterRecordsAnswersTheSameCalls) {
  CharacterInfo a{.index = 'a', .size = 24, .maxX = 10, .maxY = 12, .advance = 11};
  CharacterInfo b{.index = 'b', .size = 24, .maxX = 9, .maxY = 17, .advance = 10};
  // The records are given out of order, b before a, and must still be found.
  Font* font = Font::fromCharacters({"stone", "rock"}, nullptr, {b, a});
  CharacterInfo found;
  font->requestCharacters(u"ab", 99);
  // Such a font has one size, so 99 finds the record made at 24, with its measures unscaled.
  EXPECT_TRUE(font->characterInfo('a', found, 99));
  EXPECT_EQ(found.advance, 11);
  EXPECT_FALSE(font->characterInfo('c', found));
  EXPECT_EQ(font->fontSize(), 24);
  // The ascent is the highest maxY among the records, that of b.
  EXPECT_EQ(font->ascent(24), 17);
  EXPECT_FALSE(font->dynamic());
  EXPECT_EQ(font->familyNames().size(), 2u);
  destroyNow(font);
}

}  // namespace
