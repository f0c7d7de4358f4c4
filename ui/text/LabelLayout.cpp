/*
 * Finds the size at which a label's text fits its room and keeps the wrapped result. begin() sets
 * the font size and scale, settings() joins them with the format into the printer's input, and
 * fit() wraps, shrinking step by step where the format asks for it. Printing needs settings()
 * called again after fit(), so that it sees the values on which fit() settled.
 */
#include "ui/text/LabelLayout.h"

#include "ui/text/fonts/UIFont.h"
#include "ui/text/printer/TextMeasure.h"

namespace client {
namespace {

constexpr int kLargestSize = 1024;  // templates may hold any number
constexpr int kShrinkStep = 2;

}  // namespace

// With a wanted size of 15 and an oversampling of 1.5, fontSize is cut from 22.5 to 22, and scale
// becomes 15/22, which leads back to 15.
void LabelLayout::begin(int wantedSize, float oversampling, float pixelDensity) {
  const float wanted = std::min(std::abs(float(wantedSize)), float(kLargestSize));
  fontSize = truncate(wanted * oversampling);
  scale = fontSize > 0 ? wanted / float(fontSize) : 1;
  spacingScale = 1;
  density = pixelDensity;
}

bool LabelLayout::fit(const LabelFormat& format, TextSettings settings, std::u16string_view whole,
                      WrapOptions options) {
  options.useEllipsis = format.overflowEllipsis() && format.overflowMethod() == eOverflow::eClampContent;
  const int fullSize = fontSize;
  const float fullScale = scale;
  // Needs a fontSize above 0, as it divides by it. A full size of 5 is tried as 5, 3, 1 and one of
  // 6 as 6, 4, 2, so tried stays above 0.
  for (int tried = fullSize;; tried -= kShrinkStep) {
    const float shrunk = float(tried) / float(fullSize);
    // Going from 32 to 24, a crisp label asks the font for 24 and keeps its scale; another stays
    // at 32 and has its scale cut to three quarters.
    if (format.keepCrisp())
      fontSize = tried;
    else
      scale = shrunk * fullScale;
    applySize(format, settings);
    settings.defalutfontScale = spacingScale = format.keepCrisp() ? 1 : settings.fontScale / fullScale;

    WrappedText wrapped = WrapText(settings, whole, options);
    text = std::move(wrapped.text);
    if (wrapped.fits || !format.shrinkToFit()) break;
    if (tried <= kShrinkStep) return false;
  }
  size = CalculatePrintedSize(settings, text);
  return true;
}

void LabelLayout::applySize(const LabelFormat& format, TextSettings& settings) const {
  settings.fontSize = fontSize;
  settings.fontScale = scale;
  // A bitmap font has one size, and is scaled to the label's.
  if (settings.bitmapFont && settings.bitmapFont->defaultSize() != 0)
    settings.fontScale = scale * float(format.fontSize()) / float(settings.bitmapFont->defaultSize());
}

TextSettings LabelLayout::settings(const LabelFormat& format, const LabelRoom& room) const {
  UIFont* font = format.bitmapFont();
  TextSettings settings{.bitmapFont = font && !font->isDynamic() ? &font->last() : nullptr,
                        .dynamicFont = font ? font->dynamicFont() : format.trueTypeFont(),
                        .fontStyle = format.fontStyle(),
                        .defalutfontScale = spacingScale,
                        .pixelDensity = density,
                        .spacingX = format.effectiveSpacingX(),
                        .spacingY = format.effectiveSpacingY(),
                        .rectWidth = room.rectWidth,
                        .regionWidth = room.regionWidth,
                        .regionHeight = room.regionHeight,
                        .maxLines = format.maxLineCount(),
                        .alignment = format.alignment(),
                        .encoding = format.supportEncoding(),
                        .symbolStyle = format.symbolStyle()};
  applySize(format, settings);
  return settings;
}

}  // namespace client
