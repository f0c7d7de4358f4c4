/*
 * Keeps the latest log lines in three bounded lists and draws them as one column of buttons, with
 * the details of a chosen line beside it. AddLog picks the list by the line's kind and numbers the
 * line; Shown merges the visible lists by that number; Draw shows them and copies the one that is
 * clicked. Lists, counter and chosen line are shared by the whole program and have no lock.
 */
#include "tools/overlay/DebugLogGUI.h"

#include <algorithm>
#include <optional>

#include "platform/base/console.h"
#include "platform/startui/debug_gui.h"

namespace client {
namespace {

constexpr float LogViewW = 600, LogViewH = 500, DetailViewW = 300, DetailViewH = 500;
constexpr float kScrollBar = 20;

int32_t logIdx = 1;
std::optional<QueuedDebugLogEntry> curDetailLog;  // a copy: its list may drop it
bool showDetail = false;

// The result is an index into entryArr, so both must keep the same order: log, error, warning.
size_t listOf(LogKind type) {
  if (type == LogKind::Error || type == LogKind::Assertion || type == LogKind::Exception) return 1;
  return type == LogKind::Warning ? 2 : 0;
}

void drawDetail(const QueuedDebugLogEntry& message) {
  gui::beginScroll({DetailViewW, DetailViewH});
  gui::box(message.logString, {}, {DetailViewW - 10});
  gui::box(message.stackTrace);
  gui::endScroll();
}

}  // namespace

std::array<DebugLogEntry, 3> DebugLogGUI::entryArr{
    {{"Log", {1, 1, 1, 1}, 200}, {"Error", {1, 0, 0, 1}, 100}, {"Warn", {1, 0.92f, 0.016f, 1}, 100}}};

void DebugLogGUI::AddLog(const std::string& text, const std::string& stack, LogKind type) {
  if (!EnableLog) return;
  DebugLogEntry& list = entryArr[listOf(type)];
  if (list.queue.size() == list.maxNum) list.queue.pop_front();
  list.queue.push_back({text, withNames(stack), logIdx++});
}

void DebugLogGUI::Clear() {
  for (DebugLogEntry& list : entryArr) list.queue.clear();
}

std::vector<DebugLogGUI::Line> DebugLogGUI::Shown() {
  std::vector<Line> lines;
  for (const DebugLogEntry& list : entryArr)
    if (list.show)
      for (const QueuedDebugLogEntry& message : list.queue) lines.push_back({&message, list.color});
  // Each list is in order by itself, but they were appended one after another: 1, 4 and 2, 3
  // become 1, 2, 3, 4.
  std::ranges::sort(lines, {}, [](const Line& line) { return line.message->logIdx; });
  return lines;
}

void DebugLogGUI::Draw() {
  gui::beginRow();
  for (DebugLogEntry& list : entryArr) {
    gui::space(&list == &entryArr.front() ? 10 : 5);
    list.show = gui::toggle(list.show, list.title);
  }
  if (gui::button(EnableLog ? "Pause" : "Run")) EnableLog = !EnableLog;
  // The line in the detail view stays, since it is a copy.
  if (gui::button("Clear")) Clear();
  if (gui::button("Detail")) showDetail = !showDetail;
  gui::endRow();

  gui::beginRow();
  gui::beginScroll({LogViewW, LogViewH});
  for (const Line& line : Shown())
    if (gui::button(line.message->logString, {.color = line.color}, {LogViewW - kScrollBar})) {
      curDetailLog = *line.message;
      showDetail = true;
    }
  gui::endScroll();
  if (curDetailLog && showDetail) drawDetail(*curDetailLog);
  gui::endRow();
}

}  // namespace client
