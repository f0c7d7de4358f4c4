#include "platform/base/log.h"

#include <gtest/gtest.h>

#include <thread>

#include "platform/base/console.h"
#include "platform/base/process.h"
#include "platform/io/file.h"

using namespace platform;

TEST(Log, AQuietConsoleShowsWhatMattersAndLosesNothing) {
  static std::string kept;
  setKeeperOfUnshown([](std::string_view text, LogKind) { kept += text; });
  setQuietConsole(true);
  testing::internal::CaptureStdout();
  testing::internal::CaptureStderr();
  logInfo("step;");
  (OnConsole(true), logInfo("printed"));
  (OnConsole(false), logWarning("usual;"));
  logWarning("odd");
  setQuietConsole(false);
  (OnConsole(false), logWarning("verbose"));
  setKeeperOfUnshown(nullptr);
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "  printed\n");
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "W odd\nW verbose\n");
  EXPECT_EQ(kept, "step;usual;");
}

TEST(Log, ListenersHearMainAndWorkersInOrder) {
  std::vector<std::string> heard;
  std::string stack;
  const LogEvent::Handler listener = [&](const std::string& text, const std::string& trace, LogKind kind) {
    heard.push_back(std::to_string(int(kind)) + text);
    if (kind == LogKind::Error) stack = trace;
    logInfo("from the listener");  // to the console only
  };
  const std::string path = "/tmp/log_test." + std::to_string(getpid());
  setLogFile(path);
  logged().add(listener);
  std::thread([] { logWarning("worker"); }).join();
  logError("main");
  EXPECT_EQ(heard, std::vector<std::string>{"0main"});
  deliverWorkerLogs();
  setLogEnabled(false);
  logInfo("unheard");
  setLogEnabled(true);
  logException("frame", BadData("broken"));
  logged().remove(listener);
  setLogFile("");

  EXPECT_EQ(heard, (std::vector<std::string>{"0main", "2worker", "4frame: broken (platform::BadData)"}));
  EXPECT_NE(stack.find("Log_ListenersHearMainAndWorkersInOrder_Test"), std::string::npos) << stack;
  const std::string file = readText(path);
  deleteFile(path);
  EXPECT_NE(file.find("W worker\n"), std::string::npos);
  EXPECT_NE(file.find("from the listener\n"), std::string::npos);
  EXPECT_EQ(file.find("unheard"), std::string::npos);
}

TEST(Process, RunsWithItsArgumentsAsTheyAre) {
  Process program({"sh", "-c", "exit $(($#+3))", "name", "a b", "$(x)"});
  EXPECT_EQ(program.wait(), 5);
  EXPECT_FALSE(program.running());
  EXPECT_THROW(Process({"/no/such/program"}), IoError);
}
