// CLog: the player's log files, one a day in the folder CLOG below the writable root. Any thread; nothing here ever
// fails. The console's errors (platform/base/log.h) stand there, too.
//
//   CLog::Info("unpacked 12 files");          // "[Info] [12:34:56] unpacked 12 files", and logInfo
//   CLog::Warn("an old list is used");        // stands in these files alone
//   CLog::SError("no such view");             // the same, with the caller's stack
//
// A file beyond its capacity is put aside under its date and time. Only the player may read them.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/io/thread.h"
#include "platform/object/routine.h"

namespace client {

// Set before the first record.
struct CLogConfig {
  static inline std::string LOG_OUTPUT_PATH;                    // the root; empty: the writable folder
  static inline int32_t LOG_FILE_NUM_MAX = 10;                  // files that stay; the oldest go
  static inline int64_t LOG_FILE_CAPACTITY = 10 * 1024 * 1024;  // bytes
};

// The one writer behind CLog.
class CLogger {
 public:
  explicit CLogger(std::string name) : logName(std::move(name)) {}
  // Makes the folder, deletes its oldest files and opens the log, once.
  void Prepare();

  void Log(std::string_view type, std::string_view str, bool traceStack = false);
  // Closes the log: records are dropped until it is opened again.
  void Dispose();
  // Opens today's file of this number, or when that is impossible one of the next, up to 4.
  void InitFileInfo(int32_t num = 0);
  // All files in the folder, the oldest first.
  std::vector<std::string> GetLogFiles() const;

  std::string ClientLog() const;
  void setKeepCopy(bool keep);

 private:
  void DeleteOldFiles() const;
  void Write(const std::string& record);
  void SplitLogFile();

  mutable Lock lockObj;  // taken again by listeners of the console that log
  const std::string logName;
  std::string dirInfo;   // the folder
  std::string fileInfo;  // the file that is written; empty while the log is closed
  bool prepared = false;
  bool _initedFile = false;  // the folder can be used
  bool failing = false;      // the last record couldn't be written
  bool keepCopy = true;
  std::string clientLog;
};

class CLog {
 public:
  static constexpr std::string_view T_DEBUG = "[Debug]", T_INFO = "[Info]", T_WARN = "[Warn]", T_ERROR = "[Error]";

  // These two go to the console as well.
  static void Info(const std::string& str);
  static void InfoU(const std::string& str) { Info(str); }

  static void Debug(const std::string& str) { logger().Log(T_DEBUG, str); }
  static void InfoNoLog(const std::string& str) { logger().Log(T_INFO, str); }
  static void Warn(const std::string& str) { logger().Log(T_WARN, str); }
  static void Error(const std::string& str) { logger().Log(T_ERROR, str); }
  static void ErrorNoLog(const std::string& str) { logger().Log(T_ERROR, str); }

  // With the caller's stack.
  static void SDebug(const std::string& str) { logger().Log(T_DEBUG, str, true); }
  static void SInfo(const std::string& str) { logger().Log(T_INFO, str, true); }
  static void SWarn(const std::string& str) { logger().Log(T_WARN, str, true); }
  static void SError(const std::string& str) { logger().Log(T_ERROR, str, true); }

  static void Dispose() { logger().Dispose(); }
  static std::vector<std::string> GetLogFiles() { return logger().GetLogFiles(); }
  // Posts the files one by one, the oldest first; the first that fails ends it. For a component to start().
  static Routine UploadFiles(std::string url, std::string roleID, Delegate<void()> onUploadComplete,
                             Delegate<void()> onError);

  // Whether Info reaches the console; not while a store reviews the build.
  static void setEcho(bool echo);
  // What was written before the player reached the server selection: a report for when the game doesn't get that far.
  // Whoever shows the selection ends the copy.
  static std::string ClientLog() { return logger().ClientLog(); }
  static void setKeepCopy(bool keep) { logger().setKeepCopy(keep); }

  static CLogger& logger();
};

}  // namespace client
