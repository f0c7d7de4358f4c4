// Where a logged line ends up.
//
//   logInfo("...")                 use this, logWarning, logError and logException (log.h)
//   LDebug::Log("...", id, "...")  an older name for it: joins its parts, and scripts can silence it (core/LDebug.h)
//   CLog::Info("...")              the same, and into the player's log file, where else only errors go (core/log/CLog.h)
//   CLog::Warn("...")              and all others of CLog: only into the player's log file, not to the console
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/base/log.h"

namespace platform {

enum LogTarget : uint8_t {
  ToConsole = 1,
  ToFile = 2,       // the one that --log names
  ToJournal = 4,    // the player's log file: errors and exceptions
  ToListeners = 8,  // logged(), in log.h
};
enum class LogOrigin : uint8_t {
  Program,
  Answer,    // somebody has asked for it: what scripts print, dialogs
  Routine,   // a healthy run says it, too
  Listener,  // a listener, while it hears a line
  Journal,   // the player's log file, about itself
};
// The whole rule, for a quiet console. One that isn't shows everything.
uint8_t targetsOf(LogKind kind, LogOrigin origin);

// What this thread logs until the end of the scope has this origin. Listeners and the journal keep theirs.
//
//   const LogAs answer(LogOrigin::Answer);
//   logInfo("what a script has printed");
class LogAs {
 public:
  explicit LogAs(LogOrigin origin);
  ~LogAs();
  LogAs(const LogAs&) = delete;

 private:
  const LogOrigin before_;
};

void setQuietConsole(bool quiet);

// Other players' words are logged, too, and the terminal of whoever reads them would obey the commands in them:
// whatever steers it becomes "?".
void disarm(std::string& line);

// Who writes the player's log file, on the thread that logs.
void setJournal(void (*write)(std::string_view text, const std::string& stack));

// Who tells which script has called the program on this thread, a line a frame; "" when none has. Errors show it.
void setScripts(std::string (*stack)());

// Finding the names of a stack takes milliseconds, so that of a warning holds addresses. Whoever writes it down passes
// it here first.
std::string withNames(std::string_view stack);

}  // namespace platform
