/*
 * Registers the container component under its full dotted name, with StreamDataBehaviour as its
 * base.
 */
#include "ui/lists/UIWidgetContainer.h"

#include "platform/registry/registry.h"

namespace client {

void UIWidgetContainer::describe(ClassOf<UIWidgetContainer>& c) {
  c.name("Varnel.CommonSystem.UICommon.Interaction.UIWidgetContainer").base<StreamDataBehaviour>();
}

}  // namespace client
