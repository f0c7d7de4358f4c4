// DebugLogGUI: the latest lines of the log on the screen, in the debug overlay's view "Log". It is paused until that
// view is opened. Main thread only.
#pragma once

#include <array>
#include <deque>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/log.h"
#include "platform/base/math.h"

namespace client {

struct QueuedDebugLogEntry {
  std::string logString, stackTrace;
  int32_t logIdx = 0;  // counts through all lists
};

// The lines of one kind, oldest first.
struct DebugLogEntry {
  const char* title;
  Color color;
  size_t maxNum;
  bool show = true;
  std::deque<QueuedDebugLogEntry> queue;
};

class DebugLogGUI {
 public:
  static inline bool EnableLog = false;
  static std::array<DebugLogEntry, 3> entryArr;  // log, error, warning

  // Ignored while it is paused. A full list drops its oldest line.
  static void AddLog(const std::string& text, const std::string& stack, LogKind type);
  static void Clear();

  struct Line {
    const QueuedDebugLogEntry* message;
    Color color;
  };
  // Those of the lists that are shown, in the order in which they came; valid until the next line comes.
  static std::vector<Line> Shown();

  // At the next place of the gui.
  static void Draw();
};

}  // namespace client
