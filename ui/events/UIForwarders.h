// Components that wire a view's events without code: they run callback lists, pass events on, or send a message.
//
//   "UIEventTrigger": {"onPress": [{"mTarget": "#glow", "mMethodName": "PlayForward"}]}
//   "UIForwardEvents": {"target": "#row", "onClick": true}
#pragma once

#include <string>

#include "platform/base/value.h"
#include "ui/base/EventDelegate.h"
#include "ui/base/UIEnum.h"

namespace client {

// A list for each event. Those of a drag that has begun run also while the collider is off.
class UIEventTrigger : public StreamDataBehaviour {
 public:
  EventDelegateList onHoverOver, onHoverOut, onPress, onRelease, onSelect, onDeselect, onClick, onDoubleClick,
      onDragStart, onDragEnd, onDragOver, onDragOut, onDrag;
  static inline UIEventTrigger* current = nullptr;  // whose list runs; no other's does meanwhile

  void OnHover(bool isOver) { runIfEnabled(isOver ? onHoverOver : onHoverOut); }
  void OnPress(bool pressed) { runIfEnabled(pressed ? onPress : onRelease); }
  void OnSelect(bool selected) { runIfEnabled(selected ? onSelect : onDeselect); }
  void OnClick() { runIfEnabled(onClick); }
  void OnDoubleClick() { runIfEnabled(onDoubleClick); }
  void OnDragOver() { runIfEnabled(onDragOver); }
  void OnDragOut() { runIfEnabled(onDragOut); }
  void OnDragStart() { run(onDragStart); }
  void OnDrag() { run(onDrag); }
  void OnDragEnd() { run(onDragEnd); }

  static void describe(ClassOf<UIEventTrigger>& c);

 private:
  void run(EventDelegateList& list);
  void runIfEnabled(EventDelegateList& list);
};

// Sends the chosen events of its object on to another.
class UIForwardEvents : public StreamDataBehaviour {
 public:
  Ref<SceneObject> target;
  bool onHover = false, onPress = false, onClick = false, onDoubleClick = false, onSelect = false, onDrag = false,
       onDrop = false, onSubmit = false, onScroll = false;

  void OnHover(bool isOver) { forward(onHover, "OnHover", isOver); }
  void OnPress(bool pressed) { forward(onPress, "OnPress", pressed); }
  void OnClick() { forward(onClick, "OnClick"); }
  void OnDoubleClick() { forward(onDoubleClick, "OnDoubleClick"); }
  void OnSelect(bool selected) { forward(onSelect, "OnSelect", selected); }
  void OnDrag(Vec2 delta) { forward(onDrag, "OnDrag", delta); }
  void OnDrop(SceneObject* go) { forward(onDrop, "OnDrop", go); }
  void OnSubmit() { forward(onSubmit, "OnSubmit"); }
  void OnScroll(float delta) { forward(onScroll, "OnScroll", delta); }

  static void describe(ClassOf<UIForwardEvents>& c);

 private:
  void forward(bool wanted, std::string_view message, const Value& value = {});
  bool m_forwarding = false;  // an event that comes round in a circle ends here
};

// On one event, sends a message with its own object to another.
class UIButtonMessage : public StreamDataBehaviour {
 public:
  Ref<SceneObject> target;  // none: its own object
  std::string functionName;
  eUIButtonMessageTrigger trigger = eUIButtonMessageTrigger::eOnClick;
  bool includeChildren = false;  // to the active objects below the target too

  void Send();

  void OnHover(bool isOver);
  void OnPress(bool isPressed);
  void OnSelect(bool isSelected);
  void OnClick() { sendOn(eUIButtonMessageTrigger::eOnClick); }
  void OnDoubleClick() { sendOn(eUIButtonMessageTrigger::eOnDoubleClick); }

  void onStarted() override { mStarted = true; }
  void onEnabled() override;
  static void describe(ClassOf<UIButtonMessage>& c);

 private:
  void sendOn(eUIButtonMessageTrigger event);
  bool mStarted = false;
};

}  // namespace client
