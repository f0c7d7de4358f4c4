// CodeLoader: what makes downloaded code run from the next start of the program on. It belongs to the platform; where
// there is none, as on a desktop, the program's code is not updated.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/app/system_info.h"
#include "platform/base/delegate.h"

namespace client {

struct CodeLoader {
  // Runs the patched copy of the compiled code in this folder; the text of an error, or "".
  Delegate<std::string(const std::string& folder, const std::string& package)> usePatchFolder;
  // Whether that copy's files are all there.
  Delegate<bool()> isPatchComplete;
  // Back to the installation's code.
  Delegate<void()> reset;
  // The runtime loads a code module from BuildConfig::GetDllPath().
  bool loadsModules = false;

  bool patches() const { return bool(usePatchFolder); }
  static std::string abi() { return std::string(processorAbi()); }
};
inline CodeLoader& codeLoader() {
  static CodeLoader loader;
  return loader;
}

}  // namespace client
