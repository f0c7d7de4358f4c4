#include "platform/assets/resources.h"

#include "platform/app/settings.h"
#include "platform/io/file.h"

namespace platform {

Bundle& builtIn() {
  static Ref<Bundle> bundle;
  if (!bundle) {
    const std::string folder = setting("folders.resources", "assets/resources");
    if (!folderExists(folder))
      throw IoError("there is no folder " + joinPath(workingFolder(), folder) + " with the client's own resources");
    bundle = Bundle::openFolder(folder, "resources");
  }
  return *bundle;
}

}  // namespace platform
