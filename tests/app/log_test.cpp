// Log files: records, closing, rotation, old files, and their upload.
#include "platform/base/log.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <algorithm>

#include "core/log/CLog.h"
#include "platform/app/paths.h"
#include "platform/app/wall_clock.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/io/main_queue.h"
#include "tests/local_server.h"
#include "tests/platform/object/world.h"

using namespace client;

namespace {

std::string today(int number) { return "clog_" + timeText("yyyyMMdd") + "_" + toText(number) + ".txt"; }

struct LogTest : testing::Test {
  ~LogTest() override {
    CLogConfig::LOG_OUTPUT_PATH = persistentFolder();
    CLogConfig::LOG_FILE_CAPACTITY = 10 * 1024 * 1024;
  }
  std::string read(const std::string& name) const { return readText(folder + "/" + name); }
  std::vector<std::string> names() const {
    std::vector<std::string> names;
    for (const std::string& path : listFiles(folder)) names.push_back(fileName(path));
    return names;
  }
  // A record without its time.
  static std::string timeless(std::string text) {
    for (size_t at = 0; (at = text.find(":", at)) != text.npos && at + 6 < text.size() && text[at + 3] == ':';)
      text.replace(at - 2, 8, "");
    return text;
  }

  const std::string folder =
      (CLogConfig::LOG_OUTPUT_PATH =
           temporaryFolder() + "/" + testing::UnitTest::GetInstance()->current_test_info()->name()) +
      "/CLOG";
};

TEST_F(LogTest, RecordsGoToTodaysFile) {
  CLogger first("clog");
  first.Prepare();
  first.Log(CLog::T_INFO, "one 图\x1b[2J");
  first.Dispose();
  first.Log(CLog::T_WARN, "dropped");
  first.InitFileInfo();
  first.Log(CLog::T_ERROR, "two", true);

  const std::string text = read(today(0));
  const std::vector<std::string> lines = split(text, "\n");
  ASSERT_GT(lines.size(), 5u);
  EXPECT_EQ(lines[0], "");
  EXPECT_EQ(lines[1].substr(0, 12), "[start_time]");
  EXPECT_EQ(lines[2].size(), 28u + 1);  // "[Info] [12:34:56] one 图?[2J"
  EXPECT_EQ(timeless(lines[2]), "[Info] [] one 图?[2J");
  EXPECT_EQ(lines[3].substr(0, 12), "[start_time]");
  EXPECT_TRUE(timeless(lines[4]).starts_with("[Error] [] two")) << lines[4];
  EXPECT_EQ(text.find("dropped"), text.npos);
  EXPECT_EQ(text.find("CLogger"), text.npos);  // the stack begins with the caller

  EXPECT_TRUE(first.ClientLog().starts_with("\n[Info]\none 图?[2J\n\n[Error]\ntwo\n"));
  first.setKeepCopy(false);
  const size_t size = first.ClientLog().size();
  first.Log(CLog::T_INFO, "three");
  EXPECT_EQ(first.ClientLog().size(), size);
}

TEST_F(LogTest, AFileThatCannotBeOpenedIsPassedOver) {
  makeFolders(folder + "/" + today(0));
  makeFolders(folder + "/" + today(1));
  CLogger log("clog");
  log.Prepare();
  log.Log(CLog::T_INFO, "here");
  EXPECT_NE(read(today(2)).find("here"), std::string::npos);
}

TEST_F(LogTest, FullFilesArePutAsideAndOldOnesDeleted) {
  for (int i = 0; i < 12; ++i) appendFile(folder + "/old" + toText(i), "x");
  CLogConfig::LOG_FILE_CAPACTITY = 100;
  CLogger log("clog");
  log.Prepare();
  EXPECT_EQ(names().size(), 11u);
  EXPECT_FALSE(fileExists(folder + "/old1"));
  EXPECT_TRUE(fileExists(folder + "/old2"));

  std::string all;
  for (int i = 0; i < 5; ++i) log.Log(CLog::T_INFO, std::string(90, char('a' + i)));
  EXPECT_EQ(names().size(), 16u);  // also several within a second
  for (const std::string& path : log.GetLogFiles()) all += readText(path);
  for (int i = 0; i < 5; ++i) EXPECT_NE(all.find(std::string(90, char('a' + i))), all.npos) << i;
  EXPECT_EQ(split(read(today(0)), "\n").size(), 2u);  // a new one, with its start line alone
}

TEST_F(LogTest, AFolderThatCannotBeWrittenIsReportedOnce) {
  std::string console;
  for (const bool full : {false, true}) {
    CLogger log("clog");
    if (!full) replaceFile(folder, "no folder");
    testing::internal::CaptureStderr();
    log.Prepare();
    if (full) deleteFolder(folder), replaceFile(folder, "no folder");
    for (int i = 0; i < 5; ++i) log.Log(CLog::T_INFO, "lost");
    const std::string shown = testing::internal::GetCapturedStderr();
    EXPECT_EQ(std::ranges::count(shown, '\n'), 1) << shown;
    deleteFile(folder);
  }
}

TEST(CLog, TheConsolesErrorsStandThereTooOnceAndForThePlayerAlone) {
  CLog::Debug("the log is open");
  const std::string file = persistentFolder() + "/CLOG/" + today(0);
  const auto count = [text = readText(file).size()](const std::string& file, const std::string& record) {
    const std::string now = readText(file).substr(text);
    int found = 0;
    for (size_t at = 0; (at = now.find(record, at)) != now.npos; ++at) ++found;
    return found;
  };
  CLog::Info("one");
  logInfo("two");
  logWarning("three");
  logError("four");
  setLogEnabled(false);
  CLog::Info("five");
  setLogEnabled(true);
  for (const char* record : {"[Info] [", "] one", "] four", "] five"})
    EXPECT_EQ(count(file, record), record[0] == '[' ? 2 : 1) << record;
  for (const char* record : {"two", "three"}) EXPECT_EQ(count(file, record), 0) << record;
  struct stat info;
  ASSERT_EQ(::stat(file.c_str(), &info), 0);
  EXPECT_EQ(info.st_mode & 0777, 0600u);
}

TEST(CLog, InformationReachesTheConsole) {
  CLog::Debug("the log is open");
  std::vector<std::string> console;
  const LogEvent::Handler listener = [&](const std::string& text, const std::string&, LogKind) {
    console.push_back(text);
    CLog::Debug("heard");  // listeners may log
  };
  logged().add(listener);
  CLog::Info("shown");
  CLog::Error("not shown");
  CLog::setEcho(false);
  CLog::InfoU("not shown");
  CLog::setEcho(true);
  logged().remove(listener);
  EXPECT_EQ(console, (std::vector<std::string>{"shown"}));
}

using CLogUpload = World;
TEST_F(CLogUpload, SendsAllFilesUntilOneFails) {
  CLog::Debug("the log is open");
  const std::string folder = persistentFolder() + "/CLOG";
  appendFile(folder + "/second.txt", "content 2");
  appendFile(folder + "/third.txt", "content 3");
  LocalServer server;
  int accepted = 99;
  std::vector<std::string> bodies;
  server.on("/log", [&](const LocalServer::Request& request) {
    if (int(bodies.size()) == accepted) return LocalServer::Answer{.status = 500};
    bodies.push_back(request.body);
    return LocalServer::Answer{};
  });
  Component& runner = SceneObject::make("runner")->transform();
  int completed = 0, failed = 0;
  const auto upload = [&] {
    bodies.clear();
    const int before = completed + failed;
    runner.start(CLog::UploadFiles(server.url("/log"), "7", [&] { ++completed; }, [&] { ++failed; }));
    CLog::Info("logged meanwhile");
    for (int i = 0; i < 1000 && completed + failed == before; ++i) {
      sleepFor(0.005);
      frame([] { runMainQueue(); });
    }
  };
  upload();
  EXPECT_EQ(completed, 1);
  ASSERT_EQ(bodies.size(), 3u);
  EXPECT_NE(bodies[0].find("name=\"file_name\"\r\n\r\n7_" + today(0)), std::string::npos);
  EXPECT_NE(bodies[2].find("filename=\"7_third.txt\""), std::string::npos);
  EXPECT_NE(bodies[2].find("content 3"), std::string::npos);
  EXPECT_NE(readText(folder + "/" + today(0)).find("logged meanwhile"), std::string::npos);
  accepted = 1;
  upload();
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(failed, 1);
  EXPECT_EQ(bodies.size(), 1u);
}

}  // namespace
