/*
 * Carries a factor between 0 and 1 over time and hands the shaped value to the kind's OnUpdate.
 * Play and the start, update and fixed hooks all lead to DoUpdate, which advances the factor. From
 * there it goes through Sample, where easing comes before the curve, or through finish when a
 * tween that plays once has passed an end. While mStarted is false, the next step counts the delay
 * anew, so whatever restarts a tween has to clear it.
 */
#include "ui/tweens/UITweener.h"

#include <algorithm>
#include <cmath>

#include "core/Classes.h"
#include "platform/app/time.h"
#include "platform/object/clone.h"
#include "platform/object/message.h"
#include "platform/registry/registry.h"
#include "ui/base/EventDelegate.h"
#include "ui/controls/ButtonEffects.h"

namespace client {

namespace {

float square(float v) { return v * v; }

// Four parabolas that meet at about 1: the first climbs from 0, the others dip to 0.75, 0.9375 and
// 0.984375. For x = 0.5 the second gives about 0.766.
float bounce(float x) {
  constexpr float k = 7.5625f;
  if (x < 0.363636f) return k * x * x;
  if (x < 0.727272f) return k * square(x - 0.545454f) + 0.75f;
  if (x < 0.909090f) return k * square(x - 0.818181f) + 0.9375f;
  return k * square(x - 0.9545454f) + 0.984375f;
}

// Expects v within 0..1, which Sample ensures by clamping. For v = 0.5, ease-in gives 0.29 and
// steeper 0.09, ease-out 0.71 and steeper 0.91.
float eased(float v, eUITweenerMethod method, bool steeper) {
  constexpr float quarterTurn = 1.5707964f, turn = 6.2831855f;
  switch (method) {
    case eUITweenerMethod::eEaseIn:
      v = 1 - std::sin(quarterTurn * (1 - v));
      return steeper ? square(v) : v;
    case eUITweenerMethod::eEaseOut:
      v = std::sin(quarterTurn * v);
      return steeper ? 1 - square(1 - v) : v;
    case eUITweenerMethod::eEaseInOut: {
      v -= std::sin(turn * v) / turn;
      // Measures from the middle, -1..1, so that both halves steepen symmetrically around 0.5: v =
      // 0.25 is eased to 0.091, then w = -0.82 gives 0.017.
      const float w = 2 * v - 1;
      return steeper ? (w < 0 ? -0.5f : 0.5f) * (1 - square(1 - std::abs(w))) + 0.5f : v;
    }
    case eUITweenerMethod::eBounceIn:
      return bounce(v);
    case eUITweenerMethod::eBounceOut:
      return 1 - bounce(1 - v);
    default:
      return v;
  }
}

float fraction(float v) { return v - std::floor(v); }

}  // namespace

void UITweener::describe(ClassOf<UITweener>& c) {
  using T = UITweener;
  c.name("Varnel.CommonSystem.UICommon.Tweening.UITweener").base<StreamDataBehaviour>();
  c.open("method", &T::method).open("style", &T::style).open("steeperCurves", &T::steeperCurves);
  c.open("animationCurve", &T::animationCurve).open("delay", &T::delay).open("duration", &T::duration);
  c.open("ignoreTimeScale", &T::ignoreTimeScale).open("useFixedUpdate", &T::useFixedUpdate);
  c.open("tweenGroup", &T::tweenGroup).open("tweenFactor", &T::tweenFactor, &T::setTweenFactor);
  c.open("onFinished", &T::onFinished).open("evtReceiver", &T::evtReceiver);
  c.open("callWhenFinished", &T::callWhenFinished);
  c.msg("PlayForward", &T::PlayForward).msg("PlayReverse", &T::PlayReverse).msg("Toggle", &T::Toggle);
  c.msg("ResetToBeginning", &T::ResetToBeginning);
  FOR_SCRIPTS(Play, Sample, SetStartToCurrentValue, SetEndToCurrentValue, amountPerDelta, direction, current,
              AddOnFinishedClass, SetOnFinishedClass, RemoveOnFinished);
  copiesKnow(c, &T::begunBy);
}

float UITweener::amountPerDelta() const {
  // The sign comes from mForward alone: 0.2 seconds give 5 or -5. The 1000 avoids a division by
  // zero; DoUpdate takes a whole step instead in that case.
  return (mForward ? 1.f : -1.f) * (duration == 0 ? 1000 : 1 / std::abs(duration));
}

void UITweener::setTweenFactor(float factor) { mFactor = std::clamp(factor, 0.f, 1.f); }

void UITweener::Sample(float factor, bool isFinished) {
  OnUpdate(curved(eased(std::clamp(factor, 0.f, 1.f), method, steeperCurves)), isFinished);
}

void UITweener::Play(bool forward) {
  mForward = forward;
  if (!enabled()) {
    setEnabled(true);
    // Lets the step below count the delay from now. A tween that plays once with neither delay nor
    // duration finishes in that step, so its callbacks run before Play returns.
    mStarted = false;
  }
  DoUpdate();
}

void UITweener::Toggle() {
  // At 0.4 on its way up it turns back; at 0 it goes up, whatever its last direction was.
  mForward = mFactor <= 0 || !mForward;
  setEnabled(true);
}

void UITweener::ResetToBeginning() {
  mStarted = false;
  // A negative rate means reverse, which starts at 1.
  mFactor = amountPerDelta() < 0 ? 1 : 0;
  Sample(mFactor, false);
}

void UITweener::Rewind(bool forward) {
  // Has to come first, as the reset reads the direction.
  mForward = forward;
  ResetToBeginning();
}

void UITweener::onUpdate() {
  if (!useFixedUpdate) DoUpdate();
}

void UITweener::onFixed() {
  if (useFixedUpdate) DoUpdate();
}

void UITweener::DoUpdate() {
  // Fixed steps use the scaled time even with ignoreTimeScale.
  const bool unscaled = ignoreTimeScale && !useFixedUpdate;
  const double now = unscaled ? unscaledTime() : gameTime();
  float passed = unscaled ? unscaledDeltaTime() : deltaTime();
  if (!std::exchange(mStarted, true)) {
    mStartTime = now + delay;
    // The frame in which it starts does not count, or a long one would skip part of the movement.
    passed = 0;
  }
  if (now < mStartTime) return;

  // With a duration of 0.2, a frame of 0.05 seconds adds 0.25. Without duration one step covers
  // the whole way.
  mFactor += duration != 0 ? amountPerDelta() * passed : mForward ? 1 : -1;
  // Exactly 1 is not beyond: a tween with a duration that lands on it shows it now and finishes at
  // the next step.
  const bool beyond = mFactor > 1 || mFactor < 0;
  if (style == eUITweenerStyle::eLoop && beyond) {
    mFactor = fraction(mFactor);
  } else if (style == eUITweenerStyle::ePingPong && beyond) {
    // The overshoot is reflected: 1.25 becomes 0.75 going down, -0.25 becomes 0.25 going up.
    mFactor = mFactor > 1 ? 1 - fraction(mFactor) : fraction(-mFactor);
    mForward = !mForward;
  } else if (style == eUITweenerStyle::eOnce && (beyond || duration == 0)) {
    return finish();
  }
  Sample(mFactor, false);
}

void UITweener::finish() {
  // Cuts off the overshoot, so it rests at exactly 0 or 1 and a later reverse play starts from
  // there.
  setTweenFactor(mFactor);
  Sample(mFactor, true);
  // Before the callbacks, so that one of them can play it again without being undone here.
  setEnabled(false);
  // When a callback makes it finish again at once, the inner end is not announced, which would
  // otherwise recurse.
  if (current == this) return;
  const AsCurrent<UITweener> sender(current, this);
  const Ref<UITweener> self = this;  // a callback may destroy it
  EventDelegate::Execute(onFinished);
  if (evtReceiver && !callWhenFinished.empty()) send(*evtReceiver, callWhenFinished, self);
}

UITweener& UITweener::Begin(SceneObject& go, const ClassInfo& kind, float duration, float delay) {
  const auto& all = go.components();
  const auto found = std::ranges::find_if(all, [&](const Component* c) {
    return c->classInfo().isA(kind) && static_cast<const UITweener*>(c)->tweenGroup == 0;
  });
  auto& tween = static_cast<UITweener&>(found == all.end() ? *go.add(kind) : **found);
  // A tween that is still running is taken over too, and waits the new delay. Its method,
  // steeperCurves, ignoreTimeScale and useFixedUpdate stay as they were.
  tween.mStarted = false;
  tween.mForward = true;
  tween.mFactor = 0;
  tween.duration = duration;
  tween.delay = delay;
  tween.style = eUITweenerStyle::eOnce;
  tween.animationCurve = {};
  tween.evtReceiver = nullptr;
  tween.callWhenFinished.clear();
  tween.onFinished.clear();
  tween.begunBy = nullptr;
  tween.setEnabled(true);
  return tween;
}

void UITweener::endIfInstant() {
  // A negative duration counts as none here. This bypasses finish, and with it the callbacks.
  if (duration > 0) return;
  Sample(1, true);
  setEnabled(false);
}

}  // namespace client
