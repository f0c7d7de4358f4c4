// What the app asks of the phone, with plug-ins that can much, little or nothing; and the resolution that follows.
#include <gtest/gtest.h>

#include "app/Global.h"
#include "app/phone/PhoneInterface.h"
#include "app/phone/SafeAreaUtils.h"
#include "core/ShellHooks.h"
#include "platform/app/prefs.h"
#include "platform/app/screen.h"
#include "platform/app/settings.h"
#include "platform/app/window.h"
#include "platform/base/log.h"
#include "platform/phone/plugin.h"

using namespace client;

namespace {

// Each test starts with nothing remembered of the phone and ends with the default plug-in, no
// platform setting and a reachable network, because these outlive a test. The console gathers what
// is logged, so a test can check that something was said and also that nothing was.
struct PhoneTest : testing::Test {
  PhoneTest() {
    PhoneInterface::known = {};
    logged().add(listener);
  }
  ~PhoneTest() override {
    logged().remove(listener);
    plugin::setScript(plugin::defaultScript());
    setSetting("platform", "");
    setInternetReachable(true);
    PhoneInterface::known = {};
  }
  // The new script replaces the old one as a whole. A method that it doesn't name is missing, so
  // "{}" is a plug-in that can do nothing.
  static void phone(const std::string& script) { plugin::setScript(parseJson(script)); }

  std::string console;
  // The handler points to the fixture, so the destructor has to take it out of the log before the
  // console is gone.
  const LogEvent::Handler listener = [this](const std::string& text, const std::string&, LogKind) {
    console += text + "\n";
  };
};

TEST_F(PhoneTest, AMissingMethodAnswersNothingAndLeavesItsError) {
  phone(R"({"getScreenBrightness": {"int": 40}, "GetVersion": {"int": 1}})");
  EXPECT_EQ(PhoneInterface::GetAndroidID(), "");
  EXPECT_TRUE(PhoneInterface::CurCallError().starts_with("phonehelper GetAndroidID:"));
  EXPECT_NE(console.find(PhoneInterface::CurCallError()), std::string::npos);
  EXPECT_EQ(PhoneInterface::getScreenBrightness(), 40);
  // An error lasts until a later call succeeds: the answered question for the brightness has
  // cleared the one that GetAndroidID left.
  EXPECT_EQ(PhoneInterface::CurCallError(), "");
  EXPECT_EQ(PhoneInterface::GetVersion(), "");  // a number is no text
  EXPECT_FALSE(PhoneInterface::HasCamera());
  EXPECT_EQ(PhoneInterface::CallStaticParmReturn("GetAndroidID", {}), std::nullopt);
  // Here the caller learns of the missing method by an exception, where the questions above get an
  // empty or false answer.
  EXPECT_THROW(PhoneInterface::GetFreeDiskSpace(), plugin::CallError);
  EXPECT_THROW(PhoneInterface::CallStatic("ThrowException"), plugin::CallError);
  PhoneInterface::CallStatic("Pay", {"receipt"});
  EXPECT_EQ(console.find("receipt"), std::string::npos);
}

TEST_F(PhoneTest, IdsAreAskedForOnce) {
  struct Case {
    std::string answer, gid, pid;
    bool complete;
  };
  // The answer is cut at its underscores: the second part is the gid, the third the pid. Without
  // an underscore the whole text is the gid and the pid stays -1. "a_b" has a gid but no third
  // part, and it is the one case here that logs the error.
  for (const Case& c : {Case{"x_1001_2002_3003", "1001", "2002", true}, Case{"12345", "12345", "-1", true},
                        Case{"a_b", "b", "-1", false}, Case{"", "", "-1", true}}) {
    PhoneInterface::known = {};
    console.clear();
    phone(R"({"getSdkId": {"text": ")" + c.answer + "\"}}");
    // GetCGameId doesn't ask the phone itself; it gives -1 until GetGid has fetched the ids.
    EXPECT_EQ(PhoneInterface::GetCGameId(), "-1");
    EXPECT_EQ(PhoneInterface::GetGid(), c.gid);
    // Asking again would now give the pid 2. The values expected below belong to the first script,
    // so one question settles both ids, even if its answer was empty.
    phone(R"({"getSdkId": {"text": "x_1_2_3"}})");
    EXPECT_EQ(PhoneInterface::GetPid(), c.pid);
    EXPECT_EQ(PhoneInterface::GetCGameId(), c.gid);
    EXPECT_EQ(console.find("get gid__pid error!!!") == std::string::npos, c.complete);
  }
}

TEST_F(PhoneTest, EventsStopWhenThePhoneTakesNone) {
  phone(R"({"ReportEvent": {"do": "log"}})");
  PhoneInterface::ReportEvent("500", "1", "", "");
  // The four arguments are joined by two underscores each, so the two empty ones at the end leave
  // four underscores behind the 1.
  EXPECT_NE(console.find("ReportEvent(500__1____)"), std::string::npos);
  phone("{}");
  // This call fails and may say so. The failure is remembered, and the same call after it has to
  // be silent.
  PhoneInterface::ReportEvent("500", "2", "", "");
  console.clear();
  PhoneInterface::ReportEvent("500", "2", "", "");
  EXPECT_EQ(console, "");
}

TEST_F(PhoneTest, TheDeviceIdIsThePhonesOrAKeptOne) {
  phone(R"({"GetIMEI": {"text": "123"}})");
  EXPECT_EQ(PhoneInterface::GetIMEI(), "123");
  phone("{}");
  const std::string made = PhoneInterface::GetIMEI();
  EXPECT_EQ(made.size(), 36u);
  prefs::reload();
  EXPECT_EQ(PhoneInterface::GetIMEI(), made);
}

TEST_F(PhoneTest, Networks) {
  struct Case {
    const char* answer;
    cEM_NetType type;
  };
  for (const Case& c : {Case{"wifi", cEM_NetType::WIFI},
                        {"_3G", cEM_NetType::_3G},
                        {"2", cEM_NetType::_2G},
                        {"5G", cEM_NetType::_4G}}) {
    phone(R"({"GetCurrentNetType": {"text": ")" + std::string(c.answer) + "\"}}");
    EXPECT_EQ(PhoneInterface::GetCurNetType(), c.type) << c.answer;
  }
  // The plug-in still answers "5G" here, so the missing connection has to count before its answer
  // does.
  setInternetReachable(false);
  EXPECT_EQ(PhoneInterface::GetCurNetType(), cEM_NetType::NONE);
  // A value outside the enumeration is named by its number, here 9.
  EXPECT_EQ(nameOf(cEM_NetType::_3G) + nameOf(cEM_NetType(9)), "_3G9");
}

TEST_F(PhoneTest, WithoutAPlugInTheAnswersAreFixed) {
  setSetting("platform", "windows");
  phone("{}");
  EXPECT_TRUE(PhoneInterface::GetPXSDKInitStatus());
  EXPECT_EQ(PhoneInterface::GetSignalIntendity(), 3);
  EXPECT_EQ(PhoneInterface::GetCurNetType(), cEM_NetType::WIFI);
  EXPECT_EQ(PhoneInterface::GetSubMemoryLine(), 2048);
  EXPECT_EQ(PhoneInterface::GetGid(), "0");
  PhoneInterface::CopyTextToClipboard("text");
  EXPECT_EQ(PhoneInterface::GetTextFromClipboard(), "text");
  // A missing method would have left an error in the log, so the silence shows that the empty
  // plug-in wasn't asked.
  EXPECT_EQ(console, "");
}

// --- Resolution

struct SafeArea : PhoneTest {
  ~SafeArea() override {
    setWindowSize(1280, 720);
    reset(0, "{}");
    SafeAreaUtils::OnDisplayChanged();
  }
  static void reset(int notch, const std::string& more) {
    Json script = parseJson(more);
    script.set("GetScreenAdapationHeight", parseJson(R"({"int": )" + std::to_string(notch) + "}"));
    plugin::setScript(script);
    // The change is announced before the resolution is reset, so that the new size is worked out
    // from the window and the script just set.
    SafeAreaUtils::OnDisplayChanged();
    SafeAreaUtils::ResetResolution();
  }
};

TEST_F(SafeArea, TheResolutionFollowsTheDisplaysShape) {
  struct Case {
    int width, height, notch;
    float notchThen;
    bool byWidth;
    int renderWidth, renderHeight;
  };
  // A display at least as wide as 16:9 gets 720 lines: 2340 x 1080 becomes 720 * 2340 / 1080 =
  // 1560 wide. A narrower one gets 1280 columns: 2048 x 1536 becomes 1280 * 1536 / 2048 = 960
  // high. The last case is held upright and is treated like the same display lying on its side.
  for (const Case& c : {Case{1920, 1080, 0, 0, false, 1280, 720}, Case{2048, 1536, 0, 0, true, 1280, 960},
                        Case{2340, 1080, 80, 80, false, 1560, 720}, Case{1600, 1200, 40, 40, true, 1280, 960},
                        Case{1200, 1080, 30, 0, true, 1280, 1152}, Case{1080, 2340, 0, 0, false, 1560, 720}}) {
    SCOPED_TRACE(std::to_string(c.width) + " x " + std::to_string(c.height));
    setWindowSize(c.width, c.height);
    reset(c.notch, "{}");
    EXPECT_EQ(SafeAreaUtils::NotchHeight(), c.notchThen);
    EXPECT_EQ(SafeAreaUtils::isUIFitWidth, c.byWidth);
    EXPECT_EQ(screenWidth(), c.renderWidth);
    EXPECT_EQ(screenHeight(), c.renderHeight);
    // The area covers the whole picture even where there is a notch; the notch is reported apart
    // from it.
    EXPECT_EQ(SafeAreaUtils::Get(), Rect(0, 0, float(c.renderWidth), float(c.renderHeight)));
    EXPECT_EQ(Global::originalScreenSize, Vec2(std::max(c.width, c.height), std::min(c.width, c.height)));
  }
}

TEST_F(SafeArea, APhoneThatTellsNoSizeIsMeasuredByTheEngine) {
  setWindowSize(1920, 1080);
  reset(0, R"({"GetScreenWidth": {"int": 2340}, "GetScreenHeight": {"int": 1080}})");
  EXPECT_EQ(Global::originalScreenSize, Vec2(2340, 1080));
  // A size of 0 counts like a missing method: in both cases the window's 1920 x 1080 is taken.
  for (const char* script : {"{}", R"({"GetScreenWidth": {"int": 0}, "GetScreenHeight": {"int": 0}})"}) {
    reset(0, script);
    EXPECT_EQ(Global::originalScreenSize, Vec2(1920, 1080));
    EXPECT_EQ(screenWidth(), 1280);
  }
}

TEST_F(SafeArea, OnWindowsTheResolutionStays) {
  setSetting("platform", "windows");
  setResolution(1000, 500, false);
  reset(0, "{}");
  EXPECT_EQ(screenWidth(), 1000);
}

TEST_F(SafeArea, ANewNotchMovesTheAnchors) {
  int moves = 0;
  shellHooks().needMoveAnchor = [&] { ++moves; };
  SafeAreaUtils::SetNotchHeight(60);
  // The hook refers to a local variable, and the fixture's destructor resets the resolution once
  // more, so the hook has to go first.
  shellHooks() = {};
  EXPECT_EQ(moves, 1);
  EXPECT_EQ(SafeAreaUtils::NotchHeight(), 60);
}

}  // namespace
