/*
 * Turns the input messages sent to an object into calls of the handlers registered on its
 * listener. A message such as OnPress arrives, the collider is checked, and the matching Call...
 * function runs the handler list with the object, the event's value if it has one, and the user
 * id. The start, moves and end of a drag skip the check. A click takes the longest path: handlers
 * before it, handlers of it, the scripts' callback, then handlers after it.
 */
#include "ui/events/UIEventListener.h"

#include "components/picking/Collider2DQuick.h"
#include "core/Classes.h"
#include "engine/lua/CallBackManager.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "ui/events/ButtonClickReport.h"

namespace client {

void UIEventListener::describe(ClassOf<UIEventListener>& c) {
  using L = UIEventListener;
  c.name("Varnel.CommonSystem.UICommon.Internal.UIEventListener").base<StreamDataBehaviour>();
  c.open("parameter", &L::parameter);
  // Messages are sent by name, as in Notify(object, "OnHover", true), so a string here must stay
  // equal to what the senders use, whatever the method is called.
  c.msg("OnSubmit", &L::OnSubmit).msg("OnClick", &L::OnClick).msg("OnDoubleClick", &L::OnDoubleClick);
  c.msg("OnHover", &L::OnHover).msg("OnPress", &L::OnPress).msg("OnSelect", &L::OnSelect);
  c.msg("OnDragStart", &L::OnDragStart).msg("OnDrag", &L::OnDrag).msg("OnDragEnd", &L::OnDragEnd);
  c.msg("OnDragOver", &L::OnDragOver).msg("OnDragOut", &L::OnDragOut).msg("OnDrop", &L::OnDrop);
  c.msg("OnScroll", &L::OnScroll).msg("OnKey", &L::OnKey).msg("OnTooltip", &L::OnTooltip);
  FOR_SCRIPTS(Get, SetLuaClick, CallonClick, Clear, isColliderEnabled, CallonSubmit, CallonDoubleClick, CallOnPress,
              CallonHover, CallonSelect, CallonTooltip, CallonScroll, CallonKey, CallonDragStart, CallOnDrag,
              CallonDragOver, CallonDragOut, CallonDragEnd, CallonDrop);
}

UIEventListener& UIEventListener::Get(SceneObject& object) { return object.findOrAdd<UIEventListener>(); }

bool UIEventListener::isColliderEnabled() const { return hasEnabledCollider(owner()); }

void UIEventListener::SetLuaClick(int32_t fatherId, int32_t componentId, int32_t callbackId) {
  // The record is made at the first positive id and then overwritten in place. A later 0 doesn't
  // free it but leaves a callbackId that CallonClick skips; with no record yet, a 0 does nothing.
  if (callbackId > 0 && !_luaClickVo) _luaClickVo = std::make_shared<VoidDelegateVo>();
  if (_luaClickVo) *_luaClickVo = {.callbackId = callbackId, .value0 = componentId, .value1 = fatherId};
}

void UIEventListener::CallonClick(SceneObject* go) {
  if (!m_lists.onClick.empty()) m_lists.onClick(go, raiseUserId(s_DicClickID, go));
  if (!_luaClickVo || _luaClickVo->callbackId <= 0) return;
  ButtonClickReport::NoteClickPosition();
  // A copy: until the scripts are told, the record may become that of another thing in the same slot.
  CallBackManager::CallVoidDelegate(_luaClickVo->callbackId, VoidDelegateVo(*_luaClickVo));
}

void UIEventListener::OnClick() {
  // A button that an earlier receiver has just disabled still gets this click, because clicked
  // names its object. With the collider off and clicked null or another object, the message is
  // dropped.
  if (!isColliderEnabled() && clicked != owner()) return;
  SceneObject* const self = owner();  // a handler may destroy this listener
  CallonBeforeClick(self);
  CallonClick(self);
  CallonAfterClick(self);
}

// clang-format off
void UIEventListener::OnSubmit()              { if (isColliderEnabled()) CallonSubmit(owner()); }
void UIEventListener::OnDoubleClick()         { if (isColliderEnabled()) CallonDoubleClick(owner()); }
void UIEventListener::OnHover(bool isOver)    { if (isColliderEnabled()) CallonHover(owner(), isOver); }
void UIEventListener::OnPress(bool isPressed) { if (isColliderEnabled()) CallOnPress(owner(), isPressed); }
void UIEventListener::OnSelect(bool selected) { if (isColliderEnabled()) CallonSelect(owner(), selected); }
void UIEventListener::OnScroll(float delta)   { if (isColliderEnabled()) CallonScroll(owner(), delta); }
void UIEventListener::OnDragOver()            { if (isColliderEnabled()) CallonDragOver(owner()); }
void UIEventListener::OnDragOut()             { if (isColliderEnabled()) CallonDragOut(owner()); }
void UIEventListener::OnDrop(SceneObject* go) { if (isColliderEnabled()) CallonDrop(owner(), go); }
void UIEventListener::OnKey(Key key)          { if (isColliderEnabled()) CallonKey(owner(), key); }
void UIEventListener::OnTooltip(bool show)    { if (isColliderEnabled()) CallonTooltip(owner(), show); }
// These three don't ask the collider: if it went off in mid-drag, a handler waiting for the end
// would otherwise never hear of it.
void UIEventListener::OnDragStart()           { CallonDragStart(owner()); }
void UIEventListener::OnDrag(Vec2 delta)      { CallOnDrag(owner(), delta); }
void UIEventListener::OnDragEnd()             { CallonDragEnd(owner()); }
// clang-format on

}  // namespace client
