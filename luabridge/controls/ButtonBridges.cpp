// The scripts' buttons.
#include "components/picking/Collider2DQuick.h"
#include "luabridge/Bridges.h"
#include "luabridge/Widgets.h"
#include "luabridge/controls/Fields.h"
#include "ui/controls/ButtonEffects.h"
#include "ui/controls/MyUIButton.h"
#include "ui/sprites/UISprite.h"

namespace client {
namespace {

struct UIButtonBridge {};
void describe(LuaClass<UIButtonBridge>& c) {
  using B = UIButton;
  c.name("luaBridge.UIBridge.UIButtonBridge");
  Widgets<B> w(c);
  w.rw("dragHighlight", &B::dragHighlight).rw("pixelSnap", &B::pixelSnap);
  // normalSprite is set through the button's own setter; hoverSprite, pressedSprite and
  // disabledSprite are plain fields, so setting them runs no code of the button.
  w.rw("normalSprite", &B::normalSprite, &B::setNormalSprite).rw("hoverSprite", &B::hoverSprite);
  w.rw("pressedSprite", &B::pressedSprite).rw("disabledSprite", &B::disabledSprite);
  w.rw("GetIsEnabled", "SetIsEnabled", &B::isEnabled, &B::setIsEnabled).fn("SetState", &B::SetState);
  w.fn("OnDragOver", &B::OnDragOver).fn("OnDragOut", &B::OnDragOut).fn("OnClick", &B::OnClick);
}

// Gives the tween target's widget and the button's own box collider the same size: 120 and 40 make
// the widget 120 by 40 and the box {120, 40}. If either is absent, it is passed over.
void setSize(Ui<UIButtonColor> button, int32_t width, int32_t height) {
  // Without a target the collider keeps its size too, so it is never resized alone.
  if (!button->tweenTarget) return;
  if (auto* widget = button->tweenTarget->get<UIWidget>()) {
    widget->setWidth(width);
    widget->setHeight(height);
  }
  // The box is looked for on the button's object, not on the target, which may be another object.
  if (auto* box = button->object().get<BoxCollider2DQuick>()) box->size = {width, height};
}

struct UIButtonColorBridge {};
void describe(LuaClass<UIButtonColorBridge>& c) {
  using B = UIButtonColor;
  c.name("luaBridge.UIBridge.UIButtonColorBridge");
  Widgets<B> w(c);
  w.rw("GetIsEnabled", "SetIsEnabled", &B::isEnabled, &B::setIsEnabled);
  w.fn("ResetDefaultColor", &B::ResetDefaultColor).fn("CacheDefaultColor", &B::CacheDefaultColor);
  w.fn("SetState", &B::SetState).fn("UpdateColor", &B::UpdateColor);
  // A free function can't go through Widgets; its Ui<UIButtonColor> parameter makes the same
  // demand, with an error when there is no such part.
  c.fn("SetSize", &setSize);
}

struct UIButtonScaleBridge {};
void describe(LuaClass<UIButtonScaleBridge>& c) {
  using S = UIButtonScale;
  c.name("luaBridge.UIBridge.UIButtonScaleBridge");
  // The getter gives one value, the setter wants three loose numbers: SetHoverPos(findId,
  // componentId, 1.5, 1.5, 1) stores {1.5, 1.5, 1} in hover.
  vectorField<S, &S::hover>(c, "GetHoverPos", "SetHoverPos");
  vectorField<S, &S::pressed>(c, "GetPressedPos", "SetPressedPos");
  // The temporary may go at once: it holds just a reference to the binding of c, and rw registers
  // both functions before it returns.
  Widgets<S>(c).rw("GetDuration", "SetDuration", &S::duration);
}

struct MyUIButtonBridge {};
void describe(LuaClass<MyUIButtonBridge>& c) {
  using B = MyUIButton;
  c.name("luaBridge.UIBridge.MyUIButtonBridge");
  Widgets<B> w(c);
  w.fn("SetText", &B::SetText).fn("SetState", &B::SetState);
  // The name goes to the sprite that the button points to, so scripts need no component id for
  // that sprite.
  c.fn("SetExtraSprite", [](Ui<B> b, const std::string& spriteName) { b->extraSprite->setSpriteName(spriteName); });
  c.fn("UpdateDefaultTextColor", [](Ui<B> b, ColorArray color) { b->UpdateDefaultTextColor(color); });
  c.fn("SetTextColor", [](Ui<B> b, ColorArray color) {
    b->CacheDefaultColor();  // which would take the caption's colour later
    b->defaultTextColor = color;
  });

  // From here to the text effects these are plain fields: a setter assigns the value and calls
  // nothing on the button, so the call by itself redraws nothing.
  w.rw("GetHoverChange", "SetHoverChange", &B::hoverChange);
  w.rw("GetPressChange", "SetPressChange", &B::pressChange);
  w.rw("GetDisabledChange", "SetDisabledChange", &B::disabledChange);
  w.rw("GetHoverBgChange", "SetHoverBgChange", &B::hoverBgChange);
  w.rw("GetPressBgChange", "SetPressBgChange", &B::pressBgChange);
  w.rw("GetDisabledBgChange", "SetDisabledBgChange", &B::disabledBgChange);
  w.rw("GetTextHoverOffsetX", "SetTextHoverOffsetX", &B::textHoverOffsetX);
  // Script names say Press where the fields say pressed: SetTextPressOffsetX writes
  // textPressedOffsetX.
  w.rw("GetTextPressOffsetX", "SetTextPressOffsetX", &B::textPressedOffsetX);
  w.rw("GetTextDisabledOffsetX", "SetTextDisabledOffsetX", &B::textDisabledOffsetX);
  w.rw("GetTextHoverOffsetY", "SetTextHoverOffsetY", &B::textHoverOffsetY);
  w.rw("GetTextPressOffsetY", "SetTextPressOffsetY", &B::textPressedOffsetY);
  w.rw("GetTextDisabledOffsetY", "SetTextDisabledOffsetY", &B::textDisabledOffsetY);
  w.rw("GetTextEffectXHover", "SetTextEffectXHover", &B::textEffectXHover);
  w.rw("GetTextEffectXPress", "SetTextEffectXPress", &B::textEffectXPressed);
  w.rw("GetTextEffectXDisabled", "SetTextEffectXDisabled", &B::textEffectXDisabled);
  w.rw("GetTextEffectYHover", "SetTextEffectYHover", &B::textEffectYHover);
  w.rw("GetTextEffectYPress", "SetTextEffectYPress", &B::textEffectYPressed);
  w.rw("GetTextEffectYDisabled", "SetTextEffectYDisabled", &B::textEffectYDisabled);
  // colorField wants one colour array after the two numbers. It makes its own Ui<B> functions on
  // c, so B has to be passed to it; the class given to w doesn't count here.
  colorField<B, &B::textHover>(c, "GetTextHover", "SetTextHover");
  colorField<B, &B::textPressed>(c, "GetTextPress", "SetTextPress");
  colorField<B, &B::textDisabled>(c, "GetTextDisabled", "SetTextDisabled");
  colorField<B, &B::textEffectColorHover>(c, "GetTextEffectColorHover", "SetTextEffectColorHover");
  colorField<B, &B::textEffectColorPressed>(c, "GetTextEffectColorPress", "SetTextEffectColorPress");
  colorField<B, &B::textEffectColorDisabled>(c, "GetTextEffectColorDisabled", "SetTextEffectColorDisabled");
}

}  // namespace

void bindButtonBridges(LuaState& lua) {
  bindLua<UIButtonBridge>(lua);
  bindLua<UIButtonColorBridge>(lua);
  bindLua<UIButtonScaleBridge>(lua);
  bindLua<MyUIButtonBridge>(lua);
}

}  // namespace client
