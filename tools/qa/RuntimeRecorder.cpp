/*
 * Collects timed lines in memory while the game starts and writes them to a file in one go.
 * OnGameStart opens the recording; before it, milestones and lines are dropped. Each milestone
 * measures from the one before, while plain lines leave that clock alone. The first scene's
 * completion writes the file, and what comes later waits for the next OnApplicationQuit.
 */
#include "tools/qa/RuntimeRecorder.h"

#include <optional>

#include "core/LDebug.h"
#include "platform/app/paths.h"
#include "platform/app/time.h"
#include "platform/app/wall_clock.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/io/file.h"
#include "platform/registry/registry.h"
#include "resources/tables/ResInfo.h"

namespace client {
namespace {

// Empty means that recording hasn't begun; nothing here empties it again, so recording goes on
// after the file is written.
std::optional<double> lastMilestone;  // real seconds
std::string record;

void Log(const std::string& msg) {
  LDebug::Warning(msg, {}, {}, 2);
  record += msg + "\n";
}

std::string timed(const std::string& text) { return "time=" + toText(float(gameTime())) + " :" + text; }

void SaveLogToFile(const std::string& content) {
  std::string stamp;
  // Each part passes through a number and loses its leading zero, "09" becoming "9", so stamps
  // vary in length. A part that isn't a number would break the dereference.
  for (const char* part : {"yyyy", "MM", "dd", "HH", "mm", "ss"}) stamp += toText(*parseInt32(timeText(part)));
  // A start may end before the engine has named its folder.
  const std::string& named = ResInfo::s_writablePath;
  // The engine's folder is joined as it stands and must bring its own trailing slash.
  const std::string path = (named.empty() ? persistentFolder() + "/" : named) + "runtime_record_" + stamp + ".txt";
  logInfo("runtime log path = " + path);
  replaceFile(path, content);
}

}  // namespace

void RuntimeRecorder::OnGameStart() {
  // Must come before AddEvent, which returns at once while this is empty.
  lastMilestone = realSeconds();
  AddEvent("游戏开始启动");
}

void RuntimeRecorder::AddEvent(const std::string& evtMsg) {
  if (!lastMilestone) return;
  // The exchange hands back the previous milestone and stores the new one in the same step.
  // Milestones at 2.0 and 3.5 seconds give elapsedMsec=1500 for the second.
  const double now = realSeconds(), elapsed = now - *std::exchange(lastMilestone, now);
  Log("*************" + timed(evtMsg) + " elapsedMsec=" + toText(int64_t(elapsed * 1000)));
}

void RuntimeRecorder::OnAfterFirstEnterScene() {
  // Added before the writing, so that the file includes this milestone.
  AddEvent("第一次进入场景完成");
  OnApplicationQuit();
}

void RuntimeRecorder::Record(const std::string& msg) {
  if (lastMilestone) Log("*" + timed(msg));
}

void RuntimeRecorder::OnApplicationQuit() {
  if (record.empty()) return;
  SaveLogToFile(record);
  // Cleared only after the file is written: if that throws, the lines stay for another call.
  record.clear();
}

void RuntimeRecorder::describe(ClassOf<RuntimeRecorder>& c) {
  c.name("RuntimeRecorder").fn("AddEvent", &AddEvent).fn("Record", &Record);
  c.fn("OnGameStart", &OnGameStart).fn("OnApplicationQuit", &OnApplicationQuit);
  c.fn("OnBeforeCreateEngine", &OnBeforeCreateEngine).fn("OnAfterEngineInitOK", &OnAfterEngineInitOK);
  c.fn("OnBeforeCreateAccountUI", &OnBeforeCreateAccountUI).fn("OnAfterCreateAccountUI", &OnAfterCreateAccountUI);
  c.fn("OnBeforeCreateChoosePlayerUI", &OnBeforeCreateChoosePlayerUI);
  c.fn("OnAfterCreateChoosePlayerUI", &OnAfterCreateChoosePlayerUI);
  c.fn("OnBeforeFirstEnterScene", &OnBeforeFirstEnterScene).fn("OnAfterFirstEnterScene", &OnAfterFirstEnterScene);
}

}  // namespace client
