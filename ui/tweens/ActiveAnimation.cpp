/*
 * Steps an Animation or an Animator by hand, forward or back, and reports when it arrives. The
 * static starters find or add the player on the element, set its target and go through begin() to
 * PlayNameDir(), which fixes the direction and enables the component. onUpdate() then advances the
 * target each frame until nothing goes on, and end() runs the callbacks and may deactivate the
 * element. mLastDirection decides which side counts as the end, and mNotify stands for an end that
 * is still to be told.
 */
#include "ui/tweens/ActiveAnimation.h"

#include <algorithm>
#include <cmath>

#include "core/Classes.h"
#include "platform/app/time.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/anim/animator.h"
#include "platform/object/message.h"
#include "ui/base/PlumeTools.h"
#include "ui/panels/UIPanel.h"

namespace client {

namespace {

using enum eDirection;

// Whether it may play now.
bool mayPlay(SceneObject& element, eEnableCondition condition) {
  // An active element passes under every condition. Otherwise only eEnableThenPlay goes on, and it
  // switches on the element itself before the panels below it are refreshed.
  if (element.activeInHierarchy()) return true;
  if (condition != eEnableCondition::eEnableThenPlay) return false;
  PlumeTools::SetActive(&element, true);
  for (UIPanel* panel : element.getAllInChildren<UIPanel>()) panel->Refresh();
  return true;
}

}  // namespace

void ActiveAnimation::describe(ClassOf<ActiveAnimation>& c) {
  c.name("Varnel.CommonSystem.UICommon.Internal.ActiveAnimation").base<StreamDataBehaviour>();
  c.open("onFinished", &ActiveAnimation::onFinished).open("evenReceiver", &ActiveAnimation::evenReceiver);
  c.open("callWhenFinished", &ActiveAnimation::callWhenFinished);
  c.msg("Finish", &ActiveAnimation::Finish).msg("Reset", &ActiveAnimation::Reset);
  FOR_SCRIPTS(PlayAnimNameDirInfo, PlayAnimtorNameDirInfo, PlayAnimNameDir, PlayAnimDir, PlayNameDir, isPlaying,
              playbackTime, current);
}

// --- Starting

ActiveAnimation* ActiveAnimation::PlayAnimNameDirInfo(Animation& anim, const std::string& clipName,
                                                      eDirection playDirection, eEnableCondition enableBeforePlay,
                                                      eDisableCondition disableCondition, bool loopEnable) {
  if (!mayPlay(anim.object(), enableBeforePlay)) return nullptr;
  ActiveAnimation& player = prepare(anim.object(), disableCondition, loopEnable);
  player.mAnim = &anim;
  return player.begin(clipName, playDirection);
}

ActiveAnimation* ActiveAnimation::PlayAnimtorNameDirInfo(Animator& anim, const std::string& clipName,
                                                         eDirection playDirection, eEnableCondition enableBeforePlay,
                                                         eDisableCondition disableCondition, bool loopEnable) {
  // Here an inactive element may play without being activated, which the Animation variant doesn't
  // offer.
  const bool anyway = enableBeforePlay == eEnableCondition::eIgnoreDisabledState;
  if (!anyway && !mayPlay(anim.object(), enableBeforePlay)) return nullptr;
  ActiveAnimation& player = prepare(anim.object(), disableCondition, loopEnable);
  player.mAnimator = &anim;
  return player.begin(clipName, playDirection);
}

ActiveAnimation& ActiveAnimation::prepare(SceneObject& element, eDisableCondition disableCondition, bool loopEnable) {
  auto& player = element.findOrAdd<ActiveAnimation>();
  // The condition is converted by its number, so the values of eDisableCondition must match those
  // of eDirection; end() compares the result with the direction played.
  player.mDisableDirection = eDirection(int32_t(disableCondition));
  player.mLoopEnable = loopEnable;
  // The player is reused between plays, and callbacks of an earlier one must not hear of this end.
  // Callers therefore add theirs after the start.
  player.onFinished.clear();
  return player;
}

ActiveAnimation* ActiveAnimation::begin(const std::string& clipName, eDirection playDirection) {
  PlayNameDir(clipName, playDirection);
  // A step of no time, so that the animator takes up its state now and not only at the next
  // update.
  if (!mAnim) mAnimator->advance(0);
  return this;
}

void ActiveAnimation::PlayNameDir(const std::string& clipName, eDirection playDirection) {
  if (!mAnim && !mAnimator) return;
  // The first toggle plays forward, because mLastDirection begins as eToggle and only eForward is
  // turned into eReverse.
  if (playDirection == eToggle) playDirection = mLastDirection == eForward ? eReverse : eForward;
  // Must be worked out before the lines below, since isPlaying() depends on the old direction and
  // mNotify and enabled() are about to change. A state at 0.3 on its way forward then runs back
  // from 0.3 instead of jumping to 1.
  const bool turnsRound = !mAnim && mNotify && enabled() && isPlaying() && mClip == clipName;
  mLastDirection = playDirection;
  mNotify = true;
  setEnabled(true);
  if (mAnim) return playAnimation(clipName);
  mAnimator->setEnabled(false);  // it would go on by itself, beside the steps from here
  mClip = clipName;
  if (!turnsRound) jumpTo(false);
}

void ActiveAnimation::playAnimation(const std::string& clipName) {
  Animation& anim = *mAnim;
  // The steps come from advanceAnimation(), so the component must not advance the clip as well.
  anim.setEnabled(false);
  if (!clipName.empty() && !anim.isPlaying(clipName)) anim.play(clipName);
  if (clipName.empty() && !anim.isPlaying()) anim.play();
  for (const Animation::State& state : anim.states()) {
    if (!clipName.empty() && state->name != clipName) continue;
    // The absolute value drops the sign of the previous play, and the direction's number supplies
    // the new one.
    state->speed = std::abs(state->speed) * float(mLastDirection);
    // Only a clip resting at the wrong side is moved. One of 2 seconds that stands at 0 begins its
    // way back at 2, while one at 0.5 goes back from there.
    if (mLastDirection == eReverse && state->time == 0)
      state->time = state->length();
    else if (mLastDirection == eForward && state->time == state->length())
      state->time = 0;
  }
  anim.sample();
}

// --- On its way

void ActiveAnimation::jumpTo(bool end) {
  // The end is the last frame when playing forward and the first when playing back; for the start
  // it is the other way round.
  const bool last = mLastDirection == (end ? eForward : eReverse);
  if (mAnim) {
    for (const Animation::State& state : mAnim->states()) state->time = last ? state->length() : 0;
  } else if (mAnimator) {
    mAnimator->play(mClip, 0, last ? 1 : 0);
  }
}

void ActiveAnimation::Finish() {
  jumpTo(true);
  if (mAnim) mAnim->sample();
}

void ActiveAnimation::Reset() { jumpTo(false); }

float ActiveAnimation::playbackTime() const {
  const Animator::Now now = mAnimator ? mAnimator->now() : Animator::Now();
  // 0.5 is neither of the ends that isPlaying() compares with, so a permitted loop goes on for
  // good. The clamp makes a state that ran past its end exactly 0 or 1.
  return mLoopEnable && now.loops ? 0.5f : std::clamp(now.at, 0.f, 1.f);
}

bool ActiveAnimation::isPlaying() const {
  if (!mAnim) return mAnimator && playbackTime() != (mLastDirection == eReverse ? 0 : 1);
  return std::ranges::any_of(mAnim->states(), [&](const Animation::State& state) {
    if (!mAnim->isPlaying(state->name)) return false;
    return mLastDirection == eForward ? state->time < state->length() : mLastDirection == eToggle || state->time > 0;
  });
}

void ActiveAnimation::onStarted() {
  // With valid callbacks the message is dropped, so that an end isn't told in both ways.
  if (!evenReceiver || !EventDelegate::IsValid(onFinished)) return;
  evenReceiver = nullptr;
  callWhenFinished.clear();
}

void ActiveAnimation::onUpdate() {
  const float seconds = unscaledDeltaTime();
  // While no time passes nothing moves, and no end is told either.
  if (seconds == 0) return;
  if (mAnim) {
    if (!advanceAnimation(seconds)) end();
  } else if (mAnimator) {
    if (!advanceAnimator(seconds)) end();
  } else {
    setEnabled(false);
  }
}

// These two answer whether it goes on.
bool ActiveAnimation::advanceAnimation(float seconds) {
  bool goesOn = false;
  for (const Animation::State& state : mAnim->states()) {
    if (!mAnim->isPlaying(state->name)) continue;
    // At 0.95 of a 1 second clip, a step of 0.1 stops at 1 instead of 1.05, and the state counts
    // as done. The play goes on while at least one state has some way left.
    state->time = std::clamp(state->time + seconds * state->speed, 0.f, state->length());
    goesOn |= state->speed < 0 ? state->time > 0 : state->time < state->length();
  }
  mAnim->sample();
  return goesOn;
}

bool ActiveAnimation::advanceAnimator(float seconds) {
  // The position before the step reveals a wrap: going forward from 0.95 to 0.05 within the same
  // state means that it began again.
  const Animator::Now before = mAnimator->now();
  const bool back = mLastDirection == eReverse;
  mAnimator->advance(back ? -seconds : seconds);
  const Animator::Now after = mAnimator->now();
  // A state that loops has begun anew; unless it may, that is its end.
  if (after.loops && !mLoopEnable && after.state == before.state &&
      (back ? after.at > before.at : after.at < before.at)) {
    // Puts the state back on its final pose, which the wrap had already left behind.
    jumpTo(true);
    mAnimator->advance(0);
    return false;
  }
  return isPlaying();
}

void ActiveAnimation::end() {
  // Comes before the callbacks, because one of them may start the next play, which enables the
  // component again.
  setEnabled(false);
  // Each play tells its end once.
  if (!std::exchange(mNotify, false)) return;
  const Ref<SceneObject> element = owner();
  if (!current) {
    const AsCurrent<ActiveAnimation> sender(current, this);
    EventDelegate::Execute(onFinished);
    if (evenReceiver && !callWhenFinished.empty()) send(*evenReceiver, callWhenFinished);
  }
  if (mNotify) return;  // a callback has begun the next play, which needs the element
  if (element && mDisableDirection != eToggle && mDisableDirection == mLastDirection) element->setActive(false);
}

}  // namespace client
