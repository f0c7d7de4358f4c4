/*
 * Turns clicks, keys and pointer events on an object into a switched target, a link to another
 * object or a new picture. UIButtonKeys only brings its old links into the form that
 * UIKeyNavigation uses and leaves the navigation to that class. UIImageButton has no enabled state
 * of its own: its collider holds it, and the pointer events pick the picture and hand it to
 * SetSprite().
 */
#include "ui/controls/ButtonHelpers.h"

#include "components/picking/Collider2DQuick.h"
#include "core/Classes.h"
#include "ui/base/PlumeTools.h"
#include "ui/controls/Colliders.h"
#include "ui/events/UICamera.h"
#include "ui/sprites/UISprite.h"

#define INTERACTION "Varnel.CommonSystem.UICommon.Interaction."

namespace client {

void UIButtonActivate::describe(ClassOf<UIButtonActivate>& c) {
  using A = UIButtonActivate;
  c.name(INTERACTION "UIButtonActivate").base<StreamDataBehaviour>();
  c.open("target", &A::target).open("state", &A::state).msg("OnClick", &A::OnClick);
}

void UIButtonActivate::OnClick() { PlumeTools::SetActive(target.get(), state); }

// --- UIButtonKeys

void UIButtonKeys::describe(ClassOf<UIButtonKeys>& c) {
  using K = UIButtonKeys;
  c.name(INTERACTION "UIButtonKeys").base<UIKeyNavigation>();
  c.open("selectOnClick", &K::selectOnClick).open("selectOnUp", &K::selectOnUp).open("selectOnDown", &K::selectOnDown);
  c.open("selectOnLeft", &K::selectOnLeft).open("selectOnRight", &K::selectOnRight);
  FOR_SCRIPTS(Upgrade);
}

void UIButtonKeys::Upgrade() {
  // The old link is emptied as it is taken, so a second call changes nothing. A link that is
  // already set wins, and the old one then stays as it was.
  const auto take = [](Ref<SceneObject>& link, Ref<UIButtonKeys>& old) {
    if (!link && old) link = std::exchange(old, nullptr)->owner();
  };
  take(onClick, selectOnClick);
  take(onLeft, selectOnLeft);
  take(onRight, selectOnRight);
  take(onUp, selectOnUp);
  take(onDown, selectOnDown);
}

void UIButtonKeys::onEnabled() {
  // Comes first so that the base class finds the links already in place.
  Upgrade();
  UIKeyNavigation::onEnabled();
}

// --- UIImageButton

void UIImageButton::describe(ClassOf<UIImageButton>& c) {
  using B = UIImageButton;
  c.name(INTERACTION "UIImageButton").base<StreamDataBehaviour>();
  c.open("target", &B::target).open("pixelSnap", &B::pixelSnap).open("isEnabled", &B::isEnabled, &B::setIsEnabled);
  c.open("normalSprite", &B::normalSprite).open("hoverSprite", &B::hoverSprite);
  c.open("pressedSprite", &B::pressedSprite).open("disabledSprite", &B::disabledSprite);
  c.msg("OnHover", &B::OnHover).msg("OnPress", &B::OnPress);
  FOR_SCRIPTS(UpdateImage, SetSprite);
}

void UIImageButton::onEnabled() {
  if (!target) target = object().getInChildren<UISprite>();
  UpdateImage();
}

bool UIImageButton::isEnabled() const { return hasEnabledCollider(owner()); }

void UIImageButton::setIsEnabled(bool value) {
  Component* collider = colliderOf(object());
  // Without a collider there is nothing to switch. An unchanged value returns early, so it doesn't
  // replace a pressed picture.
  if (!collider || collider->enabled() == value) return;
  collider->setEnabled(value);
  UpdateImage();
}

void UIImageButton::UpdateImage() {
  // A button that is enabled under the pointer gets its hover picture at once, without waiting for
  // the next OnHover().
  if (isEnabled())
    OnHover(UICamera::IsHighlighted(owner()));
  else
    SetSprite(disabledSprite);
}

void UIImageButton::SetSprite(const std::string& name) {
  if (!target || !target->atlas() || !target->atlas()->GetSprite(name)) return;
  target->setSpriteName(name);
  // Comes after the name, as the size is taken from the new picture.
  if (pixelSnap) target->MakePixelPerfect();
}

void UIImageButton::OnHover(bool isOver) {
  if (isEnabled()) SetSprite(isOver ? hoverSprite : normalSprite);
}

void UIImageButton::OnPress(bool isPressed) {
  if (isPressed)
    SetSprite(pressedSprite);
  else
    UpdateImage();
}

}  // namespace client
