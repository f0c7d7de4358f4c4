// TextWidget's answers about the printed text.
#include "platform/base/text.h"
#include "platform/object/transform.h"
#include "ui/text/TextLinks.h"
#include "ui/text/TextWidget.h"
#include "ui/text/printer/TextMeasure.h"
#include "ui/text/printer/TextPositions.h"

namespace client {

CharacterPositions TextWidget::characterPositions(bool precise) {
  if (!isValid()) return {};
  const TextSettings settings = UpdatePlumeText();
  CharacterPositions positions = precise ? PrintExactCharacterPositions(settings, layout_.text)
                                         : PrintApproximateCharacterPositions(settings, layout_.text);
  ApplyOffset(positions.points, 0);
  return positions;
}

int32_t TextWidget::GetCharacterIndexAtPosition(Vec3 world, bool precise) {
  return GetCharacterIndexAtPosition(Vec2(transform().toLocal(world)), precise);
}

int32_t TextWidget::GetCharacterIndexAtPosition(Vec2 local, bool precise) {
  if (!isValid() || layout().text.empty()) return 0;
  const CharacterPositions positions = characterPositions(precise);
  if (positions.points.empty()) return 0;
  return precise ? GetExactCharacterIndex(positions, local) : GetApproximateCharacterIndex(positions, local);
}

int32_t TextWidget::GetCharacterIndex(int32_t current, Key key) {
  if (!isValid()) return current;
  if (layout().text.empty()) return 0;
  const float line = float(defaultFontSize()) + effectiveSpacingY(), far = 1000;
  const Vec2 step(far * float((key == Key::End) - (key == Key::Home)),
                  line * float((key == Key::Up) - (key == Key::Down)));

  const CharacterPositions stops = characterPositions(false);
  if (const auto at = std::ranges::find(stops.indices, current); at != stops.indices.end()) {
    const int32_t index = GetApproximateCharacterIndex(stops, Vec2(stops.points[at - stops.indices.begin()]) + step);
    if (index != current) return index;
  }
  if (key == Key::Up || key == Key::Home) return 0;
  return key == Key::Down || key == Key::End ? int32_t(layout_.text.size()) : current;
}

std::optional<std::string> TextWidget::GetUrlAtCharacterIndex(int32_t index) const {
  return linkAt(toUtf16(printedText()), index);
}

void TextWidget::PrintOverlay(int32_t start, int32_t end, UIGeometry& caret, UIGeometry* highlight, Color caretColor,
                              Color highlightColor) {
  caret.Clear();
  if (highlight) highlight->Clear();
  if (!isValid()) return;
  const TextSettings settings = UpdatePlumeText();
  PrintCaretAndSelection(settings, layout_.text, start, end, &caret.verts,
                         highlight && start != end ? &highlight->verts : nullptr);
  const auto paint = [this](UIGeometry& geometry, Color color) {
    ApplyOffset(geometry.verts, 0);
    color.a *= finalAlpha;
    geometry.uvs.assign(geometry.verts.size(), Vec2(0.5f));
    geometry.cols.assign(geometry.verts.size(), color);
  };
  paint(caret, caretColor);
  if (highlight) paint(*highlight, highlightColor);
}

int32_t TextWidget::CalculateOffsetToFit(std::u16string_view text) {
  TextSettings settings = UpdatePlumeText();
  settings.symbolStyle = eSymbolStyle::eNone;
  return int32_t(CalculateOffsetToFitUrl(settings, text));
}

WrappedText TextWidget::Wrap(std::u16string_view text, int32_t height) {
  TextSettings settings = UpdatePlumeText();
  settings.regionHeight = height;
  WrappedText wrapped = WrapText(settings, text);
  if (wrapped.fits) return wrapped;
  WrappedText shown = WrapText(settings, text, {lineBreaks()});  // which may have fewer lines
  return shown.fits ? shown : wrapped;
}

}  // namespace client
