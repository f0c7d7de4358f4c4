/*
 * Gives a button's caption and background a look for each state, on top of what the base button
 * does. The looks are built from defaults read off the widgets at initialisation, and offsets are
 * added to those defaults, never to the current place. Since other code may move or restyle the
 * widgets in between, each state change first takes over such changes as new defaults and then
 * applies the style. UpdateDefaultTextColor goes through the same steps for the caption alone.
 */
#include "ui/controls/MyUIButton.h"

#include "core/Classes.h"
#include "platform/base/math.h"
#include "platform/object/clone.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/controls/ButtonEffects.h"
#include "ui/sprites/UISprite.h"
#include "ui/text/UILabel.h"
#include "ui/tweens/TweenKinds.h"

namespace client {

using enum eState;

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
  FOR_SCRIPTS(defaultTextColor, SetText, UpdateDefaultTextColor, SetUIButtonScale);
  copiesKnow(c, &B::defaultTextColor, &B::defaultTextEffectColor, &B::defaultTextPos, &B::defaultBgPos, &B::m_bgShownAt,
             &B::m_isFirstInit, &B::m_hasOwnText);
}

void MyUIButton::OnInit() {
  UIButton::OnInit();
  if (text) {
    defaultTextColor = text->color();
    defaultTextEffectColor = text->effectColor();
    defaultTextPos = text->transform().localPosition();
  }
  if (bgSprite) {
    // Both start equal, so the first placement doesn't take the background for moved.
    defaultBgPos = m_bgShownAt = bgSprite->transform().localPosition();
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
  // Must come before styleText, which would overwrite a place or outline that others have given
  // the caption.
  noteCaption();
  defaultTextColor = color;
  // In another state without a style of its own, the new colour appears with the next SetState.
  if (mState == eNormal) styleText(eNormal);
}

void MyUIButton::SetUIButtonScale() {
  auto* scale = object().get<UIButtonScale>();
  if (!scale) return;
  scale->pressed = Vec3(1.1f);
  scale->duration = 0.1f;
}

// The normal state never has a style of its own, so it gets the defaults.
bool MyUIButton::hasOwnText(eState state) const {
  return state == eHover ? hoverChange : state == ePressed ? pressChange : state == eDisabled && disabledChange;
}

MyUIButton::TextStyle MyUIButton::textStyle(eState state) const {
  if (!hasOwnText(state)) return {defaultTextColor, defaultTextEffectColor, {}};
  if (state == eHover) return {textHover, textEffectColorHover, {textHoverOffsetX, textHoverOffsetY}};
  if (state == ePressed) return {textPressed, textEffectColorPressed, {textPressedOffsetX, textPressedOffsetY}};
  return {textDisabled, textEffectColorDisabled, {textDisabledOffsetX, textDisabledOffsetY}};
}

// Works only while the caption wears the default style. Otherwise a style would become the
// default: with a pressed offset of -2, noting the caption while pressed would turn a default y of
// 0 into -2, and the next press would put it at -4. The text colour is not taken over, so one set
// directly on the label lasts only until the next styling; UpdateDefaultTextColor is the way to
// change it.
void MyUIButton::noteCaption() {
  if (!text || m_hasOwnText) return;
  defaultTextEffectColor = text->effectColor();
  const auto place = headingOf(text->object().getAll<TweenPosition>(), text->transform().localPosition());
  // Without a result the former default place stays.
  if (place) defaultTextPos = *place;
}

Vec2 MyUIButton::backgroundOffset(eState state) const {
  if (state == eHover && hoverBgChange) return {bgHoverOffsetX, bgHoverOffsetY};
  if (state == ePressed && pressBgChange) return {bgPressedOffsetX, bgPressedOffsetY};
  if (state == eDisabled && disabledBgChange) return {bgDisabledOffsetX, bgDisabledOffsetY};
  return {};
}

// Needs the caption; both callers check for it. The flag is set here so that the next noteCaption
// knows whether the look it finds is the default one.
void MyUIButton::styleText(eState state) {
  m_hasOwnText = hasOwnText(state);
  const TextStyle style = textStyle(state);
  text->transform().setLocalPosition(Vec3(defaultTextPos + style.offset, 0));
  text->setColor(style.color);
  text->setEffectColor(style.effectColor);
}

void MyUIButton::placeBackground(Vec2 offset) {
  Transform& t = bgSprite->transform();
  // An exact comparison is enough, as this is the very value written last time. With a default of
  // (10, 0) and a pressed offset of (0, -2) the background is left at (10, -2); if it is still
  // there, the default holds and the normal state brings back (10, 0).
  if (const Vec3 now = t.localPosition(); Vec2(now) != m_bgShownAt)  // others have moved it
    defaultBgPos = headingOf(bgSprite->object().getAll<TweenPosition>(), now).value_or(Vec3(defaultBgPos, 0));
  m_bgShownAt = defaultBgPos + offset;
  t.setLocalPosition(Vec3(m_bgShownAt, 0));
}

void MyUIButton::SetState(eState state, bool immediate) {
  // Has to run first, while m_hasOwnText still describes the look on show and nothing has been
  // restyled.
  noteCaption();
  UIButton::SetState(state, immediate);
  if (text) styleText(state);
  if (extraSprite) extraSprite->object().setActive(state == eDisabled);
  if (!bgSprite) return;
  // The place is set even while the background is hidden, so it is right when it appears. With
  // isHideBg, later changes show it for pressed and disabled and hide it for normal and hover. The
  // exchange below stands first in its condition so that the flag is cleared by a first change to
  // disabled too.
  placeBackground(backgroundOffset(state));
  // The first change hides none and shows none, but for a button that opens disabled.
  if (!std::exchange(m_isFirstInit, false) || state == eDisabled)
    bgSprite->object().setActive(!isHideBg || state == ePressed || state == eDisabled);
}

}  // namespace client
