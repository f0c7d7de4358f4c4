/*
 * Copies a text unit by unit into a new string, measuring as it goes, and breaks the line or stops
 * where the region is full. WrapText() works out how many lines there is room for and runs one
 * Wrapper over the text. Text that is read but not yet copied begins at start_; a western space
 * moves that mark behind itself, so a word that overflows can be taken back and read again on the
 * next line. Sizes, kerning and the test for the line's end come from TextReader.
 */
#include "ui/text/printer/TextWrap.h"

#include <algorithm>

#include "platform/base/text.h"
#include "ui/text/printer/PlumeText.h"
#include "ui/text/printer/TextReader.h"

namespace client {
namespace {

// Emojis lie beyond both.
constexpr char32_t kLastWestern = 0x2FFF, kLastEastern = 0xFFFF;

class Wrapper {
 public:
  Wrapper(const TextSettings& settings, std::u16string_view text, const WrapOptions& options, int maxLineCount)
      : settings_(settings),
        text_(text),
        options_(options),
        reader_(settings, text),
        maxLineCount_(maxLineCount),
        wrapColors_(options.wrapLineColors && settings.useSymbols()) {}

  WrappedText run() {
    out_.reserve(text_.size() + 8);
    if (wrapColors_) {
      markup_.colors = {settings_.tint};
      openColors();
    }
    bool goOn = true;
    while (goOn && reader_.next(unit_)) goOn = take();
    copyUpTo(unit_.begin);
    if (wrapColors_) out_ += u"[-]";
    return {std::move(out_), wordsWhole_ && (goOn || line_ <= std::min(settings_.maxLines, maxLineCount_))};
  }

 private:
  struct Place {
    size_t begin;
    float x;
  };

  bool onLastLine() const { return line_ == maxLineCount_; }

  // These answer whether there is room for more.
  bool take() {
    // Stays set to the end of the text: from here on spaces no longer mark a place to go back to.
    eastern_ |= unit_.character > kLastWestern && unit_.character <= kLastEastern;
    if (unit_.kind == TextUnit::LineFeed) {
      if (onLastLine()) return false;
      copyUpTo(unit_.end);
      beginLine();
      return true;
    }
    if (unit_.kind == TextUnit::Markup) {
      if (!wrapColors_) return true;
      markup_.apply(unit_.tag);
      // Copied at once, so that start_ lies behind the tag and a word that is read again doesn't
      // apply it twice.
      copyUpTo(unit_.end);
      return true;
    }

    const bool space = PlumeText::IsSpace(unit_.character);
    const float width = reader_.width(unit_, previous_), begin = x_;
    // Such a character neither moves the pen nor becomes a place for the ellipsis, but it is still
    // copied with its neighbours.
    if (width == 0 && unit_.kind != TextUnit::Symbol && !space) return true;
    movePen(width);

    if (space && !eastern_ && places_.size() > 1) {  // not the line's first character
      const bool atEnd = onLastLine() && x_ >= float(settings_.regionWidth);
      // endWithEllipsis() has to know which blanks never reached out_ when it shortens it.
      if (atEnd) leftOut_.push_back(unit_.begin);
      copyUpTo(atEnd ? unit_.begin : unit_.end);
      start_ = unit_.end;
      lineHasWord_ = true;
    }
    return !reader_.overflows(begin, unit_, width) || overflow(width, space);
  }

  void movePen(float width) {
    places_.push_back({unit_.begin, x_});
    x_ = reader_.behind(x_, unit_, width);
    previous_ = unit_.kind == TextUnit::Symbol ? 0 : unit_.character;
  }

  bool overflow(float width, bool space) {
    // Where nothing is written, the printer fills the line with eastern characters.
    if (lineHasWord_ && !onLastLine() && !(eastern_ && options_.breaks == WrapOptions::AtSpace)) {
      // With 10 pixels a character and a region of 40, the "d" of "ab cd" ends at 50. "ab " is
      // copied already and start_ is 3, so reading resumes at "c" on the new line.
      unit_.end = start_, unit_.script = startScript_;  // the word is read again
      breakLine();
      return true;
    }
    if (onLastLine() && options_.useEllipsis && endWithEllipsis()) {
      // One past the last line, which makes run() report that the text doesn't fit.
      ++line_;
      return false;
    }
    copyUpTo(unit_.begin);
    if (wrapColors_) out_ += u"[-]";
    if (!space && !eastern_) wordsWhole_ = false;
    if (onLastLine()) {
      ++line_;
      return false;
    }
    if (space) {
      if (options_.breaks == WrapOptions::AtSpace) out_ += u'\n';
      start_ = unit_.end;
    }
    breakLine(false);
    // The character isn't read again, so it is entered here as the first of the new line.
    if (!space) movePen(width);
    return true;
  }

  // In place of the current character and as many before it as need be, but not of a whole text.
  bool endWithEllipsis() {
    const float closer = std::min(settings_.finalSpacingX(), 0.f);
    // Dots 4 wide take 3 * 4 + 2 * 1 = 14 with a spacing of 1, and 12 - 2 - 1 = 9 with -1. In a
    // region of 100 they may thus begin at 86 or at 91.
    const float dots = 3 * reader_.GetGlyphWidth('.', '.') + 2 * settings_.finalSpacingX() + closer;
    const auto fits = [&](const Place& place) { return !settings_.overflows(place.x + dots); };
    while (places_.size() > 1 && !fits(places_.back())) places_.pop_back();
    const size_t cut = places_.back().begin;
    if ((line_ == 1 && places_.size() == 1) || !fits(places_.back())) return false;
    // The cut may lie in text that is copied already. Blanks that were left out behind it are
    // added back to the new length, as they were never in out_.
    if (cut < start_)
      out_.resize(out_.size() - (start_ - cut) +
                  size_t(std::ranges::count_if(leftOut_, [&](size_t blank) { return blank >= cut; })));
    copyUpTo(cut);
    while (!out_.empty() && PlumeText::IsSpace(out_.back())) out_.pop_back();
    out_ += u"...";
    // Keeps the last copy in run() from adding the characters that the dots replace.
    start_ = unit_.begin;
    return true;
  }

  void copyUpTo(size_t end) {
    if (end <= start_) return;
    out_ += text_.substr(start_, end - start_);
    start_ = end, startScript_ = unit_.script;
  }

  void breakLine(bool betweenWords = true) {
    const bool afterSpace = out_.size() >= 2 && PlumeText::IsSpace(out_.back());
    if (options_.breaks == WrapOptions::Insert) {
      if (afterSpace) out_.pop_back();
      out_ += u'\n';
    } else if (options_.breaks == WrapOptions::AtSpace && afterSpace && betweenWords && !eastern_) {
      out_.back() = u'\n';
    }
    beginLine();
  }

  void beginLine() {
    if (wrapColors_) {
      // Goes before a line feed that was just written, so that the colours close on the old line
      // and open again on the new one.
      for (size_t i = 0; i < markup_.colors.size(); ++i) out_.insert(out_.size() - out_.ends_with(u'\n'), u"[-]");
      openColors();
    }
    ++line_;
    lineHasWord_ = false;
    previous_ = 0;
    x_ = 0;
    places_.clear();
  }

  void openColors() {
    for (const Color& color : markup_.colors) out_ += toUtf16("[" + PlumeText::EncodeColor24(color) + "]");
  }

  const TextSettings& settings_;
  const std::u16string_view text_;
  const WrapOptions options_;
  const TextReader reader_;
  const int maxLineCount_;
  const bool wrapColors_;

  std::u16string out_;
  MarkupState markup_;
  TextUnit unit_;
  size_t start_ = 0;                   // the first character that is not in `out_` yet
  std::vector<size_t> leftOut_;        // but for these blanks before it
  Tag::Kind startScript_ = Tag::None;  // in which `start_` stands
  int line_ = 1;
  float x_ = 0;
  std::vector<Place> places_;  // of the line's characters
  char32_t previous_ = 0;
  bool lineHasWord_ = false, wordsWhole_ = true, eastern_ = false;
};

}  // namespace

WrappedText WrapText(const TextSettings& settings, std::u16string_view text, const WrapOptions& options) {
  const float lineHeight = settings.finalLineHeight();
  // The negated comparison also turns away a line height that is not a number.
  if (settings.regionWidth <= 0 || settings.regionHeight <= 0 || !(lineHeight >= 1)) return {};
  const float allowed = float(settings.maxLines < 1 ? TextSettings::kUnlimited : settings.maxLines);
  // The small addition forgives a line that misses by a hair: 60 / 20.05 is 2.993 and still gives
  // 3 lines.
  const int maxLineCount = floorToInt(std::min(allowed, float(settings.regionHeight) / lineHeight) + 0.01f);
  if (maxLineCount == 0) return {};
  return Wrapper(settings, text.empty() ? u" " : text, options, maxLineCount).run();
}

}  // namespace client
