#include "ui/text/printer/PlumeTextForScripts.h"

#include <algorithm>

#include "core/Records.h"
#include "platform/base/text.h"
#include "ui/text/fonts/UIFont.h"
#include "ui/text/printer/Markup.h"
#include "ui/text/printer/PlumeText.h"
#include "ui/text/printer/TextMeasure.h"
#include "ui/text/printer/TextReader.h"
#include "ui/text/printer/TextWrap.h"

namespace client {
namespace {

// --- Tags

int32_t pindex = 0;  // where ParseSymbolDetail reads; behind the tag when there was one
int32_t psub = 0;    // 1 below the line, 2 above it
MarkupState style;
bool pIsSpeEndFlag = false;  // the last tag ended something

bool ParseSymbolDetail(const std::string& text) {
  const Tag tag = pindex < 0 ? Tag() : ParseSymbol(toUtf16(text), size_t(pindex));
  if (!tag) return false;
  pindex += int32_t(tag.length);
  style.apply(tag);
  if (tag.kind == Tag::Sub || tag.kind == Tag::Sup) psub = tag.closes ? 0 : tag.kind == Tag::Sub ? 1 : 2;
  pIsSpeEndFlag |= tag.closes;
  return true;
}

bool ParseSymbolAt(const std::string& text, int32_t index) {
  pindex = index, style = {.alpha = style.alpha}, pIsSpeEndFlag = false;
  return ParseSymbolDetail(text);
}

bool isbbCode(const std::string& text, int32_t start, int32_t length) {
  return start >= 0 && length > 0 && PlumeText::CalculateIgnoreLength(toUtf16(text), size_t(start)) == size_t(length);
}

std::string s_replaceStr;  // the text with the last link that was asked for

bool ReplaceLink(const std::string& text, int32_t index, const std::string& prefix) {
  if (index < 0) return false;
  s_replaceStr = text;
  size_t at = toUtf8(toUtf16(text).substr(0, size_t(index))).size();
  return PlumeText::ReplaceLink(s_replaceStr, at, prefix);
}

int32_t searchStartIndex = 0, searchEndIndex = 0;  // what the last deletion is to remove

template <PlumeText::Range (*range)(std::u16string_view, size_t)>
void findRange(const std::string& text, int32_t caret, bool) {
  const std::u16string units = toUtf16(text);
  const PlumeText::Range found = range(units, size_t(std::clamp(caret, 0, int32_t(units.size()))));
  searchStartIndex = int32_t(found.start), searchEndIndex = int32_t(found.end);
}

// --- Measuring and wrapping

TextSettings own;
Ref<UIFont> bitmapFont;
Ref<Font> dynamicFont;
int32_t rectHeight = TextSettings::kUnlimited;  // of the last label; nothing goes by it
std::u16string outString;                       // what was wrapped last

// As far as they make sense: glyphs of a dynamic font are drawn in their size.
TextSettings settings() {
  TextSettings s = own;
  UIFont* font = bitmapFont ? &bitmapFont->last() : nullptr;
  s.bitmapFont = font && !font->isDynamic() ? font : nullptr;
  s.dynamicFont = font && font->isDynamic() ? font->dynamicFont() : dynamicFont.get();
  s.fontSize = std::clamp(s.fontSize, 0, 256);
  s.pixelDensity = std::clamp(s.pixelDensity, 0.25f, 4.f);
  return s;
}

// 0 for none.
char32_t characterOf(const std::string& text) {
  size_t at = 0;
  return text.empty() ? 0 : nextCodePoint(text, at);
}

bool WrapTextEllipsis(const std::string& text, bool keepCharCount, bool wrapLineColors, bool useEllipsis) {
  WrappedText wrapped = WrapText(settings(), toUtf16(text),
                                 {.breaks = keepCharCount ? WrapOptions::AtSpace : WrapOptions::Insert,
                                  .wrapLineColors = wrapLineColors,
                                  .useEllipsis = useEllipsis});
  outString = std::move(wrapped.text);
  return wrapped.fits;
}

}  // namespace

void setPlumeText(const TextSettings& from) {
  own = from;
  bitmapFont = from.bitmapFont;
  dynamicFont = from.dynamicFont;
  rectHeight = from.regionHeight;
}

RECORD_FOR_SCRIPTS(GlyphInfo, advance, channel, u0, u1, u2, u3, v0, v1)

DESCRIBE(PlumeText) {
  using M = client::PlumeText;
  c.name("PlumeText");
  FOR_SCRIPTS(ReplaceLinks, EncodeColor24, EncodeColor32, EncodeAlpha, EncodeColorText, CalculateIgnoreLength,
              CalculateIgnoreReverseLength, CalculateTextValidIndex, CalculateTextValidLength, FindNextChar, ParseAlpha,
              ParseColor24, ParseColor32);
  c.fn(
      "FindPreChar", +[](const std::string& text, int32_t caret) {
        return int32_t(M::FindPreChar(toUtf16(text), size_t(std::max(caret, 0))));
      });
  c.fn(
      "StripSymbols", +[](const std::optional<std::string>& text) {
        return text ? std::optional(M::StripSymbols(*text)) : std::nullopt;
      });
  c.fn("EncodeColor", &M::EncodeColor24).fn("isbbCode", &isbbCode);
  c.fn("ReplaceLink", &ReplaceLink).var("s_replaceStr", &s_replaceStr);
  c.fn(
      "IsHex", +[](const std::string& character) { return character.size() == 1 && M::IsHex(char16_t(character[0])); });
  c.fn("ParseColor", +[](const std::string& text, uint32_t offset) { return M::ParseColor24(toUtf16(text), offset); });
  c.fn("CalculatePlaces", +[](const std::string& text) { return int32_t(toUtf16(text).size()); });

  c.fn("BackTextValue", &findRange<&M::BackTextValue>).fn("DeleteTextValue", &findRange<&M::DeleteTextValue>);
  c.var("searchStartIndex", &searchStartIndex).var("searchEndIndex", &searchEndIndex);

  c.fn("ParseSymbol", &ParseSymbolAt).fn("ParseSymbolDetail", &ParseSymbolDetail);
  c.var("pindex", &pindex).var("psub", &psub).var("pIsSpeEndFlag", &pIsSpeEndFlag).var("mAlpha", &style.alpha);
  c.var("pbold", &style.bold).var("pitalic", &style.italic).var("punderline", &style.underline);
  c.var("pstrikethrough", &style.strike).var("pignoreColor", &style.ignoreColor).var("pHasUrlLabel", &style.hasLink);

#define SETTING(name) c.var(#name, &own.name);
  EACH(SETTING, fontSize, fontStyle, fontScale, defalutfontScale, pixelDensity, spacingX, spacingY, rectWidth,
       regionWidth, regionHeight, maxLines, alignment, encoding, symbolStyle, tint, premultiply, gradient,
       gradientBottom, gradientMiddle, gradientTop)
#undef SETTING
  c.var("bitmapFont", &bitmapFont).var("dynamicFont", &dynamicFont).var("rectHeight", &rectHeight);
  c.fn("Update", +[](bool) {});  // settings hold at once
  c.open("finalSize", +[] { return settings().finalSize(); });
  c.open("finalSpacingX", +[] { return settings().finalSpacingX(); });
  c.open("finalLineHeight", +[] { return settings().finalLineHeight(); });
  c.open("baseline", +[] { return int32_t(TextReader(settings(), {}).baseline()); });
  c.open("useSymbols", +[] { return settings().useSymbols(); });
  c.open("bUseBmpUIFont", +[] { return settings().bitmapFont != nullptr; });
  c.open("bUseSystemFont", +[] { return settings().dynamicFont != nullptr; });
  c.open("outString", +[] { return toUtf8(outString); });

  c.fn(
      "CalculatePrintedSize", +[](const std::string& text) { return CalculatePrintedSize(settings(), toUtf16(text)); });
  c.fn(
      "CalculateOffsetToFit",
      +[](const std::string& text) { return int32_t(CalculateOffsetToFit(settings(), toUtf16(text))); });
  c.fn(
      "CalculateOffsetToFitUrl",
      +[](const std::string& text) { return int32_t(CalculateOffsetToFitUrl(settings(), toUtf16(text))); });
  c.fn(
      "GetEndOfLineThatFits", +[](const std::string& text) {
        const std::u16string whole = toUtf16(text);
        return toUtf8(std::u16string(GetEndOfLineThatFits(settings(), whole)));
      });
  c.fn(
      "SubstringLinkCalculateOffset", +[](const std::string& text, int32_t start, int32_t length) {
        const TextSettings s = settings();
        return toUtf8(
            M::SubstringLinkCalculateOffset(toUtf16(text), start, length, s.useSymbols() ? s.bitmapFont : nullptr));
      });
  c.fn("Prepare", +[](const std::string& text) { TextReader(settings(), toUtf16(text)); });
  c.fn(
      "GetSymbol", +[](const std::string& text, uint32_t index, uint32_t length) {
        const UIFont* font = settings().bitmapFont;
        const BMSymbol* symbol = font ? font->MatchSymbol(toUtf16(text).substr(0, length), index) : nullptr;
        return symbol ? *std::ranges::find(font->symbols(), symbol, &std::shared_ptr<BMSymbol>::get) : nullptr;
      });
  c.fn("IsSpace", +[](const std::string& character) { return M::IsSpace(characterOf(character)); });
  c.fn(
      "GetGlyphWidth", +[](const std::string& character, const std::string& previous) {
        const TextSettings s = settings();
        const std::u16string text = toUtf16(character);
        return TextReader(s, text).GetGlyphWidth(characterOf(character), characterOf(previous));
      });
  c.fn(
      "GetGlyph", +[](const std::string& character, const std::string& previous) {
        const TextSettings s = settings();
        const std::u16string text = toUtf16(character);
        const auto glyph = TextReader(s, text).GetGlyph(characterOf(character), characterOf(previous));
        return glyph ? std::make_shared<GlyphInfo>(*glyph) : nullptr;
      });
  c.fn("WrapTextEllipsis", &WrapTextEllipsis);
  c.fn(
      "WrapText", +[](const std::string& text, const std::string&, bool wrapLineColors) {
        return WrapTextEllipsis(text, false, wrapLineColors, false);
      });
}

void registerPlumeText() {
  registerRecords<GlyphInfo>();
  registerStandIns<PlumeText>();
}

}  // namespace client
