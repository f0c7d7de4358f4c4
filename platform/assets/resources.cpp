/*
 * Opens the folder of built-in resources as a bundle at the first call and keeps it.
 */
#include "platform/assets/resources.h"

#include "platform/app/paths.h"
#include "platform/app/settings.h"
#include "platform/io/file.h"

namespace platform {

Bundle& builtIn() {
  static Ref<Bundle> bundle;
  // After a throw this is still empty, so the next call tries again.
  if (!bundle) {
    const std::string folder = setting("folders.resources", ownFolder("resources"));
    if (!folderExists(folder)) throw IoError("there is no folder " + folder + " with the client's own resources");
    bundle = Bundle::openFolder(folder, "resources");
  }
  return *bundle;
}

}  // namespace platform
