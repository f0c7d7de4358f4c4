/*
 * Lays a label's text out, sizes the widget to it where the overflow method asks for that, and
 * fills the geometry with it. Setters mark the label as changed; the size getters and OnFill()
 * then catch up through ProcessText(), which leaves its result in layout_. OnFill() prints from
 * there, moves the vertices to suit the pivot and lets the kind of label add its effects. Code
 * that writes mWidth or mHeight must mind mLastWidth and mLastHeight, since a difference makes
 * layout() start again.
 */
#include "ui/text/TextWidget.h"

#include "core/Records.h"
#include "platform/base/geometry.h"
#include "platform/base/text.h"
#include "platform/gfx/text/font.h"
#include "platform/object/object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/base/PlumeHelper.h"
#include "ui/base/PlumeTools.h"
#include "ui/panels/UIRoot.h"
#include "ui/text/FontUsers.h"
#include "ui/text/TextEffects.h"
#include "ui/text/fonts/UIFont.h"
#include "ui/text/printer/PlumeTextForScripts.h"

namespace client {
namespace {

constexpr int32_t kUnlimited = TextSettings::kUnlimited;
constexpr int32_t kRoomy = 100000;  // a widget in which no text wraps

// Rounds an odd size up, 7 to 8, so that half of it is a whole number.
int32_t even(int32_t size) { return size + (size & 1); }

// A label grows around its pivot. An edge that an anchor holds goes back to where it was.
void keepHeldEdges(UIWidget& label, glm::ivec2 growth) {
  const bool lowHeld[] = {UIRect::hasTarget(label.leftAnchor), UIRect::hasTarget(label.bottomAnchor)};
  const bool highHeld[] = {UIRect::hasTarget(label.rightAnchor), UIRect::hasTarget(label.topAnchor)};
  const Vec2 pivot = label.pivotOffset();
  Vec3 place = label.transform().localPosition();
  // Growing by 10 around a pivot of 0.5 moves both edges outward by 5. With the left edge held the
  // place moves by 5, with the right one held by -5. An axis with both edges held, or neither, is
  // left alone.
  for (const int axis : {0, 1})
    if (growth[axis] != 0 && lowHeld[axis] != highHeld[axis])
      place[axis] = std::nearbyint(place[axis] + float(growth[axis]) * (pivot[axis] - (highHeld[axis] ? 1.f : 0.f)));
  label.transform().setLocalPosition(place);
}

}  // namespace

// --- Text and format

void TextWidget::setText(const std::string& text) {
  // Counts even when the text is the same. An empty text also passes the next check: if it was
  // empty before, nothing is laid out, but the collider is still resized if that is on.
  ++mTimesSet;
  if (mText == text && !text.empty()) return;
  changeNow(mText, text);
  if (autoResizeBoxCollider) ResizeCollider();
}

std::string TextWidget::processedText() { return toUtf8(layout().text); }

Vec2 TextWidget::printedSize() { return layout().size; }

// Each of the two font setters clears the other's field. The font can decide what GetMaterial()
// answers, so the label leaves its panel before the change. Layout waits until it is needed,
// unlike in setTrueTypeFont().
void TextWidget::setBitmapFont(UIFont* font) {
  if (mFont == font) return;
  RemoveFromPanel();
  mFont = font;
  mTrueTypeFont = nullptr;
  MarkAsChanged();
}

void TextWidget::setTrueTypeFont(Font* font) {
  if (mTrueTypeFont == font) return;
  RemoveFromPanel();
  mTrueTypeFont = font;
  mFont = nullptr;
  MarkAsChanged();
  ProcessText();
}

void TextWidget::setAmbigiousFont(Object* font) {
  if (UIFont* own = as<UIFont>(font))
    setBitmapFont(own);
  else
    setTrueTypeFont(as<Font>(font));
}

// Switching it on turns a limit of 1 into 0; a limit of 3 already counts as multi-line and stays.
void TextWidget::setMultiLine(bool on) {
  if (multiLine() != on) change(mMaxLineCount, on ? 0 : 1);
}

void TextWidget::setMaxLineCount(int32_t count) { changeNow(mMaxLineCount, std::max(count, 0)); }

void TextWidget::MarkAsChanged() {
  mChanged = mShouldBeProcessed = true;
  UIWidget::MarkAsChanged();
}

// --- Laying out

const LabelLayout& TextWidget::layout() {
  // Size and density are compared as well as the flag, because they can change without a setter of
  // the format being called.
  if (mShouldBeProcessed || mLastWidth != mWidth || mLastHeight != mHeight || layout_.density != density())
    ProcessText();
  return layout_;
}

void TextWidget::processIfAsked() {
  if (mShouldBeProcessed) ProcessText();
}

// Legacy mode reads the limits of old templates, where 0 means none, and takes the font size from
// the local scale: a scale of 24 asks for size 24. Once measured, the printed size becomes the
// widget's and the scale goes back to 1.
void TextWidget::ProcessText(bool legacyMode) {
  if (!isValid()) return;
  mChanged = true;
  // Falls before the work starts, so that a size getter called on the way doesn't enter here again
  // through processIfAsked().
  mShouldBeProcessed = false;
  mLastWidth = mWidth, mLastHeight = mHeight;

  LabelRoom room =
      legacyMode ? roomOf(mMaxLineWidth ? mMaxLineWidth : kUnlimited, mMaxLineHeight ? mMaxLineHeight : kUnlimited)
                 : roomOf(mWidth, mHeight);
  layout_.begin(legacyMode ? roundHalfEven(transform().localScale().x) : defaultFontSize(), oversampling(), density());
  layout_.text.clear();
  // No room leaves an empty text, and layout_.size as it was.
  if (room.regionWidth < 1 || room.regionHeight < 0) return;
  // fit() divides by the font size, so 0 must not reach it.
  if (layout_.fontSize < 1) return transform().setLocalScale(Vec3(1));

  // A label that takes its size from the text can't be held to its present one: eResizeFreely
  // wraps at widthLimit(), and both resizing methods allow any height.
  if (mOverflow == eOverflow::eResizeFreely) room.rectWidth = room.regionWidth = widthLimit();
  if (mOverflow == eOverflow::eResizeFreely || mOverflow == eOverflow::eResizeHeight) room.regionHeight = kUnlimited;
  const std::u16string whole = toUtf16(printedText());
  busy_ = true;
  const bool measured = layout_.fit(*this, settingsFor(layout_, room), whole, {lineBreaks()});
  busy_ = false;
  // The text shrank to the last step without fitting. layout_.size is then an older one, which
  // must not become the widget's.
  if (!measured) return;
  growToText();
  if (!legacyMode) return;
  setWidth(roundHalfEven(layout_.size.x));
  setHeight(roundHalfEven(layout_.size.y));
  transform().setLocalScale(Vec3(1));
}

void TextWidget::growToText() {
  // share is the part of the widget in which text is drawn. 101 printed units need a widget of 202
  // if it is half, and 102 if it is the whole.
  const auto needed = [](float printed, int32_t least, float share) {
    const int32_t drawn = std::max(least, roundHalfEven(printed));
    return even(share == 1 ? drawn : std::min(roundHalfEven(float(drawn) / share), kUnlimited));
  };
  const bool freely = mOverflow == eOverflow::eResizeFreely;
  const glm::ivec2 before(mWidth, mHeight);
  if (freely) mWidth = needed(layout_.size.x, GetMinWidth(), mDrawRegion.z - mDrawRegion.x);
  if (freely || mOverflow == eOverflow::eResizeHeight)
    mHeight = needed(layout_.size.y, GetMinHeight(), mDrawRegion.w - mDrawRegion.y);
  if (mLastWidth == mWidth && mLastHeight == mHeight) return;
  // Without this, layout() would take the label's own growth for a change and lay out once more.
  mLastWidth = mWidth, mLastHeight = mHeight;
  if (autoResizeBoxCollider) ResizeCollider();
  const Vec3 place = transform().localPosition();
  keepHeldEdges(*this, glm::ivec2(mWidth, mHeight) - before);
  if (mEarlyPlace) *mEarlyPlace += transform().localPosition() - place;  // no script has moved it there
  onResized();
}

// A width of 200 with a draw region from 0.25 to 0.75 gives a rectWidth of 200 and a regionWidth
// of 100.
LabelRoom TextWidget::roomOf(int32_t width, int32_t height) const {
  return {width, roundHalfEven(float(width) * (mDrawRegion.z - mDrawRegion.x)),
          roundHalfEven(float(height) * (mDrawRegion.w - mDrawRegion.y))};
}

// Labels that aren't kept crisp, or have no root, answer 1, so a new screen size doesn't lay them
// out again by way of the density.
float TextWidget::density() {
  const UIRoot* top = keepCrisp() ? root() : nullptr;
  return top ? top->pixelSizeAdjustment() : 1;
}

TextSettings TextWidget::settingsFor(const LabelLayout& layout, const LabelRoom& room) const {
  TextSettings settings = layout.settings(*this, room);
  if (mAlignment == eAlignment::eA_Automatic) {
    const float x = pivotOffset().x;
    settings.alignment = x == 0 ? eAlignment::eA_Left : x == 1 ? eAlignment::eA_Right : eAlignment::eA_Center;
  }
  settings.premultiply = mPremultiply;
  // Comes after the format's values, so that a kind of label can replace them. The rule for packed
  // shaders follows it and overrules its gradient.
  adjust(settings);
  if (mFont && mFont->packedFontShader()) settings.gradient = false;
  return settings;
}

TextSettings TextWidget::UpdatePlumeText() {
  const LabelLayout& current = layout();  // may change the size
  return settingsFor(current, roomOf(mWidth, mHeight));
}

TextSettings TextWidget::fullSizeSettings() {
  // A layout of its own leaves layout_ at the size to which the text was shrunk.
  LabelLayout full;
  full.begin(defaultFontSize(), oversampling(), density());
  return settingsFor(full, roomOf(mWidth, mHeight));
}

// --- Its size

void TextWidget::AssumeNaturalSize() {
  if (!isValid()) return;
  // The text is measured in a widget too large to limit it. That layout is stale once the real
  // size is set, hence MarkAsChanged() at the end.
  mWidth = mHeight = kRoomy;
  ProcessText();
  mWidth = even(roundHalfEven(layout_.size.x));
  mHeight = even(roundHalfEven(layout_.size.y));
  MarkAsChanged();
}

void TextWidget::MakePixelPerfect() {
  UIWidget::MakePixelPerfect();
  if (!isValid()) return;
  transform().setLocalScale(Vec3(1));
  if (mOverflow == eOverflow::eResizeFreely) return AssumeNaturalSize();

  const int32_t width = mWidth, height = mHeight;
  // eShrinkContent keeps growToText() from changing the size during the measurement. The method is
  // put back right after it.
  const eOverflow overflow = std::exchange(mOverflow, eOverflow::eShrinkContent);
  // A label that grows in height keeps its width, at which its text has to wrap.
  if (overflow != eOverflow::eResizeHeight) mWidth = kRoomy;
  mHeight = kRoomy;
  ProcessText();
  mOverflow = overflow;
  // The widget can grow here but not shrink: for a printed width of 101 and a small minimum, a
  // width of 80 becomes 102 and one of 120 stays.
  mWidth = std::max(width, even(std::max(roundHalfEven(layout_.size.x), GetMinWidth())));
  mHeight = std::max(height, even(std::max(roundHalfEven(layout_.size.y), GetMinHeight())));
  MarkAsChanged();
}

void TextWidget::UpgradeLegacyData() {
  // Has to come first, as it reads the old limits that are cleared below.
  ProcessText(true);
  // Without a line limit, an old shrinking label that has a line width gets eShrinkContent below
  // instead of eResizeHeight.
  if (mShrinkToFit) mMaxLineCount = 0;
  if (mMaxLineWidth != 0) {
    setWidth(mMaxLineWidth);
    setOverflowMethod(mMaxLineCount > 0 ? eOverflow::eResizeHeight : eOverflow::eShrinkContent);
  } else {
    setOverflowMethod(eOverflow::eResizeFreely);
  }
  if (mMaxLineHeight != 0) setHeight(mMaxLineHeight);
  if (mFont) {
    if (mHeight < mFont->defaultSize()) setHeight(mFont->defaultSize());
    setFontSize(mFont->defaultSize());
  }
  mMaxLineWidth = mMaxLineHeight = 0;
  mShrinkToFit = false;
  MarkAsChanged();
  PlumeTools::UpdateWidgetColliderConsider(&object(), true);
}

bool TextWidget::GetIsAnchoredHorizontally() const {
  return UIWidget::GetIsAnchoredHorizontally() || mOverflow == eOverflow::eResizeFreely;
}

bool TextWidget::GetIsAnchoredVertically() const {
  return UIWidget::GetIsAnchoredVertically() || mOverflow == eOverflow::eResizeFreely ||
         mOverflow == eOverflow::eResizeHeight;
}

void TextWidget::OnAnchor() {
  // Anchors that fix the size win over the text.
  const bool fixedWidth = hasTarget(leftAnchor) && hasTarget(rightAnchor);
  const bool fixedHeight = hasTarget(topAnchor) && hasTarget(bottomAnchor);
  // With just left and right held, eResizeHeight may stay, since it takes no width from the text.
  if ((mOverflow == eOverflow::eResizeFreely && (fixedWidth || fixedHeight)) ||
      (mOverflow == eOverflow::eResizeHeight && fixedHeight))
    setOverflowMethod(eOverflow::eShrinkContent);
  UIWidget::OnAnchor();
}

// This and the getters down to GetDrawingDimensions() catch up on a pending layout first, because
// it may resize the widget.
Corners TextWidget::GetLocalCorners() {
  processIfAsked();
  return UIWidget::GetLocalCorners();
}

Corners TextWidget::GetWorldCorners() {
  processIfAsked();
  return UIWidget::GetWorldCorners();
}

Sides TextWidget::GetSides(const Transform* relativeTo) {
  processIfAsked();
  return UIWidget::GetSides(relativeTo);
}

Vec2 TextWidget::GetLocalSize() {
  processIfAsked();
  return UIWidget::GetLocalSize();
}

Vec4 TextWidget::GetDrawingDimensions() {
  processIfAsked();
  return UIWidget::GetDrawingDimensions();
}

// --- Drawing

Material* TextWidget::GetMaterial() {
  if (mMat) return mMat.get();
  if (mFont) return mFont->material();
  return mTrueTypeFont ? &mTrueTypeFont->material() : nullptr;
}

bool TextWidget::premultipliedFont() const { return mFont && mFont->premultipliedAlphaShader(); }

Color TextWidget::ink(Color color) const {
  // The final alpha must be in before the colour is premultiplied by it: 0.8 at a finalAlpha of
  // 0.5 gives 0.4.
  color.a *= finalAlpha;
  return premultipliedFont() ? PlumeTools::ApplyPMA(color) : color;
}

void TextWidget::OnFill(UIGeometry& geometry) {
  if (!isValid()) return;
  // Printing may change the font's texture, so the label joins the font's users first.
  SetActiveFont(trueTypeFont());
  const size_t start = geometry.verts.size();
  const TextVertices out{geometry.verts, geometry.uvs, geometry.cols};

  TextSettings settings = UpdatePlumeText();
  // mColor.a is left out, as ink() brings in finalAlpha.
  settings.tint = ink({mColor.r, mColor.g, mColor.b, 1});
  geometry.Reserve(4 * layout_.text.size());
  busy_ = true;
  print(settings, layout_.text, out);
  busy_ = false;

  // Goes before the effects, so that they copy vertices already in place.
  ApplyOffset(geometry.verts, start);
  if (mFont && mFont->packedFontShader()) return;
  TextEffects effects(out, start);
  CallOnPostFill(int32_t(addEffects(effects)), geometry);
}

void TextWidget::ApplyOffset(std::vector<Vec3>& points, size_t start) {
  const Vec2 pivot = pivotOffset();
  const float width = float(mWidth), height = float(mHeight);
  // A pivot of 0.5 with a width of 100 shifts x by -50. In y, a height of 40 and a text of 30 give
  // 20 - 5 = 15, half the text: the widget's height cancels out.
  const Vec3 offset(roundHalfEven(lerp(0.f, -width, pivot.x)),
                    roundHalfEven(lerp(height, 0.f, pivot.y) + lerp(layout_.size.y - height, 0.f, pivot.y)), 0);
  for (size_t i = start; i < points.size(); ++i) points[i] += offset;
}

// --- Life

void TextWidget::SetActiveFont(Font* font) {
  // An id of 0 stands for no font. The old entry is removed before the new one is added, and an
  // unchanged id does neither, so the label isn't entered twice.
  const int32_t id = font ? font->instanceId() : 0;
  if (id == mActiveTTF) return;
  if (mActiveTTF) FontUsers::remove(mActiveTTF, *this);
  if ((mActiveTTF = id)) FontUsers::add(id, *this);
}

void TextWidget::OnInit() {
  UIWidget::OnInit();
  SetActiveFont(trueTypeFont());
  // Its font's texture may have changed while nobody told it.
  mChanged = true;
}

void TextWidget::OnStart() {
  UIWidget::OnStart();
  // The exchange leaves 0 behind, so an old width is moved over once. Below, a cleared mMultiline
  // likewise becomes a line limit of 1 and is set again.
  if (mLineWidth > 0) mMaxLineWidth = roundHalfEven(std::exchange(mLineWidth, 0));
  if (!std::exchange(mMultiline, true)) mMaxLineCount = 1;
  // Needed before ProcessText(), since settingsFor() passes it to the printer.
  mPremultiply = PlumeHelper::isPremultiplied(GetMaterial());
  ProcessText();
}

void TextWidget::OnUpdate() {
  UIWidget::OnUpdate();
  if (keepCrisp()) layout();  // the window may have grown
}

void TextWidget::onDisabled() {
  // Leaves the font's users, so that a change of its texture doesn't reach a disabled label;
  // OnFill() enters it again.
  SetActiveFont(nullptr);
  UIWidget::onDisabled();
}

void TextWidget::onPause(bool paused) {
  // Applies on resuming, and to a Font held directly; one wrapped by mFont isn't considered.
  if (!paused && mTrueTypeFont) Invalidate(false);
}

void TextWidget::describe(ClassOf<TextWidget>& c) {
  using W = TextWidget;
  c.name("Varnel.CommonSystem.UICommon.UI.TextWidget").base<UIWidget>();
  c.open("keepCrispWhenShrunk", &W::keepCrispWhenShrunk);
  c.save("mTrueTypeFont", &W::mTrueTypeFont).save("mFont", &W::mFont).save("mText", &W::mText);
  c.save("mFontSize", &W::mFontSize).save("mFontStyle", &W::mFontStyle).save("mAlignment", &W::mAlignment);
  c.save("mEncoding", &W::mEncoding).save("mSymbols", &W::mSymbols).save("mMaxLineCount", &W::mMaxLineCount);
  c.save("mOverflow", &W::mOverflow).save("mOverflowEllipsis", &W::mOverflowEllipsis);
  c.save("mSpacingX", &W::mSpacingX).save("mSpacingY", &W::mSpacingY).save("mUseFloatSpacing", &W::mUseFloatSpacing);
  c.save("mFloatSpacingX", &W::mFloatSpacingX).save("mFloatSpacingY", &W::mFloatSpacingY);
  // The fields of old templates are stored too, for OnStart() and UpgradeLegacyData() to convert.
  c.save("mShrinkToFit", &W::mShrinkToFit).save("mMultiline", &W::mMultiline).save("mLineWidth", &W::mLineWidth);
  c.save("mMaxLineWidth", &W::mMaxLineWidth).save("mMaxLineHeight", &W::mMaxLineHeight);
  c.open("text", &W::text, &W::setText).open("fontSize", &W::fontSize, &W::setFontSize);
  c.msg("GetFontSize", &W::GetFontSize);
  c.msg("SetCurrentProgress", &TextWidget::SetCurrentProgress).msg("SetCurrentPercent", &TextWidget::SetCurrentPercent);
  c.msg("SetCurrentSelection", &TextWidget::SetCurrentSelection);
  c.msg("GetCharacterIndexAtPosition",
        static_cast<int32_t (TextWidget::*)(Vec3, bool)>(&TextWidget::GetCharacterIndexAtPosition));
  c.msg("GetUrlAtPosition", &TextWidget::GetUrlAtPosition<Vec3>);
  for (const char* name : {"bitmapFont", "font"}) c.open(name, &TextWidget::bitmapFont, &TextWidget::setBitmapFont);
  c.open("trueTypeFont", &TextWidget::trueTypeFont, &TextWidget::setTrueTypeFont);
  c.open("ambigiousFont", &TextWidget::ambigiousFont, &TextWidget::setAmbigiousFont);
  c.open("fontStyle", &TextWidget::fontStyle, &TextWidget::setFontStyle);
  c.open("alignment", &TextWidget::alignment, &TextWidget::setAlignment);
  c.open("supportEncoding", &TextWidget::supportEncoding, &TextWidget::setSupportEncoding);
  c.open("symbolStyle", &TextWidget::symbolStyle, &TextWidget::setSymbolStyle);
  c.open("spacingX", &TextWidget::spacingX, &TextWidget::setSpacingX);
  c.open("spacingY", &TextWidget::spacingY, &TextWidget::setSpacingY);
  c.open("useFloatSpacing", &TextWidget::useFloatSpacing, &TextWidget::setUseFloatSpacing);
  c.open("floatSpacingX", &TextWidget::floatSpacingX, &TextWidget::setFloatSpacingX);
  c.open("floatSpacingY", &TextWidget::floatSpacingY, &TextWidget::setFloatSpacingY);
  c.open("overflowMethod", &TextWidget::overflowMethod, &TextWidget::setOverflowMethod);
  c.open("overflowEllipsis", &TextWidget::overflowEllipsis, &TextWidget::setOverflowEllipsis);
  c.open("maxLineCount", &TextWidget::maxLineCount, &TextWidget::setMaxLineCount);
  c.open("multiLine", &TextWidget::multiLine, &TextWidget::setMultiLine);
  // These names lead to the widget's width and height, not to the stored mLineWidth.
  c.open("lineWidth", &W::width, &W::setWidth).open("lineHeight", &W::height, &W::setHeight);
  c.open(
      "shrinkToFit", +[](W& label) { return label.shrinkToFit(); },
      +[](W& label, bool on) {
        // Switching it off changes nothing, as that doesn't say which other method to use.
        if (on) label.setOverflowMethod(eOverflow::eShrinkContent);
      });
  FOR_SCRIPTS(printedText, processedText, printedSize, finalFontSize, AssumeNaturalSize, GetCharacterIndex,
              GetUrlAtCharacterIndex, isValid, defaultFontSize, keepCrisp, effectiveSpacingX, effectiveSpacingY,
              CalculateOffsetToFit);
  c.msg("UpdatePlumeText", +[](TextWidget& label) { setPlumeText(label.UpdatePlumeText()); });
}

}  // namespace client
