/*
 * Gathers the registration of the interface's classes into a single call, which runs ten others in
 * a fixed order.
 */
#include "ui/Classes.h"

namespace client {

// A line a folder.
void registerUIClasses() {
  registerUIBaseClasses();
  registerPanelClasses();
  registerSpriteClasses();
  registerEventClasses();
  registerTweenClasses();
  registerTextClasses();
  registerLanguageClasses();
  registerControlClasses();
  registerListClasses();
  registerViewClasses();
}

}  // namespace client
