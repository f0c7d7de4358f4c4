/*
 * Hands the input and event components to the class registry in one call; only the type is passed,
 * so names and fields have to come from the classes themselves, as in Joystick::describe.
 */
#include "ui/Classes.h"

#include "platform/registry/registry.h"
#include "ui/events/Joystick.h"
#include "ui/events/UICamera.h"
#include "ui/events/UIEventListener.h"
#include "ui/events/UIForwarders.h"
#include "ui/events/UIKeyBinding.h"
#include "ui/events/UIKeyNavigation.h"
#include "ui/events/UITooltip.h"

namespace client {

void registerEventClasses() {
  registerClass<UICamera>();
  registerClass<UIEventListener>();
  registerClass<UIEventTrigger>();
  registerClass<UIForwardEvents>();
  registerClass<UIButtonMessage>();
  registerClass<UIKeyBinding>();
  registerClass<UIKeyNavigation>();
  registerClass<UITooltip>();
  registerClass<Joystick>();
}

}  // namespace client
