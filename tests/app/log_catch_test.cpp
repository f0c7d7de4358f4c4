// The log catcher: what becomes of errors, floods and the hidden gesture, and the uploads.
#include "app/log/LogCatch.h"
#include "core/ShellHooks.h"
#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "engine/lua/EventMgr.h"
#include "luabridge/system/CommonBridge.h"
#include "luabridge/system/PhoneBridges.h"
#include "platform/app/input.h"
#include "platform/app/paths.h"
#include "platform/app/screen.h"
#include "platform/app/settings.h"
#include "platform/app/time.h"
#include "platform/phone/plugin.h"
#include "tests/app/web_world.h"

using namespace client;

namespace {

// Runs the catcher inside a game with a server that takes both the error reports and the uploaded
// logs.
struct LogCatchTest : WebWorld {
  LogCatchTest() {
    server.on("/pomex-client", [](const Request&) { return Answer{}; });
    server.on("/logs", [](const Request&) { return Answer{.body = "thanks"}; });
    shellHooks().reportError = bind<&CommonBridge::ReportErrorInFocus>();
    BuildConfig::uploadLogUrl = server.url("/logs");
  }
  // These are switches of the whole program, and a flood leaves the log off; without this the next
  // tests would log nothing.
  ~LogCatchTest() override {
    setSetting("telemetry.reports", "");
    shellHooks() = {};
    BuildConfig::uploadLogUrl = "";
    CommonBridge::VeyraGlobalStr = "";
    PhoneHelperBridge::isFocus = LogCatch::logEnabled = true;
    setLogEnabled(true);
  }
  // Error records in the log file since the last call.
  int records(const std::string& text) {
    const std::string log = CLog::ClientLog();
    int count = 0;
    // The search moves on by one character after a hit, so an empty text ends too, one step behind
    // the log's end. That makes records("") a way to skip what has been written so far.
    for (size_t at = seen; (at = log.find(text, at)) != log.npos; ++at) ++count;
    seen = log.size();
    return count;
  }

  LogCatch& catcher = game.add<LogCatch>();
  // Set after the catcher was added, so what the log held by then isn't counted.
  size_t seen = CLog::ClientLog().size();
};

TEST_F(LogCatchTest, TheFirstErrorsReachTheOperator) {
  setSetting("telemetry.reports", server.url(""));
  int lines = 0;
  shellHooks().gameLog = [&](const std::string&, const std::string&, LogKind) {
    ++lines;
    // The handler logs an error itself. The count of 1 below shows that it isn't called again for
    // that one, which would never end.
    logError("an error while an error is handled");
  };
  logError("one");
  EXPECT_EQ(lines, 1);
  shellHooks().gameLog = nullptr;
  // An error without the focus is written but not reported, as the last check on "two" shows.
  PhoneHelperBridge::isFocus = false;
  logError("two");
  PhoneHelperBridge::isFocus = true;
  logError("three");
  logError("four");
  logWarning("five");
  EXPECT_EQ(records("\none\n"), 1);
  ASSERT_TRUE(waitFor([&] { return server.requests().size() >= 2; }));
  std::vector<std::string> bodies;
  for (const Request& r : server.requests()) bodies.push_back(r.body);
  std::ranges::sort(bodies, {}, &std::string::size);  // they may overtake each other
  // Four errors and a warning make two reports. The second one repeats the first and adds the
  // "ThirdError:" part, so the longer body is the later one.
  EXPECT_EQ(bodies.size(), 2u);
  EXPECT_TRUE(bodies[0].starts_with("FirstError:")) << bodies[0];
  EXPECT_NE(bodies[0].find("{account:0,"), std::string::npos);
  EXPECT_NE(bodies[0].find("}\none strackTrace:"), std::string::npos);
  EXPECT_TRUE(bodies[1].starts_with(bodies[0] + "ThirdError:")) << bodies[1];
  EXPECT_EQ(bodies[1].find("two"), std::string::npos);
}

TEST_F(LogCatchTest, FloodsEndInSilence) {
  // Tells whether both switches went off and turns them on again, so that the next part starts
  // with a working log.
  const auto silent = [&] {
    const bool was = !LogCatch::logEnabled && !logEnabled();
    LogCatch::logEnabled = true;
    setLogEnabled(true);
    return was;
  };
  // Eleven frames are enough for the count of errors to start anew.
  const auto nextWindow = [] {
    for (int i = 0; i < 11; ++i) frame();
  };
  nextWindow();
  // The last error is written, what follows is not.
  for (int i = 1; i <= 100; ++i) logError("flood " + std::to_string(i));
  // 100 errors in a window are still allowed. The 101st is written and switches the log off, so
  // the 102nd is lost and the count below is 101.
  EXPECT_TRUE(LogCatch::logEnabled);
  logError("flood 101");
  logError("flood 102");
  EXPECT_TRUE(silent());
  EXPECT_NE(CLog::ClientLog().find("\n[Error]\n错误输出太频繁", seen), std::string::npos) << "it says so";
  EXPECT_EQ(records("\nflood "), 101);

  nextWindow();
  // 101 errors again, but spread over two windows, so neither goes over 100.
  for (int i = 0; i < 100; ++i) logError("calm " + std::to_string(i));
  nextWindow();
  logError("calm 101");
  EXPECT_FALSE(silent());

  // Two errors in turn, over many windows.
  records("");
  // One error to a window never reaches 100, so something has to count the repeats across windows.
  // The log stops well before the 40 turns are over: "tick" comes at the odd turns, and its 16th
  // at turn 31.
  for (int i = 0; i < 40 && LogCatch::logEnabled; ++i) {
    logError(i % 2 ? "tick" : "tock");
    nextWindow();
  }
  EXPECT_TRUE(silent());
  EXPECT_EQ(records("\ntick\n"), 16);

  nextWindow();
  // Plain lines have a limit of their own: 2000 pass, and the next one ends the output.
  for (int i = 0; i < 2000; ++i) logInfo("x");
  EXPECT_TRUE(LogCatch::logEnabled);
  logInfo("x");
  EXPECT_TRUE(silent());
  EXPECT_EQ(records("\n[Info]\n输出太频繁"), 1);
  EXPECT_FALSE(shown("现屏蔽输出")) << "only the log file does";
}

TEST_F(LogCatchTest, ThreePressesInAllCornersOpenTheUploadView) {
  // The input has to start its frame before the game runs its own, or the catcher wouldn't see the
  // touches fed in between.
  const auto step = [&](int frames = 1) {
    while (frames-- > 0) {
      input::beginFrame();
      frame();
    }
  };
  // Finger 0 is at the lower left, 1 at the lower right, 2 at the upper left and 3 at the upper
  // right, each 5 pixels from the edges.
  const auto press = [&](TouchPhase phase) {
    for (int i = 0; i < 4; ++i)
      input::feedTouch(i, phase, {float(i % 2 ? screenWidth() - 5 : 5), float(i / 2 ? screenHeight() - 5 : 5)});
  };
  const auto pressFor = [&](int frames) {
    press(TouchPhase::Began);
    step(frames);
    press(TouchPhase::Ended);
    step(3);
  };
  const auto opened = [&] {  // no scripts run here that could show it
    // The attempt to open the view leaves this message. Clearing the console makes the next
    // question count from here.
    const bool was = shown("CsCallLuaMgr is not inited");
    console.clear();
    return was;
  };
  pressFor(3);  // a long press is one
  // The second press; the view must wait for the third. Together the three take 6 + 4 + 4 = 14
  // frames.
  pressFor(1);
  EXPECT_FALSE(opened());
  pressFor(1);
  EXPECT_TRUE(opened());
  // At 12 frames for each press, three of them take 36, so the first has expired by then.
  for (int i = 0; i < 4; ++i) pressFor(9);  // too slow
  EXPECT_FALSE(opened());
}

TEST_F(LogCatchTest, PlayersSendTheirLogs) {
  plugin::setScript(parseJson(R"({"GetIMEI": {"text": "86"}})"));
  EventMgr events;
  std::string ended;
  events.AddEventHandler("SendPlayerLogEnd", [&](const Value& name) { ended += name.text() + ";"; });
  const std::string file = temporaryFolder() + "/clog_1.txt";
  replaceFile(file, "lines");
  catcher.SetPlayerID("7");
  catcher.SetPlayerName("Lin");
  catcher.SendPlayerLog(file);
  // Waits for the first upload before the second starts, so that the order of the requests and
  // events below is fixed.
  ASSERT_TRUE(waitFor([&] { return !ended.empty(); }));
  catcher.SendLog("hello");
  ASSERT_TRUE(waitFor([&] { return ended.ends_with("SendLog;"); }));
  EXPECT_EQ(ended, file + ";SendLog;");
  EXPECT_TRUE(shown("SendPlayerLog OK"));
  // The name is made of the device's number, the player's name and id, and the file name without
  // its extension. SendLog sends just the id.
  EXPECT_TRUE(server.requests()[0].body.starts_with("gid=86_Lin_7_clog_1_")) << server.requests()[0].body;
  EXPECT_TRUE(server.requests()[0].body.ends_with("&Log=lines"));
  EXPECT_EQ(server.requests()[1].body, "gid=7&key2=hello");

  // A failure is told as one, and still ends.
  console.clear();
  ended.clear();
  server.on("/logs", [](const Request&) { return Answer{.status = 500}; });
  catcher.SendPlayerLog(file);
  // The event comes after a failure as well; a script that waits for it would otherwise hang.
  ASSERT_TRUE(waitFor([&] { return !ended.empty(); }));
  EXPECT_FALSE(shown("SendPlayerLog OK"));
  EXPECT_TRUE(shown("SendPlayerLog failed"));
  CLog::Dispose();
  // A file that can't be read throws at the call, with no event. The log was closed just before,
  // and the warning below shows that it can be written to again afterwards.
  EXPECT_THROW(catcher.SendPlayerLog(file + "x"), IoError);
  records("");
  CLog::Warn("the log is open again");
  EXPECT_EQ(records("open again"), 1);
  plugin::setScript(plugin::defaultScript());
}

}  // namespace
