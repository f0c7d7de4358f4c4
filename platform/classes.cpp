/*
 * Calls the registration of each folder in turn, objects first and widgets last, so that one call
 * covers them all.
 */
#include "platform/classes.h"

#include "platform/assets/classes.h"
#include "platform/gfx/classes.h"
#include "platform/media/classes.h"
#include "platform/object/classes.h"
#include "platform/startui/widgets.h"

namespace platform {

void registerPlatformClasses() {
  registerObjectClasses();
  registerGraphicsClasses();
  registerAssetClasses();
  registerMediaClasses();
  startui::registerStartUiClasses();
}

}  // namespace platform
