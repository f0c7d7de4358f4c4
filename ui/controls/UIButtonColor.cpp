/*
 * Turns hovering, pressing and dragging into a state and shows that state's colour on a target.
 * The input methods go through react, which ignores a disabled button, to SetState, which either
 * fades by a TweenColor or colours the widget at once. The target's normal colour is read by
 * OnInit on first need, so methods that use it call CacheDefaultColor beforehand. Disabling brings
 * the target back to rest.
 */
#include "ui/controls/UIButtonColor.h"

#include "core/Classes.h"
#include "platform/base/math.h"
#include "platform/gfx/render/light.h"
#include "platform/gfx/sprite/sprite_renderer.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"
#include "ui/events/UICamera.h"
#include "ui/panels/UIWidget.h"
#include "ui/tweens/TweenKinds.h"

namespace client {

using enum eState;

void UIButtonColor::describe(ClassOf<UIButtonColor>& c) {
  using B = UIButtonColor;
  c.name("Varnel.CommonSystem.UICommon.Interaction.UIButtonColor").base<UIWidgetContainer>();
  c.open("tweenTarget", &B::tweenTarget).open("duration", &B::duration).save("mNormalGray", &B::mNormalGray);
  c.open("hover", &B::hover).open("pressed", &B::pressed).open("disabledColor", &B::disabledColor);
  c.open("hoverGray", &B::hoverGray).open("pressGray", &B::pressGray).open("disabledGray", &B::disabledGray);
  c.open("isEnabled", &B::isEnabled, &B::setIsEnabled).open("normalGray", &B::normalGray, &B::setNormalGray);
  c.msg("OnHover", &B::OnHover).msg("OnPress", &B::OnPress);
  c.msg("OnDragOver", &B::OnDragOver).msg("OnDragOut", &B::OnDragOut);
  c.open("defaultColor", &UIButtonColor::defaultColor, &UIButtonColor::setDefaultColor);
  FOR_SCRIPTS(ResetDefaultColor, CacheDefaultColor, GetIsEnabled, SetIsEnabled, state, SetState, UpdateColor,
              UpdateColorImmediate);
  copiesKnow(c, &B::mInitDone, &B::mWidget, &B::mState, &B::mStartingColor, &B::mDefaultColor);
}

void UIButtonColor::OnInit() {
  // Set before the test, so a button without a target counts as done, too.
  mInitDone = true;
  if (!tweenTarget) return;
  mWidget = tweenTarget->get<UIWidget>();
  if (mWidget) {
    // One that was never active still has the colour that it will be created with.
    mDefaultColor = tweenTarget->activeInHierarchy() ? mWidget->mAwakeColor : mWidget->color();
    mWidget->setGrayState(mNormalGray);
  } else if (auto* renderer = tweenTarget->get<Renderer>(); renderer && renderer->material()) {
    mDefaultColor = renderer->material()->color();
  } else if (const auto* light = tweenTarget->get<Light>()) {
    mDefaultColor = light->color;
  } else {
    // Nothing here can be coloured, so the target is let go. The next CacheDefaultColor runs
    // OnInit again, which then stops at the missing target.
    tweenTarget = nullptr;
    mInitDone = false;
  }
  // A second copy for ResetDefaultColor, because setDefaultColor overwrites the other.
  mStartingColor = mDefaultColor;
}

// --- Colours

void UIButtonColor::CacheDefaultColor() {
  if (!mInitDone) OnInit();
}

Color UIButtonColor::defaultColor() {
  CacheDefaultColor();
  return mDefaultColor;
}

void UIButtonColor::setDefaultColor(Color color) {
  CacheDefaultColor();
  mDefaultColor = color;
  // SetState ignores the state that it is in, so eDisabled takes its place for a moment: a normal
  // button then sees a change and shows the new colour. A disabled one does not show this colour
  // and stays as it is.
  SetState(std::exchange(mState, eDisabled), false);
}

void UIButtonColor::ResetDefaultColor() {
  CacheDefaultColor();
  setDefaultColor(mStartingColor);
}

void UIButtonColor::setNormalGray(bool gray) {
  // In another state, or before OnInit has found the widget, only the flag changes; look and
  // OnInit read it later.
  if (std::exchange(mNormalGray, gray) != gray && mState == eNormal && mWidget) mWidget->setGrayState(gray);
}

UIButtonColor::Look UIButtonColor::look() const {
  switch (mState) {
    case eHover:
      return {hover, hoverGray};
    case ePressed:
      return {pressed, pressGray};
    case eDisabled:
      return {disabledColor, disabledGray};
    default:
      return {mDefaultColor, mNormalGray};
  }
}

void UIButtonColor::UpdateColor(bool instant) {
  CacheDefaultColor();
  if (!tweenTarget) return;
  instant |= !tweenTarget->activeInHierarchy();  // or it would still fade when it is shown
  // A target that is on its way out takes no new component.
  if (instant && mWidget && !tweenTarget->get<TweenColor>()) return mWidget->setColor(look().color);
  // An instant change also gets here for a renderer, a light or a widget with a TweenColor. The
  // tween is then put at its end and switched off, or an earlier fade could go on over the new
  // colour.
  TweenColor& tween = TweenColor::Begin(*tweenTarget, duration, look().color);
  if (!instant) return;
  tween.SetCurrentValueToEnd();
  tween.setEnabled(false);
}

void UIButtonColor::UpdateColorImmediate() {
  if (!mWidget || !tweenTarget) return;
  mWidget->setColor(look().color);
  mWidget->setGrayState(look().gray);
}

// --- States

void UIButtonColor::SetState(eState state, bool instant) {
  CacheDefaultColor();
  // mState has to change before the colour does, because look reads it.
  if (std::exchange(mState, state) == state) return;
  if (duration > 0)
    UpdateColor(instant);
  else
    UpdateColorImmediate();
}

void UIButtonColor::react(eState state) {
  if (!isEnabled()) return;
  // Comes before the test of tweenTarget, as OnInit may let the target go.
  CacheDefaultColor();
  if (tweenTarget) SetState(state, false);
}

void UIButtonColor::OnPress(bool isPressed) {
  if (!UICamera::currentTouch) return;
  const eControlScheme scheme = UICamera::currentScheme();
  // After a release, only a controller or a mouse that still highlights the object leaves it
  // hovered. Other input goes back to normal, even if it ends on the button.
  const bool stays =
      UICamera::currentTouch->current == owner() &&
      (scheme == eControlScheme::eController || (scheme == eControlScheme::eMouse && UICamera::IsHighlighted(owner())));
  react(isPressed ? ePressed : stays ? eHover : eNormal);
}

void UIButtonColor::onEnabled() {
  if (mInitDone) OnHover(UICamera::IsHighlighted(owner()));
  const UICameraMouseOrTouch* touch = UICamera::currentTouch;
  // Comes after the hover above, so a touch that began here wins and the button looks pressed.
  if (touch && touch->pressed == owner())
    OnPress(true);
  else if (touch && touch->current == owner())
    OnHover(true);
}

void UIButtonColor::onStarted() {
  CacheDefaultColor();
  // Meant for a class such as UIButton, whose collider can be off while the component is on.
  if (!isEnabled()) SetState(eDisabled, true);
}

void UIButtonColor::onDisabled() {
  if (!mInitDone || mState == eNormal) return;
  // With the component still on, only the object was hidden, so the disabled state is kept;
  // otherwise the button goes back to normal.
  const bool isOnlyHidden = mState == eDisabled && enabled();  // it stays as grey as scripts have made it
  if (!isOnlyHidden) SetState(eNormal, true);
  auto* tween = tweenTarget ? tweenTarget->get<TweenColor>() : nullptr;
  // A fade must not be left halfway: a pressed button ends at its normal colour, a disabled one
  // that was still fading at disabledColor. If no fade was running on the disabled one, its colour
  // is left alone.
  if (!tween || (isOnlyHidden && !tween->enabled())) return;
  tween->setValue(look().color);
  tween->setEnabled(false);
}

}  // namespace client
