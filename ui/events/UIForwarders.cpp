/*
 * Components that turn the input messages of their object into something else: callback lists that
 * run, messages passed to a target, or one message of a chosen name. In each, describe ties fields
 * and messages to their names, and the message methods lead into a private function that decides
 * whether anything happens. The first two also hold a flag while they work, so that an event set
 * off by their own doing can't start them again.
 */
#include "ui/events/UIForwarders.h"

#include "components/picking/Collider2DQuick.h"
#include "core/Classes.h"
#include "platform/object/message.h"
#include "platform/registry/registry.h"
#include "ui/events/UICamera.h"

#define INTERACTION "Varnel.CommonSystem.UICommon.Interaction."
// These use the member's own name as the string and need an alias Self in the function around
// them. Renaming a field therefore changes its key in the view data, and renaming a method cuts it
// off from its message.
#define OPEN(field) open(#field, &Self::field)
#define SAVE(field) save(#field, &Self::field)
#define MSG(method) msg(#method, &Self::method)

namespace client {

// --- UIEventTrigger

void UIEventTrigger::describe(ClassOf<UIEventTrigger>& c) {
  using Self = UIEventTrigger;
  c.name(INTERACTION "UIEventTrigger").base<StreamDataBehaviour>();
  c.OPEN(onHoverOver).OPEN(onHoverOut).OPEN(onPress).OPEN(onRelease).OPEN(onSelect).OPEN(onDeselect).OPEN(onClick);
  c.OPEN(onDoubleClick).OPEN(onDragStart).OPEN(onDragEnd).OPEN(onDragOver).OPEN(onDragOut).OPEN(onDrag);
  c.MSG(OnHover).MSG(OnPress).MSG(OnSelect).MSG(OnClick).MSG(OnDoubleClick);
  c.MSG(OnDragStart).MSG(OnDragEnd).MSG(OnDragOver).MSG(OnDragOut).MSG(OnDrag);
  FOR_SCRIPTS(current);
}

void UIEventTrigger::run(EventDelegateList& list) {
  // An event that a callback sets off on this or another trigger is dropped, not put off until the
  // list is done.
  if (current) return;
  const AsCurrent<UIEventTrigger> sender(current, this);
  EventDelegate::Execute(list);
}

void UIEventTrigger::runIfEnabled(EventDelegateList& list) {
  if (hasEnabledCollider(owner())) run(list);
}

// --- UIForwardEvents

void UIForwardEvents::describe(ClassOf<UIForwardEvents>& c) {
  using Self = UIForwardEvents;
  c.name(INTERACTION "UIForwardEvents").base<StreamDataBehaviour>();
  c.OPEN(target).OPEN(onHover).OPEN(onPress).OPEN(onClick).OPEN(onDoubleClick).OPEN(onSelect).OPEN(onDrag);
  c.OPEN(onDrop).OPEN(onSubmit).OPEN(onScroll);
  c.MSG(OnHover).MSG(OnPress).MSG(OnClick).MSG(OnDoubleClick).MSG(OnSelect).MSG(OnDrag).MSG(OnDrop).MSG(OnSubmit);
  c.MSG(OnScroll);
}

void UIForwardEvents::forward(bool wanted, std::string_view message, const Value& value) {
  // With A aimed at B and B at A, a click on A goes to B, comes back to A and stops here.
  if (!wanted || !target || m_forwarding) return;
  m_forwarding = true;
  try {
    send(*target, message, value);
  } catch (const std::exception&) {
    // Left set after a throw, the flag would silence this component for good.
    m_forwarding = false;
    throw;
  }
  m_forwarding = false;
}

// --- UIButtonMessage

using enum eUIButtonMessageTrigger;

void UIButtonMessage::describe(ClassOf<UIButtonMessage>& c) {
  using Self = UIButtonMessage;
  c.name(INTERACTION "UIButtonMessage").base<StreamDataBehaviour>();
  c.OPEN(target).OPEN(functionName).OPEN(trigger).OPEN(includeChildren);
  c.MSG(OnHover).MSG(OnPress).MSG(OnSelect).MSG(OnClick).MSG(OnDoubleClick);
  FOR_SCRIPTS(Send);
}

void UIButtonMessage::Send() {
  if (functionName.empty()) return;
  // The fallback is stored, so from the first sending on the target is no longer empty.
  if (!target) target = owner();
  if (includeChildren)
    broadcast(*target, functionName, owner());
  else
    send(*target, functionName, owner());
}

void UIButtonMessage::sendOn(eUIButtonMessageTrigger event) {
  // Send itself checks neither condition, so a script that calls it directly sends even while the
  // component is disabled.
  if (enabled() && trigger == event) Send();
}

void UIButtonMessage::OnHover(bool isOver) { sendOn(isOver ? eOnMouseOver : eOnMouseOut); }
void UIButtonMessage::OnPress(bool isPressed) { sendOn(isPressed ? eOnPress : eOnRelease); }

void UIButtonMessage::OnSelect(bool isSelected) {
  // With a controller, being selected counts as the mouse coming over and being deselected as its
  // leaving. With other schemes only the deselecting counts, so a mere click on the object sends
  // nothing for eOnMouseOver.
  if (!isSelected || UICamera::currentScheme() == eControlScheme::eController) OnHover(isSelected);
}

void UIButtonMessage::onEnabled() {
  // The pointer may have come or gone while the component was off, so the present state is sent as
  // if it had just changed: with eOnMouseOut and no hover, enabling it sends the message. Nothing
  // is sent before onStarted has run.
  if (mStarted) OnHover(UICamera::IsHighlighted(owner()));
}

}  // namespace client
