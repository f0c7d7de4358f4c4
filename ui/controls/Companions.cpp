/*
 * Ties a control's value to something else: stored preferences, things to switch, or the language.
 * The saved option, the toggled kinds and the language selection look up the control on their own
 * object in onCreated() and hang a callback on its onChange. Those callbacks read the value from
 * the static `current` of the control's class, not from the control they found, and do nothing
 * when it is empty. UIShowControlScheme listens to UICamera instead, and UISoundVolume has no
 * behaviour.
 */
#include "ui/controls/Companions.h"

#include "core/Classes.h"
#include "platform/app/prefs.h"
#include "ui/base/PlumeTools.h"
#include "ui/controls/UIPopupList.h"
#include "ui/controls/UIProgressBar.h"
#include "ui/controls/UIToggle.h"
#include "ui/events/UICamera.h"
#include "ui/language/UILocalization.h"

#define INTERACTION "Varnel.CommonSystem.UICommon.Interaction."

namespace client {

// --- UISavedOption

void UISavedOption::describe(ClassOf<UISavedOption>& c) {
  c.name(INTERACTION "UISavedOption").base<StreamDataBehaviour>().open("keyName", &UISavedOption::keyName);
  FOR_SCRIPTS(key, SaveSelection, SaveState, SaveProgress);
}

void UISavedOption::onCreated() {
  // The chain stops at the first control found, in the order list, toggle, bar. The members after
  // it stay empty, and mKeepsChildren becomes true only when all three lookups fail.
  mKeepsChildren = !(mList = object().get<UIPopupList>()) && !(mCheck = object().get<UIToggle>()) &&
                   !(mSlider = object().get<UIProgressBar>());
}

void UISavedOption::onEnabled() {
  using S = UISavedOption;
  if (mList) {
    EventDelegate::AddCallShot(mList->onChange, bind<&S::SaveSelection>(this), s_DicPopListChange.raise(object()));
    // With nothing stored the list keeps its own choice, whereas the toggle falls back to
    // startsActive and the bar to the value it has.
    if (const std::string stored = prefs::text(key()); !stored.empty()) mList->setValue(stored);
  } else if (mCheck) {
    EventDelegate::AddCallShot(mCheck->onChange, bind<&S::SaveState>(this), s_DicCheckChange.raise(object()));
    mCheck->setValue(prefs::number(key(), mCheck->startsActive) != 0);
  } else if (mSlider) {
    EventDelegate::AddCallShot(mSlider->onChange, bind<&S::SaveProgress>(this), s_DicSliderChange.raise(object()));
    mSlider->setValue(prefs::decimal(key(), mSlider->Value()));
  } else if (prefs::has(key())) {
    const std::string stored = prefs::text(key());
    // The stored text is the name of the checked toggle, so those with another name are set to
    // unchecked.
    for (UIToggle* toggle : object().getAllInChildren<UIToggle>(true)) toggle->setValue(toggle->name() == stored);
  }
}

void UISavedOption::onDisabled() {
  using S = UISavedOption;
  // A list with a toggle beside it goes on being stored.
  if (mList && !object().get<UIToggle>()) EventDelegate::RemoveCall(mList->onChange, bind<&S::SaveSelection>(this));
  if (mCheck) EventDelegate::RemoveCall(mCheck->onChange, bind<&S::SaveState>(this));
  if (mSlider) EventDelegate::RemoveCall(mSlider->onChange, bind<&S::SaveProgress>(this));
  if (!mKeepsChildren) return;
  // The first checked toggle is stored by its name. When none is checked, the name stored earlier
  // stays.
  for (const UIToggle* toggle : object().getAllInChildren<UIToggle>(true))
    if (toggle->value()) return prefs::setText(key(), toggle->name());
}

void UISavedOption::SaveSelection(int32_t) {
  if (UIPopupList::current && UIPopupList::current->value()) prefs::setText(key(), *UIPopupList::current->value());
}

void UISavedOption::SaveState(int32_t) {
  // Stored as 1 or 0; onEnabled() takes anything but 0 as checked.
  if (UIToggle::current) prefs::setNumber(key(), UIToggle::current->value());
}

void UISavedOption::SaveProgress(int32_t) {
  if (UIProgressBar::current) prefs::setDecimal(key(), UIProgressBar::current->Value());
}

// --- UIToggledObjects and UIToggledComponents

template <class Thing>
template <class Self>
void UIToggled<Thing>::describeAs(ClassOf<Self>& c, const char* name) {
  using T = UIToggled;
  c.name(name).template base<StreamDataBehaviour>();
  c.save("activate", &T::activate).save("deactivate", &T::deactivate);
  c.save("activateIdsVx", &T::activateIdsVx).save("deactivateIdsVx", &T::deactivateIdsVx);
  c.save("target", &T::target).save("inverse", &T::inverse);
}

template <class Thing>
void UIToggled<Thing>::onCreated() {
  // The single target counts only when both lists are empty. It then joins one of them, so
  // Toggle() has to deal with the lists alone; otherwise it is dropped.
  if (target && activate.empty() && deactivate.empty())
    (inverse ? deactivate : activate).push_back(target);
  else
    target = nullptr;
  if (auto* toggle = object().template get<UIToggle>())
    EventDelegate::AddCallShot(toggle->onChange, bind<&UIToggled::Toggle>(this), s_Dictoggle.raise(object()));
}

template <class Thing>
void UIToggled<Thing>::Toggle(int32_t) {
  // The callback stays registered while this component is disabled, so it is turned away here.
  if (!enabled() || !UIToggle::current) return;
  const bool checked = UIToggle::current->value();
  for (const Ref<Thing>& thing : activate) Set(thing.get(), checked);
  for (const Ref<Thing>& thing : deactivate) Set(thing.get(), !checked);
}

template <class Thing>
void UIToggled<Thing>::Set(Thing* thing, bool state) {
  if constexpr (std::is_same_v<Thing, SceneObject>)
    PlumeTools::SetActive(thing, state);
  else if (thing)
    thing->setEnabled(state);
}

// The members are defined in this .cpp, so both kinds have to be instantiated here for code that
// includes only the header.
template class UIToggled<SceneObject>;
template class UIToggled<Component>;

void UIToggledObjects::describe(ClassOf<UIToggledObjects>& c) { describeAs(c, INTERACTION "UIToggledObjects"); }

void UIToggledComponents::describe(ClassOf<UIToggledComponents>& c) {
  describeAs(c, INTERACTION "UIToggledComponents");
}

// --- UIShowControlScheme

void UIShowControlScheme::describe(ClassOf<UIShowControlScheme>& c) {
  using S = UIShowControlScheme;
  c.name(INTERACTION "UIShowControlScheme").base<StreamDataBehaviour>();
  c.open("target", &S::target).open("mouse", &S::mouse).open("touch", &S::touch).open("controller", &S::controller);
  c.msg("OnScheme", &S::OnScheme);
}

void UIShowControlScheme::onEnabled() {
  UICamera::RegistOnSchemeChange(bind<&UIShowControlScheme::OnScheme>(this));
  // Applies the present scheme without waiting for a change.
  OnScheme();
}

void UIShowControlScheme::onDisabled() { UICamera::RemoveOnSchemeChange(bind<&UIShowControlScheme::OnScheme>(this)); }

void UIShowControlScheme::OnScheme() {
  const eControlScheme scheme = UICamera::currentScheme();
  // A scheme that is neither mouse nor touch counts as controller. With the default flags the
  // target is shown for that case alone.
  if (target)
    target->setActive(scheme == eControlScheme::eMouse ? mouse : scheme == eControlScheme::eTouch ? touch : controller);
}

// --- UISoundVolume

void UISoundVolume::describe(ClassOf<UISoundVolume>& c) {
  c.name(INTERACTION "UISoundVolume").base<StreamDataBehaviour>();
}

// --- LanguageSelection

void LanguageSelection::describe(ClassOf<LanguageSelection>& c) {
  c.name(INTERACTION "LanguageSelection").base<StreamDataBehaviour>().msg("Refresh", &LanguageSelection::Refresh);
  c.msg("OnCallBack", &LanguageSelection::OnCallBack);
}

void LanguageSelection::onCreated() {
  mList = object().get<UIPopupList>();
  // The list is filled before onStarted() adds the callback, so this first setValue() doesn't
  // reach OnCallBack().
  Refresh();
}

void LanguageSelection::onStarted() {
  if (mList)
    EventDelegate::AddCallShot(mList->onChange, bind<&LanguageSelection::OnCallBack>(this),
                               s_DicPopListChange.raise(object()));
}

void LanguageSelection::Refresh() {
  // While no languages are known, the list keeps the items it has.
  if (!mList || UILocalization::knownLanguages().empty()) return;
  mList->Clear();
  mList->items = UILocalization::knownLanguages();
  // Comes after the new items, so that the language is among them when it is chosen. After the
  // start this may lead to OnCallBack(), which then sets the language already in use.
  mList->setValue(UILocalization::language());
}

void LanguageSelection::OnCallBack(int32_t) {
  if (UIPopupList::current && UIPopupList::current->value())
    UILocalization::setLanguage(*UIPopupList::current->value());
}

}  // namespace client
