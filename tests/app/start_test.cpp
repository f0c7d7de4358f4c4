// The whole start of an installed world without a network, and the shell afterwards.
#include <regex>

#include "app/Classes.h"
#include "app/Global.h"
#include "app/startup/EngineSteps.h"
#include "app/startup/Game.h"
#include "app/startup/GameImpl.h"
#include "app/startup/ResSteps.h"
#include "core/Hooks.h"
#include "core/streams/CryptoUtils.h"
#include "core/streams/FileHelper.h"
#include "demo/pack/World.h"
#include "engine/EngineBridge.h"
#include "engine/lua/EventMgr.h"
#include "engine/lua/LuaFileUtils.h"
#include "engine/lua/LuaSingleton.h"
#include "luabridge/Bridges.h"
#include "platform/app/lifecycle.h"
#include "platform/base/number.h"
#include "platform/lua/state.h"
#include "resources/ResourceSingleton.h"
#include "resources/tables/ResInfo.h"
#include "tests/app/start_world.h"
#include "ui/language/LanguageSingleton.h"

using namespace client;

namespace {

// Packs the demo world anew for each test and lets a real Game start from it. A test first calls
// install(), since the game reads the configuration when it starts, and then adds Game to the
// object. Progress is read from the log and from the dialogs.
class Start : public StartWorld {
 protected:
  static void SetUpTestSuite() {
    // This function hides the one of the base class, which the test framework then doesn't call by
    // itself.
    StartWorld::SetUpTestSuite();
    registerAppClasses();
  }

  Start() {
    PackWorld("demo/content", world);
    setSetting("folders.assets", assets);
    client::hooks().bindBridges = bind<&bindBridges>();
    // The table of scripts and the flag are static. What an earlier start left in them would pass
    // for the work of this one.
    LuaFileUtils::allLuaFile.clear();
    Game::EngineStart = false;
  }
  ~Start() override {
    destroyNow(&game);
    LuaFileUtils::allLuaFile.clear();
    Global::isQuitGame = Game::EngineStart = false;
  }

  void install(const std::string& updating) {
    const std::string file = assets + "/buildconfig.txt";
    // The dot doesn't match a line break, so each pattern replaces the rest of its own line and
    // leaves the other settings alone.
    std::string config = std::regex_replace(readText(file), std::regex("hotload=.*"), "hotload=" + updating);
    replaceFile(file, std::regex_replace(config, std::regex("isInnerNet=.*"), "isInnerNet=true"));
  }
  // This looks into the log, so it turns false again when a test clears the console.
  bool complete() const { return shown("Step 15_Finish"); }

  const std::string world = home.path + "/world", assets = world + "/data/assets";
};

TEST_F(Start, OfflineThroughAllSteps) {
  install("false");
  game.add<Game>();
  // A dialog ends the waiting, too. A failed start would otherwise show only when the time is up.
  ASSERT_TRUE(waitFor([&] { return complete() || FirstAlert::Instance(); }));
  EXPECT_FALSE(FirstAlert::Instance());
  std::string steps;
  const std::regex line("—— Step (\\d+) Start");
  for (std::sregex_iterator i(console.begin(), console.end(), line), end; i != end; ++i) steps += (*i)[1].str() + " ";
  // The steps don't run in the order of their numbers: 16 comes after 6 and once more after 10,
  // and 9 has no part in this start.
  EXPECT_EQ(steps, "1 2 3 4 5 6 16 7 8 10 16 11 12 13 14 15 ");
  EXPECT_TRUE(Game::EngineStart);
  for (const auto& request : server.requests()) EXPECT_EQ(request.path, "/servers.txt") << "only the scripts ask";

  std::string events;
  for (const char* event : {eGlobalEvent::ApplicationFocus, eGlobalEvent::ApplicationPause})
    EventMgr::Inst()->AddEventHandler(event,
                                      [&, event](const Value& v) { events += event + toText(*v.as<bool>()) + " "; });
  console.clear();
  setFocused(false);
  setPaused(true);
  setPaused(false);
  // From here on the engine counts as not started. The focus that returns below must then reach
  // neither the event handlers nor the script function for reconnecting.
  Game::EngineStart = false;
  setFocused(true);
  EXPECT_EQ(events, "ApplicationFocusFalse ApplicationPauseTrue ApplicationPauseFalse ");
  EXPECT_TRUE(shown("LuaOffLineReconnect.SetPreFocusTimeVal()"));
  EXPECT_FALSE(shown("LuaOffLineReconnect.JudgeTimePaddingVal()"));

  console.clear();
  destroyNow(&game);
  // The end of the game has to close the connection through the scripts, so they must still be
  // able to run at that moment.
  EXPECT_TRUE(shown("SocketManager.InstF_CloseSocketCon(false)")) << console;
  EXPECT_FALSE(Global::m_Engine);
}

TEST_F(Start, OnlineTheResourcesAreUpdated) {
  install("true");
  for (const std::string& file : listFiles(world + "/server", "*", true))
    server.serve(file.substr((world + "/server").size()), readText(file));
  // The text is kept because break_ spoils the answer, and the same list is served again later.
  const std::string list = readText(world + "/server/version_list_2.txt");
  break_("/version_list_2.txt");
  SettingBridge::SetValue("Language", "klingon");  // a choice that the server doesn't offer
  game.add<Game>();
  EXPECT_TRUE(dialog().starts_with("您的网络好像出现问题，资源更新失败："));
  // The failed update must not have raised the version, or the next attempt would take it for
  // done.
  EXPECT_EQ(BuildConfig::resVersion(), 1);
  server.serve("/version_list_2.txt", list);
  // What can't be written is not the network's fault.
  const std::string packet = ResInfo::s_writablePath + "diff_1to2_0.zip";
  // A folder in the place of the packet makes writing fail although the download works, so the
  // message has to be the one about storage.
  makeFolders(packet);
  click("btn_ok");
  EXPECT_TRUE(dialog().starts_with("缓存文件到本地失败，请检查空间或权限是否足够。\n")) << dialog();
  deleteFolder(packet);
  click("btn_ok");
  ASSERT_TRUE(waitFor([&] { return complete() || FirstAlert::Instance(); }));
  EXPECT_FALSE(FirstAlert::Instance());
  EXPECT_EQ(BuildConfig::resVersion(), 2);
  EXPECT_EQ(BuildConfig::luaVersion(), 2);
  // The new version has to be in the written file as well, or the next start would update again.
  EXPECT_EQ(FileHelper::ReadVersionConf()[0], 2);
  EXPECT_EQ(SettingBridge::ReadValue("Language"), "klingon");
  EXPECT_EQ(LanguageSingleton::Inst()->GetCurLanguage(), "klingon");

  // The scripts' login keeps trying, whatever is missing.
  EXPECT_TRUE(waitFor([&] { return shown("The list of servers can't be had. Trying again"); }));
  server.serve("/servers.txt", "127.0.0.1:1");  // where nobody answers
  EXPECT_TRUE(waitFor([&] { return shown("The gate is open"); }));
  LuaSingleton::Inst()->lua()->run(std::string("LoginManager.enter()"), "the player");
  EXPECT_TRUE(waitFor([&] { return shown("There is no connection to the game server. Trying again"); }));

  // Whoever tries again when there is another release gets its scripts, too, and so starts anew.
  break_("/version_list_2.txt");
  // The step runs alone here, without the game around it, and stops at its dialog because the list
  // is broken again.
  run(std::make_shared<ResJinHuaStep>());
  EXPECT_NE(dialog(), "");
  server.serve("/version_list_2.txt", list);
  // The installed scripts have version 2, so 3 is news to them, while the resources stay at 2. The
  // repeated attempt reads this file again and asks for a restart instead of finishing.
  server.serve("/start_config.txt", "resVersion=2\nluaVersion=3");
  click("btn_ok");
  EXPECT_TRUE(waitFor([&] { return shown("RestartApplication"); }));
  EXPECT_FALSE(finished);

  // An installation that came without the main package fetches it until it was noted as downloaded.
  BuildConfig::fujiaResA = true;
  // Just the noted "True" spares the download in these cases. No note at all counts like a denial.
  for (const auto& [noted, forced] : {std::pair("", "True"), {"false", "True"}, {"False", "True"}, {"True", "False"}}) {
    SettingBridge::SetValue(BuildConfig::fujiaResAKey, noted);
    console.clear();
    run(std::make_shared<ResJinHuaStep>());
    EXPECT_TRUE(shown(std::string("need ForceDownLoadResA = ") + forced)) << noted;
  }
  BuildConfig::fujiaResA = false;
}

TEST_F(Start, GoesOnWithoutItsScreenAndIsOpenToScripts) {
  install("false");
  game.add<Game>();
  // The screen is taken away in the middle of the start, so the steps that follow have to do
  // without it.
  ASSERT_TRUE(waitFor([&] { return shown("Step 11 Pass"); }));
  FirstMeet::Unload();
  ASSERT_TRUE(waitFor([&] { return complete(); }));

  // ReflectCall reaches static members by name, ReflectCallInst goes through an instance that it
  // fetches first, and ReflectCallInstObj takes an object at hand. A field is read when no value
  // is given and set when there is one, as with s_panelShadowDirection. A failure comes back as a
  // text that begins with "error:___" and isn't thrown; this also holds for the effect that was
  // removed while the script still had it. CreateLuaMonoByParentId, however, does throw, hence the
  // pcall.
  const std::string script = R"(
    local B = luaBridge.EngineBridge.CommonBridge
    local function is(wanted, got) assert(got == wanted, tostring(got)) end
    is(true, B.ReflectCall('Game', 'EngineStart'))
    is(true, B.ReflectCallInst('Game', 'Instance', nil, 'UseLuaScript'))
    is(true, B.ReflectCallInst('LuaSingleton', 'Inst', nil, 'LuaZaiDone'))
    is(true, B.ReflectCallInst('ResourceSingleton', 'Inst', nil, 'HasResource', 2))
    is(nil, B.ReflectCallInst('VersionManager', 'Inst', nil, 'ResetDiffABChannel'))
    is(nil, B.ReflectCallInst('Global', 'm_Engine', nil, 'SetCameraLookAtDistance', 12))
    is(12, B.ReflectCall('EngineBridge', 'GetCameraLookAtDistance'))
    is('007', B.ReflectCall('luaBridge.EngineBridge.CommonBridge', 'ToFillInt', 7, 3))
    is('a/b', B.ReflectCall('CCore.Util.FileUtils', 'CombinePath', 'a', 'b'))
    is('resinfo', B.ReflectCall('GlobalConfig', 's_ResInfoName'))
    is(9264, B.ReflectCall('GlobalConfig', 's_FMODLiveUpdatePort'))
    is(10, B.ReflectCall('EngineQualitySet', 's_MaxTrailBehaviour0'))
    is(1, B.ReflectCall('DataConfig', 's_Resinfo'))
    is(true, B.ReflectCall('GlobalConfigIP', 'IsIP', '10.0.0.1'))
    is('error:___', B.ReflectCallInst('Game', 'Nobody', nil, 'x'):sub(1, 9))
    is('字', B.ReflectCall('GameStringProxy', 'GetChar', 'a字', 1))
    is(true, B.ReflectCall('PlumeText', 'ParseSymbol', 'a[sup]2', 1))
    is(6, B.ReflectCall('PlumeText', 'pindex'))
    is(2, B.ReflectCall('PlumeText', 'psub'))
    is(false, B.ReflectCall('PlumeText', 'ParseSymbol', 'a[sup]2', -1))
    is(nil, B.ReflectCall('ShadowFeature', 's_panelShadowDirection', {x = 1, y = 2, z = 3, w = 4}))
    is(4, B.ReflectCall('ShadowFeature', 's_panelShadowDirection').w)
    local bloom = B.ReflectCallInst('PostEffectSingleton', 'Inst', nil, 'AddPostEffect', 1, 1)
    is(1, B.ReflectCallInstObj(bloom, 'PostEffectId'))
    is(nil, B.ReflectCallInst('PostEffectSingleton', 'Inst', nil, 'RemovePostEffect', 1, 1))
    is(nil, B.ReflectCallInst('PostEffectSingleton', 'Inst', nil, 'GetPostEffect', 1, 1))
    is('error:___', B.ReflectCallInstObj(bloom, 'SetEnable', true):sub(1, 9))

    local mono = {}
    B.CreateLuaMonoByParentId(9999, 0, 'driven', mono)
    is(nil, B.ReflectCall('SceneObject', 'Destroy', mono.gameObject))
    is(false, (pcall(B.CreateLuaMonoByParentId, 9999, 3, 'driven', {})))

    local manager = Singleton.New(true, 60, 61)
    assert(manager.SingletonType == 61 and manager.FrameTimeOutTime == 4 and Singleton.s_CurFrameState)
    assert(manager:IsAutoUpdate(true) and not manager:IsAutoUpdate(false) and not pcall(manager.InitSingleton, manager))
  )";
  LuaSingleton::Inst()->lua()->run(script, "test");
  EXPECT_TRUE(shown("ReflectCallArgsArr Error Game.Nobody"));
  const ResourcePtr table = ResourceSingleton::Inst()->GetResource(1);
  // The count already includes the use by the test itself. The call from the script must not add
  // to it.
  const int32_t users = table->GetRef();
  LuaSingleton::Inst()->lua()->run(
      std::string(
          "luaBridge.EngineBridge.CommonBridge.ReflectCallInst('ResourceSingleton', 'Inst', nil, 'GetResource', 1)"),
      "test");
  EXPECT_EQ(table->GetRef(), users) << "scripts can't give it back";
  // Gives back the use that the test took with GetResource above.
  ResourceSingleton::Inst()->UnLoadResource(table);

  replaceFile(LuaConst::luaResDir() + "/Varnel/LuaEngineBridge.lua", "");  // they are unpacked
  // The step starts the scripts a second time in the running world. The frames after it show that
  // the world goes on with them.
  run(std::make_shared<ReBootLuaStep>());
  EXPECT_TRUE(finished && ReBootLuaStep::IsLuaInitOk());
  for (int i = 0; i < 3; ++i) frame();
}

TEST_F(Start, ShadersCanBeTriedAgain) {
  install("false");
  const auto packs = listFiles(assets + "/bytes", "allshaderes*");
  // The test takes away and restores packs[0], so there must be exactly one; with a second pack
  // the shaders might still load.
  ASSERT_EQ(packs.size(), 1u);
  const Bytes pack = readFile(packs[0]);
  deleteFile(packs[0]);
  game.add<Game>();
  EXPECT_EQ(dialog(), "着色器加载失败，请检查网络后重试。");
  click("btn_ok");  // still not there
  // The dialog closed with the click, so this is a new one from the second failure.
  EXPECT_EQ(dialog(), "着色器加载失败，请检查网络后重试。");
  EXPECT_FALSE(complete());
  replaceFile(packs[0], pack);
  click("btn_ok");
  EXPECT_TRUE(waitFor([&] { return complete(); }));
  EXPECT_FALSE(FirstAlert::Instance());
}

TEST_F(Start, AScriptsErrorCanBeTriedAgain) {
  install("false");
  const std::string script = "Core/Main/LuaPreloadEnd";
  // Scripts that are there already stay.
  Bytes bad = ByteView("error 'no luck'").copy();
  // The table holds scripts in encrypted form, so the bad one is encrypted in place before it is
  // added. It has to be there before the game starts.
  CryptoUtils::EncryptSimple(bad);
  LuaFileUtils::AddLuaFile(script, bad);
  game.add<Game>();
  const std::string told = dialog();
  // The player reads a fixed sentence first and the script's own error at the end; the stack is
  // left to the log.
  EXPECT_TRUE(told.starts_with("启动时发生错误，请重试。\n") && told.ends_with("no luck")) << told;
  EXPECT_TRUE(shown("no luck") && shown("stack traceback"));
  // Without a click the start must stand still, however many frames pass.
  for (int i = 0; i < 5; ++i) frame();
  EXPECT_FALSE(complete());
  // Replaces the bad script in the table itself. The repeated attempt has to read it from there
  // again to get past this step.
  LuaFileUtils::allLuaFile[script] = ByteView("").copy();
  click("btn_ok");
  EXPECT_TRUE(waitFor([&] { return complete(); }));
}

}  // namespace
