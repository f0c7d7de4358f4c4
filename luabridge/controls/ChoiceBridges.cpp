// The scripts' toggles and popup lists.
#include "luabridge/Bridges.h"
#include "luabridge/Widgets.h"
#include "luabridge/controls/Fields.h"
#include "ui/controls/UIPopupList.h"
#include "ui/controls/UIToggle.h"

namespace client {
namespace {

struct UIToggleBridge {};
void describe(LuaClass<UIToggleBridge>& c) {
  using T = UIToggle;
  c.name("luaBridge.UIBridge.UIToggleBridge");
  Widgets<T> w(c);
  w.rw("GetGroup", "SetGroup", &T::group).rw("GetInvertSpriteState", "SetInvertSpriteState", &T::invertSpriteState);
  // A plain field: setting it stores the flag and leaves the current value alone, while SetValue
  // and SetIsChecked below go through the toggle's setters.
  w.rw("GetStartsActive", "SetStartsActive", &T::startsActive);
  w.rw("GetInstantTween", "SetInstantTween", &T::instantTween);
  w.rw("GetOptionCanBeNone", "SetOptionCanBeNone", &T::optionCanBeNone);
  w.rw("GetValue", "SetValue", &T::value, &T::setValue);
  w.rw("GetIsChecked", "SetIsChecked", &T::isChecked, &T::setIsChecked);
  w.fn("Set", &T::Set).fn("GetIsColliderEnabled", &T::isColliderEnabled);
  // RemoveEventHandler takes no callback id here, unlike that of the popup list. To change a
  // hooked id, remove it first: after adding 7, adding 9 still reports to 7.
  w.events("AddEventHandler", "RemoveEventHandler", &T::onChange);
}

struct UIPopupListBridge {};
void describe(LuaClass<UIPopupListBridge>& c) {
  using P = UIPopupList;
  c.name("luaBridge.UIBridge.UIPopupListBridge");
  Widgets<P> w(c);

  // SetItems replaces the whole list by assignment; AddItem, RemoveItem and Clear leave the change
  // to the popup list's own methods.
  w.rw("GetItems", "SetItems", &P::items).rw("GetIsLocalized", "SetIsLocalized", &P::isLocalized);
  w.fn("Clear", &P::Clear).fn("AddItem", &P::AddItem).fn("RemoveItem", &P::RemoveItem);
  // Value and selection are two names for one thing: both pairs call the same getter and setter.
  w.rw("GetValue", "SetValue", &P::value, &P::setValue).rw("GetSelection", "SetSelection", &P::value, &P::setValue);
  w.rw("GetKeepValue", "SetKeepValue", &P::keepValue);
  w.events("AddEventHandler", "RemoveEventHandler", &P::onChange, Unhook::WithIgnoredId);

  w.rw("GetFontSize", "SetFontSize", &P::fontSize).rw("GetAlignment", "SetAlignment", &P::alignment);
  // The setter is spelled with a capital G in BackGround, the getter is not; scripts must call
  // them just so.
  w.rw("GetBackgroundSprite", "SetBackGroundSprite", &P::backgroundSprite);
  w.rw("GetHighlightSprite", "SetHighlightSprite", &P::highlightSprite);
  w.rw("GetPosition", "SetPosition", &P::position).rw("GetOverlap", "SetOverlap", &P::overlap);
  w.rw("GetIsAnimated", "SetIsAnimated", &P::isAnimated).rw("GetSeparatePanel", "SetSeparatePanel", &P::separatePanel);
  c.fn("GetPadding", [](Ui<P> list) { return list->padding; });
  c.fn("SetPadding", [](Ui<P> list, float x, float y) { list->padding = {x, y}; });
  colorField<P, &P::textColor>(c, "GetTextColor", "SetTextColor");
  colorField<P, &P::backgroundColor>(c, "GetBackgroundColor", "SetBackgroundColor");
  colorField<P, &P::highlightColor>(c, "GetHighlightColor", "SetHighlightColor");
  vectorField<P, &P::startingPosition>(c, "GetStartingPosition", "SetStartingPosition");

  w.rw("GetOpenOn", "SetOpenOn", &P::openOn).fn("isColliderEnabled", &P::isColliderEnabled);
  w.fn("Start", &P::onStarted).fn("Show", &P::Show).fn("CloseSelf", &P::CloseSelf);
  w.fn("OnClick", &P::OnClick).fn("OnDoubleClick", &P::OnDoubleClick).fn("OnNavigate", &P::OnNavigate);
  // These two mean whichever list is open.
  c.fn("Close", [](int32_t, int32_t) { P::Close(); });
  // The answer isn't about the named part: while list 12 is open, asking for 15 gives true as
  // well. But the interface must live, which Close doesn't ask.
  c.fn("GetIsOpen", [](int32_t fatherId, int32_t componentId) {
    requireInterface(fatherId);
    // The result is dropped, so a missing part doesn't change the answer; the lookup still logs
    // what it logs.
    uiDirectory().component(fatherId, componentId);
    return P::isOpen();
  });
}

}  // namespace

void bindChoiceBridges(LuaState& lua) {
  bindLua<UIToggleBridge>(lua);
  bindLua<UIPopupListBridge>(lua);
}

}  // namespace client
