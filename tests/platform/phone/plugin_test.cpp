/*
 * Calls plugin methods by name and checks the typed answers, the errors and the messages that come
 * back to scene objects. Answers follow a script that setScript replaces, and the fixture puts the
 * default one back after each test. Messages reach Receiver's registered methods, which note them
 * in heard, and they arrive while runFrame runs, not inside the call that causes them.
 */
#include "platform/phone/plugin.h"

#include <gtest/gtest.h>

#include "platform/app/loop.h"
#include "platform/app/time.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

using namespace platform;
using plugin::Result;

namespace {

std::vector<std::string> heard;

struct Receiver : Component {
  void OnReceiveSdkInitStatus(std::string text) { heard.push_back("init " + text); }
  void OnReceiveLoginData(std::string text) { heard.push_back("login " + text); }
  void OnBrightnessChange() { heard.push_back("brightness"); }
  static void describe(ClassOf<Receiver>& c) {
    c.name("Receiver").base<Component>();
    c.msg("OnReceiveSdkInitStatus", &Receiver::OnReceiveSdkInitStatus);
    c.msg("OnReceiveLoginData", &Receiver::OnReceiveLoginData);
    c.msg("OnBrightnessChange", &Receiver::OnBrightnessChange);
  }
};

struct PluginTest : testing::Test {
  PluginTest() {
    heard.clear();
    // One frame is shorter than the login's delay of 0.1 s and two are longer: 0.06, then 0.12 s.
    setManualStep(0.06);
  }
  ~PluginTest() override {
    plugin::setScript(plugin::defaultScript());
    setManualStep(0);
  }
};

Value ask(const char* method, Result kind, ValueList arguments = {}) {
  return plugin::call("com.pomex.pomex.newplugin.CorvaInterface", method, arguments, kind);
}

}  // namespace

TEST_F(PluginTest, AnswersByType) {
  EXPECT_EQ(ask("getSdkId", Result::Text), Value("x_1001_2002_3003"));
  EXPECT_EQ(ask("GetPXSDKInitStatus", Result::Int32), Value(1));
  EXPECT_EQ(ask("IsHasSomePermission", Result::Bool, {"android.permission.CAMERA"}), Value(true));
  EXPECT_GT(ask("GetFreeDiskSpace", Result::Int64).number(), 0);
  // The clipboard is remembered between calls, and text outside ASCII has to come back unchanged.
  ask("CopyTextToClipboard", Result::None, {"你好"});
  EXPECT_EQ(ask("GetTextFromClipboard", Result::Text), Value("你好"));
}

TEST_F(PluginTest, CallersFindOutWhatItLacks) {
  EXPECT_THROW(ask("ThrowException", Result::None), plugin::CallError);
  // The answer is a text, and asking for it as a number is an error, not a conversion.
  EXPECT_THROW(ask("getSdkId", Result::Int32), plugin::CallError);
  // This script has only getSdkId, so GetScreenWidth below finds no answer and throws.
  plugin::setScript(parseJson(R"({"getSdkId": {"text": "12345"}})"));
  EXPECT_EQ(ask("getSdkId", Result::Text), Value("12345"));
  EXPECT_THROW(ask("GetScreenWidth", Result::Int32), plugin::CallError);
  // A script must be an object with methods as its keys; a list is refused.
  EXPECT_THROW(plugin::setScript(parseJson("[1]")), BadData);
}

TEST_F(PluginTest, SendsItsMessagesBetweenFrames) {
  SceneObject* game = SceneObject::make("Game");
  game->add<Receiver>();
  SceneObject::make("BrightnessSetting")->add<Receiver>();
  runFrame();
  // Called first but heard last, because its answer is delayed.
  ask("SDKLogin", Result::None);
  ask("initPXSDK", Result::None);
  // The object to be told is given by name, so one with that name has to be there when the message
  // arrives.
  ask("registerBrightnessChange", Result::None, {"BrightnessSetting"});
  ask("setScreenBrightness", Result::None, {0.5});
  EXPECT_EQ(ask("getScreenBrightness", Result::Float), Value(0.5f));
  EXPECT_TRUE(heard.empty()) << "never inside the call";
  runFrame();
  EXPECT_EQ(heard, (std::vector<std::string>{"init 1", "brightness"}));
  runFrame();
  // Stops the test here if the message is missing, as heard[2] is read next.
  ASSERT_EQ(heard.size(), 3u) << "a tenth of a second later";
  EXPECT_TRUE(heard[2].starts_with("login {")) << heard[2];
  destroyNow(game);
}
