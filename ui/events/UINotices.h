// UINotices: turns what a pointer does into messages to all components of the object concerned. A component takes part
// by describing a method of the name, which may leave the argument out: c.msg("OnClick", &Chest::OnClick).
//
//   a tap    OnPress(true), OnSelect(true) ... OnPress(false), OnClick, and for a second one OnDoubleClick
//   a drag   OnPress(true) ... OnDragStart, OnDrag(Vec2 delta) ... OnDragEnd, OnPress(false); on its way what lies under
//            it gets OnDragOver and OnDragOut, and at the end OnDrop, each with the dragged object
//   others   OnHover(bool), OnTooltip(bool), OnLongPress, OnScroll(float), OnNavigate(Key), OnPan(Vec2)
#pragma once

#include <string_view>

#include "platform/base/value.h"
#include "ui/events/UIHandlers.h"
#include "ui/events/UIPointers.h"

namespace client {

using OnDragingNotification = Delegate<void(Vec2 delta, Vec2 position, int32_t userId)>;

struct UINotices {
  // Nothing for an object that is none or inactive, nor from the twelfth notice within another. What a receiver throws
  // is logged.
  static void Notify(SceneObject* go, std::string_view funcName, const Value& obj = {});
  // Gets a copy of every notice.
  static inline Ref<SceneObject> genericEventHandler;

  // Hooks that hear of the event on any object, just before it does.
  static inline UI::VoidDelegate onClick, onDoubleClick, onDragStart, onDragEnd;
  static inline UI::BoolDelegate onPress, onSelect, onTooltip;
  static inline UI::ObjectDelegate onDragOver, onDragOut, onDrop;
  static inline UI::FloatDelegate onScroll;
  static inline UI::KeyCodeDelegate onNavigate;
  static inline UI::VectorDelegate onPan;
  static inline OnDragingNotification onDrag;
  static inline Delegate<void(Vec2 delta)> onMouseMove;

 protected:
  // How far a pointer may move, in squared pixels, and how long a click may take and two may lie apart, in seconds.
  struct Limits {
    float click, drag;
    float clickTime, doubleClickTime, tooltipDelay;
  };
  // The pointer has gone down in this frame, or else may have moved.
  static void ProcessPress(UICameraMouseOrTouch& t, bool pressed, const Limits& limits);
  static void ProcessRelease(UICameraMouseOrTouch& t, bool isMouse, const Limits& limits);
  // What it drags may have gone: what lies under it hears that nothing comes.
  static void ProcessGone(UICameraMouseOrTouch& t);

  // Calls a hook, if it is set, with the user id that `key` has among `ids`.
  template <class Hook, class... A>
  static void tell(Hook hook, const CallbackIds& ids, const Ref<SceneObject>& key, const A&... arguments) {
    if (hook) hook(arguments..., raiseUserId(ids, key.get()));
  }

 private:
  static void press(UICameraMouseOrTouch& t, const Limits& limits);
  static void move(UICameraMouseOrTouch& t, const Limits& limits);
  static void startDrag(UICameraMouseOrTouch& t, const Ref<SceneObject>& over);
  static void dragOver(UICameraMouseOrTouch& t, const Ref<SceneObject>& over);
  static void dragOut(UICameraMouseOrTouch& t, const CallbackIds& ids);
  static void click(UICameraMouseOrTouch& t, const Limits& limits);

  friend struct UIFocus;
};

}  // namespace client
