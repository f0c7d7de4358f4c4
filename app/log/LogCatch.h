// LogCatch: watches the console from the start on. The first errors of a run go to the operator;
// a flood of lines ends in silence, so that what caused it can still be read. A hidden gesture opens the view in which
// players send their log files: three times within two seconds a finger in each corner of the screen.
//
// Scripts reach it as LogCatch.Instance; all that is public is theirs too.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "platform/base/log.h"
#include "platform/object/component.h"

namespace platform {
class WebRequest;
}

namespace client {

// A line of the console, for developers' overlays.
struct LogData {
  std::string output, stack, time;
  static LogData Init(const std::string& o, const std::string& s, const std::string& t) { return {o, s, t}; }
  void Show(bool needstrack) const;  // from an onGui()
};

class LogCatch final : public Component {
 public:
  static inline Ref<LogCatch> Instance;
  // Off once a flood was stopped: the console is silent then, and nothing is caught.
  static inline bool logEnabled = true;
  static inline bool isHandlerLogNow = false;  // a line is being handled

  // Under whose name logs are sent.
  void SetPlayerID(const std::string& playerID) { this->playerID = playerID; }
  void SetPlayerName(const std::string& playerName) { this->playerName = playerName; }
  // Sends a text, or a whole log file. The event "SendPlayerLogEnd" tells the end, also that of a failed upload, with
  // the file's name or "SendLog".
  void SendLog(const std::string& logData);
  void RequestHttpLog(const std::string& gid, const std::string& data);
  void SendPlayerLog(const std::string& fullName);
  // What ends both: tells of the request's outcome, and raises the event.
  static void OnHttpBack(const WebRequest& www, const std::string& logName);
  // False, with an error, when that fails.
  static bool AppendLogFile(const std::string& path, const std::string& fileName, ByteView array);
  // The gesture is complete; asked once a frame.
  bool IsUpLoad();

  // Lines are counted over so many frames. As scripts know them, the names are exchanged: the first limits errors, the
  // second everything else.
  int32_t checkLogFrameCount = 10;
  int32_t maxFrameLogNum = 100;
  int32_t maxFrameLogNumError = 2000;
  // Repeated errors are counted as long as they are among the last three.
  std::vector<std::string> lastLogStrings{"", "", ""};
  int32_t _sameLogSetIdx = 0;
  int32_t sameLogNum = 0;
  int32_t maxSameLogNum = 30;

  void onCreated() override;
  void onUpdate() override;
  void onDestroyed() override;
  static void describe(ClassOf<LogCatch>& c);

 private:
  void HandlerLog(const std::string& logString, const std::string& stackTrace, LogKind type);
  void HandleError(const std::string& logString, const std::string& stackTrace);
  bool IsRepeated(const std::string& logString);
  void Silence();

  std::string playerID, playerName, randomID;
  int32_t curFrameCheck = 0, curFrameLogNum = 0, curFrameLogNumError = 0;
  int32_t ErrorNum = 0;  // of the whole run
  // The gesture: no finger has been up since the last press counted, presses so far, when the first one was.
  bool touchPress = true;
  int32_t touchNum = 0;
  double lastTouchTime = 0;
};

}  // namespace client
