#include "platform/assets/resources.h"

#include "platform/app/settings.h"

namespace platform {

Bundle& builtIn() {
  static Ref<Bundle> bundle;
  if (!bundle) bundle = Bundle::openFolder(setting("folders.resources", "assets/resources"), "resources");
  return *bundle;
}

}  // namespace platform
