#include "platform/app/paths.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <mutex>
#include <set>

#include "platform/app/program.h"
#include "platform/app/settings.h"
#include "platform/app/system_info.h"
#include "platform/io/file.h"

namespace platform {

namespace {

std::string withoutEndSlash(std::string path) {
  while (path.size() > 1 && path.back() == '/') path.pop_back();
  return path;
}

std::string home() {
  if (const char* folder = std::getenv("HOME"); folder && *folder) return folder;
  const passwd* user = getpwuid(getuid());
  return user && user->pw_dir ? user->pw_dir : "/tmp";
}

std::string made(const std::string& folder) {
  static std::mutex mutex;
  static std::set<std::string> known;
  const std::lock_guard lock(mutex);
  if (!known.count(folder)) {
    makeFolders(folder);
    known.insert(folder);
  }
  return folder;
}

std::string chosen(const char* name, const std::string& otherwise) {
  return withoutEndSlash(setting(std::string("folders.") + name, otherwise));
}

}  // namespace

std::string userFolder(const char* variable, const char* belowHome) {
  const char* folder = std::getenv(variable);
  return folder && *folder == '/' ? folder : joinPath(home(), belowHome);
}

std::string dataFolder() { return chosen("data", joinPath(parentFolder(installedProgram()), "data")); }

std::string ownFolder(const std::string& name) {
  const std::string folder = joinPath("assets", name);
  return folderExists(folder) ? folder : joinPath(parentFolder(installedProgram()), folder);
}

std::string assetsFolder() { return chosen("assets", joinPath(dataFolder(), "assets")); }

std::string persistentFolder() {
  const std::string app = appIdentifier();
  return made(chosen("persistent",
                     userFolder("XDG_DATA_HOME", ".local/share") + "/" + app + "/Android/data/" + app + "/files"));
}

std::string temporaryFolder() {
  return made(chosen("temporary", userFolder("XDG_CACHE_HOME", ".cache") + "/" + appIdentifier()));
}

}  // namespace platform
