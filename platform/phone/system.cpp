/*
 * Answers phone services from the desktop's own state: permissions from a set that starts empty,
 * the rest from the graphics device and the disk. It also installs a terminate handler that logs
 * the failure with the last player id set.
 */
#include "platform/phone/system.h"

#include <cstdlib>
#include <exception>
#include <set>

#include "platform/app/paths.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/gfx/device/capabilities.h"
#include "platform/io/file.h"

namespace platform {

namespace {

std::set<std::string> granted;
std::string crashUser;

// A terminate handler must not return, hence the abort() at the end.
[[noreturn]] void onCrash() {
  const std::string where = "crash" + (crashUser.empty() ? "" : " of player " + crashUser);
  try {
    // Rethrowing is how the type is found out. Without a current exception, as after a direct
    // std::terminate(), only the stack is logged.
    if (const std::exception_ptr e = std::current_exception()) std::rethrow_exception(e);
    logError(where + "\n" + stackTrace());
  } catch (const std::exception& e) {
    logException(where, e);
  } catch (...) {
    logError(where + ": an unknown exception\n" + stackTrace());
  }
  std::abort();
}

}  // namespace

bool hasPermission(const std::string& name) { return granted.count(name) > 0; }
void requestPermission(const std::string& name) { granted.insert(name); }

std::string requiredGlVersion() { return toLower(hex(uint64_t(graphicsInfo().requiredVersion))); }

int64_t freeStorage() { return freeDiskSpace(persistentFolder()); }

void reportCrashes() { std::set_terminate(&onCrash); }
void setCrashUser(const std::string& id) { crashUser = id; }

}  // namespace platform
