/*
 * Polls one key each frame and turns its going down and up into OnPress and OnClick for the
 * binding's own object, or into hover or selection. Enabled bindings share mList, which IsBound
 * and the search for a covering panel read. mPress carries a press from the frame of the down to
 * that of the up; mIgnoreUp carries a submit of the object's field to the key's next up.
 */
#include "ui/events/UIKeyBinding.h"

#include <algorithm>

#include "core/Classes.h"
#include "platform/registry/registry.h"
#include "ui/events/UICamera.h"
#include "ui/panels/UIPanel.h"
#include "ui/text/input/UIInput.h"

namespace client {

void UIKeyBinding::describe(ClassOf<UIKeyBinding>& c) {
  c.name("Varnel.CommonSystem.UICommon.Interaction.UIKeyBinding").base<StreamDataBehaviour>();
  c.open("keyCode", &UIKeyBinding::keyCode).open("modifier", &UIKeyBinding::modifier);
  c.open("action", &UIKeyBinding::action);
  c.fn("IsModifierActive", static_cast<bool (*)(eModifier)>(&UIKeyBinding::IsModifierActive));
  FOR_SCRIPTS(IsBound, GetActiveModifier, GetString, ToString);
}

bool UIKeyBinding::IsBound(Key key) { return std::ranges::count(mList, key, &UIKeyBinding::keyCode) > 0; }

bool UIKeyBinding::IsModifierActive(eModifier modifier) {
  const auto held = [](Key left, Key right) { return UICamera::GetKey(left) || UICamera::GetKey(right); };
  switch (modifier) {
    case eModifier::eShift:
      return held(Key::LeftShift, Key::RightShift);
    case eModifier::eControl:
      return held(Key::LeftControl, Key::RightControl);
    case eModifier::eAlt:
      return held(Key::LeftAlt, Key::RightAlt);
    case eModifier::eNone:
      // GetActiveModifier asks back only for Alt, Shift and Control, so this recursion ends one
      // level down.
      return GetActiveModifier() == eModifier::eNone;
    default:
      return modifier == eModifier::eAny;
  }
}

eModifier UIKeyBinding::GetActiveModifier() {
  for (const eModifier modifier : {eModifier::eAlt, eModifier::eShift, eModifier::eControl})
    if (IsModifierActive(modifier)) return modifier;
  return eModifier::eNone;
}

std::string UIKeyBinding::GetString(Key keyCode, eModifier modifier) {
  const std::string key(keyName(keyCode));
  return modifier == eModifier::eNone ? key : std::string(enumOf<eModifier>().text(modifier)) + "+" + key;
}

void UIKeyBinding::onStarted() {
  auto* field = object().get<UIInput>();
  mIsInput = field != nullptr;
  if (field)
    EventDelegate::AddCallShot(field->onSubmit, bind<&UIKeyBinding::OnSubmit>(this), s_DicSubmitID.raise(object()));
}

// The screen's keyboard keeps the key's end to itself.
void UIKeyBinding::OnSubmit(int32_t) {
  if (UICamera::currentKey() == keyCode && UICamera::GetKey(keyCode) && IsModifierActive()) mIgnoreUp = true;
}

void UIKeyBinding::onUpdate() {
  if (UICamera::inputHasFocus() || keyCode == Key::None || !IsModifierActive()) return;
  // Only the down asks for cover: a press that began before a window opened above it still gets
  // its end.
  const bool down = UICamera::GetKeyDown(keyCode) && !isCovered(), up = UICamera::GetKeyUp(keyCode);
  mPress |= down;
  // An up counts only after a down that this binding took, so Escape pressed while covered clicks
  // nothing when let go.
  const bool released = up && std::exchange(mPress, false);

  if (action != eAction::eSelect && (down || released)) {
    UICamera::setCurrentKey(keyCode);
    if (down) OnBindingPress(true);
    if (released) {
      OnBindingPress(false);
      OnBindingClick();
    }
  }
  if (action == eAction::ePressAndClick || !up) return;
  // Spent at the first up that gets here, whether acted on or not, so one submit holds back one
  // selection.
  const bool ignored = std::exchange(mIgnoreUp, false);
  if (released && !mIsInput) UICamera::setHoveredObject(owner());
  // The messages above may have given a field the focus since the check at the top, so it is asked
  // again.
  if (released && mIsInput && !ignored && !UICamera::inputHasFocus()) UICamera::setSelectedObject(owner());
}

bool UIKeyBinding::isCovered() const {
  const UIPanel* own = UIPanel::Find(transform());
  return own && std::ranges::any_of(mList, [&](const UIKeyBinding* other) {
           if (other->keyCode != keyCode || !other->IsModifierActive()) return false;
           const UIPanel* panel = UIPanel::Find(other->transform());
           // Of two bindings with the same key on panels of depth 3 and 10, only the one at 10
           // acts; at equal depths both do.
           return panel && panel->depth() > own->depth();
         });
}

void UIKeyBinding::OnBindingPress(bool pressed) { UICamera::Notify(owner(), "OnPress", pressed); }
void UIKeyBinding::OnBindingClick() { UICamera::Notify(owner(), "OnClick"); }

}  // namespace client
