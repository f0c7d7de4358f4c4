#include "ui/controls/ButtonEffects.h"

#include "core/Classes.h"
#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/events/UICamera.h"
#include "ui/tweens/TweenKinds.h"

#define INTERACTION "Varnel.CommonSystem.UICommon.Interaction."

namespace client {

namespace {

constexpr auto kEase = eUITweenerMethod::eEaseInOut;

void endAt(TweenOf<Vec3>* tween, Vec3 value) {
  if (!tween) return;
  tween->setValue(value);
  tween->setEnabled(false);
}

}  // namespace

void UIButtonEffect::describe(ClassOf<UIButtonEffect>& c) {
  using E = UIButtonEffect;
  c.name(INTERACTION "UIButtonEffect").base<StreamDataBehaviour>();
  c.open("tweenTarget", &E::tweenTarget).open("hover", &E::hover).open("pressed", &E::pressed);
  c.open("duration", &E::duration);
}

void UIButtonEffect::onStarted() {
  if (std::exchange(mStarted, true)) return;
  if (!tweenTarget) tweenTarget = &transform();
  noteRest();
}

void UIButtonEffect::onDisabled() {
  if (mStarted && tweenTarget) snapToRest();
}

bool UIButtonEffect::isReady() {
  if (!enabled()) return false;
  onStarted();
  return bool(tweenTarget);
}

// --- UIButtonScale

void UIButtonScale::describe(ClassOf<UIButtonScale>& c) {
  c.name(INTERACTION "UIButtonScale").base<UIButtonEffect>().msg("OnPress", &UIButtonScale::OnPress);
  FOR_SCRIPTS(_Press, _UnPress);
}

void UIButtonScale::noteRest() { mScale = tweenTarget->localScale(); }

void UIButtonScale::snapToRest() {
  m_EffectState = Phase::Idle;
  endAt(tweenTarget->object().get<TweenScale>(), mScale);
}

TweenScale& UIButtonScale::Begin(float seconds, Vec3 scale) {
  onStarted();
  TweenScale& tween = TweenScale::Begin(tweenTarget->object(), seconds, scale);
  tween.method = kEase;
  return tween;
}

void UIButtonScale::enter(Phase phase, float seconds, Vec3 scale) {
  m_EffectState = phase;
  mEndTime = gameTime() + seconds;
  Begin(seconds, scale);
}

Vec3 UIButtonScale::restingScale() const { return UICamera::IsHighlighted(owner()) ? mScale * hover : mScale; }

void UIButtonScale::OnPress(bool isPressed) {
  if (isPressed)
    _Press();
  else
    _UnPress();
}

// One that is on its way back takes only the time for the rest of the way.
void UIButtonScale::_Press() {
  if (!isReady()) return;
  mPressed = true;
  const Vec3 goal = mScale * pressed;
  const float whole = glm::distance(mScale, goal), left = glm::distance(tweenTarget->localScale(), goal);
  enter(Phase::Pressing, whole > 0 ? std::min(left / whole, 1.f) * duration : 0, goal);
}

void UIButtonScale::onLate() {
  if (m_EffectState == Phase::Idle || gameTime() < mEndTime || !tweenTarget) return;
  if (m_EffectState == Phase::Releasing)
    enter(Phase::Idle, 0, restingScale());
  else if (mPressed)
    m_EffectState = Phase::Held;
  else
    enter(Phase::Releasing, duration, restingScale());
}

void UIButtonScale::onFocus(bool focused) {
  if (!focused && m_EffectState == Phase::Held && isReady()) Begin(0, mScale);
}

// --- UIButtonMotion

void UIButtonMotion::describe(ClassOf<UIButtonMotion>& c) {
  using M = UIButtonMotion;
  c.name(INTERACTION "UIButtonMotion").base<UIButtonEffect>();
  c.msg("OnHover", &M::OnHover).msg("OnPress", &M::OnPress).msg("OnSelect", &M::OnSelect);
}

void UIButtonMotion::show(Vec3 fromRest) {
  if (isReady()) tweenTo(fromRest);
}

void UIButtonMotion::onEnabled() {
  if (mStarted) OnHover(UICamera::IsHighlighted(owner()));
}

void UIButtonMotion::OnPress(bool isPressed) {
  if (isPressed)
    show(pressed);
  else
    OnHover(UICamera::IsHighlighted(owner()));
}

void UIButtonMotion::OnSelect(bool isSelected) {
  if (!isSelected || UICamera::currentScheme() == eControlScheme::eController) OnHover(isSelected);
}

// --- UIButtonOffset

void UIButtonOffset::describe(ClassOf<UIButtonOffset>& c) {
  c.name(INTERACTION "UIButtonOffset").base<UIButtonMotion>();
  c.msg("OnDragOver", &UIButtonOffset::OnDragOver).msg("OnDragOut", &UIButtonOffset::OnDragOut);
}

void UIButtonOffset::noteRest() { mPos = tweenTarget->localPosition(); }
void UIButtonOffset::snapToRest() { endAt(tweenTarget->object().get<TweenPosition>(), mPos); }

void UIButtonOffset::tweenTo(Vec3 fromRest) {
  TweenPosition::Begin(tweenTarget->object(), duration, mPos + fromRest).method = kEase;
}

void UIButtonOffset::OnPress(bool isPressed) {
  mPressed = isPressed;
  UIButtonMotion::OnPress(isPressed);
}

void UIButtonOffset::OnDragOver() {
  if (mPressed) OnHover(true);
}

void UIButtonOffset::OnDragOut() {
  if (mPressed) OnHover(false);
}

// --- UIButtonRotation

void UIButtonRotation::describe(ClassOf<UIButtonRotation>& c) {
  c.name(INTERACTION "UIButtonRotation").base<UIButtonMotion>();
}

void UIButtonRotation::noteRest() { mRot = tweenTarget->localRotation(); }
void UIButtonRotation::snapToRest() { endAt(tweenTarget->object().get<TweenRotation>(), eulerFromQuat(mRot)); }

void UIButtonRotation::tweenTo(Vec3 fromRest) {
  TweenRotation& tween = TweenRotation::Begin(tweenTarget->object(), duration, mRot * quatFromEuler(fromRest));
  tween.method = kEase;
  tween.quaternionLerp = true;  // or -5 degrees would be a turn by 355
}

}  // namespace client
