/*
 * Plays tweens or animations when the pointer, the selection or a toggle does something to the
 * object. The base follows the object's toggle while enabled and tells the listeners of the end.
 * UIPlayTween and UIPlayAnimation turn each event that fits the trigger into a Play, mostly
 * forward when a state begins and back when it ends, and come back through OnFinished to
 * tellFinished. mActivated carries over from one event to the next whether there is something to
 * take back. UIPlaySound just notes here whether its trigger's state holds.
 */
#include "ui/tweens/UIPlayOnEvent.h"

#include <algorithm>

#include "core/Classes.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/anim/animator.h"
#include "platform/media/audio_clip.h"
#include "platform/object/message.h"
#include "ui/base/PlumeTools.h"
#include "ui/controls/UIButton.h"
#include "ui/controls/UIToggle.h"
#include "ui/events/UICamera.h"
#include "ui/tweens/ActiveAnimation.h"
#include "ui/tweens/UITweener.h"

#define INTERACTION "Varnel.CommonSystem.UICommon.Interaction."

namespace client {

namespace {

using enum eTrigger;

bool isOtherMouseButton() { return UICamera::currentTouchID == -2 || UICamera::currentTouchID == -3; }

}  // namespace

void UIPlayOnEvent::describe(ClassOf<UIPlayOnEvent>& c) {
  using P = UIPlayOnEvent;
  c.name(INTERACTION "UIPlayOnEvent").base<StreamDataBehaviour>();
  c.open("trigger", &P::trigger).open("playDirection", &P::playDirection).open("resetOnPlay", &P::resetOnPlay);
  c.open("ifDisabledOnPlay", &P::ifDisabledOnPlay).open("disableWhenFinished", &P::disableWhenFinished);
  c.save("onFinished", &P::onFinished).save("evenReceiver", &P::evenReceiver);
  c.save("callWhenFinished", &P::callWhenFinished);
  c.msg("OnHover", &P::OnHover);
}

void UIPlayOnEvent::onCreated() {
  // With a valid listener in onFinished, the receiver and its message are dropped, so that the end
  // is told one way only.
  if (!EventDelegate::IsValid(onFinished)) return;
  evenReceiver = nullptr;
  callWhenFinished.clear();
}

void UIPlayOnEvent::onEnabled() {
  // Events may have been missed while it was off, so it takes up the hover state as it is now. Not
  // on the first enabling, which comes before the start.
  if (mStarted) OnHover(UICamera::IsHighlighted(owner()));
  if (const UICameraMouseOrTouch* touch = UICamera::currentTouch) {
    if (trigger == eOnPress || trigger == eOnPressTrue) mActivated = touch->pressed == owner();
    if (trigger == eOnHover || trigger == eOnHoverTrue) mActivated = touch->current == owner();
  }
  auto* toggle = object().get<UIToggle>();
  if (!toggle) return;
  // Held only while enabled; onDisabled takes it off again.
  EventDelegate::AddCallShot(toggle->onChange, bind<&UIPlayOnEvent::OnToggle>(this), s_Dictoggle.raise(object()));
  const bool value = toggle->value();
  // If the toggle changed while this was off, the change is played now: on at disabling and off at
  // enabling gives OnActivate(false). With nothing remembered, value_or makes both sides equal and
  // nothing plays. The exchange forgets the old value, so it counts once.
  if (std::exchange(m_toggleWas, std::nullopt).value_or(value) != value) OnActivate(value);
}

void UIPlayOnEvent::onDisabled() {
  auto* toggle = object().get<UIToggle>();
  if (!toggle) return;
  EventDelegate::RemoveCall(toggle->onChange, bind<&UIPlayOnEvent::OnToggle>(this));
  if (mStarted) m_toggleWas = toggle->value();
}

void UIPlayOnEvent::OnToggle(int32_t) {
  if (UIToggle::current) OnActivate(UIToggle::current->value());
}

void UIPlayOnEvent::tellFinished() {
  EventDelegate::Execute(onFinished);
  // Taken out before the send, so the receiver is told of the first end only, even if the message
  // leads back here.
  const Ref<SceneObject> receiver = std::exchange(evenReceiver, nullptr);
  if (receiver && !callWhenFinished.empty()) send(*receiver, callWhenFinished);
}

// --- UIPlayTween

void UIPlayTween::describe(ClassOf<UIPlayTween>& c) {
  using P = UIPlayTween;
  c.name(INTERACTION "UIPlayTween").base<UIPlayOnEvent>();
  c.open("tweenTarget", &P::tweenTarget).open("tweenGroup", &P::tweenGroup);
  c.open("includeChildren", &P::includeChildren).open("resetIfDisabled", &P::resetIfDisabled);
  c.msg("OnPress", &P::OnPress).msg("OnSelect", &P::OnSelect).msg("OnClick", &P::OnClick);
  c.msg("OnDoubleClick", &P::OnDoubleClick).msg("OnDragOver", &P::OnDragOver).msg("OnDragOut", &P::OnDragOut);
  c.msg("Play", &P::Play);
  FOR_SCRIPTS(current);
}

void UIPlayTween::onStarted() {
  UIPlayOnEvent::onStarted();
  // Kept in the field because onUpdate hides tweenTarget and skips that when it is null.
  tweenTarget = &target();
}

// The listener may still be registered if the object goes while the pointer is on one of its
// children.
void UIPlayTween::onDestroyed() { UICamera::RemoveOnHover(bind<&UIPlayTween::CustomHoverListener>(this)); }

void UIPlayTween::Play(bool forward) {
  const Ref<SceneObject> go = &target();
  if (!go->activeInHierarchy()) {
    // A hidden target is played only when the setting allows showing it first.
    if (ifDisabledOnPlay != eEnableCondition::eEnableThenPlay) return;
    PlumeTools::SetActive(go.get(), true);
  }
  const auto all = includeChildren ? go->getAllInChildren<UITweener>() : go->getAll<UITweener>();
  std::vector<Ref<UITweener>> tweens;
  for (UITweener* tween : all)
    if (tween->tweenGroup == tweenGroup) tweens.push_back(tween);
  // Counts tweens of any group, while those played are of tweenGroup alone.
  mWatching = !all.empty();
  // With no tween there is no end to wait for, so the target is hidden at once.
  if (all.empty() && disableWhenFinished != eDisableCondition::eDoNotDisable) go->setActive(false);

  // Counted beforehand: one that is at its end already finishes within its Play.
  mActive = int32_t(tweens.size());
  if (playDirection == eDirection::eReverse) forward = !forward;
  const bool toggles = playDirection == eDirection::eToggle;
  // From here mTweens holds this play's tweens and `before` those of the last one.
  std::vector<Ref<UITweener>> before = std::exchange(mTweens, tweens);
  // Toggling, what was shown since the last play goes where the others go. What is hidden may have missed a play of
  // another button, so it leads only when nothing else is left.
  std::erase_if(before, [&](const auto& tween) { return !tween || !tween->transform().isChildOf(go->transform()); });
  // Shown ones come first and keep their order, so front() is hidden only if all are.
  std::ranges::stable_partition(before, [](const auto& tween) { return tween->object().activeInHierarchy(); });
  if (toggles && !before.empty()) {
    const UITweener& leader = *before.front();
    // A running leader turns round; one at rest goes forward from its start and back from anywhere
    // else. At rest with factor 1, it sends the others back.
    forward = leader.enabled() ? leader.direction() == eDirection::eReverse : leader.tweenFactor() <= 0;
  }
  // What was hidden since then stands where the others will, for when it is shown again.
  for (const Ref<UITweener>& tween : before) {
    // A tween that loops or swings has no end to be put at.
    if (tween->object().activeInHierarchy() || tween->style != eUITweenerStyle::eOnce) continue;
    tween->Rewind(forward);
    // The bool serves as the factor: 1 at the end of the way forward, 0 at the end of the way
    // back.
    tween->setTweenFactor(forward);
    tween->Sample(forward, true);
    tween->setEnabled(false);
    // Kept, so that the next toggle and the check in onUpdate count it too.
    mTweens.push_back(tween);
  }
  const EventCallback finished = bind<&UIPlayTween::OnFinished>(this);
  for (const Ref<UITweener>& tween : tweens) {
    if (!tween) continue;
    // When toggling nothing is rewound, as each goes on from where it stands.
    if (!toggles && (resetOnPlay || (resetIfDisabled && !tween->enabled()))) tween->Rewind(forward);
    // Only an end on this way is one of this play: another may turn the tween round.
    const EventDelegate::Entry end = EventDelegate::AddCallShot(tween->onFinished, finished, 0, true);
    // OnFinished gets this as its argument. It must be set before Play, since a tween already at
    // its end finishes within that call.
    end->m_userID = int32_t(forward ? eDirection::eForward : eDirection::eReverse);
    // A tween that had no part in the last play goes the leader's way instead of toggling by
    // itself. If there was no last play, none counts as new and each toggles.
    const bool isNew = !before.empty() && std::ranges::find(before, tween) == before.end();
    if (toggles && !isNew) {
      tween->isWaiting() ? tween->Play(false) : tween->Toggle();
      // Which way a toggled tween goes is known only now, so the direction noted above is
      // replaced.
      end->m_userID = int32_t(tween->direction());
    } else {
      tween->Play(forward);
    }
  }
}

void UIPlayTween::OnFinished(int32_t direction) {
  // An end on the other way belongs to another play and must not lower the count.
  if (UITweener::current && int32_t(UITweener::current->direction()) != direction) return;
  // Three tweens count 3, 2, 1, and the one that reaches 0 tells the listeners. An end that comes
  // while this one's callbacks run tells nothing.
  if (--mActive != 0 || current == this) return;
  const AsCurrent<UIPlayTween> sender(current, this);
  tellFinished();
}

void UIPlayTween::onUpdate() {
  if (!mWatching || disableWhenFinished == eDisableCondition::eDoNotDisable) return;
  // Waits until all are at rest, whichever play moved them last.
  if (std::ranges::any_of(mTweens, [](const auto& tween) { return tween && tween->enabled(); })) return;
  mWatching = false;
  // The two enums are compared by number, so their values for forward and reverse must agree. A
  // tween that is gone doesn't prevent the hiding.
  const auto endedRight = [&](const auto& t) { return !t || int32_t(t->direction()) == int32_t(disableWhenFinished); };
  if (tweenTarget && std::ranges::all_of(mTweens, endedRight)) tweenTarget->setActive(false);
}

bool UIPlayTween::contains(const SceneObject* other) const {
  return other && other->transform().isChildOf(transform());
}

void UIPlayTween::OnHover(bool isOver) {
  if (isOver && enabled() && trigger == eOnHoverFalse) mActivated = true;  // it waits for the pointer to leave
  // A repeat of the state it already has is dropped, so leaving plays only after an entry that was
  // noted.
  if (!answers(isOver, eOnHover, eOnHoverTrue, eOnHoverFalse) || isOver == mActivated) return;
  // On one of its own children the pointer hasn't left it yet.
  if (!isOver && contains(UICamera::hoveredObject()))
    return UICamera::RegistOnHover(bind<&UIPlayTween::CustomHoverListener>(this));
  // Stays set only for eOnHover, which has a way back to play. With eOnHoverTrue it is cleared, so
  // the next entry plays again.
  mActivated = isOver && trigger == eOnHover;
  Play(isOver);
}

void UIPlayTween::CustomHoverListener(SceneObject* go, bool isOver, int32_t) {
  if (contains(go)) return;
  // Before OnHover, which may register it again.
  UICamera::RemoveOnHover(bind<&UIPlayTween::CustomHoverListener>(this));
  OnHover(false);
}

void UIPlayTween::OnDragOver() {
  if (trigger == eOnHover) OnHover(true);
}

void UIPlayTween::OnDragOut() {
  // The exchange lets one drag out play back once; a second finds nothing to take back.
  if (enabled() && std::exchange(mActivated, false)) Play(false);
}

void UIPlayTween::OnPress(bool isPressed) {
  if (!answers(isPressed, eOnPress, eOnPressTrue, eOnPressFalse)) return;
  mActivated = isPressed && trigger == eOnPress;
  Play(isPressed);
}

void UIPlayTween::OnSelect(bool isSelected) {
  if (!answers(isSelected, eOnSelect, eOnSelectTrue, eOnSelectFalse)) return;
  mActivated = isSelected && trigger == eOnSelect;
  Play(isSelected);
}

void UIPlayTween::OnActivate(bool value) {
  if (answers(value, eOnActivate, eOnActivateTrue, eOnActivateFalse)) Play(value);
}

void UIPlayTween::OnClick() {
  if (enabled() && trigger == eOnClick) Play(true);
}

void UIPlayTween::OnDoubleClick() {
  if (enabled() && trigger == eOnDoubleClick) Play(true);
}

// --- UIPlayAnimation

void UIPlayAnimation::describe(ClassOf<UIPlayAnimation>& c) {
  using P = UIPlayAnimation;
  c.name(INTERACTION "UIPlayAnimation").base<UIPlayOnEvent>();
  c.open("target", &P::target).open("animator", &P::animator).open("clipName", &P::clipName);
  c.open("loopEnable", &P::loopEnable).open("clearSelection", &P::clearSelection);
  c.msg("OnPress", &P::OnPress).msg("OnSelect", &P::OnSelect).msg("OnClick", &P::OnClick);
  c.msg("OnDoubleClick", &P::OnDoubleClick).msg("OnDragOver", &P::OnDragOver).msg("OnDragOut", &P::OnDragOut);
  c.msg("OnDrop", &P::OnDrop).msg("PlayForward", &P::PlayForward).msg("PlayReverse", &P::PlayReverse);
  FOR_SCRIPTS(current, Play, Sample, dualState);
}

void UIPlayAnimation::onCreated() {
  UIPlayOnEvent::onCreated();
  // A button on the same object decides this, whatever the field held.
  if (const auto* button = object().get<UIButton>()) dragHighlight = button->dragHighlight;
}

// What it plays must not begin by itself.
void UIPlayAnimation::onStarted() {
  UIPlayOnEvent::onStarted();
  // Looked for before findPlayer, which prefers an Animation: of an object that has both, the
  // Animator is taken here.
  if (!target && !animator) animator = object().getInChildren<Animator>();
  if (animator) return animator->setEnabled(false);
  if (findPlayer()) target->setEnabled(false);
}

bool UIPlayAnimation::findPlayer() {
  // What is set already stays; the children are searched only while both are unset.
  if (!target && !animator) target = object().getInChildren<Animation>();
  if (!target && !animator) animator = object().getInChildren<Animator>();
  return target || animator;
}

void UIPlayAnimation::Play(bool forward, bool onlyIfDifferent) {
  if (!findPlayer()) return;
  // Drops a second play in the same direction. Without onlyIfDifferent the check is skipped and
  // mActivated stays as it was.
  if (onlyIfDifferent && std::exchange(mActivated, forward) == forward) return;
  if (clearSelection && UICamera::selectedObject() == owner()) UICamera::setSelectedObject(nullptr);
  if (playDirection == -2) playDirection = eDirection::eForward;  // as views of old stored it

  // Negating turns a play round, so a button set to reverse plays forward on the way back. This
  // needs eForward and eReverse to be each other's negatives.
  const eDirection direction = UIEnum::IntToType<eDirection>(forward ? playDirection : -playDirection);
  ActiveAnimation* player =
      target ? ActiveAnimation::PlayAnimNameDirInfo(*target, clipName, direction, ifDisabledOnPlay, disableWhenFinished,
                                                    loopEnable)
             : ActiveAnimation::PlayAnimtorNameDirInfo(*animator, clipName, direction, ifDisabledOnPlay,
                                                       disableWhenFinished, loopEnable);
  // Nothing was started, so no end will be told.
  if (!player) return;
  if (resetOnPlay) player->Reset();
  // For one call only, as each Play adds it anew.
  EventDelegate::AddCallShot(player->onFinished, bind<&UIPlayAnimation::OnFinished>(this), s_DicFinish.raise(object()),
                             true);
}

void UIPlayAnimation::Sample(float factor) {
  if (target) {
    // Only a clip that plays takes part in the pose.
    const bool atRest = !target->isPlaying();
    if (atRest) clipName.empty() ? target->play() : target->play(clipName);
    // Sets every state of the target, not just that of clipName.
    for (const Animation::State& state : target->states()) state->setNormalizedTime(factor);
    target->sample();
    // Stops what was started above for the sampling, so a target at rest is at rest again, in the
    // new pose.
    if (atRest)
      for (const Animation::State& state : target->states()) state->enabled = false;
  } else if (animator) {
    animator->play(clipName, 0, factor);
    // A step of no time applies the pose now instead of at the next frame.
    animator->advance(0);
  }
}

void UIPlayAnimation::OnFinished(int32_t) {
  // A play that ends within this one's own callbacks isn't told again.
  if (current == this) return;
  const AsCurrent<UIPlayAnimation> sender(current, this);
  tellFinished();
}

void UIPlayAnimation::OnHover(bool isOver) {
  // With dualState, Play drops repeats of the same direction; the handlers below do likewise.
  if (answers(isOver, eOnHover, eOnHoverTrue, eOnHoverFalse)) Play(isOver, dualState());
}

void UIPlayAnimation::OnPress(bool isPressed) {
  if (!isOtherMouseButton() && answers(isPressed, eOnPress, eOnPressTrue, eOnPressFalse)) Play(isPressed, dualState());
}

void UIPlayAnimation::OnSelect(bool isSelected) {
  if (answers(isSelected, eOnSelect, eOnSelectTrue, eOnSelectFalse)) Play(isSelected, dualState());
}

void UIPlayAnimation::OnActivate(bool value) {
  if (answers(value, eOnActivate, eOnActivateTrue, eOnActivateFalse)) Play(value, dualState());
}

void UIPlayAnimation::OnClick() {
  // Passes false, so that each click plays, even when the last play went the same way.
  if (!isOtherMouseButton() && enabled() && trigger == eOnClick) Play(true, false);
}

void UIPlayAnimation::OnDoubleClick() {
  if (!isOtherMouseButton() && enabled() && trigger == eOnDoubleClick) Play(true, false);
}

bool UIPlayAnimation::isDragged() const { return UICamera::currentTouch && UICamera::currentTouch->dragged == owner(); }

void UIPlayAnimation::OnDragOver() {
  // Either this object is being dragged, or something else is and the press look also serves as
  // its highlight.
  if (enabled() && dualState() && (isDragged() || (dragHighlight && trigger == eOnPress))) Play(true, true);
}

void UIPlayAnimation::OnDragOut() {
  // While the pointer is still on the object there is nothing to take back.
  if (enabled() && dualState() && UICamera::hoveredObject() != owner()) Play(false, true);
}

void UIPlayAnimation::OnDrop() {
  // The end of a drag that highlighted this object in OnDragOver; its own drag doesn't count.
  if (enabled() && trigger == eOnPress && !isDragged()) Play(false, true);
}

// --- UIPlaySound

void UIPlaySound::describe(ClassOf<UIPlaySound>& c) {
  using P = UIPlaySound;
  c.name(INTERACTION "UIPlaySound").base<StreamDataBehaviour>();
  c.open("audioClip", &P::audioClip).open("trigger", &P::trigger).open("volume", &P::volume).open("pitch", &P::pitch);
  c.msg("OnHover", &P::OnHover).msg("OnPress", &P::OnPress).msg("OnSelect", &P::OnSelect);
  FOR_SCRIPTS(canPlay, isOver);
}

bool UIPlaySound::canPlay() const {
  const auto* button = object().get<UIButton>();
  // An object without a button is judged by this component alone.
  return enabled() && (!button || button->isEnabled());
}

void UIPlaySound::OnHover(bool isOver) {
  // Events of another trigger leave the state as it is.
  if (trigger == eUIPlaySoundTrigger::eOnMouseOver) mIsOver = isOver;
}

void UIPlaySound::OnPress(bool isPressed) {
  if (trigger == eUIPlaySoundTrigger::eOnPress) mIsOver = isPressed;
}

void UIPlaySound::OnSelect(bool isSelected) {
  // Being selected counts as hovering with a controller only, while losing the selection counts
  // with any input. Through OnHover both matter for eOnMouseOver alone.
  if (canPlay() && (!isSelected || UICamera::currentScheme() == eControlScheme::eController)) OnHover(isSelected);
}

}  // namespace client
