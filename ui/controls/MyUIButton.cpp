#include "ui/controls/MyUIButton.h"

#include "core/Classes.h"
#include "platform/base/math.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/controls/ButtonEffects.h"
#include "ui/sprites/UISprite.h"
#include "ui/text/UILabel.h"
#include "ui/tweens/TweenKinds.h"

namespace client {

using enum eState;

namespace {

Vec2 placeOf(const UIWidget& part, Vec2 known) {
  const auto place = headingOf(part.object().getAll<TweenPosition>(), part.transform().localPosition());
  return place ? Vec2(*place) : known;
}

}  // namespace

void MyUIButton::describe(ClassOf<MyUIButton>& c) {
  using B = MyUIButton;
  c.name("PlumeExtend.List.MyUIButton").base<UIButton>();
  c.open("text", &B::text).open("bgSprite", &B::bgSprite);
  c.open("extraSprite", &B::extraSprite).open("isHideBg", &B::isHideBg);
  c.open("hoverChange", &B::hoverChange).open("pressChange", &B::pressChange);
  c.open("disabledChange", &B::disabledChange).open("hoverBgChange", &B::hoverBgChange);
  c.open("pressBgChange", &B::pressBgChange).open("disabledBgChange", &B::disabledBgChange);
  c.open("textHover", &B::textHover).open("textPressed", &B::textPressed);
  c.open("textDisabled", &B::textDisabled).open("textHoverOffsetX", &B::textHoverOffsetX);
  c.open("textPressedOffsetX", &B::textPressedOffsetX).open("textDisabledOffsetX", &B::textDisabledOffsetX);
  c.open("textHoverOffsetY", &B::textHoverOffsetY).open("textPressedOffsetY", &B::textPressedOffsetY);
  c.open("textDisabledOffsetY", &B::textDisabledOffsetY).open("bgHoverOffsetX", &B::bgHoverOffsetX);
  c.open("bgPressedOffsetX", &B::bgPressedOffsetX).open("bgDisabledOffsetX", &B::bgDisabledOffsetX);
  c.open("bgHoverOffsetY", &B::bgHoverOffsetY).open("bgPressedOffsetY", &B::bgPressedOffsetY);
  c.open("bgDisabledOffsetY", &B::bgDisabledOffsetY).open("textEffectColorHover", &B::textEffectColorHover);
  c.open("textEffectColorPressed", &B::textEffectColorPressed)
      .open("textEffectColorDisabled", &B::textEffectColorDisabled);
  c.open("textEffectXHover", &B::textEffectXHover).open("textEffectXPressed", &B::textEffectXPressed);
  c.open("textEffectXDisabled", &B::textEffectXDisabled).open("textEffectYHover", &B::textEffectYHover);
  c.open("textEffectYPressed", &B::textEffectYPressed).open("textEffectYDisabled", &B::textEffectYDisabled);
  FOR_SCRIPTS(defaultTextColor, SetText, UpdateDefaultTextColor, SetState, SetUIButtonScale);
}

void MyUIButton::OnInit() {
  UIButton::OnInit();
  if (text) {
    defaultTextColor = m_givenTextColor = text->color();
    defaultTextEffectColor = text->effectColor();
    defaultTextPos = text->transform().localPosition();
  }
  if (bgSprite) {
    defaultBgPos = bgSprite->transform().localPosition();
    bgSprite->object().setActive(!isHideBg);
  }
  if (extraSprite) extraSprite->object().setActive(false);
}

void MyUIButton::SetText(const std::string& str) {
  if (text) text->setText(str);
}

void MyUIButton::UpdateDefaultTextColor(Color color) {
  if (!text) return;
  CacheDefaultColor();  // or the caption's place and effect colour would be lost
  noteLook(mState);
  defaultTextColor = color;
  if (mState == eNormal) styleText(eNormal);
}

void MyUIButton::SetUIButtonScale() {
  auto* scale = object().get<UIButtonScale>();
  if (!scale) return;
  scale->pressed = Vec3(1.1f);
  scale->duration = 0.1f;
}

bool MyUIButton::hasOwnText(eState state) const {
  return state == eHover ? hoverChange : state == ePressed ? pressChange : state == eDisabled && disabledChange;
}

MyUIButton::TextStyle MyUIButton::textStyle(eState state) const {
  if (!hasOwnText(state)) return {defaultTextColor, defaultTextEffectColor, {}};
  if (state == eHover) return {textHover, textEffectColorHover, {textHoverOffsetX, textHoverOffsetY}};
  if (state == ePressed) return {textPressed, textEffectColorPressed, {textPressedOffsetX, textPressedOffsetY}};
  return {textDisabled, textEffectColorDisabled, {textDisabledOffsetX, textDisabledOffsetY}};
}

bool MyUIButton::hasOwnBackground(eState state) const {
  return state == eHover ? hoverBgChange : state == ePressed ? pressBgChange : state == eDisabled && disabledBgChange;
}

Vec2 MyUIButton::backgroundOffset(eState state) const {
  if (!hasOwnBackground(state)) return {};
  if (state == eHover) return {bgHoverOffsetX, bgHoverOffsetY};
  return state == ePressed ? Vec2(bgPressedOffsetX, bgPressedOffsetY) : Vec2(bgDisabledOffsetX, bgDisabledOffsetY);
}

void MyUIButton::styleText(eState state) {
  const TextStyle style = textStyle(state);
  text->transform().setLocalPosition(Vec3(defaultTextPos + style.offset, 0));
  text->setColor(m_givenTextColor = style.color);
  text->setEffectColor(style.effectColor);
}

// Caption and background may have the normal style in other states, too.
void MyUIButton::noteLook(eState next) {
  UIButton::noteLook(next);
  if (otherDresser()) return;
  if (text && !hasOwnText(mState)) {
    const Color shown = headingOf(text->object().getAll<TweenColor>(), text->color()).value_or(m_givenTextColor);
    if (withHueOf(shown, m_givenTextColor) != m_givenTextColor) defaultTextColor = withHueOf(shown, defaultTextColor);
    defaultTextEffectColor = text->effectColor();
    defaultTextPos = placeOf(*text, defaultTextPos);
  }
  if (bgSprite && !hasOwnBackground(mState)) defaultBgPos = placeOf(*bgSprite, defaultBgPos);
}

void MyUIButton::SetState(eState state, bool immediate) {
  UIButton::SetState(state, immediate);
  if (text) styleText(state);
  if (extraSprite) extraSprite->object().setActive(state == eDisabled);
  if (!bgSprite) return;
  bgSprite->transform().setLocalPosition(Vec3(defaultBgPos + backgroundOffset(state), 0));
  if (!std::exchange(m_isFirstInit, false))
    bgSprite->object().setActive(!isHideBg || state == ePressed || state == eDisabled);
}

}  // namespace client
