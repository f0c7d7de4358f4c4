/*
 * Checks where log lines go by kind and origin, and how real lines reach console, journal,
 * listeners and file. Settings such as the quiet console, the journal and the log file are shared
 * by the whole process, so the tests put them back. Lines from other threads wait until they are
 * delivered explicitly. The last test starts a child process and reads its exit code.
 */
#include "platform/base/log.h"

#include <gtest/gtest.h>

#include <thread>

#include "platform/base/console.h"
#include "platform/base/process.h"
#include "platform/io/file.h"

using namespace platform;

TEST(Log, ItsTableSaysWhereALineEndsUp) {
  struct Row {
    LogOrigin origin;
    int info, warning;  // an error goes where a warning goes, and into the journal
  };
  constexpr int C = ToConsole, F = ToFile, J = ToJournal, L = ToListeners;
  for (const Row& row : {
           Row{LogOrigin::Program, F | L, C | F | L},
           Row{LogOrigin::Answer, C | F | L, C | F | L},
           Row{LogOrigin::Routine, F | L, F | L},
           Row{LogOrigin::Listener, F, C | F},
           Row{LogOrigin::Journal, F, C | F},
       }) {
    EXPECT_EQ(targetsOf(LogKind::Info, row.origin), row.info) << int(row.origin);
    // An error that the journal itself logs must not go back into the journal, or it would feed
    // itself.
    const int journal = row.origin == LogOrigin::Journal ? 0 : J;
    for (const LogKind kind : {LogKind::Warning, LogKind::Assertion})
      EXPECT_EQ(targetsOf(kind, row.origin), row.warning) << int(row.origin);
    for (const LogKind kind : {LogKind::Error, LogKind::Exception})
      EXPECT_EQ(targetsOf(kind, row.origin), row.warning | journal) << int(row.origin);
  }
}

TEST(Log, AQuietConsoleShowsWhatMattersAndTheJournalHasTheErrors) {
  // Static, because the journal's lambda captures nothing and can still reach it.
  static std::string kept;
  setJournal([](std::string_view text, const std::string&) {
    kept += text;
    logWarning("by the journal");
  });
  setQuietConsole(true);
  testing::internal::CaptureStdout();
  testing::internal::CaptureStderr();
  // Plain program info stays off the console. In the next two statements the LogAs temporary lives
  // until the end of the full expression, so its origin covers the calls after the comma.
  logInfo("step;");
  (LogAs(LogOrigin::Answer), logInfo("printed;"));
  (LogAs(LogOrigin::Routine), logWarning("usual;"), logError("wrong;"));
  setJournal(nullptr);
  setQuietConsole(false);
  (LogAs(LogOrigin::Routine), logWarning("verbose"));
  const std::string shown = testing::internal::GetCapturedStderr();
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "  printed;\n");
  // The usual and wrong lines are routine and stay hidden; the journal's own warning, set off by
  // the error, is shown.
  EXPECT_EQ(shown, "W by the journal\nW verbose\n");
  EXPECT_EQ(kept, "wrong;");
}

TEST(Log, ListenersHearMainAndWorkersInOrder) {
  std::vector<std::string> heard;
  std::string stack;
  const LogEvent::Handler listener = [&](const std::string& text, const std::string& trace, LogKind kind) {
    // The kind's number comes first: 0 is an error, 2 a warning, 4 an exception.
    heard.push_back(std::to_string(int(kind)) + text);
    if (kind == LogKind::Error) stack = trace;
    logInfo("from the listener");  // to the console only
  };
  const std::string path = "/tmp/log_test." + std::to_string(getpid());
  setLogFile(path);
  logged().add(listener);
  std::thread([] { logWarning("worker"); }).join();
  logError("main");
  // The worker has ended, yet its warning is still waiting; only the main thread's error was
  // passed on directly.
  EXPECT_EQ(heard, std::vector<std::string>{"0main"});
  deliverWorkerLogs();
  setLogEnabled(false);
  logInfo("unheard");
  setLogEnabled(true);
  logException("frame", BadData("broken"));
  logged().remove(listener);
  // The literal is split because "\x9B2" would be read as one longer hex escape.
  logInfo(
      "Lin: \x1b]52;c;cm0=\x07\xC2\x9B"
      "2J\t林");
  setLogFile("");

  EXPECT_EQ(heard, (std::vector<std::string>{"0main", "2worker", "4frame: broken (platform::BadData)"}));
  EXPECT_NE(stack.find("Log_ListenersHearMainAndWorkersInOrder_Test"), std::string::npos) << stack;
  const std::string file = readText(path);
  deleteFile(path);
  EXPECT_NE(file.find("W worker\n"), std::string::npos);
  // A listener's own line does reach the file but not the listeners, which would otherwise call
  // themselves without end.
  EXPECT_NE(file.find("from the listener\n"), std::string::npos);
  EXPECT_EQ(file.find("unheard"), std::string::npos);
  EXPECT_NE(file.find("Lin: ?]52;c;cm0=???2J\t林\n"), std::string::npos) << "a terminal would obey";
}

TEST(Process, RunsWithItsArgumentsAsTheyAre) {
  Process program({"sh", "-c", "exit $(($#+3))", "name", "a b", "$(x)"});
  // The shell takes "name" as $0, leaving two arguments, and 2 + 3 is 5. Splitting "a b" would
  // give 6.
  EXPECT_EQ(program.wait(), 5);
  EXPECT_FALSE(program.running());
  EXPECT_THROW(Process({"/no/such/program"}), IoError);
}
