#include "ui/text/UILabel.h"

#include "core/LDebug.h"
#include "core/Records.h"
#include "core/config/GlobalConfig.h"
#include "platform/base/math.h"
#include "platform/base/text.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"
#include "ui/base/PlumeHelper.h"
#include "ui/events/UICamera.h"
#include "ui/text/TextEffects.h"
#include "ui/text/TextLinks.h"
#include "ui/text/fonts/UIFont.h"
#include "ui/text/printer/Markup.h"
#include "ui/text/printer/PlumeText.h"
#include "ui/text/printer/PlumeTextForScripts.h"
#include "ui/text/printer/TextSettings.h"

namespace client {
namespace {

constexpr Color kGrey{0.5f, 0.5f, 0.5f, 1};

// Tags stay as they are: others aren't tags, and a link's address would lead elsewhere.
std::string withCase(std::string (*change)(std::string_view), const std::string& text, bool hasTags) {
  if (!hasTags || text.find('[') == text.npos) return change(text);
  const std::u16string whole = toUtf16(text);
  const std::u16string_view units = whole;
  std::string result;
  size_t begin = 0;
  for (size_t i = 0; i < units.size(); ++i) {
    const Tag tag = ParseSymbol(units, i);
    if (!tag) continue;
    result += change(toUtf8(units.substr(begin, i - begin))) + toUtf8(units.substr(i, tag.length));
    begin = i + tag.length;
    i = begin - 1;
  }
  return result += change(toUtf8(units.substr(begin)));
}

}  // namespace

// --- Its text

void UILabel::setText(const std::string& text) {
  mOveredLogDefString.reset();
  TextWidget::setText(text);
}

std::string UILabel::printedText() const {
  if (mText.empty()) return mText;
  if (mModifier == eLabelModifier::eToUppercase) return withCase(toUpper, mText, mEncoding);
  if (mModifier == eLabelModifier::eToLowercase) return withCase(toLower, mText, mEncoding);
  return mModifier == eLabelModifier::eCustom && customModifier ? customModifier(mText) : mText;
}

float UILabel::oversampling() const { return GlobalConfig::s_bHDUILable && trueTypeFont() ? s_HDLabelScaleSize : 1; }

int32_t UILabel::widthLimit() const {
  return mOverflowWidth > 0 ? std::min(mOverflowWidth, TextSettings::kUnlimited) : TextSettings::kUnlimited;
}

std::u16string UILabel::SubstringCalculateOffset(std::u16string_view text, int32_t start, int32_t length) const {
  if (mEncoding) return PlumeText::SubstringLinkCalculateOffset(text, start, length);
  if (start < 0 || length < 0 || size_t(start) + size_t(length) > text.size())
    throw OutOfRange("the part lies outside the text");
  const auto whole = [text](size_t at) { return at + PlumeText::splitsPair(text, at); };
  const size_t begin = whole(size_t(start));
  return std::u16string(text.substr(begin, whole(size_t(start) + size_t(length)) - begin));
}

TextSettings UILabel::PreGetCharInfo() {
  if (shrinkToFit() || !mTrueTypeFont) LDebug::Error("非ttf文本Or动态适应文本框大px小字号，无法获取字体宽高信息！");
  return fullSizeSettings();
}

// --- Its look

void UILabel::adjust(TextSettings& settings) const {
  if (GlobalConfig::s_bUILabelBoldNotUseSystem) settings.fontStyle = FontStyle::Normal;
  settings.gradient = mApplyGradient;
  settings.gradientTop = mGradientTop;
  settings.gradientBottom = mGradientBottom;
}

void UILabel::print(TextSettings settings, const std::u16string& text, TextVertices out) {
  const bool ownBold = mFontStyle == FontStyle::Bold && GlobalConfig::s_bUILabelBoldNotUseSystem;
  settings.encoding |= ownBold;
  mhasLinkText = (ownBold ? printGlyphs(settings, u"[b]" + text, out) : printGlyphs(settings, text, out)).hasLink;
}

PrintResult UILabel::printGlyphs(TextSettings settings, std::u16string_view text, TextVertices out) {
  if (mIsGray) settings.tint = {mColor.r, mColor.g, mColor.b, 1};
  return Print(settings, text, out, mMultiplyColor);
}

size_t UILabel::addEffects(TextEffects& effects) {
  const Color color = ink(mEffectColor);
  const Vec2 distance = mEffectDistance;
  switch (mEffectStyle) {
    case eEffect::eNone:
      break;
    case eEffect::eOutline:
    case eEffect::eOutline8:
      effects.corners(distance, {color});
      if (mEffectStyle == eEffect::eOutline8) effects.sides(distance, {color});
      break;
    case eEffect::eOutlight:
      effects.glow(distance.x, {.color = color, .alphaFactor = distance.y, .followsGlyphs = true});
      break;
    default:
      effects.copy({distance.x, -distance.y}, {color});
  }
  return effects.lastCopyStart();
}

int32_t UILabel::quadsPerCharacter() const {
  if (mEffectStyle == eEffect::eShadow) return 2;
  if (mEffectStyle == eEffect::eOutline) return 5;
  return mEffectStyle == eEffect::eOutline8 ? 9 : 1;
}

void UILabel::SetGray(bool isGray) {
  if (!change(mIsGray, isGray)) return;
  if (isGray) {
    mOldColor = color();
    setColor(kGrey);
  } else if (Color{mColor.r, mColor.g, mColor.b, 1} == kGrey) {
    setColor(mOldColor);
  }
}

// A fade that runs while it is grey leads to what it shows afterwards.
void UILabel::SetAlpha(float value) {
  if (mIsGray) mOldColor.a = value;
  TextWidget::SetAlpha(value);
}

Texture* UILabel::GetMainTexture() {
  if (mFont) return mFont->texture();
  return mTrueTypeFont ? mTrueTypeFont->material().mainTexture() : nullptr;
}

Texture* UILabel::GetAlphaTexture() { return PlumeHelper::alphaTextureOf(mFont ? mFont->material() : nullptr); }

// --- Links

std::optional<std::string> UILabel::GetOverUrlAtCharacterIndex(int32_t index) const {
  return withLinkColored(toUtf16(printedText()), index, mOverLinkColor);
}

void UILabel::OnHover(bool isOver) {
  if (!mhasLinkText || !mOverLinkEnable) return;
  mIsOveredLable = isOver;
  const std::optional<std::string> colored =
      isOver ? GetOverUrlAtCharacterIndex(GetCharacterIndexAtPosition(UICamera::lastWorldPosition, true))
             : std::nullopt;
  if (colored && !mOveredLogDefString) {
    mOveredLogDefString = mText;
    TextWidget::setText(*colored);
  } else if (mOveredLogDefString && colored != printedText()) {  // another link gets its colour in the next frame
    TextWidget::setText(*std::exchange(mOveredLogDefString, std::nullopt));
  }
}

void UILabel::OnUpdate() {
  TextWidget::OnUpdate();
  if (mIsOveredLable || mOveredLogDefString) OnHover(mIsOveredLable);  // nobody points at a copy
}

void UILabel::describe(ClassOf<UILabel>& c) {
  using L = UILabel;
  c.name("Varnel.CommonSystem.UICommon.UI.UILabel").shortName("Label").base<TextWidget>();
  c.open("m_nFontId", &L::m_nFontId).save("mModifier", &L::mModifier).save("mOverflowWidth", &L::mOverflowWidth);
  c.save("mEffectStyle", &L::mEffectStyle).save("mEffectColor", &L::mEffectColor);
  c.save("mEffectDistance", &L::mEffectDistance).save("mMultiplyColor", &L::mMultiplyColor);
  c.save("mApplyGradient", &L::mApplyGradient);
  c.save("mGradientTop", &L::mGradientTop).save("mGradientBottom", &L::mGradientBottom);
  c.save("mOverLinkEnable", &L::mOverLinkEnable).save("mOverLinkColor", &L::mOverLinkColor);
  c.save("mIsGray", &L::mIsGray).save("mOldColor", &L::mOldColor);
  c.msg("OnHover", &L::OnHover);
  copiesKnow(c, &L::mOveredLogDefString);
  c.open("modifier", &UILabel::modifier, &UILabel::setModifier);
  c.open("overflowWidth", &UILabel::overflowWidth, &UILabel::setOverflowWidth);
  c.open("effectStyle", &UILabel::effectStyle, &UILabel::setEffectStyle);
  c.open("effectColor", &UILabel::effectColor, &UILabel::setEffectColor);
  c.open("effectDistance", &UILabel::effectDistance, &UILabel::setEffectDistance);
  c.open("applyGradient", &UILabel::applyGradient, &UILabel::setApplyGradient);
  c.open("gradientTop", &UILabel::gradientTop, &UILabel::setGradientTop);
  c.open("gradientBottom", &UILabel::gradientBottom, &UILabel::setGradientBottom);
  c.msg(
      "PreGetCharInfo", +[](L& label, const std::string& text) {
        const TextSettings settings = label.PreGetCharInfo();
        const bool isFit = !label.shrinkToFit() && label.mTrueTypeFont;
        if (isFit && !text.empty()) setPlumeText(settings);
        return isFit;
      });
  FOR_SCRIPTS(s_HDLabelScaleSize, quadsPerCharacter, SetGray, GetOverUrlAtCharacterIndex, SubstringCalculateOffset);
}

}  // namespace client
