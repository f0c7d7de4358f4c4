// CodeLoader: what makes downloaded code run from the next start of the program on. Here a patch is a folder with the
// whole program in it, and a module is that program itself (platform/app/program.h). Without the setting
// "codeUpdates" there is no loader, and the program's code is not updated.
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
  // Runs the module of code in this file; throws IoError.
  Delegate<void(const std::string& path)> useModule;

  static constexpr const char* ProgramName = "client";  // in a patch
  // Code is taken only over https, or from this machine.
  static bool Trusts(const std::string& url);

  // A desktop installation may keep its code as a library beside the data folder, and a file of metadata in that.
  static std::string LibraryPath();
  static std::string MetaDataPath();

  bool patches() const { return bool(usePatchFolder); }
  static std::string abi() { return std::string(processorAbi()); }
};
inline CodeLoader& codeLoader() {
  static CodeLoader loader;
  return loader;
}

// Fills codeLoader() if the settings allow it, and goes on in the downloaded program if there is one.
void startCodeLoader(char** arguments);

}  // namespace client
