// Which of the log's lines the console shows. Listeners and the file of --log get all of them anyway.
//
//   const OnConsole shown(true);   // until the end of this scope, on this thread
//   logInfo("what a script has printed");
#pragma once

#include <optional>
#include <string_view>

#include "platform/base/log.h"

namespace platform {

// A quiet console shows warnings and errors, but no information.
void setQuietConsole(bool quiet);

// Decides for a quiet console: true for information that the user has asked for, false for a warning that a healthy run
// gives too.
class OnConsole {
 public:
  explicit OnConsole(bool shown);
  ~OnConsole();
  OnConsole(const OnConsole&) = delete;

 private:
  std::optional<bool> before_;
};

// Gets the lines that are not shown, on the thread that logs them.
void setKeeperOfUnshown(void (*keep)(std::string_view text, LogKind kind));

}  // namespace platform
