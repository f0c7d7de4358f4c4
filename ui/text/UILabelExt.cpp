#include "ui/text/UILabelExt.h"

#include "core/Classes.h"
#include "platform/base/text.h"
#include "platform/gfx/material/material.h"
#include "platform/registry/registry.h"
#include "ui/language/UILabelMark.h"
#include "ui/text/TextEffects.h"
#include "ui/text/TextLinks.h"
#include "ui/text/printer/TextMeasure.h"

namespace client {

void UILabelExt::setText(const std::string& text) {
  mTextChange |= !mLockTextChange;
  TextWidget::setText(text);
}

std::optional<std::string> UILabelExt::GetWordAtCharacterIndex(int32_t index) const {
  return wordAt(toUtf16(mText), index);
}

int32_t UILabelExt::CalculateOffsetToFit(std::u16string_view text) {
  TextSettings settings = UpdatePlumeText();
  settings.encoding = false;
  return int32_t(client::CalculateOffsetToFit(settings, text));
}

Material* UILabelExt::GetMaterial() { return mMaterial ? mMaterial.get() : TextWidget::GetMaterial(); }

void UILabelExt::onCreated() {
  TextWidget::onCreated();
  UILabelMark::addTo(*this, prefab_root.get());
}

WrapOptions::Breaks UILabelExt::lineBreaks() const {
  return mKeepCharCount ? WrapOptions::AtSpace : WrapOptions::Insert;
}

void UILabelExt::adjust(TextSettings& settings) const {
  settings.gradientTags = true;
  settings.snapScripts = false;
  settings.gradient = mEffectGradient;
  settings.gradientTop = mEffectGradientColorUp;
  settings.gradientMiddle = mEffectGradientColorCenter;
  settings.gradientBottom = mEffectGradientColorDown;
}

void UILabelExt::print(TextSettings settings, const std::u16string& text, TextVertices out) {
  const ExtStyle style{mBold, mItalic, mReverseItalic};
  if (!mEffectGradient || !mEffectCenter) return PrintTwoExt(settings, text, out, style);
  mEffectCenterPos = std::clamp(mEffectCenterPos, 0.01f, 0.99f);
  PrintThreeExt(settings, text, out, mEffectCenterPos, style);
}

size_t UILabelExt::addEffects(TextEffects& effects) {
  const auto in = [this](Color color) {
    color.a *= finalAlpha;
    return TextEffects::Ink{.color = color, .followsGlyphs = true, .premultiply = premultipliedFont()};
  };
  const auto parts = [](int32_t& density, int32_t least, float size) {
    density = std::clamp(density, least, 8);
    return density >= 2 && size > 0 ? density : 0;
  };
  if (mEffectShadow) {
    effects.copy(mEffectShadowDistance, in(mEffectShadowColor));
    const int x = parts(mEffectShadowDensityX, 1, mEffectShadowSize.x);
    const int y = parts(mEffectShadowDensityY, 1, mEffectShadowSize.y);
    if (mEffectShadowDensityX >= 2 || mEffectShadowDensityY >= 2)
      effects.grid(mEffectShadowDistance, mEffectShadowSize, x, y, in(mEffectShadowColor));
  }
  if (mEffectOutline) {
    const Vec2 size = mEffectOutlineSize;
    const int x = parts(mEffectOutlineDensityX, 2, std::abs(size.x));
    const int y = parts(mEffectOutlineDensityY, 2, std::abs(size.y));
    if (size.x > 0 || size.y > 0) effects.grid({}, size, x, y, in(mEffectOutlineColor));
  }
  if (!mEffectOutlight) return effects.textStart();
  effects.glow(mEffectOutlightStrength, in(mEffectOutlightColor));
  return effects.lastCopyStart();
}

// A part of the look as a property: the whole look is set, so that the text is drawn anew.
template <auto part>
struct LookAccess;
template <class V, V LabelExtLook::* part>
struct LookAccess<part> {
  static const V& get(const UILabelExt& label) { return label.look().*part; }
  static void set(UILabelExt& label, const V& value) {
    LabelExtLook look = label.look();
    look.*part = value;
    label.setLook(look);
  }
};

void UILabelExt::describe(ClassOf<UILabelExt>& c) {
  c.name("UILabelExt").base<TextWidget>();
  c.open("prefab_root", &UILabelExt::prefab_root);
#define SAVE(field) c.save(#field, &UILabelExt::field)
  SAVE(mMaterial), SAVE(mKeepCharCount), SAVE(mBold), SAVE(mItalic), SAVE(mReverseItalic);
  SAVE(mEffectShadow), SAVE(mEffectShadowColor), SAVE(mEffectShadowSize), SAVE(mEffectShadowDistance);
  SAVE(mEffectShadowDensityX), SAVE(mEffectShadowDensityY);
  SAVE(mEffectOutline), SAVE(mEffectOutlineColor), SAVE(mEffectOutlineSize);
  SAVE(mEffectOutlineDensityX), SAVE(mEffectOutlineDensityY);
  SAVE(mEffectOutlight), SAVE(mEffectOutlightColor), SAVE(mEffectOutlightStrength);
  SAVE(mEffectGradient), SAVE(mEffectCenter), SAVE(mEffectCenterPos);
  SAVE(mEffectGradientColorUp), SAVE(mEffectGradientColorCenter), SAVE(mEffectGradientColorDown);
  SAVE(mEffectOuterglow), SAVE(mEffectOuterglowColor), SAVE(mEffectOuterglowSize), SAVE(mEffectOuterglowBlurry);
#undef SAVE
#define LOOK(name, part) c.open(#name, &LookAccess<&LabelExtLook::part>::get, &LookAccess<&LabelExtLook::part>::set)
  LOOK(Bold, mBold), LOOK(EffectShadow, mEffectShadow), LOOK(EffectShaodwColor, mEffectShadowColor);
  LOOK(EffectShadowSize, mEffectShadowSize), LOOK(EffectShadowDistance, mEffectShadowDistance);
  LOOK(EffectShadowDensityX, mEffectShadowDensityX), LOOK(EffectShadowDensityY, mEffectShadowDensityY);
  LOOK(EffectOutline, mEffectOutline), LOOK(EffectOutlineColor, mEffectOutlineColor);
  LOOK(EffectOutlineSize, mEffectOutlineSize), LOOK(EffectOutlineDensityX, mEffectOutlineDensityX);
  LOOK(EffectOutlineDensityY, mEffectOutlineDensityY), LOOK(EffectOutLight, mEffectOutlight);
  LOOK(EffectOutlightColor, mEffectOutlightColor), LOOK(EffectOutlightStrength, mEffectOutlightStrength);
  LOOK(EffectGradient, mEffectGradient), LOOK(EffectCenter, mEffectCenter), LOOK(EffectCenterPos, mEffectCenterPos);
  LOOK(EffectGradientColorUp, mEffectGradientColorUp), LOOK(EffectGradientColorCenter, mEffectGradientColorCenter);
  LOOK(EffectGradientColorDown, mEffectGradientColorDown);
#undef LOOK
  openMember<&UILabelExt::mLockTextChange>(c, "isLockTextChange");
  FOR_SCRIPTS(isTextChange, GetWordAtCharacterIndex);
  c.msg("GetWordAtPosition", &UILabelExt::GetWordAtPosition<Vec3>);
}

}  // namespace client
