/*
 * Checks the rules for tags in a text, with no font or label needed: which are recognised and
 * stripped, how they change colours, how editing and links get around them, and what an input
 * field lets in. Positions are indices into UTF-16 text and count the tags, unless a function maps
 * visible characters to them.
 */
#include "ui/text/printer/Markup.h"

#include <gtest/gtest.h>

#include "platform/base/text.h"
#include "ui/text/TextLinks.h"
#include "ui/text/input/InputRules.h"
#include "ui/text/printer/PlumeText.h"

using namespace client;

TEST(Markup, OnlyWholeTagsAreStripped) {
  const std::pair<const char*, const char*> cases[] = {
      {"[b][ff0000]word[-][/b]", "word"},
      {"[SUB]a[/SUP][80]b[FF000080]", "ab"},
      {"[url=x y]go[/URL]", "go"},
      {"a[url=never closed", "a"},
      {"[URL=x]go", "[URL=x]go"},
      {"[url=", "[url="},
      {"[url]", "[url]"},
      {"[g]a[/g]", "[g]a[/g]"},
      {"[Sub][ff00zz][8g][FFF][b", "[Sub][ff00zz][8g][FFF][b"},
      {"[[b]b]", "[b]"},
  };
  // Stripping goes over the text once: "[[b]b]" leaves "[b]", which isn't taken for a tag again.
  // An opening url tag has to be in small letters, while the closing one may be in capitals.
  for (const auto& [text, plain] : cases) EXPECT_EQ(PlumeText::StripSymbols(text), plain) << text;
  EXPECT_EQ(PlumeText::StripSymbols(u"[g]a[/G]", true), u"a");
}

TEST(Markup, ColoursStackAndInheritAlpha) {
  MarkupState state{.colors = {{1, 1, 1, 0.5f}}};
  const auto take = [&](std::u16string_view tag) { state.apply(ParseSymbol(tag, 0)); };
  // Six digits keep the alpha of the colour beneath, eight bring their own. [33] is 0x33 / 255 =
  // 51 / 255 = 0.2.
  take(u"[ff0000]");
  EXPECT_EQ(state.colors.back(), (Color{1, 0, 0, 0.5f}));
  take(u"[00FF00FF]");
  EXPECT_EQ(state.colors.back(), (Color{0, 1, 0, 1}));
  take(u"[33]");
  EXPECT_FLOAT_EQ(state.alpha, 0.2f);
  // Two colours lie on the first one, so four closings are two too many. The first must stay,
  // since back() needs an entry.
  for (int i = 0; i < 4; ++i) take(u"[-]");
  EXPECT_EQ(state.colors.size(), 1u);

  EXPECT_EQ(PlumeText::EncodeColorText("a", {1, 0, 0, 1}), "[c][FF0000]a[-][/c]");
  EXPECT_EQ(PlumeText::EncodeColor32({0, 0.2f, 1, 0.4f}), "0033FF66");
  // Out of range, 7 is held to 1.
  EXPECT_EQ(PlumeText::EncodeAlpha(7), "FF");
}

TEST(Markup, EditingTakesTagsWithTheirCharacter) {
  using Range = PlumeText::Range;
  // Ranges run from the first index to the one behind the last: 1 to 9 takes b and both tags after
  // it. An emoji is two units and goes as a whole.
  EXPECT_EQ(PlumeText::BackTextValue(u"ab[-][/b]", 9), (Range{1, 9}));
  EXPECT_EQ(PlumeText::BackTextValue(u"[b][i]a", 6), (Range{0, 6}));
  EXPECT_EQ(PlumeText::BackTextValue(u"a😀", 3), (Range{1, 3}));
  EXPECT_EQ(PlumeText::DeleteTextValue(u"a[b]cd", 1), (Range{1, 5}));
  EXPECT_EQ(PlumeText::DeleteTextValue(u"a[b]", 1), (Range{1, 4}));
  // "go" counts 2 and [80] counts as four ordinary characters, which makes 6. A url tag that isn't
  // closed counts in full.
  EXPECT_EQ(PlumeText::CalculateTextValidLength(u"[url=x]go[/url][80]"), 6u);
  EXPECT_EQ(PlumeText::CalculateTextValidLength(u"[url=open"), 9u);
  EXPECT_EQ(PlumeText::CalculateTextValidIndex(u"[b]ab[/b]c", 2), 5u);
  // Skips a and b, takes c and d and drops e, but keeps the tags around them.
  EXPECT_EQ(PlumeText::SubstringLinkCalculateOffset(u"[b]abc[/b]de[i]", 2, 2), u"[b]c[/b]d[i]");
}

TEST(Links, AreMadeFoundAndColoured) {
  EXPECT_EQ(PlumeText::ReplaceLinks("see http://a.b/c and https://d e http:///x"),
            "see [url=http://a.b/c][u]a.b[/u][/url] and [url=https://d][u]d[/u][/url] e http:///x");
  EXPECT_EQ(PlumeText::ReplaceLinks("http://a.b/?to=https://c.d/ e"),
            "[url=http://a.b/?to=https://c.d/][u]a.b[/u][/url] e");

  const std::u16string text = u"[url=42][FF0000]go[-][/url] and here";
  // 16 is the g behind two tags of eight characters, 28 the h of "here".
  EXPECT_EQ(linkAt(text, 16), "42");
  EXPECT_EQ(linkAt(text, 28), std::nullopt);
  EXPECT_EQ(linkAt(text, -1), std::nullopt);
  EXPECT_EQ(linkAt(u"no link in here", 2), std::nullopt);
  EXPECT_EQ(withLinkColored(text, 16, {1, 0.84706f, 0.00784f, 1}), "[url=42][FFD802]go[-][/url] and here");
  EXPECT_EQ(linkAt(u"[url=7]never closed", 8), "7");
  // A link without its end is found but can't be coloured.
  EXPECT_EQ(withLinkColored(u"[url=7]never closed", 8, {}), std::nullopt);

  EXPECT_EQ(wordAt(u"one, [b]two", 8), "two");
  // Index 3, right behind the word, still belongs to it.
  EXPECT_EQ(wordAt(u"one, two", 3), "one");
  EXPECT_EQ(wordAt(u"one, two", 4), std::nullopt);
}

TEST(InputRules, LetInWhatTheyShould) {
  using V = eValidation;
  const struct {
    V validation;
    int limit;
    const char *typed, *taken;
    bool markup = false;
  } cases[] = {
      {V::eInteger, 0, "-1-2.a3", "-123"},
      {V::eFloat, 0, "1.5.2-", "1.52"},
      {V::eAlphanumeric, 0, "a_B 9你", "aB9"},
      {V::eUsername, 0, "Lin_07", "lin07"},
      {V::eName, 0, " mARY  o'Neil d'x1", "Mary O'Neil Dx"},
      {V::eFilename, 0, "a/b:c\\d|e*.txt", "abcde.txt"},
      {V::eInteger, 0, "[FF0000]12[b]", "000012", true},
      {V::eNone, 5, "[FF0000]abcdef", "[FF0000]abcde", true},
      {V::eNone, 5, "[b][b][b]", "[b][b"},
      {V::eNone, 2, "a😀", "a"},
  };
  // Validate and Insert into an empty field must agree. The filter also goes through tags: of
  // [FF0000] an integer keeps 0000. With markup, tags don't count towards the limit.
  for (const auto& c : cases) {
    const InputRules rules{c.validation, c.limit, {}, c.markup};
    EXPECT_EQ(toUtf8(rules.Validate(toUtf16(c.typed))), c.taken);
    EXPECT_EQ(toUtf8(rules.Insert(u"", toUtf16(c.typed), u"").value), c.taken);
  }
  // Three of five characters are taken, so two of the new ones get in and the caret follows them.
  const InputRules::Edit edit = InputRules{.characterLimit = 5}.Insert(u"ab", u"123", u"c");
  EXPECT_EQ(edit.value, u"ab12c");
  EXPECT_EQ(edit.caret, 4u);
}
