// How to log: one line a call, from any thread. console.h tells where it ends up (targetsOf), and how the other two
// families of names, LDebug and CLog, differ.
#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "platform/base/delegate.h"

namespace platform {

enum class LogKind { Error = 0, Assertion = 1, Warning = 2, Info = 3, Exception = 4 };  // scripts know the numbers

void logInfo(std::string_view text);
void logWarning(std::string_view text);
void logError(std::string_view text);
// Logs an exception that was stopped at a frame boundary; `where` says what was running.
void logException(std::string_view where, const std::exception& e);

// Calls all handlers of an event; what one of them throws is logged and the others go on.
void fireAll(std::string_view where, const Event<void()>& event);

// Switches the console off and on; listeners hear nothing while it is off.
void setLogEnabled(bool enabled);
bool logEnabled();

// Writes every line to this file too; an empty path ends that. Throws IoError.
void setLogFile(const std::string& path);

// The caller's stack as text, one frame a line.
std::string stackTrace();

// Told (text, stack, kind; information has no stack) of every line on the main thread; lines of workers arrive with the
// next frame. A line logged by a listener reaches the console but no listener.
using LogEvent = Event<void(const std::string&, const std::string&, LogKind)>;
LogEvent& logged();

// Delivers the lines of other threads; the frame loop calls it once a frame.
void deliverWorkerLogs();

}  // namespace platform
