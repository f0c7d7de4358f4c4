// The scripts' labels.
#include "core/LDebug.h"
#include "luabridge/Widgets.h"
#include "luabridge/widgets/Bridges.h"
#include "platform/base/text.h"
#include "ui/text/UILabel.h"
#include "ui/text/printer/PlumeTextForScripts.h"

namespace client {
namespace {

// Offers labels to scripts: their text, layout, colours and measurements, and the hit tests that
// find a character or a link. Most entries forward to a member of the label. Lambdas stand where
// arguments must be reshaped: loose numbers become vectors, colour arrays become colours, and text
// is turned into UTF-16 and back. Writing the text has a function of its own, textSet, which
// treats missing widgets more mildly.
struct UILabelBridge {};

using Label = Ui<UILabel>;

void textSet(int32_t fatherId, int32_t componentId, const std::string& data) {
  // A view that is gone ends the call without a word, so a late text update does no harm. Only a
  // view that exists but lacks the label is logged, with both ids: view 7 and component 3 give "7
  // 3".
  if (!uiDirectory().exists(fatherId)) return;
  UILabel* label = as<UILabel>(uiDirectory().component(fatherId, componentId));
  if (!label) return LDebug::Error("找不到Label ", std::to_string(fatherId) + " " + std::to_string(componentId));
  // Scripts may write a line break as a backslash and an n. With encoding on, the four characters
  // a, \, n, b become three: a, a line break, b. The flag is read at this moment, so it has to be
  // set before the text; turning it on later converts nothing here.
  label->setText(label->supportEncoding() ? replaceAll(data, "\\n", "\n") : data);
}

void describe(LuaClass<UILabelBridge>& c) {
  using L = UILabel;
  c.name("luaBridge.UIBridge.UILabelBridge");
  Widgets<L> w(c);

  w.fn("text", &L::text).fn("processedText", &L::processedText).fn("printedText", &L::printedText);
  c.fn("textSet", &textSet);
  w.fn("SetCurrentProgress", &L::SetCurrentProgress).fn("SetCurrentPercent", &L::SetCurrentPercent);
  w.fn("SetCurrentSelection", &L::SetCurrentSelection);

  w.rw("fontSize", &L::fontSize, &L::setFontSize);
  w.fn("finalFontSize", &L::finalFontSize).fn("defaultFontSize", &L::defaultFontSize);
  w.rw("supportEncoding", &L::supportEncoding, &L::setSupportEncoding);
  w.fn("SetAlignment", &L::setAlignment);
  w.rw("spacingX", &L::spacingX, &L::setSpacingX).rw("spacingY", &L::spacingY, &L::setSpacingY);
  w.rw("useFloatSpacing", &L::useFloatSpacing, &L::setUseFloatSpacing);
  w.rw("floatSpacingX", &L::floatSpacingX, &L::setFloatSpacingX);
  w.rw("floatSpacingY", &L::floatSpacingY, &L::setFloatSpacingY);
  w.fn("effectiveSpacingX", &L::effectiveSpacingX).fn("effectiveSpacingY", &L::effectiveSpacingY);
  w.rw("overflowMethod", &L::overflowMethod, &L::setOverflowMethod);
  w.rw("overflowEllipsis", &L::overflowEllipsis, &L::setOverflowEllipsis);
  w.rw("overflowWidth", &L::overflowWidth, &L::setOverflowWidth);
  w.rw("multiLine", &L::multiLine, &L::setMultiLine).rw("maxLineCount", &L::maxLineCount, &L::setMaxLineCount);

  w.rw("applyGradient", &L::applyGradient, &L::setApplyGradient);
  w.fn("gradientTop", &L::gradientTop).fn("gradientBottom", &L::gradientBottom);
  // The colour comes as a ColorArray, hence a lambda under its own name while the getter is passed
  // on directly. The other colour setters work alike.
  c.fn("gradientTopSet", [](Label l, ColorArray color) { l->setGradientTop(color); });
  c.fn("gradientBottomSet", [](Label l, ColorArray color) { l->setGradientBottom(color); });
  w.rw("effectStyle", &L::effectStyle, &L::setEffectStyle).fn("quadsPerCharacter", &L::quadsPerCharacter);
  w.fn("effectColor", &L::effectColor).fn("effectDistance", &L::effectDistance);
  c.fn("effectColorSet", [](Label l, ColorArray color) { l->setEffectColor(color); });
  c.fn("effectDistanceSet", [](Label l, float x, float y) { l->setEffectDistance({x, y}); });
  w.fn("SetGray", &L::SetGray);

  w.fn("printedSize", &L::printedSize).fn("GetLocalSize", &L::GetLocalSize);
  w.fn("GetDrawingDimensions", &L::GetDrawingDimensions);
  w.fn("GetLocalCorners", &L::GetLocalCorners).fn("GetWorldCorners", &L::GetWorldCorners);
  w.fn("GetIsAnchoredHorizontally", &L::GetIsAnchoredHorizontally);
  w.fn("GetIsAnchoredVertically", &L::GetIsAnchoredVertically);
  w.fn("MarkAsChanged", &L::MarkAsChanged).fn("MakePixelPerfect", &L::MakePixelPerfect);
  w.fn("AssumeNaturalSize", &L::AssumeNaturalSize);
  // The label's result goes to setPlumeText and is not returned, so the script gets no value from
  // this call.
  c.fn("UpdatePlumeText", [](Label l) { setPlumeText(l->UpdatePlumeText()); });

  // Two names stand for the two C++ overloads: the vector built in the lambda decides which one
  // runs, and the Vec2 form must not be fed a z.
  c.fn("GetCharacterIndexAtPositionVec3", [](Label l, float x, float y, float z, bool precise) {
    return l->GetCharacterIndexAtPosition(Vec3(x, y, z), precise);
  });
  c.fn("GetCharacterIndexAtPositionVec2",
       [](Label l, float x, float y, bool precise) { return l->GetCharacterIndexAtPosition(Vec2(x, y), precise); });
  c.fn("GetUrlAtPositionVec3", [](Label l, float x, float y, float z) { return l->GetUrlAtPosition(Vec3(x, y, z)); });
  c.fn("GetUrlAtPositionVec2", [](Label l, float x, float y) { return l->GetUrlAtPosition(Vec2(x, y)); });
  w.fn("GetUrlAtCharacterIndex", &L::GetUrlAtCharacterIndex).fn("OnHover", &L::OnHover);

  c.fn("CalculateOffsetToFit", [](Label l, std::string_view text) { return l->CalculateOffsetToFit(toUtf16(text)); });
  // The text is converted but start and length are passed on as they are, next to a UTF-16 string.
  // A Chinese character of three UTF-8 bytes is one unit there, so offsets taken from byte lengths
  // would point too far.
  c.fn("SubstringCalculateOffset", [](Label l, std::string_view text, int32_t start, int32_t length) {
    return toUtf8(l->SubstringCalculateOffset(toUtf16(text), start, length));
  });
  // The argument after the text is skipped, yet it must keep its place or height would be read
  // from the wrong position. Only whether the text fits is returned, not the wrapped text.
  c.fn("Wrap",
       [](Label l, std::string_view text, Skip, int32_t height) { return l->Wrap(toUtf16(text), height).fits; });
}

}  // namespace

void bindLabelBridge(LuaState& lua) { bindLua<UILabelBridge>(lua); }

}  // namespace client
