/*
 * Keeps a checked state and lets one toggle of a group displace the others. setValue applies the
 * rules for players and scripts and passes on to Set, which unchecks the group, stores the state,
 * moves the indicator, runs the callbacks and last plays the animation. Toggles find each other
 * through the static list of enabled ones. A check takes a number from a rising counter, by which
 * onStarted and onEnabled decide which toggle of a group in one view stays checked.
 */
#include "ui/controls/UIToggle.h"

#include "components/picking/Collider2DQuick.h"
#include "core/Records.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/anim/animator.h"
#include "platform/object/clone.h"
#include "platform/object/message.h"
#include "platform/registry/registry.h"
#include "ui/events/UICamera.h"
#include "ui/sprites/UISprite.h"
#include "ui/tweens/ActiveAnimation.h"
#include "ui/tweens/TweenKinds.h"
#include "ui/views/UIShowFacade.h"

namespace client {

constexpr float kFadeSeconds = 0.15f;

// What a script or the player chooses counts for more than what views choose by themselves.
static int64_t choices = 0, viewsChoices = INT64_MIN;

static int32_t viewOf(const UIToggle& t) { return UIShowFacade::inst().GetUIParentIdByObj(t.object(), true); }

void UIToggle::describe(ClassOf<UIToggle>& c) {
  using T = UIToggle;
  c.name("Varnel.CommonSystem.UICommon.Interaction.UIToggle").base<UIWidgetContainer>();
  c.open("group", &T::group).open("startsActive", &T::startsActive).open("optionCanBeNone", &T::optionCanBeNone);
  c.open("activeSprite", &T::activeSprite).open("invertSpriteState", &T::invertSpriteState);
  c.open("activeAnimation", &T::activeAnimation).open("animator", &T::animator).open("tween", &T::tween);
  c.open("instantTween", &T::instantTween).open("onChange", &T::onChange);
  c.open("evenReceiver", &T::evenReceiver).open("functionName", &T::functionName);
  c.save("checkSprite", &T::checkSprite).save("checkAnimation", &T::checkAnimation);
  c.save("startsChecked", &T::startsChecked).open("value", &T::value, &T::setValue);
  c.msg("OnClick", &T::OnClick);
  c.open("isChecked", &UIToggle::isChecked, &UIToggle::setIsChecked);
  FOR_SCRIPTS(Set, GetActiveToggle, current, isColliderEnabled, list);
  copiesKnow(c, &T::mFade);
}

void UIToggle::onStarted() {
  if (std::exchange(mStarted, true)) return;
  startsActive |= std::exchange(startsChecked, false);
  if (!activeSprite) activeSprite = checkSprite.get();
  if (!activeAnimation) activeAnimation = checkAnimation;
  // This counter rises from INT64_MIN, so it stays below the choices of scripts and players, which
  // begin at 1. Of two in one view that both start active, the one started later wins.
  if (startsActive && mChoice == INT64_MIN) mChoice = ++viewsChoices;
  startsActive &= isLatestChoice();
  const int64_t choice = mChoice;
  // Set returns early when the state is the same. Taking the opposite first makes the start go all
  // the way through it, so the indicator, callbacks and animation follow.
  mIsActive = !startsActive;
  const bool wasInstant = std::exchange(instantTween, true);
  Set(startsActive, true);
  instantTween = wasInstant;
  mChoice = choice;  // its start is none
}

// Another one of its group may have been checked while it was hidden: the later choice counts.
void UIToggle::onEnabled() {
  list.push_back(this);
  if (!mStarted || !mIsActive) return;
  // If it is still the latest, the others in its view give way; otherwise it unchecks itself,
  // without a fade.
  if (isLatestChoice()) return uncheckOthers(true);
  const bool wasInstant = std::exchange(instantTween, true);
  Set(false, true);
  instantTween = wasInstant;
}

bool UIToggle::isLatestChoice() const {
  return std::ranges::none_of(list, [this](const UIToggle* t) {
    return t->value() && t->mChoice > mChoice && isGroupedWith(*t) && viewOf(*t) == viewOf(*this);
  });
}

UIToggle* UIToggle::GetActiveToggle(int32_t group1) {
  // The first match in the order of enabling. Group 0 finds a checked toggle that has no group.
  const auto found = std::ranges::find_if(list, [&](const UIToggle* t) { return t->group == group1 && t->value(); });
  return found == list.end() ? nullptr : *found;
}

bool UIToggle::isColliderEnabled() const { return hasEnabledCollider(owner()); }

void UIToggle::OnClick() {
  // Going through setValue, a click can't uncheck the checked one of a group unless
  // optionCanBeNone is set.
  if (enabled() && isColliderEnabled() && UICamera::currentTouchID != -2) setValue(!value());
}

void UIToggle::setValue(bool value) {
  // Before the start only the wish is stored, for onStarted to apply. Its number keeps it ahead of
  // what the views chose.
  if (!mStarted) {
    startsActive = value;
    if (value) mChoice = ++choices;
  } else if (value || group == 0 || optionCanBeNone) {
    Set(value, true);
  }
}

void UIToggle::Set(bool state, bool notify) {
  if (validator && !validator(state)) return;
  if (!mStarted) {
    mIsActive = startsActive = state;
    if (state) mChoice = ++choices;
    return showIndicator(true);
  }
  if (state == mIsActive) return;
  const Ref<UIToggle> self = this;  // callbacks may destroy it
  // The others are unchecked and tell first; during their callbacks this toggle still has its old
  // state.
  if (state) uncheckOthers();
  if (!self) return;
  mIsActive = state;
  if (state) mChoice = ++choices;
  showIndicator(instantTween || !activeAndEnabled());
  if (notify && !current) tellChange();
  // Asked anew, as a callback may have hidden the toggle or changed instantTween.
  if (self) animate(instantTween || !activeAndEnabled());
}

bool UIToggle::isGroupedWith(const UIToggle& other) const {
  return &other != this && group != 0 && other.group == group;
}

// Their callbacks may enable and disable toggles.
void UIToggle::uncheckOthers(bool ofItsView) {
  const int32_t view = ofItsView ? viewOf(*this) : 0;
  for (size_t i = 0; i < list.size();) {
    const size_t before = list.size();
    if (isGroupedWith(*list[i]) && (!ofItsView || viewOf(*list[i]) == view)) list[i]->Set(false, true);
    // A change of length may have shifted the entries, so the search begins again from the front.
    // Started toggles that are already off stay as they are in Set.
    i = list.size() == before ? i + 1 : 0;
  }
}

void UIToggle::showIndicator(bool instant) {
  if (!activeSprite) return;
  const float alpha = mIsActive != invertSpriteState ? 1 : 0;
  // A fade still running would go on writing its own alpha over the new one.
  if (mFade) mFade->setEnabled(false);
  if (instant)
    activeSprite->SetAlpha(alpha);
  else
    mFade = &TweenAlpha::Begin(activeSprite->object(), kFadeSeconds, alpha);
}

void UIToggle::tellChange() {
  const AsCurrent<UIToggle> sender(current, this);
  // The message is a fallback: it goes out only where onChange has nothing valid to run.
  if (EventDelegate::IsValid(onChange))
    EventDelegate::Execute(onChange);
  else if (evenReceiver && !functionName.empty())
    send(*evenReceiver, functionName, mIsActive);
}

void UIToggle::animate(bool instant) {
  if (animator || activeAnimation) {
    const eDirection direction = mIsActive ? eDirection::eForward : eDirection::eReverse;
    constexpr auto always = eEnableCondition::eIgnoreDisabledState;
    constexpr auto stays = eDisableCondition::eDoNotDisable;
    ActiveAnimation* playing =
        animator ? ActiveAnimation::PlayAnimtorNameDirInfo(*animator, "", direction, always, stays, false)
                 : ActiveAnimation::PlayAnimNameDirInfo(*activeAnimation, "", direction, always, stays, false);
    // A hidden animation goes on from where it was left.
    if (!playing && (playing = activeAnimation->object().get<ActiveAnimation>())) playing->PlayNameDir("", direction);
    if (playing && instant) playing->Finish();
  } else if (tween) {
    // Group 0 plays this tween alone. Otherwise those with the same number on its object and below
    // it play too, and an instant change puts each at its end.
    const int32_t tweenGroup = tween->tweenGroup;
    for (UITweener* one : tweenGroup ? tween->object().getAllInChildren<UITweener>(true) : std::vector{tween.get()}) {
      if (one->tweenGroup != tweenGroup) continue;
      one->Play(mIsActive);
      if (instant) one->setTweenFactor(mIsActive ? 1 : 0);
    }
  }
}

}  // namespace client
