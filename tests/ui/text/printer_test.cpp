/*
 * Checks wrapping, measuring, printing and the lookup of positions as functions of TextSettings
 * and a text, without labels or a stage. The Printing fixture holds the font, the settings and the
 * vertex arrays; tests change the settings, call and read the arrays. Functions are also held
 * against each other: wrapped text is printed and measured again and has to break at the same
 * places. Block letters advance by 10 and show from 1 to 9 across and from 4 to 16 below the top
 * of a line of 20, with y going down into the negative.
 */
#include <gtest/gtest.h>

#include <random>

#include "platform/base/text.h"
#include "tests/ui/text/block_font.h"
#include "ui/text/printer/TextMeasure.h"
#include "ui/text/printer/TextPositions.h"
#include "ui/text/printer/TextPrint.h"
#include "ui/text/printer/TextWrap.h"

using namespace client;

namespace {

struct Printing : testing::Test {
  // Declared before the font, which is added to it. Destroying the object takes the font along.
  SceneObject* object = SceneObject::make("font");
  UIFont& font = addBlockFont(*object);
  TextSettings settings{.bitmapFont = &font, .fontSize = 20, .encoding = true, .symbolStyle = eSymbolStyle::eNormal};
  std::vector<Vec3> verts;
  std::vector<Vec2> uvs;
  std::vector<Color> cols;

  ~Printing() override { destroyNow(object); }
  void setWidth(int width) { settings.rectWidth = settings.regionWidth = width; }
  // The arrays are lent out and read from the members after the call. They are emptied first, or
  // an index such as verts[0] would still mean an earlier print.
  TextVertices fresh() {
    verts.clear(), uvs.clear(), cols.clear();
    return {verts, uvs, cols};
  }
};

}  // namespace

TEST_F(Printing, Wraps) {
  using B = WrapOptions;
  const struct {
    const char* text;
    // 0 sets no limit.
    int maxLines;
    WrapOptions options;
    const char* wrapped;
    bool fits;
  } cases[] = {
      // Eight characters a line.
      {"", 0, {}, " ", true},
      {"one two three", 0, {}, "one two\nthree", true},
      {"one two three", 0, {B::AtSpace}, "one two\nthree", true},
      {"exactly8 next", 0, {}, "exactly8\nnext", true},
      {"one [b]bigger[/b]", 0, {}, "one\n[b]bigger[/b]", true},
      {"unbreakable", 0, {}, "unbreaka\nble", false},
      {"lantern  by", 0, {}, "lantern \nby", true},
      {"[FF0000]lantern[-] by", 0, {.wrapLineColors = true}, "[FFFFFF][FF0000]lantern[-][-]\n[FFFFFF]by[-]", true},
      {"unbreakable", 0, {B::AtSpace, true}, "[FFFFFF]unbreaka[-][-][FFFFFF]ble[-]", false},
      {"你好世界你好世界你好", 0, {}, "你好世界你好世界\n你好", true},
      {"Lin 你好世界你好世界 你好", 0, {B::AtSpace}, "Lin 你好世界你好世界 你好", true},
      // From the first eastern character on, lines break anywhere.
      {"你 one two three", 0, {}, "你 one tw\no three", true},
      {"你好\none two three", 0, {B::AtSpace}, "你好\none two three", true},
      {"😀 one two three", 0, {}, "😀 one two\nthree", true},
      {"one two three four five", 2, {}, "one two\nthree fo", false},
      {"a\nb\nc", 0, {}, "a\nb\nc", true},
      {"one two three", 1, {.useEllipsis = true}, "one t...", false},
      {"once upon a time", 1, {.useEllipsis = true}, "once...", false},
      {"lantern  by", 1, {.useEllipsis = true}, "lante...", false},
      {"abcdef[FF0000]ghij", 1, {.useEllipsis = true}, "abcde...", false},
      {"[FF0000]one two three[-]!",
       0,
       {.wrapLineColors = true},
       "[FFFFFF][FF0000]one two[-][-]\n[FFFFFF][FF0000]three[-]![-]",
       true},
  };
  // Eight characters of 10 fit, tags not counted. The space at a break turns into the line break,
  // so of two spaces one stays behind "lantern". fits is false where a word was split or lines
  // were cut off.
  setWidth(80);
  for (const auto& c : cases) {
    settings.maxLines = c.maxLines;
    const WrappedText wrapped = WrapText(settings, toUtf16(c.text), c.options);
    EXPECT_EQ(toUtf8(wrapped.text), c.wrapped);
    EXPECT_EQ(wrapped.fits, c.fits) << c.text;
  }
  // A line needs 20, so not even the first has room.
  settings.regionHeight = 19;
  EXPECT_EQ(WrapText(settings, u"a").text, u"");
}

// Also where letters end between two pixels and widths are odd, and with letter spacing.
TEST_F(Printing, LinesAreFullAtTheSamePlaceForAll) {
  const std::u16string_view pieces[] = {u"a ", u"wolf ", u"waits ", u"by ", u"the ", u"m[sup]2[/sup] ", u"你好", u"世"};
  // 0 stands here twice and so comes up twice as often.
  const float spacings[] = {0, 0, 1.5f, 3, -1};
  settings.fontScale = 0.95f;
  // The seed is fixed, so a round that fails will fail again in the next run.
  std::mt19937 random(1);
  // Counts lines from the lowest vertex, since a letter ends above the bottom of its line. At a
  // line height of 20, -16 gives 1 + 0 and -36 gives 1 + 1.
  const auto linesOf = [&](std::u16string_view text) {
    Print(settings, text, fresh());
    float lowest = 0;
    for (const Vec3& v : verts) lowest = std::min(lowest, v.y);
    return 1 + int(-lowest / settings.finalLineHeight());
  };
  for (int round = 0; round < 3000; ++round) {
    std::u16string text;
    const size_t kinds = random() % 2 ? 6 : std::size(pieces);  // western only, or any
    for (size_t left = 4 + random() % 8; left > 0; --left) text += pieces[random() % kinds];
    // A space draws nothing, so linesOf would miss a last line that held just a space.
    if (text.back() == ' ') text.pop_back();
    setWidth(60 + int(random() % 80));
    settings.spacingX = spacings[random() % std::size(spacings)];

    // Lifts the limit of the round before: lines has to be the number the text needs, as the dots
    // below are judged by it.
    settings.maxLines = 0;
    const std::u16string wrapped = WrapText(settings, text).text;
    const int lines = 1 + int(std::ranges::count(wrapped, u'\n'));
    // Print breaks full lines by itself. If it took a line for full sooner than WrapText, more
    // lines would come out than the text has breaks.
    ASSERT_EQ(linesOf(wrapped), lines) << toUtf8(wrapped);
    ASSERT_EQ(CalculatePrintedSize(settings, wrapped).y, float(lines) * settings.finalLineHeight()) << toUtf8(wrapped);
    settings.maxLines = 1 + int(random() % 2);
    const std::u16string cut = WrapText(settings, text, {.useEllipsis = true}).text;
    ASSERT_LE(linesOf(cut), settings.maxLines) << toUtf8(cut);
    ASSERT_EQ(cut.ends_with(u"..."), lines > settings.maxLines) << toUtf8(cut);
  }
}

TEST_F(Printing, Measures) {
  EXPECT_EQ(CalculatePrintedSize(settings, u""), Vec2(0, 0));
  EXPECT_EQ(CalculatePrintedSize(settings, u"a\n"), Vec2(10, 40));
  EXPECT_EQ(CalculatePrintedSize(settings, u"[b]a\u2009é\r"), Vec2(15, 20));
  // The small letter takes 7.5, and 17.5 is rounded to 18 before the next one adds 10. As the last
  // letter, it counts with its full 10.
  EXPECT_EQ(CalculatePrintedSize(settings, u"a[sub]a[/sub]a"), Vec2(28, 20)) << "as wide as it is printed";
  EXPECT_EQ(CalculatePrintedSize(settings, u"a[sub]a"), Vec2(20, 20)) << "or the last one would go to a new line";
  font.bmFont()->GetGlyph('V')->SetKerning('A', -3);
  // V stands 3 closer behind A but not behind another V: 10 + 7 + 10 = 27.
  EXPECT_EQ(CalculatePrintedSize(settings, u"AVV"), Vec2(27, 20));
  settings.fontScale = 2, settings.spacingX = 1, settings.spacingY = 4;
  // Two letters of 20 and a gap of 1 make 41, and a line of 40 with its spacing 44.
  EXPECT_EQ(CalculatePrintedSize(settings, u"ab"), Vec2(41, 44));

  // Assigning the whole struct also resets scale and spacing. 35 holds three characters.
  // CalculateOffsetToFit counts "[b]" as three of them and returns 3, while
  // CalculateOffsetToFitUrl passes over tags and drops one letter of four.
  settings = {.bitmapFont = &font, .regionWidth = 35, .encoding = true};
  EXPECT_EQ(GetEndOfLineThatFits(settings, u"abcdef"), u"def");
  EXPECT_EQ(CalculateOffsetToFit(settings, u"abc[b]"), 3u);
  EXPECT_EQ(CalculateOffsetToFitUrl(settings, u"[b]abcd[/b]"), 1u);

  settings = {.dynamicFont = &Font::builtIn()};
  EXPECT_EQ(CalculatePrintedSize(settings, u"👍🏽❤️"), CalculatePrintedSize(settings, u"👍❤")) << "skins take no room";
}

TEST_F(Printing, PlacesGlyphsLineByLine) {
  // Two letters fit into 25, so c starts the second line, and d stands in the third behind a
  // space. A letter has four corners, from bottom left by way of the top to bottom right.
  setWidth(25);
  Print(settings, u"abc\n d", fresh());
  ASSERT_EQ(verts.size(), 16u);
  EXPECT_EQ(verts[0], Vec3(1, -16, 0));
  EXPECT_EQ(verts[2], Vec3(9, -4, 0));
  EXPECT_EQ(verts[8], Vec3(1, -36, 0));    // the line was full
  EXPECT_EQ(verts[12], Vec3(11, -56, 0));  // a space draws nothing
  EXPECT_NEAR(uvs[0].y, 0.68f, 1e-6);
  EXPECT_NEAR(uvs[2].x, 0.18f, 1e-6);

  // No letter fits into 9, so printing has to give up rather than start line after line.
  setWidth(9);
  Print(settings, u"ab", fresh());
  EXPECT_TRUE(verts.empty());
}

TEST_F(Printing, Aligns) {
  const struct {
    eAlignment alignment;
    int width;
    float first, last;  // left edges
  } cases[] = {
      {eAlignment::eA_Right, 100, 61, 91},
      {eAlignment::eA_Center, 100, 31, 61},
      {eAlignment::eA_Justified, 60, 1, 50},
      {eAlignment::eA_Justified, 100, 1, 31},
  };
  // The text is 40 wide, so it starts at 60 when aligned right in 100 and at 30 when centred;
  // letters show 1 further on. A justified line is spread in 60, but 40 of 100 is too short for
  // that.
  for (const auto& c : cases) {
    settings.alignment = c.alignment;
    setWidth(c.width);
    Print(settings, u"abcd", fresh());
    EXPECT_EQ(verts[0].x, c.first);
    EXPECT_EQ(verts[12].x, c.last);
  }
  settings.alignment = eAlignment::eA_Center;
  settings.spacingX = 1;  // 43 wide: it stays on whole pixels
  // Half of the free 57 is 28.5, which becomes 29, and the letter shows 1 further on.
  Print(settings, u"abcd", fresh());
  EXPECT_EQ(verts[0].x, 30);

  settings.alignment = eAlignment::eA_Justified;
  setWidth(60);
  Print(settings, u"[u]ab d", fresh());
  ASSERT_EQ(verts.size(), 32u);
  // Glyph and line take turns in the vertices, for the space as well, so lines start at 4, 12, 20
  // and 28. The right edge of one must meet the left edge of the next.
  for (size_t line = 4; line < 28; line += 8)
    EXPECT_EQ(verts[line + 2].x, verts[line + 8].x) << "the line under a text has no gaps";
}

TEST_F(Printing, EachFormHasItsNumberOfVertices) {
  const struct {
    const char16_t* text;
    size_t plain, gradient3, threeExt;
  } cases[] = {{u"a", 4, 6, 8}, {u"[b]a", 16, 24, 32}, {u"[b][u]a", 32, 48, 48}, {u"[s] ", 8, 12, 12}};
  // Bold prints a letter four times. PrintForGradient3 uses 6 vertices instead of 4, and
  // PrintThreeExt uses 8 for a letter but 4 for its line: bold and underlined make 4 * 8 + 4 * 4 =
  // 48.
  for (const auto& c : cases) {
    const auto expect = [&](size_t count) {
      EXPECT_TRUE(verts.size() == count && uvs.size() == count && cols.size() == count) << toUtf8(c.text);
    };
    Print(settings, c.text, fresh()), expect(c.plain);
    PrintTwoExt(settings, c.text, fresh()), expect(c.plain);
    PrintForGradient3(settings, c.text, fresh()), expect(c.gradient3);
    PrintThreeExt(settings, c.text, fresh(), 0.5f), expect(c.threeExt);
  }
  // The closing tag can't end a boldness that comes from the look.
  PrintTwoExt(settings, u"[/b]a", fresh(), {.bold = true});
  EXPECT_EQ(verts.size(), 16u);
}

TEST_F(Printing, TagsColourAndSlant) {
  settings.tint = {0.5f, 0.5f, 1, 1};
  // A tag's colour takes the place of the tint, [33] changes just the alpha, and [-] goes back to
  // the tint.
  EXPECT_TRUE(Print(settings, u"a[FFFF00]b[33]c[-][url=1][FF]d[/url]", fresh()).hasLink);
  EXPECT_EQ(cols[0], settings.tint);
  EXPECT_EQ(cols[4], (Color{1, 1, 0, 1}));
  EXPECT_EQ(cols[8], (Color{1, 1, 0, 0.2f}));
  EXPECT_EQ(cols[12], settings.tint);
  // With the last argument true, tag colours are multiplied by the tint until [c] asks for them as
  // written.
  Print(settings, u"[FFFF00]a[c]b", fresh(), true);
  EXPECT_EQ(cols[0], (Color{0.5f, 0.5f, 0, 1}));
  EXPECT_EQ(cols[4], (Color{1, 1, 0, 1}));

  Print(settings, u"[i]a[/i][sub]b[/sub]c", fresh());
  // The top is shifted by a fifth of the letter's height of 12.
  EXPECT_FLOAT_EQ(verts[1].x - verts[0].x, 2.4f);
  EXPECT_EQ(verts[4], Vec3(10.75f, -20, 0));
  EXPECT_EQ(verts[8].x, 19);  // 17.5 is rounded
  PrintTwoExt(settings, u"a", fresh(), {.italic = true, .reverseItalic = true});
  EXPECT_LT(verts[1].x, verts[0].x);

  font.bmFont()->GetGlyph('p')->channel = 4;
  Print(settings, u"p", fresh());
  EXPECT_FLOAT_EQ(cols[0].r, 0.755f);
  EXPECT_FLOAT_EQ(cols[0].g, 0.245f);
}

TEST_F(Printing, TheTintsTransparencyCountsOnce) {
  settings.tint = {1, 1, 1, 0.5f};
  for (const bool gradient : {false, true})
    for (const bool multiply : {false, true}) {
      settings.gradient = gradient;
      // Five letters, so 20 vertices, or 30 with a middle. An alpha applied twice, by tag and tint
      // or by gradient and tint, would show as 0.25.
      const char16_t* const text = u"a[i]b[/i][FF0000]c[00FF00]d[c]e";
      Print(settings, text, fresh(), multiply);
      EXPECT_EQ(std::ranges::count(cols, 0.5f, &Color::a), 20) << gradient << multiply;
      PrintForGradient3(settings, text, fresh(), multiply);
      EXPECT_EQ(std::ranges::count(cols, 0.5f, &Color::a), 30) << gradient << multiply;
      PrintForGradient3(settings, u"[u]a", fresh(), multiply);
      EXPECT_EQ(std::ranges::count(cols, 0.5f * 2, &Color::a), 6) << "its line fades, too " << gradient << multiply;
    }
}

TEST_F(Printing, GradientsSpanTheLine) {
  settings.gradient = settings.gradientTags = true;
  settings.gradientBottom = Color::black();
  settings.gradientMiddle = {1, 0, 0, 1};
  Print(settings, u"a[00FF00]b[-]c", fresh());
  // The gradient spans the line and not the letter: at 16 of 20 a fifth of the white is left, at 4
  // of 20 four fifths.
  EXPECT_FLOAT_EQ(cols[0].g, 0.2f);
  EXPECT_FLOAT_EQ(cols[1].g, 0.8f);
  EXPECT_EQ(cols[4], (Color{0, 1, 0, 1}));
  EXPECT_EQ(cols[8], cols[0]);

  PrintForGradient3(settings, u"a", fresh());
  // The additional vertices lie at half the line's height and take the middle colour.
  EXPECT_EQ(verts[1].y, -10);
  EXPECT_EQ(cols[1], settings.gradientMiddle);
  font.bmFont()->GetGlyph('.')->offsetY = 14;  // below the middle: the upper part of its line is all of it
  PrintForGradient3(settings, u"[u].", fresh());
  EXPECT_EQ(verts[7].y, verts[10].y);
  EXPECT_EQ(uvs[7].y, uvs[10].y);
  PrintThreeExt(settings, u"a[g]b", fresh(), 0.5f);
  EXPECT_EQ(cols[0], settings.gradientMiddle);
  // [g] ends the gradient, so the 8 vertices of b are plain white.
  EXPECT_EQ(std::count(cols.begin() + 8, cols.end(), Color::white()), 8);
}

TEST_F(Printing, FindsCharactersUnderPoints) {
  settings.spacingY = 4;
  const std::u16string text = u"[b]ab[/b]\ncd";
  const CharacterPositions boxes = PrintExactCharacterPositions(settings, text);
  // Lines are 24 apart and letters use 20 of that. The a has index 3 because of the tag, and its
  // right edge still belongs to it. -22 falls into the gap between the lines, where an exact
  // lookup finds nothing.
  EXPECT_EQ(GetExactCharacterIndex(boxes, {10, -5}), 3);
  EXPECT_EQ(GetExactCharacterIndex(boxes, {15, -30}), 11);
  EXPECT_EQ(GetExactCharacterIndex(boxes, {5, -22}), -1);

  const CharacterPositions stops = PrintApproximateCharacterPositions(settings, text);
  // Unlike the exact lookup, this one also answers for points beside, above or below the text.
  EXPECT_EQ(GetApproximateCharacterIndex(stops, {-9, 9}), 0);
  EXPECT_EQ(GetApproximateCharacterIndex(stops, {99, -20}), 9);  // behind the closing tag
  EXPECT_EQ(GetApproximateCharacterIndex(stops, {2, -23}), 10);
  EXPECT_EQ(GetApproximateCharacterIndex(stops, {15, -99}), 12);
  EXPECT_EQ(PrintApproximateCharacterPositions(settings, u"").points, std::vector{Vec3(0, -10, 0)});
}

TEST_F(Printing, CaretAndSelectionFollowTheLines) {
  std::vector<Vec3> caret, highlight;
  setWidth(100);
  settings.alignment = eAlignment::eA_Right;
  // The caret goes to the fourth argument, 1, which is in front of b at x 90, and it is 2 wide.
  // The selection from there to 5 takes a quad on each of the three lines; the last begins at 70
  // and ends behind c at 80.
  PrintCaretAndSelection(settings, u"ab\n\ncde", 5, 1, &caret, &highlight);
  EXPECT_EQ(caret, (std::vector<Vec3>{{89, -20, 0}, {89, 0, 0}, {91, 0, 0}, {91, -20, 0}}));
  ASSERT_EQ(highlight.size(), 12u);
  EXPECT_EQ(highlight[0].x, 90);
  EXPECT_EQ(highlight[6].x - highlight[4].x, 2);  // the empty line
  EXPECT_EQ(highlight[10], Vec3(80, -40, 0));

  caret.clear();
  // 9 lies beyond the text and is taken as its end, at 100.
  PrintCaretAndSelection(settings, u"ab", 9, 9, &caret, nullptr);
  EXPECT_EQ(caret.at(0).x, 99);
}

// Players write the texts of a chat.
TEST_F(Printing, AnyJumbleIsSetWithinItsRegion) {
  const std::u16string_view pieces[] = {u"[", u"]", u"[-]", u"[b]", u"[u]", u"[sub]", u"[FF0000]", u"[url=", u"[/url]",
                                        u" ", u" ", u"\n",  u"\t",  u"a",   u"word",  u"你",       u"😀",     u"\xD800"};
  std::mt19937 random(1);
  for (int round = 0; round < 2000; ++round) {
    std::u16string text;
    for (size_t left = random() % 24; left > 0; --left) text += pieces[random() % std::size(pieces)];
    setWidth(int(random() % 90));
    settings.maxLines = int(random() % 4);
    settings.spacingX = float(random() % 3) - 1;
    settings.alignment = eAlignment(random() % 5);
    const WrapOptions options{WrapOptions::Breaks(random() % 2), random() % 4 == 0, random() % 2 == 0};

    const WrappedText wrapped = WrapText(settings, text, options);
    // A break takes the place of a space, so the length stays. Left out are the cases where it
    // needn't: empty text wraps to one space, line colours add tags, and a limit cuts.
    if (wrapped.fits && !text.empty() && !settings.maxLines && options.breaks == WrapOptions::AtSpace &&
        !options.wrapLineColors)
      ASSERT_EQ(wrapped.text.size(), text.size()) << toUtf8(text);
    PrintForGradient3(settings, wrapped.text, fresh());
    for (const Vec3& v : verts) ASSERT_LE(v.x, float(settings.regionWidth) + 3) << toUtf8(text);
    // verts serves as the caret's array here. The indices reach 29 and may lie beyond the text.
    PrintCaretAndSelection(settings, wrapped.text, int(random() % 30), int(random() % 30), &verts, nullptr);
    // The cast turns -1 into a huge number, so a lookup that finds nothing fails here, too.
    ASSERT_LE(size_t(GetApproximateCharacterIndex(PrintApproximateCharacterPositions(settings, text), {30, -30})),
              text.size());
  }
}
