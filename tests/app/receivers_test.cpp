// What the phone's plug-in reports, on its way to the scripts.
#include "app/Global.h"
#include "app/phone/PhoneInterface.h"
#include "app/phone/PhoneMsgReceiver.h"
#include "app/phone/SafeAreaUtils.h"
#include "app/sdk/SyloMsgReceiver.h"
#include "core/ShellHooks.h"
#include "core/config/BuildConfig.h"
#include "engine/lua/CallBackManager.h"
#include "platform/app/loop.h"
#include "platform/app/screen.h"
#include "platform/app/time.h"
#include "platform/app/window.h"
#include "platform/object/message.h"
#include "platform/phone/plugin.h"
#include "tests/engine/scripts.h"
#include "tests/platform/object/world.h"

using namespace client;

namespace {

// Puts both receivers on the object "Game" and gives the scripts tables that merely note their
// calls, such as "phone.OnPayResult paid". A message thus takes its real way from the posting to
// the scripts, and a test compares the note that comes out. Some answers go straight to these
// tables, others wait in the CallBackManager under the id of a callback.
struct Receivers : Scripts {
  Receivers() {
    // With a fixed step of 0.1 s, the numbers of frames in the tests stand for times: 16 frames
    // are 1.6 s.
    setManualStep(0.1);
    game.add<PhoneMsgReceiver>();
    game.add<SyloMsgReceiver>();
    start();
    run("LuaPhoneReceive, LuaSyloReceive = noting 'phone', noting 'sylo' CsCallLuaMgr.InitLuaTable()");
    logged().add(listener);
  }
  ~Receivers() override {
    logged().remove(listener);
    plugin::setScript(plugin::defaultScript());
    // The ids and flags are static. An id left behind would let the login data of the next test
    // reach a callback that it didn't ask for.
    PhoneMsgReceiver::cbidReceiveGeTuiCid = PhoneMsgReceiver::cbidReceiveLoginData = 0;
    PhoneMsgReceiver::cbReceiveCommonId = 0;
    Global::isEnterGame = Global::isLowBrightness = BuildConfig::isInnerNet = false;
    PhoneInterface::IsWaitSdkInitSuccLogin = false;
    destroyEverything();
    freeDeadMemory();
    setManualStep(0);
  }
  // The scripts' notes of what came of a message.
  std::string hear(const std::string& method, const std::string& text) {
    // The frame delivers the message, and the update after it hands over the callbacks that were
    // queued meanwhile. Without the update, answers that go by an id would be missing from the
    // notes.
    post("Game", method, text);
    runFrame();
    CallBackManager::Inst()->SingletonUpdate(0, 0);
    return notes();
  }
  static void frames(int count) {
    while (count-- > 0) runFrame();
  }
  // Counts how often a text was logged, which also serves to prove that a secret was not logged at
  // all.
  int shown(const std::string& text) const {
    int count = 0;
    for (size_t at = 0; (at = console.find(text, at)) != console.npos; ++at) ++count;
    return count;
  }

  SceneObject& game = *SceneObject::make("Game");
  std::string console;
  const LogEvent::Handler listener = [this](const std::string& text, const std::string&, LogKind) {
    console += text + "\n";
  };
};

TEST_F(Receivers, NewsOfThePhone) {
  struct Case {
    const char *method, *text, *notes;
  };
  const auto check = [&](std::initializer_list<Case> cases) {
    for (const Case& c : cases) EXPECT_EQ(hear(c.method, c.text), c.notes) << c.method << " " << c.text;
  };
  // Before the game is entered and without callback ids, the net state and the login data lead
  // nowhere and yet raise no fault. Several messages reach the scripts under another name:
  // OnReceiveCancelLogin, for one, arrives as OnBackToGameLogin.
  check({{"OnReceiveNetState", "3", ""},
         {"OnReceiveLoginData", "token", ""},
         {"OnPayResult", "paid", "phone.OnPayResult paid"},
         {"OnReceiveChangeAccount", "a", "phone.OnReceiveSwitchAccount a"},
         {"OnReceiveCancelLogin", "", "phone.OnBackToGameLogin"},
         {"OnWebUrl", "https://x/y?login=secret", "phone.OnWebUrl https://x/y?login=secret"},
         {"OnReceiveAudioPermission", "1", "phone.OnReceiveAudioState 1"},
         {"OnReceiveBrightnessPermission", "0", ""},
         {"OnReceiveScanResult", "code", ""}});
  // The scripts get the address with its query, but the log must not show the query.
  EXPECT_EQ(shown("secret"), 0);
  EXPECT_FALSE(Global::isLowBrightness);
  EXPECT_EQ(faults, "");

  Global::isEnterGame = true;
  PhoneMsgReceiver::cbidReceiveLoginData = 5;
  PhoneMsgReceiver::cbReceiveCommonId = 7;
  // The ids set above come back in intBuffer0 and the text in stringBuffer0. OnReceiveNetChange
  // has no id of its own: it uses the common one, 7, and puts its name before the text. An empty
  // net state is dropped without a fault.
  check({{"OnReceiveNetState", "3", "phone.OnReceiveNetState 3"},
         {"OnReceiveNetState", "", ""},
         {"OnReceiveLoginData", "token", "CallStringDelegateList 1; intBuffer0=5 stringBuffer0=token"},
         {"OnReceiveCommonCallBack", "share 1 2", "CallStringDelegateList 1; intBuffer0=7 stringBuffer0=share 1 2"},
         {"OnReceiveNetChange", "2", "CallStringDelegateList 1; intBuffer0=7 stringBuffer0=OnReceiveNetChange 2"},
         {"OnReceiveBrightnessPermission", "1", ""}});
  EXPECT_TRUE(Global::isLowBrightness);
  EXPECT_EQ(faults, "");
  EXPECT_EQ(shown("token"), 0);

  // Each of these expects a text of a certain form. One that can't be read has to leave a fault
  // and must not reach the scripts.
  for (const char* method : {"OnReceiveNetState", "OnReceiveBrightnessPermission", "OnReceiveCommonCallBack"}) {
    faults.clear();
    EXPECT_EQ(hear(method, "nonsense"), "");
    EXPECT_NE(faults, "") << method;
  }
}

// The first start of the SDK fails, the second works, and the login that waited goes on.
TEST_F(Receivers, ALoginWaitsForTheSdk) {
  // This SDK is never ready, and each attempt to start it reports failure by a message, which
  // arrives with a later frame.
  plugin::setScript(parseJson(R"({
    "GetPXSDKInitStatus": {"int": 0}, "initPXSDK": {"send": [{"method": "OnReceiveSdkInitStatus", "text": "0"}]}})"));
  PhoneInterface::Login();
  PhoneInterface::Login();  // the player taps twice
  frames(2);
  // Both taps lead to a failed start, but together they plan a single new attempt. Otherwise each
  // further tap would add one more.
  EXPECT_EQ(shown("OnReceiveSdkInitStatus result = 0"), 2);
  EXPECT_EQ(shown("do DelayInitSdk"), 1);
  plugin::setScript(plugin::defaultScript());
  // The id has to be set before the login goes on, as the login data is passed on under it.
  PhoneMsgReceiver::cbidReceiveLoginData = 5;
  frames(16);
  EXPECT_EQ(shown("OnReceiveSdkInitStatus result = 1"), 1);
  // The SDK is ready by now, but the login still waits. It follows within the next 20 frames,
  // which clears the flag.
  EXPECT_TRUE(PhoneInterface::IsWaitSdkInitSuccLogin);
  frames(20);
  EXPECT_FALSE(PhoneInterface::IsWaitSdkInitSuccLogin);
  CallBackManager::Inst()->SingletonUpdate(0, 0);
  EXPECT_TRUE(notes().starts_with("CallStringDelegateList 1; intBuffer0=5 stringBuffer0={\"uid\""));

  // With this flag a failure plans no new attempt, so the count stays at the one from above.
  BuildConfig::isInnerNet = true;
  hear("OnReceiveSdkInitStatus", "0");
  EXPECT_EQ(shown("do DelayInitSdk"), 1);  // not again
}

TEST_F(Receivers, AResizedDisplayIsMeasuredAnew) {
  setWindowSize(1280, 720);
  SafeAreaUtils::OnDisplayChanged();
  SafeAreaUtils::ResetResolution();
  // The frame lets the receiver see the starting size before the hook begins to count, so that
  // only the change below is counted.
  runFrame();
  int fitted = 0;
  shellHooks().refitInterface = [&] { ++fitted; };
  setWindowSize(2048, 1536);
  // One frame is enough to notice the new size: 2048 x 1536 is narrower than 16:9, so the picture
  // becomes 1280 x 960.
  frames(1);
  EXPECT_EQ(screenHeight(), 960);
  EXPECT_EQ(Global::originalScreenSize, Vec2(2048, 1536));
  EXPECT_EQ(fitted, 1);
  frames(4);
  EXPECT_EQ(fitted, 2);  // once more, when the display has settled
  // The hook refers to a local variable and has to go before the display changes back, which would
  // call it again.
  shellHooks() = {};
  setWindowSize(1280, 720);
  SafeAreaUtils::OnDisplayChanged();
  SafeAreaUtils::ResetResolution();
  runFrame();
}

// --- The publisher's SDK

std::string general(int result, int code, const std::string& more = "") {
  // Builds the usual answer: an outer ResultCode and an inner return_code. The addition is raw
  // JSON that must begin with its own comma: general(1, 1, ",\"total_count\":0") ends in
  // "Response":{"return_code":1,"total_count":0}}.
  return R"({"ResultCode":)" + std::to_string(result) + R"(,"ErrorDescription":null,"Response":{"return_code":)" +
         std::to_string(code) + more + "}}";
}

TEST_F(Receivers, AnswersOfThePublishersSdk) {
  const std::string account = R"(,"game_account_no":9,"login_token":"TOKEN")";
  const std::string bill = R"({"result_code":1,"transaction_id":"t1","product_id":"p1","receipt":"RECEIPT"})";
  const std::string badBill = R"({"result_code":2,"product_id":"p1"})";
  const std::string two = R"(,"total_count":2,"items":[{"product_id":"p1"},{"product_id":null}])";
  struct Case {
    std::string callback, text, lua;  // what follows the text itself; "-": the scripts hear nothing
    bool fault = false;
  };
  // A login succeeds when both codes are 1; a failed one reports account 0 and an empty token.
  // ChangePartner passes on the inner code, 90105, but gives 0 when the outer one already failed.
  // Types are strict: an account number written as text is a fault, while a product id of null
  // becomes an empty text.
  const Case cases[] = {
      {"Initialize", general(1, 1), "CallBackSyloInitialize # true "},
      {"Initialize", R"({"ResultCode":100101,"ErrorDescription":"no"})", "CallBackSyloInitialize # false no"},
      {"Initialize", R"({"ResultCode":1})", "-", true},
      {"Login", general(1, 1, account), "CallBackSyloLogin # true 9 TOKEN"},
      {"PersistLogin", general(1, 90104), "CallBackSyloPersistLogin # false 0 "},
      {"Login", R"({"ResultCode":1,"ErrorDescription":""})", "CallBackSyloLogin # false 0 "},
      {"Login", general(1, 1, R"(,"game_account_no":"9","login_token":"TOKEN")"), "-", true},
      {"Login", "TOKEN", "-", true},
      {"Logout", "{}", "CallBackSyloLogout #"},
      {"GetAccountInfo", general(2, 1, R"(,"auth_block":true)"), "CallBackSyloGetAccountInfo # true"},
      {"GetAccountInfo", general(1, 1), "-", true},
      {"ChangePartner", general(1, 90105), "CallBackSyloChangePartner # false 90105"},
      {"ChangePartner", general(100110, 1), "CallBackSyloChangePartner # false 0"},
      {"GetBillingProduct", general(1, 1, two), R"(CallBackSyloGetBillingProduct # {"product_id_list":["p1",""]})"},
      {"GetBillingProduct", general(1, 1, R"(,"total_count":0)"), "CallBackSyloGetBillingProduct # "},
      {"PurcaseProduct", bill, "CallBackSyloPurcaseProduct # p1"},
      {"PurcaseProduct", badBill, "CallBackSyloPurcaseProduct # "},
      {"PurcaseProduct", "", "-", true},
      {"ConsumeProduct", R"({"result_code":1,"transaction_id":"t1"})", "CallBackConsumeProduct # t1"},
      {"SetBillingStore", general(2, 1), "-"},
      {"SetBillingStore", general(1, 0), "CallBackSyloSetBillingStore #"},
      {"GameCenterUserStatusChange", R"({"is_logout":true})", "CallBackSyloGameCenterUserStatusChange # true"},
      {"GameCenterUserStatusChange", "{}", "-", true},
      {"DisconnectPlayGameService", "x", "CallBackSyloConnectPlayGameService #"},
      {"OnBackPressed", "x", "CallBackOnBackPressed"},
      {"KaKaoGuildChat", "x", "CallBackKakao CallBackKaKaoGuildChat #"},
      {"ShowNotice", "x", "-"},
  };
  for (const Case& c : cases) {
    faults.clear();
    std::string expected = c.lua == "-" ? "" : "sylo." + c.lua;
    // The mark stands for the message itself: "CallBackSyloLogout #" with the text "{}" is
    // expected as "sylo.CallBackSyloLogout {}".
    if (const size_t at = expected.find('#'); at != expected.npos) expected.replace(at, 1, c.text);
    EXPECT_EQ(hear("ReceivedCallBack" + c.callback, c.text), expected) << c.callback;
    // A text that can't be read must leave a fault. Silence alone is no proof, since some valid
    // answers are also kept from the scripts.
    EXPECT_EQ(faults.empty(), !c.fault) << c.callback << ": " << faults;
  }

  // The list arrives as a table in the second argument, so this function notes its length and then
  // each item. The items are JSON texts, written anew without the spaces they came with.
  run("LuaSyloReceive.CallBackUnconsumedProducts = function(json, all) note(#all, unpack(all)) end");
  EXPECT_EQ(hear("ReceivedCallBackUnconsumedProducts",
                 R"({"result_code":1,"error_description":"","unconsumed_list":[{"a": 1, "b":2},{}]})"),
            R"(2 {"a":1,"b":2} {})");
  // A result code other than 1 empties the list, although the message holds one item.
  EXPECT_EQ(
      hear("ReceivedCallBackUnconsumedProducts", R"({"result_code":2,"error_description":"","unconsumed_list":[{}]})"),
      "0");
  EXPECT_EQ(shown("ReceivedCallBackLogin result = True"), 2);  // one of them could not be read further
  // This covers the login whose whole text is TOKEN, too: the fault about it must not quote what
  // couldn't be read.
  EXPECT_EQ(shown("TOKEN"), 0);
  EXPECT_EQ(shown("RECEIPT"), 0);
}

}  // namespace
