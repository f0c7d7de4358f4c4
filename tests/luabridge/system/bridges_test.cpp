/*
 * Runs short Lua programs against the bridge tables that bindBridges puts into a fresh Lua state,
 * then compares what comes back with plain text. A test hands an expression to eval, which leaves
 * its text in the Lua global result and reads it from there; longer scripts check themselves with
 * assert. The Lua state belongs to one test, but much of what the bridges touch is static in the
 * program: log switches, settings, the frame clock, BuildConfig and the class registry. Tests that
 * change such state put it back before they end. Where steps stand in a table they run from top to
 * bottom and build on one another.
 */
#include "luabridge/Bridges.h"

#include <gtest/gtest.h>

#include "core/Classes.h"
#include "core/Hooks.h"
#include "core/Records.h"
#include "core/config/BuildConfig.h"
#include "core/storage/SettingBridge.h"
#include "engine/lua/SystemTimerBridge.h"
#include "luabridge/system/BridgeDebuger.h"
#include "luabridge/system/FileUtilBridge.h"
#include "luabridge/system/StringCacheBridge.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/io/main_queue.h"
#include "platform/io/thread.h"
#include "platform/object/phases.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "tests/local_server.h"
#include "tests/platform/app/temp_home.h"
#include "ui/Classes.h"

namespace client {
// A small record for MembersByName, with a map keyed by text and an ordered map keyed by number
// that holds lists of points. Scripts reach into it as prices.sword, which is 30, and
// places[7][2].y, which is 4: the key 7 is kept as a key, while the points of the list count from
// 1.
struct Shelf {
  static inline const std::map<std::string, int32_t> prices{{"sword", 30}};
  static inline const OrderedMap<int32_t, std::vector<Vec2>> places{{7, {{1, 2}, {3, 4}}}};
};
RECORD_FOR_SCRIPTS(Shelf, prices, places)
}  // namespace client

using namespace client;

namespace {

struct Bridges : testing::Test {
  LuaState lua;
  Bridges() { bindBridges(lua); }
  // The inner parentheses cut the expression down to exactly one value. pcall, which answers false
  // and a message, becomes "false", and a call that returns nothing becomes "nil" where a bare
  // tostring() would raise an error. It also means that expression has to be an expression;
  // statements must be wrapped in a function that is called at once.
  std::string eval(const std::string& expression) {
    lua.run("result = tostring((" + expression + "))", "test");
    return lua.globals().get<std::string>("result");
  }
};

}  // namespace

TEST_F(Bridges, DebugLines) {
  std::string lines;
  // The handler has a name because the same object is given to add and later to remove. It writes
  // to the local lines, so it must be taken off before the test returns.
  const LogEvent::Handler hear = [&](const std::string& text, const std::string&, LogKind kind) {
    lines += (kind == LogKind::Info ? "i:" : "e:") + text + ";";
  };
  logged().add(hear);
  // Logging starts switched off, so a and b are dropped while the error c gets through. Once
  // EnableLog is true, d is heard, but e is not because its second argument is false. The warning
  // f arrives as an Info record wrapped in colour tags, and the editor warning g stays silent.
  // SetCorvaLoggerEnable(false) silences even the error h.
  lua.run(R"(
    local log = luaBridge.log.BridgeDebuger
    log.Log('a', true) log.LogWarning('b') log.LogError('c')
    log.EnableLog = true
    log.Log('d', true) log.Log('e', false) log.LogWarning('f') log.LogEditWarning('g')
    log.SetCorvaLoggerEnable(false) log.LogError('h') log.SetCorvaLoggerEnable(true)
    log.EnableLog = false
  )",
          "test");
  logged().remove(hear);
  EXPECT_EQ(lines, "e:c;i:d;i:<color=red>WARNING:f</color>;");
  // The script's assignment reached the static C++ field, and the script has left it off for the
  // tests that follow.
  EXPECT_FALSE(BridgeDebuger::EnableLog);
}

TEST_F(Bridges, TimerMeasuresItsSteps) {
  // With no timer alive the call raises an error instead of answering 0.
  EXPECT_EQ(eval("pcall(luaBridge.EngineBridge.SystemTimerBridge.getRunTime)"), "false");
  // From here each beginFrameTime moves the clock by 33 ms, so the figures below don't depend on
  // the speed of the machine.
  setManualStep(0.033);
  {
    SystemTimerBridge timer;
    float delta = 0;
    // The callback is static but writes to the local delta, so it has to be cleared before this
    // block ends. It is handed both arguments of SingletonUpdate and keeps the second, which is
    // 0.25 after the last update.
    SystemTimerBridge::s_callTimer = [&](float, float dTime) { delta = dTime; };
    beginFrameTime();
    timer.SingletonUpdate(1, 0.5f);
    beginFrameTime();
    beginFrameTime();
    timer.SingletonUpdate(2, 0.25f);
    beginFrameTime();
    // Two frames begin between the two updates: 2 * 33 = 66 ms. The run time covers the four
    // frames begun since the timer was made, 4 * 33 = 132 ms. The tolerance of 1 leaves room for
    // rounding to whole milliseconds.
    EXPECT_NEAR(client::hooks().timerDistance(), 66, 1);
    lua.run("t = luaBridge.EngineBridge.SystemTimerBridge", "test");
    EXPECT_NEAR(std::stoi(eval("t.getTotalTime()")), 99, 1);
    EXPECT_NEAR(std::stoi(eval("t.getRunTime()")), 132, 1);
    EXPECT_EQ(delta, 0.25f);
    SystemTimerBridge::s_callTimer = nullptr;
  }
  // The timer fills this hook while it lives and must empty it when it goes, otherwise the hook
  // would call into a dead object. That is why the check stands outside the block.
  EXPECT_FALSE(client::hooks().timerDistance);
  setManualStep(0);
}

TEST_F(Bridges, StringCache) {
  // The order matters, since the steps share one cache. Adding at index 5 makes an array of 8, and
  // index 8 then answers nil. A negative index and the largest int raise errors, so a script can't
  // ask for a gigantic array. An unknown text has the id -1. After a script puts an empty table in
  // place of the array, adding at 2 makes it grow again. With useStringArr off, the first text
  // under an id stays: 'one' survives 'uno', and the array knows nothing of it.
  const struct {
    const char *expression, *result;
  } steps[] = {
      {"S.AddString(5, 'five')", "nil"},
      {"#S.s_cacheStrArr", "8"},
      {"S.GetString(5)", "five"},
      {"S.GetString(8)", "nil"},
      {"S.RemoveString(5) or S.GetString(5)", "five"},
      {"pcall(S.AddString, -1, 'x')", "false"},
      {"pcall(S.AddString, 2147483647, 'x')", "false"},
      {"S.AddStringToId(3, 'three') or S.GetStringId('three')", "3"},
      {"S.RemoveStringToId(3) or S.GetStringId('three')", "-1"},
      {"(function() S.s_cacheStrArr = {} S.AddString(2, 'two') return S.GetString(2) end)()", "two"},
      {"(function() S.useStringArr = false S.AddString(1, 'one') S.AddString(1, 'uno') return S.GetString(1) end)()",
       "one"},
      {"S.GetStringFromArr(1)", "nil"},
  };
  // S is a Lua global, so it is still there for each later eval.
  lua.run("S = StringCacheBridge", "test");
  for (const auto& s : steps) EXPECT_EQ(eval(s.expression), s.result) << s.expression;
}

TEST_F(Bridges, AppClasses) {
  const TempHome home;
  SettingBridge::Reload();
  // The text 'a\0b' checks that the length travels with the text and a zero byte doesn't end it.
  // EnsureDir answers the parent for 'b/c.txt', whose last part has an extension, but takes 'd' as
  // a folder itself. WriteAllText makes no missing folders, hence the error for 'e/f.txt'. The
  // last argument of FindFileLua is the depth: 0 finds a.txt, 1 also b/f.txt. Reading a missing
  // file gives nil, whereas storing nil as a setting or decoding bad text raises an error.
  // BuildArgs must survive the way from Lua table to C++ and back.
  lua.run(R"(
    local files, more = CCore.Util.FileUtils, luaBridge.utils.FileUtilBridge
    local root = CCore.Login.LoginBridge.GetDirectoryPath() .. 'scripts/'
    assert(files.CreateFile(root, 'a.txt', 'a\0b') and more.ReadFile(root .. 'a.txt') == 'a\0b')
    assert(files.ReadFile(root .. 'none') == nil)
    assert(more.GetFileMd5(root .. 'a.txt') == '70350F6027BCE3713F6B76473084309B')
    assert(more.EnsureDir(root .. 'b/c.txt') == root .. 'b' and more.EnsureDir(root .. 'd') == root .. 'd')
    assert(not pcall(more.WriteAllText, root .. 'e/f.txt', 'x'))
    more.WriteAllText(root .. 'b/f.txt', 'x')
    assert(#more.FindFileLua(root, '*.txt', 0) == 1 and #more.FindFileLua(root, '*.txt', 1) == 2)

    local settings = luaBridge.utils.SettingBridge
    settings.SetValue('name', 'Lin')
    assert(settings.ReadValue('name') == 'Lin' and not pcall(settings.SetValue, 'name', nil))

    local chats, got = CCore.ChatCacheUtil, nil
    chats.AddChannelCache({7, 0}, 1, 2, 3)
    assert(chats.GetChannelCache({7, 0}) == '1,2,3' and chats.CacheLineMax == 50)
    assert(chats.DecodeStr(chats.EecodeStr('图')) == '图' and not pcall(chats.DecodeStr, 'x'))

    local config = CCore.Config.BuildConfig
    config.BuildArgs = {zone = '7'}
    assert(config.GetArgsValue('zone') == '7' and config.BuildArgs.zone == '7')
    LuaArrAccessAPI.Init(true)
    assert(LuaArrAccessAPI.IsLuajit)
  )",
          "test");
}

TEST_F(Bridges, ChangedScriptSources) {
  const TempHome home;
  setSetting("folders.data", home.path);
  replaceFile(home.path + "/Scripts/sourcelua/ui/login/view.lua", "return 1");
  replaceFile(home.path + "/Scripts/sourcelua/main.lua", "return 2");
  // Two files give four texts, so there are two entries for each file.
  EXPECT_EQ(FileUtilBridge::GetAllLuaMD5().size(), 4u);
  // Asking changes the answer: the call remembers what it has reported. The first call names both
  // files, and the second has nothing new to tell.
  EXPECT_EQ(FileUtilBridge::GetChangedLuaFile().size(), 2u);
  EXPECT_EQ(FileUtilBridge::GetChangedLuaFile().size(), 0u);
  sleepFor(0.02);  // file systems know the time only so well
  replaceFile(home.path + "/Scripts/sourcelua/ui/login/view.lua", "return 3");
  // The path below sourcelua comes back as a module name, with dots for slashes and without the
  // ending .lua.
  EXPECT_EQ(FileUtilBridge::GetChangedLuaFile(), std::vector<std::string>{"ui.login.view"});
  setSetting("folders.data", "");
}

TEST_F(Bridges, LogFilesAreUploadedByScripts) {
  const TempHome home;
  LocalServer server;
  server.serve("/log", "");
  // Web requests live on this object, so it must exist before the first upload and may go only
  // after the last.
  SceneObject* const game = SceneObject::make("Game");
  lua.run(R"(
    local log = CCore.Log.CLogLib.CLog
    log.Debug('a record')
    ended = ''
    function upload(url)
      log.UploadFiles(url, '7', function() ended = ended .. 'sent ' end, function() ended = ended .. 'failed ' end)
    end
  )",
          "=test");
  // Waits until either callback has added its word to ended. The callbacks need the main queue and
  // the due work, which nobody else runs here, so the loop runs them itself, for at least 1000 * 5
  // ms before it gives up.
  const auto upload = [&](const char* path) {
    const std::string before = lua.globals().get<std::string>("ended");
    lua.globals().call("upload", server.url(path));
    for (int i = 0; i < 1000 && lua.globals().get<std::string>("ended") == before; ++i) {
      sleepFor(0.005);
      runMainQueue();
      runDueWork();
    }
  };
  upload("/log");
  // Nothing is served at this address, so the second callback must run. As ended is only added to,
  // the final text shows the order and that neither callback ran twice.
  upload("/none");
  EXPECT_EQ(eval("ended"), "sent failed ");
  destroyNow(game);
}

TEST_F(Bridges, MembersByName) {
  // The registry outlives a single test, so each group is registered only if one of its classes
  // can't be found yet.
  if (!findClass("CCore.Config.BuildConfig")) registerClass<BuildConfig>();
  if (!findClass("MathEx")) registerCoreClasses();
  if (!findClass("KerrowLong")) registerCoreRecords();
  if (!findClass("Shelf")) registerRecords<Shelf>();
  // The comma puts both calls under the one if.
  if (!findClass("Localization")) registerLanguageClasses(), registerTextClasses();
  const std::string before = BuildConfig::appVersionStr;
  setLogEnabled(false);
  // Some rows need the ones before them: appVersionStr is set and then read, and the dictionary is
  // loaded before a language is selected and looked up. With a value the call sets a field,
  // without one it reads it. Failures come back as texts that start with the nine characters
  // "error:___". Positions in StringProxy count characters, not bytes, so index 1 of 'a字' is 字.
  // SplitExt with a limit of 2 leaves the rest whole: "b,c" when empty parts are dropped, ",b,c"
  // when they are kept.
  const std::pair<const char*, const char*> cases[] = {
      {"ReflectCall('CCore.Config.BuildConfig', 'appVersionStr', '7.5')", "nil"},
      {"ReflectCall('CCore.Config.BuildConfig', 'appVersionStr')", "7.5"},
      {"ReflectCallArgsArr('CCore.Config.BuildConfig', 'appVersionStr', {'8'})", "nil"},
      {"ReflectCallArgsArr('CCore.Config.BuildConfig', 'appVersionStr', nil)", "8"},
      {"ReflectCall('CCore.Config.BuildConfig', 'none'):sub(1, 9)", "error:___"},
      {"ReflectCall('NoClass', 'none'):sub(1, 9)", "error:___"},
      {"ReflectCallInst('CCore.Config.BuildConfig', 'none', nil, 'none'):sub(1, 9)", "error:___"},
      {"ReflectCall('MathEx', 'ClampInt', 7, 1, 5)", "5"},
      {"ReflectCall('StringProxy', 'ReplaceOne', 'a-b', '-', '+')", "a+b"},
      {"ReflectCall('StringProxy', 'GetAt', 'a字', 1)", "字"},
      {"ReflectCall('StringProxy', 'IsNullOrEmpty', nil)", "true"},
      {"ReflectCall('StringProxy', 'StartsWith', nil, 'a')", "false"},
      {"ReflectCall('StringProxy', 'ToCharArray', 'a字')[2]", "字"},
      {"ReflectCall('StringProxy', 'SplitExt', 'a,,b,c', ',', 1, 2)[2]", "b,c"},
      {"ReflectCall('StringProxy', 'SplitExt', 'a,,b,c', ',', false, 2)[2]", ",b,c"},
      {"ReflectCall('StringProxy', 'ArrToString', {1, 'a'})", "[1,a]"},
      {"ReflectCall('StringProxy', 'ArrToString', nil)", "null"},
      // Vectors, colours and the members of enumerations as scripts hold them.
      {"ReflectCall('MathSafe', 'LerpPoint', {x = 0, y = 0}, {x = 4, y = 8}, 0.5).y", "4"},
      {"ReflectCall('MathEx', 'IntersectPlane', {normal = {0, 1, 0}, distance = 0}, {0, 3, 0}, {0, -1, 0})", "3"},
      {"ReflectCall('MathSafe', 'LerpPoint', {x = 0}, {x = 4, y = 8}, 0.5):sub(1, 9)", "error:___"},
      {"ReflectCall('Any.Space.MathSafe', 'LerpPoint', {0, 0}, {4, 8}, 0.5).y", "4"},
      {"ReflectCall('Vector3DUtils', 'Subdivide', {0, 0, 0}, {6, 0, 0}, 3)[2].x", "4"},
      {"ReflectCall('UtilCompress', 'CompressInZlib', 'abc'):sub(1, 1)", "x"},  // bytes are texts
      {"ReflectCall('LDebug', 'Warning', 'items: ', 3, true, 2)", "nil"},  // takes anything
      {"ReflectCall('ColorEx', 'RED')", "4294901760"},
      {"ReflectCall('Varnel.CommonSystem.DataDefine.DataClass.ColorEx', 'r', 0xFF800000)", "128"},
      {"ReflectCall('ColorEx', 'r', -1):sub(1, 9)", "error:___"},
      {"ReflectCall('ColorEx', 'VectorToColor', {1, 0, 0, 1}).r", "1"},
      {"ReflectCall('ChatFaceLabel', 'GetFaceIndex', '好#f0', 1)", "nil"},
      {"ReflectCall('ChatFaceLabel', 'GetFaceIndex', '好#f03!', 1)", "03"},
      {"ReflectCall('Localization', 'LoadCSVByBytes', 'KEY,Latin\\nbread,panis', false)", "true"},
      {"ReflectCall('Localization', 'SelectLanguage', 'Latin')", "true"},
      {"ReflectCall('Localization', 'dictionary').bread[1]", "panis"},
      {"ReflectCall('Localization', 'Localize', 'bread')", "panis"},
      // A record that a call answers.
      {"ReflectCallInst('KerrowLong', 'FromNumber', {7}, 'ToNum')", "7"},
      {"ReflectCallInst('KerrowLong', 'ONE', nil, 'ToStringByRadix', 10)", "1"},
      {"ReflectCall('Shelf', 'prices').sword", "30"},
      {"ReflectCall('Shelf', 'places')[7][2].y", "4"},
      {"ReflectCallInstObj(nil, 'name')", "error:___ReflectCallInstObj instObj null"},
  };
  // The rows carry just the call, and the path of the bridge is put before it here. Some numbers:
  // RED is 0xFFFF0000, which is 4294901760; r of 0xFF800000 is 0x80, so 128; cutting the way from
  // 0 to 6 into 3 puts the second point at 4.
  for (const auto& [call, result] : cases)
    EXPECT_EQ(eval("luaBridge.EngineBridge.CommonBridge." + std::string(call)), result) << call;
  setLogEnabled(true);
  // The first rows have overwritten this static field, so its old text goes back.
  BuildConfig::appVersionStr = before;
}
