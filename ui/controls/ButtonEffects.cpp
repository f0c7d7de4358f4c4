/*
 * Moves the scale, position or rotation of a target by tweens and brings it back to its rest.
 * Input messages lead to moveTo() or begin(), which marks the tween with begunBy. By that mark
 * held() tells the effects' tweens from those of others, so that noteRest() doesn't take a pressed
 * state for the rest. UIButtonScale goes through its phases in onLate(), while the offset and the
 * rotation start their move within the message. start() has to come before the rest or the target
 * is used, as it fills in both.
 */
#include "ui/controls/ButtonEffects.h"

#include <algorithm>

#include "core/Classes.h"
#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/object/clone.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/events/UICamera.h"
#include "ui/lists/Springs.h"
#include "ui/panels/UIRect.h"
#include "ui/tweens/TweenKinds.h"

#define INTERACTION "Varnel.CommonSystem.UICommon.Interaction."

namespace client {

namespace {

template <class T>
std::vector<TweenOf<Vec3>*> tweensOf(const Transform& target) {
  std::vector<TweenOf<Vec3>*> found;
  for (T* tween : target.object().getAll<T>()) found.push_back(tween);
  return found;
}

}  // namespace

void UIButtonEffect::describe(ClassOf<UIButtonEffect>& c) {
  using E = UIButtonEffect;
  c.name(INTERACTION "UIButtonEffect").base<StreamDataBehaviour>();
  c.open("tweenTarget", &E::tweenTarget).open("hover", &E::hover).open("pressed", &E::pressed);
  c.open("duration", &E::duration);
  copiesKnow(c, &E::mStarted, &E::mIsCopy, &E::mRest);
}

void UIButtonEffect::start() {
  if (std::exchange(mStarted, true)) return;
  if (!tweenTarget) tweenTarget = &transform();
  // A target that is still being moved at the start rests where it is going, not where it is now.
  mRest = heading().value_or(shown());
  noteRest();
}

// Puts the target back at once, but only while an effect's tween holds it; what others have moved
// since stays.
void UIButtonEffect::onDisabled() {
  if (!mStarted || !tweenTarget) return;
  Tween* own = held();
  if (!own) return;
  noteRest();
  own->setValue(mRest);
  own->setEnabled(false);
}

bool UIButtonEffect::isReady() {
  if (!enabled()) return false;
  start();
  if (!tweenTarget) return false;
  noteRest();
  return true;
}

// A finished tween still holds the target as long as the target shows its end value. Once
// something else has moved the target, that tween no longer counts.
UIButtonEffect::Tween* UIButtonEffect::held() const {
  for (Tween* tween : tweens())
    if (tween->begunBy && (tween->enabled() || alike(tween->to, shown()))) return tween;
  return nullptr;
}

std::optional<Vec3> UIButtonEffect::heading() const { return headingOf(tweens(), shown()); }

// When several effects share a target, one takes over the rest of the effect that holds it. Noting
// the value on the way instead would turn a pressed state into the rest, and the target would
// drift with repeated presses.
void UIButtonEffect::noteRest() {
  if (const Tween* own = held())
    mRest = own->begunBy->mRest;
  else if (!keepsItsRest())
    mRest = heading().value_or(mRest);
}

void UIButtonEffect::moveTo(float seconds, Vec3 value) {
  const std::optional<Vec3> goal = heading();
  if (!goal || !alike(*goal, value)) begin(seconds, value);
}

UIButtonEffect::Tween& UIButtonEffect::begin(float seconds, Vec3 value) {
  Tween& tween = tweenTo(seconds, value);
  tween.method = eUITweenerMethod::eEaseInOut;
  tween.begunBy = this;
  return tween;
}

// --- UIButtonScale

void UIButtonScale::describe(ClassOf<UIButtonScale>& c) {
  c.name(INTERACTION "UIButtonScale").base<UIButtonEffect>().msg("OnPress", &UIButtonScale::OnPress);
  FOR_SCRIPTS(_Press, _UnPress);
}

Vec3 UIButtonScale::shown() const { return tweenTarget->localScale(); }
std::vector<UIButtonEffect::Tween*> UIButtonScale::tweens() const { return tweensOf<TweenScale>(*tweenTarget); }
bool UIButtonScale::alike(Vec3 a, Vec3 b) const { return glm::distance(a, b) < 1e-4f; }

UIButtonEffect::Tween& UIButtonScale::tweenTo(float seconds, Vec3 scale) {
  return TweenScale::Begin(tweenTarget->object(), seconds, scale);
}

TweenScale& UIButtonScale::Begin(float seconds, Vec3 scale) {
  start();
  return static_cast<TweenScale&>(begin(seconds, scale));
}

void UIButtonScale::onDisabled() {
  m_EffectState = Phase::Idle;
  UIButtonEffect::onDisabled();
}

void UIButtonScale::enter(Phase phase, float seconds, Vec3 scale) {
  m_EffectState = phase;
  mEndTime = gameTime() + seconds;
  // What others send there isn't cut short.
  if (std::ranges::any_of(tweens(), [](const Tween* tween) { return tween->enabled() && !tween->begunBy; }))
    moveTo(seconds, scale);
  else
    begin(seconds, scale);
}

Vec3 UIButtonScale::restingScale() {
  noteRest();
  return UICamera::IsHighlighted(owner()) ? rest() * hover : rest();
}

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
  const Vec3 goal = rest() * pressed;
  // With a rest of 1, pressed at 0.95 and a duration of 0.2, a target at 0.975 has half the way
  // left and gets 0.1 seconds.
  const float whole = glm::distance(rest(), pressed), left = glm::distance(tweenTarget->localScale(), goal);
  enter(Phase::Pressing, left < whole ? left / whole * duration : left > 0 ? duration : 0, goal);
}

// _UnPress() only clears mPressed; the way back starts here, once the time of the phase is up. A
// release during Pressing leads straight to Releasing, a later one comes from Held. Releasing ends
// by setting the scale anew, as the highlight may have changed meanwhile.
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
  // The phase stays Held, so the release that follows still goes through Releasing.
  if (!focused && m_EffectState == Phase::Held && isReady()) Begin(0, rest());
}

// --- UIButtonMotion

void UIButtonMotion::describe(ClassOf<UIButtonMotion>& c) {
  using M = UIButtonMotion;
  c.name(INTERACTION "UIButtonMotion").base<UIButtonEffect>();
  c.msg("OnHover", &M::OnHover).msg("OnPress", &M::OnPress).msg("OnSelect", &M::OnSelect);
}

void UIButtonMotion::show(Vec3 way) {
  if (isReady()) moveTo(duration, fromRest(way));
}

void UIButtonMotion::onEnabled() {
  // Before start() no rest is noted, so there is nothing to show a state against.
  if (hasStarted()) OnHover(UICamera::IsHighlighted(owner()));
}

void UIButtonMotion::OnPress(bool isPressed) {
  if (isPressed)
    show(pressed);
  else
    OnHover(UICamera::IsHighlighted(owner()));
}

void UIButtonMotion::OnSelect(bool isSelected) {
  // Being selected shows the hover state only under a controller; losing the selection takes it
  // away under any scheme.
  if (!isSelected || UICamera::currentScheme() == eControlScheme::eController) OnHover(isSelected);
}

// --- UIButtonOffset

void UIButtonOffset::describe(ClassOf<UIButtonOffset>& c) {
  c.name(INTERACTION "UIButtonOffset").base<UIButtonMotion>();
  c.msg("OnDragOver", &UIButtonOffset::OnDragOver).msg("OnDragOut", &UIButtonOffset::OnDragOut);
}

Vec3 UIButtonOffset::shown() const { return tweenTarget->localPosition(); }
std::vector<UIButtonEffect::Tween*> UIButtonOffset::tweens() const { return tweensOf<TweenPosition>(*tweenTarget); }

bool UIButtonOffset::alike(Vec3 a, Vec3 b) const {
  const auto* rect = tweenTarget->object().get<UIRect>();
  const bool byWholePixels = rect && rect->isAnchored();
  // Rounding x and y to whole pixels can shift a place by up to about 0.71, and that still has to
  // count as the same place. The default press of 2 and -2 is well beyond it.
  return glm::distance(a, b) < (byWholePixels ? 0.75f : 1e-3f);
}

std::optional<Vec3> UIButtonOffset::heading() const {
  const auto* spring = tweenTarget->object().get<SpringPosition>();  // of a list that is sorted
  // A spring in world space is passed over, as its target can't be compared with a local position.
  return spring && spring->enabled() && !spring->worldSpace ? spring->target : UIButtonEffect::heading();
}

UIButtonEffect::Tween& UIButtonOffset::tweenTo(float seconds, Vec3 place) {
  return TweenPosition::BeginWorldSpace(tweenTarget->object(), seconds, place, false);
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

Vec3 UIButtonRotation::shown() const { return eulerFromQuat(tweenTarget->localRotation()); }
std::vector<UIButtonEffect::Tween*> UIButtonRotation::tweens() const { return tweensOf<TweenRotation>(*tweenTarget); }

// One turn has many angles.
bool UIButtonRotation::alike(Vec3 a, Vec3 b) const {
  // The dot product is the cosine of half the angle between the two, so turns up to about half a
  // degree apart are alike. Its sign is dropped because a quaternion and its negative are the same
  // turn: -5 and 355 degrees match.
  return std::abs(glm::dot(quatFromEuler(a), quatFromEuler(b))) > 0.99999f;
}

// The way is a turn about the axes of the resting target. Adding the angles would give a different
// turn once several axes are involved.
Vec3 UIButtonRotation::fromRest(Vec3 way) const { return eulerFromQuat(quatFromEuler(rest()) * quatFromEuler(way)); }

UIButtonEffect::Tween& UIButtonRotation::tweenTo(float seconds, Vec3 angles) {
  TweenRotation& tween = TweenRotation::Begin(tweenTarget->object(), seconds, quatFromEuler(angles));
  tween.quaternionLerp = true;  // or -5 degrees would be a turn by 355
  return tween;
}

}  // namespace client
