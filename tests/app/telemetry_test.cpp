// Reports to the operator: steps of the start, errors, new devices.
#include "app/phone/PhoneInterface.h"
#include "app/telemetry/ClickStreamMgr.h"
#include "app/telemetry/ClickStreamType.h"
#include "core/config/BuildConfig.h"
#include "core/config/StartConfig.h"
#include "core/log/CLog.h"
#include "platform/app/prefs.h"
#include "platform/app/settings.h"
#include "platform/base/crypto.h"
#include "platform/base/text.h"
#include "platform/phone/plugin.h"
#include "tests/app/web_world.h"

using namespace client;

namespace {

// The three services all lead to the one local server, so a count of requests covers them
// together. What the tests change in the process-wide configuration is put back in the destructor.
struct Telemetry : WebWorld {
  Telemetry() {
    for (const char* service : {"clicks", "reports", "devices"})
      setSetting(std::string("telemetry.") + service, server.url(""));
    for (const char* path : {"/click", "/", "/pomex-client"}) server.on(path, [](const Request&) { return Answer{}; });
    BuildConfig::Pid = BuildConfig::Gid = "";
    PhoneInterface::known = {};
    Json phone = plugin::defaultScript();
    // The 86 turns up again as traceId, imei and IMEI in the requests. ReportEvent is merely
    // logged, which is how tests see what the platform's SDK would get.
    phone.set("GetIMEI", parseJson(R"({"text": "86"})")).set("ReportEvent", parseJson(R"({"do": "log"})"));
    plugin::setScript(phone);
  }
  ~Telemetry() override {
    for (const char* service : {"clicks", "reports", "devices"}) setSetting(std::string("telemetry.") + service, "");
    BuildConfig::isInnerNet = false;
    // With -1 the answer is worked out anew at the next question, while 0 and 1 hold as they are.
    StartConfig::_isInKaoShiTime = -1;
    BuildConfig::hw_packageName = "";
    plugin::setScript(plugin::defaultScript());
  }
  bool waitForRequests(size_t count) {
    return waitFor([&] { return server.requests().size() >= count; });
  }
  // "GET /click?type=1&time=..." as its parts; the time is left out.
  std::string last() const {
    // Needs at least one request. The path is split at "?" as well as at "&"; time and sign differ
    // from run to run and would spoil the comparison.
    const Request request = server.requests().back();
    std::vector<std::string> parts = split(request.path, "?&");
    std::erase_if(parts,
                  [](const std::string& part) { return part.starts_with("time=") || part.starts_with("sign="); });
    return join(parts, " ");
  }
};

TEST_F(Telemetry, AStepGoesToTheCollectorAndToThePlatformsSdk) {
  BuildConfig::hw_packageName = "vietnam.roredo";
  ClickStreamMgr::SendClickData(110100);
  ASSERT_TRUE(waitForRequests(1));
  EXPECT_EQ(last(),
            "/click type=110100 plat=kr_kestra sid=0 pid=2002 gid=1001 account=0 traceId=86 appVersionStr=1 "
            "codeVersion=0 tarvicVersion=0 resVersion=0");
  // The collector gets the step's own number, 110100, but the SDK gets 500007 for it. Step 110300
  // below reaches the SDK under its own number.
  EXPECT_TRUE(shown("ReportEvent(500__500007____)"));
  // Unescaped, these characters would split the query or cut it off. The value can be put back
  // right after the call, because the address has been put together by then.
  BuildConfig::appVersionStr = "1&x=#";
  ClickStreamMgr::SendClickData(110300);
  BuildConfig::appVersionStr = "1";
  EXPECT_TRUE(shown("ReportEvent(500__110300____)"));
  EXPECT_TRUE(waitForRequests(2));
  EXPECT_NE(last().find(" appVersionStr=1%26x%3D%23 codeVersion"), std::string::npos) << last();
}

TEST_F(Telemetry, SomeBuildsReportNothing) {
  BuildConfig::isInnerNet = true;
  ClickStreamMgr::SendClickData(1);
  // An inner build writes the step to the log and sends nothing.
  EXPECT_TRUE(shown("ClickStream3 1"));
  BuildConfig::isInnerNet = false;
  StartConfig::_isInKaoShiTime = 1;  // from the first step on, before the configuration is there
  ClickStreamMgr::SendClickData(2);
  ClickStreamMgr::SendIMEIData();
  ClickStreamMgr::SendErrorDataToBSD("error");
  StartConfig::_isInKaoShiTime = 0;
  ClickStreamMgr::SendErrorDataToBSD("first unpack lua fail");
  ASSERT_TRUE(waitForRequests(1));
  // The request at index 0 is that of the last call, so the three calls before it sent nothing
  // ahead of it.
  const Request only = server.requests().at(0);
  EXPECT_EQ(only.path, "/pomex-client");
  EXPECT_TRUE(only.body.starts_with("first unpack lua fail{id:pomex-error,account:0,pid:2002,gid:1001,imei:86,"))
      << only.body;
  EXPECT_FALSE(shown("ReportEvent"));
}

TEST_F(Telemetry, AFailedStepIsLogged) {
  server.on("/click", [](const Request&) { return Answer{.status = 500}; });
  CLog::setKeepCopy(true);  // a whole start ends it
  // The log keeps the text of earlier tests, so the search begins where it ended before this step.
  const size_t before = CLog::ClientLog().size();
  ClickStreamMgr::SendClickData(1);
  EXPECT_TRUE(waitFor([&] { return CLog::ClientLog().find("http请求错误 url：", before) != std::string::npos; }));
}

TEST_F(Telemetry, TheReportOfARunHoldsStepsAndErrors) {
  // While the flag is off, step 111 isn't recorded and the report goes no further than the log.
  // Once it is on, step 0 is still left out.
  ClickStreamMgr::SetIsSend2BSD(false);
  ClickStreamMgr::AppedClickStream(111);
  ClickStreamMgr::SendClickStream2BSD();
  EXPECT_TRUE(shown("BSD标志位为false"));
  ClickStreamMgr::SetIsSend2BSD(true);
  ClickStreamMgr::AppedClickStream(0);
  ClickStreamMgr::AppedClickStream(222);
  ClickStreamMgr::AppedClickStreamStr("oops");
  ClickStreamMgr::SendClickStream2BSD();
  // There is no wait here: SendClickStream2BSD returns after the server has got the report.
  ASSERT_EQ(server.requests().size(), 1u);
  const std::string text = server.requests()[0].body;
  EXPECT_TRUE(text.starts_with("IMEI:86\n"));
  EXPECT_EQ(text.find("{id:111"), text.npos);
  EXPECT_EQ(text.find("{id:0,"), text.npos);
  const size_t step = text.find("{id:222, time:"), error = text.find("\n{id:oops,time:"),
               head = text.find("{\nid:pomex,account:0,"), end = text.find(",ids:[{id:游戏退出, time:");
  // npos is the largest value, so this chain proves the order and also that all four parts were
  // found.
  EXPECT_TRUE(step < error && error < head && head < end && end < text.npos) << text;
  EXPECT_TRUE(text.ends_with("}]\n}"));
}

TEST_F(Telemetry, ADeviceIsReportedUntilThatHasWorked) {
  prefs::remove("__SendIMEIData");
  setSetting("telemetry.makerTag", "12abc");
  setSetting("telemetry.signKey", "k");
  // After a refusal the device isn't noted as reported, so the next call sends again. Success
  // stores the 86, and the third call then has nothing to send.
  server.on("/", [](const Request&) { return Answer{.status = 503}; });
  ClickStreamMgr::SendIMEIData();
  ASSERT_TRUE(waitFor([&] { return shown("_IMEIResponse Error url:"); }));
  server.on("/", [](const Request&) { return Answer{}; });
  ClickStreamMgr::SendIMEIData();
  ASSERT_TRUE(waitFor([&] { return prefs::text("__SendIMEIData") == "86"; }));
  ClickStreamMgr::SendIMEIData();

  EXPECT_EQ(last(), "/ game=pomex plat=mainland pid=2002 gid=1001 imei=86");
  const std::vector<std::string> parts = split(server.requests().back().path, "&");
  // Split at "&", the address has time at index 5 and sign at 6; substr(5) cuts off "time=".
  const std::string time = parts.at(5).substr(5);
  // The signature covers the game's name, the maker's tag, the IMEI, the time and the key, joined
  // without separators.
  EXPECT_EQ(parts.at(6), "sign=" + md5(ByteView("pomex12abc86" + time + "k")));
  // The third call gets five frames to show a request, should it make one. The two that count are
  // the refused one and the one that worked.
  for (int i = 0; i < 5; ++i) frame();
  EXPECT_EQ(server.requests().size(), 2u);
  setSetting("telemetry.makerTag", "");
  setSetting("telemetry.signKey", "");
}

TEST_F(Telemetry, NamesAndNumbersOfSteps) {
  // The number is filled up with zeros to six digits.
  EXPECT_EQ(ClickStreamType::NameOf(200), "Step_000200");
  EXPECT_EQ(ClickStreamType::ToSdkId().at(101040), 500117);
}

}  // namespace
