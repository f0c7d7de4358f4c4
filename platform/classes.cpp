#include "platform/classes.h"

#include "platform/gfx/classes.h"
#include "platform/object/classes.h"
#include "platform/startui/widgets.h"

namespace platform {

void registerPlatformClasses() {
  registerObjectClasses();
  registerGraphicsClasses();
  startui::registerStartUiClasses();
}

}  // namespace platform
