/*
 * Adds clicks and pictures to the colour states of the base class. OnInit notes the target's
 * sprite and its normal picture; SetState then lets the base colour the target and picks the
 * picture for the state. Being enabled depends on the object's collider, so SetIsEnabled switches
 * that and has the buttons on the object show it. OnClick reports the press and runs the
 * callbacks.
 */
#include "ui/controls/UIButton.h"

#include "core/Classes.h"
#include "platform/gfx/texture/sprite.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"
#include "ui/controls/Colliders.h"
#include "ui/events/UICamera.h"
#include "ui/events/UIGlobaleEventManager.h"
#include "ui/sprites/UI2DSprite.h"
#include "ui/sprites/UISprite.h"

namespace client {

using enum eState;

namespace {

template <class Picture>
const Picture& pictureFor(eState state, const Picture& normal, const Picture& hover, const Picture& pressed,
                          const Picture& disabled) {
  // Without a hover picture the normal one must come back, or a button released under the mouse
  // would keep its pressed picture.
  if (state == eHover && hover != Picture()) return hover;
  return state == ePressed ? pressed : state == eDisabled ? disabled : normal;
}

}  // namespace

void UIButton::describe(ClassOf<UIButton>& c) {
  using B = UIButton;
  c.name("Varnel.CommonSystem.UICommon.Interaction.UIButton").base<UIButtonColor>();
  c.open("dragHighlight", &B::dragHighlight).open("pixelSnap", &B::pixelSnap).open("onClick", &B::onClick);
  c.open("hoverSprite", &B::hoverSprite).open("pressedSprite", &B::pressedSprite);
  c.open("disabledSprite", &B::disabledSprite).open("hoverSprite2D", &B::hoverSprite2D);
  c.open("pressedSprite2D", &B::pressedSprite2D).open("disabledSprite2D", &B::disabledSprite2D);
  c.msg("OnClick", &B::OnClick);
  c.open("normalSprite", &UIButton::normalSprite, &UIButton::setNormalSprite);
  c.open("normalSprite2D", &UIButton::normalSprite2D, &UIButton::setNormalSprite2D);
  FOR_SCRIPTS(current, SetSpriteStr, SetSprite);
  copiesKnow(c, &B::mSprite, &B::mSprite2D, &B::mNormalSprite, &B::mNormalSprite2D);
}

void UIButton::OnInit() {
  // The base comes first because it finds mWidget, which the casts below read.
  UIButtonColor::OnInit();
  mSprite = as<UISprite>(mWidget.get());
  mSprite2D = as<UI2DSprite>(mWidget.get());
  if (mSprite) mNormalSprite = mSprite->spriteName();
  if (mSprite2D) mNormalSprite2D = mSprite2D->sprite2D();
}

void UIButton::onEnabled() {
  if (!mInitDone) return;  // until its start: the target may not have been created yet
  // The component can come on while the collider is off. OnHover would do nothing then, so the
  // disabled state is set directly.
  if (isEnabled())
    OnHover(UICamera::IsHighlighted(owner()));
  else
    SetState(eDisabled, true);
}

// --- Pictures

std::string UIButton::normalSprite() {
  // Before the start this runs OnInit, which reads the name from the target.
  CacheDefaultColor();
  return mNormalSprite;
}

void UIButton::setNormalSprite(const std::string& name) {
  CacheDefaultColor();
  // Asked before mNormalSprite changes. A hovered button without a hover picture shows the normal
  // one and so changes at once; one that shows a pressed picture keeps it until a later state
  // calls for the normal one.
  const bool shows = mSprite && !mNormalSprite.empty() && mNormalSprite == mSprite->spriteName();
  mNormalSprite = name;
  if (shows || mState == eNormal) SetSpriteStr(name);
}

void UIButton::noteNormalSprite() {
  // Before OnInit there is nothing to do, as that reads the name itself.
  if (mInitDone && mSprite) mNormalSprite = mSprite->spriteName();
}

Sprite* UIButton::normalSprite2D() {
  CacheDefaultColor();
  return mNormalSprite2D.get();
}

void UIButton::setNormalSprite2D(Sprite* sprite) {
  CacheDefaultColor();
  const bool shows = mSprite2D && mNormalSprite2D && mNormalSprite2D == mSprite2D->sprite2D();
  mNormalSprite2D = sprite;
  if (shows || mState == eNormal) SetSprite(sprite);
}

void UIButton::SetSpriteStr(const std::string& sp) {
  // An empty name or the picture already shown changes nothing, not even the size.
  if (!mSprite || sp.empty() || sp == mSprite->spriteName()) return;
  mSprite->setSpriteName(sp);
  if (pixelSnap) mSprite->MakePixelPerfect();
}

void UIButton::SetSprite(Sprite* sp) {
  if (!mSprite2D || !sp || sp == mSprite2D->sprite2D()) return;
  mSprite2D->setSprite2D(sp);
  if (pixelSnap) mSprite2D->MakePixelPerfect();
}

// --- States

void UIButton::SetState(eState state, bool immediate) {
  // The base comes first: it may run OnInit, which notes what the next lines use. It stops at an
  // unchanged state but the pictures do not, so one shown by SetSpriteStr gives way if the state
  // has its own.
  UIButtonColor::SetState(state, immediate);
  SetSpriteStr(pictureFor(state, mNormalSprite, hoverSprite, pressedSprite, disabledSprite));
  SetSprite(pictureFor(state, mNormalSprite2D, hoverSprite2D, pressedSprite2D, disabledSprite2D).get());
}

bool UIButton::GetIsEnabled() const {
  const auto isOn = [](const Component* c) { return c && c->enabled(); };
  // Either kind of collider is enough; with neither, the button counts as disabled.
  return enabled() && (isOn(quickColliderOf(object())) || isOn(engineColliderOf(object())));
}

void UIButton::SetIsEnabled(bool value) {
  // An unchanged value leaves the state alone: enabling a hovered button again keeps it hovered.
  if (value == isEnabled()) return;
  Component* collider = colliderOf(object());
  if (!collider) return setEnabled(value);
  collider->setEnabled(value);
  // The buttons on one object share its collider, so each has to show the change.
  for (UIButton* button : object().getAll<UIButton>()) button->SetState(value ? eNormal : eDisabled, false);
}

// --- Input

bool UIButton::followsDrag() const {
  return dragHighlight || (UICamera::currentTouch && UICamera::currentTouch->pressed == owner());
}

void UIButton::OnDragOver() {
  if (followsDrag()) UIButtonColor::OnDragOver();
}

void UIButton::OnDragOut() {
  if (followsDrag()) UIButtonColor::OnDragOut();
}

void UIButton::OnClick() {
  const bool otherMouseButton = UICamera::currentTouchID == -2 || UICamera::currentTouchID == -3;
  // A callback that clicks another button ends here, because `current` is still set.
  if (current || !isEnabled() || otherMouseButton) return;
  // Runs before `current` is set, so a receiver finds it null and has to use the argument.
  UIGlobaleEventManager::CallOnButtonItemPress(*this);
  const AsCurrent<UIButton> sender(current, this);
  EventDelegate::Execute(onClick);
}

}  // namespace client
