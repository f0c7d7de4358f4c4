// The phone and the publisher's SDK as scripts call them.
#include <gtest/gtest.h>

#include "app/log/LogCatch.h"
#include "app/phone/PhoneMsgReceiver.h"
#include "app/sdk/SyloSDKInterface.h"
#include "core/config/BuildConfig.h"
#include "luabridge/Bridges.h"
#include "luabridge/system/PhoneBridges.h"
#include "platform/app/settings.h"
#include "platform/base/log.h"
#include "platform/object/scene_object.h"
#include "platform/phone/plugin.h"
#include "tests/platform/app/temp_home.h"

using namespace client;

namespace {

// Scripts call the phone through a plug-in whose answers come from a JSON script that a test sets.
// The plug-in script and the platform setting are global, so the destructor puts both back.
struct PhoneBridges : testing::Test {
  PhoneBridges() {
    bindBridges(lua);
    lua.run("phone = luaBridge.phonebridge.PhoneHelperBridge sdk = luaBridge.phonebridge.SyloSDKBridge", "test");
    logged().add(listener);
  }
  ~PhoneBridges() override {
    logged().remove(listener);
    plugin::setScript(plugin::defaultScript());
    setSetting("platform", "");
  }
  // The result, or "error".
  std::string eval(const std::string& expression) {
    // The and/or form is sound because tostring gives a text even for nil and false, so 'error'
    // appears only when pcall failed. A result of false reads "false".
    lua.run("local ok, v = pcall(function() return " + expression + " end) result = ok and tostring(v) or 'error'",
            "test");
    return lua.globals().get<std::string>("result");
  }
  void expect(std::initializer_list<std::pair<const char*, const char*>> cases) {
    for (const auto& [expression, result] : cases) EXPECT_EQ(eval(expression), result) << expression;
  }
  // What the plug-in notes when it is called: method and first argument.
  std::string calls(const std::string& expression) {
    // Clearing first leaves only the records of this one call.
    console.clear();
    EXPECT_NE(eval(expression), "error") << expression;
    std::string heard;
    // The prefix "plug-in: " has 9 characters. Each find lands on a prefix, the text after it up
    // to the line's end is taken, and at moves past the prefix before the next search. The
    // listener ends each record with a line break, so there is an end to find. Several calls are
    // joined without a separator.
    for (size_t at = 0; (at = console.find("plug-in: ", at)) != console.npos; at += 9)
      heard += console.substr(at + 9, console.find('\n', at) - at - 9);
    return heard;
  }

  // Declared first, so the temporary home is there before the Lua state and goes after it.
  TempHome home;
  LuaState lua;
  std::string console;
  const LogEvent::Handler listener = [this](const std::string& text, const std::string&, LogKind) {
    console += text + "\n";
  };
};

TEST_F(PhoneBridges, ThePhoneAnswersScripts) {
  // "int", "long" and "text" give the type and value of an answer, and "do": "log" makes the
  // plug-in write the call to the log, where calls() finds it. A method that isn't listed fails.
  plugin::setScript(parseJson(R"({
    "GetFreeDiskSpace": {"long": 4294967297}, "GetSubMemoryLine": {"long": 3145728}, "GetScreenWidth": {"int": 2340},
    "getSdkVersion": {"int": 30}, "ask": {"text": "yes"},
    "say": {"do": "log"}, "setBrightness": {"do": "log"}, "ShareImageByBitMap": {"do": "log"}})"));
  // A size beyond an int is held at 2147483647; cut to 32 bits, 4294967297 would read as 1.
  // 3145728 / 1024 gives 3072, handed over as a text. GetScreenWidth belongs to an instance, so it
  // fails on the table itself and works after phone.new(). CallStaticParmReturn turns a failure
  // into nil and leaves the reason in CurCallError, whereas CallStatic raises it. Too few
  // arguments are an error as well.
  expect({{"phone.GetFreeDiskSpace()", "2147483647"},
          {"phone.GetSubMemoryLine() .. type(phone.GetSubMemoryLine())", "3072string"},
          {"phone.GetCurUseMemorySize()", "error"},  // this phone can't tell
          {"phone.GetAndroidSdkVersion()", "30"},
          {"phone.GetAndroidSDKVersion", "nil"},
          {"phone.GetScreenWidth()", "error"},
          {"phone.new():GetScreenWidth()", "2340"},
          {"phone.CallStaticParmReturn('ask', 5)", "yes"},
          {"phone.CallStaticParmReturn('other', nil)", "nil"},
          {"phone.CurCallError():match('^phonehelper other:')", "phonehelper other:"},
          {"phone.CallStatic('ThrowException')", "error"},
          {"phone.OpenMovie('a.mp4')", "error"},
          {"phone.SDKKe('a', 'b', 1.5, 'c', 'd', 'e', 'f')", "nil"},
          {"phone.SDKKe('a')", "error"},
          {"phone.CallWinSDKInfoValue('a', 'b', 1, 'c')", "error"},
          {"phone.RequestPermission('a')", "true"},
          {"phone.isFocus", "true"}});
  EXPECT_EQ(calls("phone.CallStaticParm('say', 5)"), "say(5)");
  // The fraction is cut off, not rounded.
  EXPECT_EQ(calls("phone.setBrightness(2.7)"), "setBrightness(2)");
  // The three arguments travel as one text joined by *. With an empty path the plug-in isn't
  // called at all.
  EXPECT_EQ(calls("phone.ShareImageByBitMap('/a.png', 1, 2)"), "ShareImageByBitMap(/a.png*1*2)");
  EXPECT_EQ(calls("phone.ShareImageByBitMap('', 1, 2)"), "");

  // On Windows the plug-in's script no longer counts: the memory is 2048 instead of 3072, and
  // OpenMovie does nothing where it raised an error before.
  setSetting("platform", "windows");
  expect({{"phone.GetSubMemoryLine()", "2048"}, {"phone.isAndroid()", "false"}, {"phone.OpenMovie('a.mp4')", "nil"}});

  lua.run("luaBridge.phonebridge.PhoneReceiverBridge.setReceiveCommon(7)", "test");
  // Reads the id that the script set and puts the static field back to 0 in one step.
  EXPECT_EQ(std::exchange(PhoneMsgReceiver::cbReceiveCommonId, 0), 7);
}

TEST_F(PhoneBridges, ThePublishersSdk) {
  Json script = parseJson(R"({"GetUUIDSylox": {"text": "u"}, "GetPlayGameServiceSylox": {"int": 2}})");
  // These methods only have to be noted when called, so they share one entry that logs.
  for (const char* method :
       {"LoginSylox", "LogoutSylox", "ShowWebViewSylox", "SetUserNameInCitrel", "DisplayLeaderboardSylox",
        "SetAchievementSylox", "SubmitLeaderboardScoreSylox", "SetPushNotificationSylox", "any"})
    script.set(method, parseJson(R"({"do": "log"})"));
  plugin::setScript(script);
  // GetADIDSylox isn't in the script: the caller gets an empty text, and the failure shows in the
  // log. Arguments are checked for number and type, so a second one for Login or a 1 in place of a
  // boolean is an error.
  expect({{"sdk.GetUUID()", "u"},
          {"sdk.GetPlayGameService()", "2"},
          {"sdk.GetADID()", ""},
          {"sdk.IsConnectedPlayGameService()", "false"},
          {"sdk.Login('GOOGLE', 1)", "error"},
          {"sdk.ShowEvent(1)", "error"},
          {"sdk.SetPushNotification(1, true, true, true)", "error"},
          {"sdk.ShowCoupon(nil)", "error"}});
  EXPECT_NE(console.find("phonehelper GetADIDSylox:"), std::string::npos);

  EXPECT_EQ(calls("sdk.Login('GOOGLE')"), "LoginSylox(GOOGLE)");
  // Only the first argument appears in the record, here cut from 2.9 to 2.
  EXPECT_EQ(calls("sdk.Logout(2.9, 'GOOGLE')"), "LogoutSylox(2)");
  // A boolean reaches the plug-in spelled True, with a capital.
  EXPECT_EQ(calls("sdk.SetPushNotification(true, false, true, true)"), "SetPushNotificationSylox(True)");
  EXPECT_EQ(calls("sdk.SetUsernameInCitrel('Lin')"), "SetUserNameInCitrel(Lin)");
  EXPECT_EQ(calls("sdk.DisplayLeaderboard('b', 1)"), "DisplayLeaderboardSylox(b)");
  EXPECT_EQ(calls("sdk.SetAchievement('a', 50)"), "SetAchievementSylox()");
  EXPECT_EQ(calls("sdk.SubmitLeaderboardScore('b', 5)"), "SubmitLeaderboardScoreSylox(b)");
  EXPECT_EQ(calls("sdk.CallStaticParm('any', 5)"), "any(5)");
  EXPECT_EQ(calls("sdk.InitializeBilingStore('{}')"), "");
  EXPECT_EQ(calls("sdk.ShowNotice()"), "ShowWebViewSylox(notice)");
  EXPECT_NE(console.find("propertyJsonText:{'language':'en'}"), std::string::npos);
  // The language is put in at each closing brace. {'a':{}} has two of them, so the expected text
  // carries it twice.
  EXPECT_EQ(calls("sdk.ShowCoupon(\"{'a':{}}\")"), "ShowWebViewSylox(coupon)");
  EXPECT_NE(console.find("propertyJsonText:{'a':{;'language':'en'};'language':'en'}"), std::string::npos);

  // Without the phone the getters fall back to an empty text and 0, and Login quietly does
  // nothing.
  setSetting("platform", "windows");
  expect({{"sdk.GetUUID()", ""}, {"sdk.GetPlayGameService()", "0"}, {"sdk.Login('GOOGLE')", "nil"}});
}

TEST_F(PhoneBridges, Editions) {
  // With sdkType 0 the package doesn't matter and the type is 0. Otherwise the name decides:
  // roredo is 1, roredo_cbt and wox_3rd are 2. The comparison minds capitals, so Roredo is 0, just
  // like an empty name.
  struct Case {
    int32_t sdk;
    const char* package;
    int32_t type;
  };
  for (const Case& c : {Case{0, "roredo", 0},
                        {1, "roredo", 1},
                        {1, "roredo_cbt", 2},
                        {1, "wox_3rd", 2},
                        {1, "Roredo", 0},
                        {1, "", 0}}) {
    BuildConfig::sdkType = c.sdk;
    BuildConfig::hw_packageName = c.package;
    EXPECT_EQ(SyloSDKInterface::KoreaType(), c.type) << c.package;
  }
  // Both fields are static and would keep the values of the last case.
  BuildConfig::sdkType = 1;
  BuildConfig::hw_packageName = "";
}

TEST_F(PhoneBridges, TheLogCatcher) {
  SceneObject* const game = SceneObject::make("Game");
  lua.run("catcher = CCore.Log.LogCatch", "test");
  // Scripts see nil until the component has been added to an object.
  EXPECT_EQ(eval("catcher.Instance"), "nil");
  game->add<LogCatch>();
  logError("oops");
  expect({{"catcher.logEnabled", "true"},
          {"catcher.Instance.maxFrameLogNum", "100"},
          {"catcher.Instance.lastLogStrings[1]", "oops"},
          {"catcher.Instance:IsUpLoad()", "false"},
          {"catcher.Instance:SetPlayerID(true)", "error"}});
  // Scripts can write to these fields, so the catcher can't rely on its own index: with an empty
  // list and an index of -7 the next error must still be taken without a crash.
  lua.run("catcher.Instance.lastLogStrings = {} catcher.Instance._sameLogSetIdx = -7", "test");
  logError("again");  // whatever scripts have left there
  destroyNow(game);
}

TEST_F(PhoneBridges, StepsOfTheStart) {
  lua.run("steps = CCore.ClickStream.ClickStreamType", "test");
  // The names are no guide to the numbers: Step_1150999 is 1159999. A step that doesn't exist
  // reads as nil without an error.
  expect({{"steps.Step_1 .. ' ' .. steps.Step_000403 .. ' ' .. steps.Step_1150999", "1 403 1159999"},
          {"steps.Step_180511", "nil"},
          {"steps.ToSdkId[200]", "500002"}});
}

}  // namespace
