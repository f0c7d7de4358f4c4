/*
 * Starts a Lua host on a small tree of noting scripts, drives it through the program's hooks,
 * managers and components, and compares what the scripts noted with what should have reached them.
 * Calls go both ways: C++ into script tables, and scripts into bound classes, which may call
 * scripts again. Results come back as notes() and as faults, the logged warnings and errors.
 * Reading notes() empties it, so an expectation covers the calls since the previous read.
 * CsCallLuaMgr keeps the tables it found in InitLuaTable, so a test that defines a new global
 * table calls that again.
 */
#include "core/Hooks.h"
#include "core/storage/ChatCacheUtil.h"
#include "engine/lua/EventMgr.h"
#include "engine/lua/LuaMonoBehaviour.h"
#include "engine/lua/SystemTimerBridge.h"
#include "platform/assets/resources.h"
#include "platform/io/file.h"
#include "platform/lua/bind.h"
#include "shelf/engine/LuaReflectionUtil.h"
#include "tests/engine/scripts.h"
#include "tests/platform/object/world.h"

using namespace client;

namespace {

// A bridge through which a script calls the program, which calls a script.
struct Nested {};
// An error raised by the inner function is not caught here, so it travels on through this lambda
// to the script that called Nested.call.
void describe(LuaClass<Nested>& c) {
  c.name("Nested").fn("call", [](LuaFunction function) { function.call(); });
}

}  // namespace

// The calls before ReBoot_Begin must pass without effect: neither the update nor LuaCustomEnd
// shows up in the first notes.
TEST_F(Scripts, StartFramesAndEnd) {
  EXPECT_FALSE(host.IsAutoUpdate(true));
  client::hooks().luaUpdate(1, 2, 3);
  host.LuaCustomEnd();
  host.ReBoot_Begin();
  host.ReBoot_Begin();  // modules are not run again
  host.ReBoot_End();
  // Two begins give two BeginAddSingleton but one "preloaded", which shows that the preload
  // modules ran once.
  EXPECT_EQ(notes(),
            "preloaded; LuaEngineBridge.BeginAddSingleton; LuaEngineBridge.BeginAddSingleton; "
            "LuaEngineBridge.EndAddSingleton");
  // Here and before the start the expected answer is the opposite of the argument, so handing the
  // argument back would not pass.
  EXPECT_TRUE(host.IsAutoUpdate(false));
  client::hooks().luaUpdatePre(1, 2, 0.5f);
  client::hooks().luaUpdate(1, 2, 0.5f);
  host.PrepareRender();
  EXPECT_EQ(notes(),
            "LuaEngineBridge.UpdatePre 1 2 0.5; LuaEngineBridge.Update 1 2 0.5; LuaEngineBridge.PrepareRender");

  add("tools/once", "note('once', ...)");
  // The name works with and without ".lua", and the module runs at every DoFile, unlike with
  // require, hence two notes.
  host.DoFile("tools/once.lua");
  host.DoFile("tools/once");
  EXPECT_THROW(host.DoFile("tools/none"), Error);
  host.LuaCustomEnd();
  EXPECT_EQ(notes(), "once; once; LuaEngineBridge.End");
  // This drops the Lua state that notes() reads from, so the notes have to be taken before it. The
  // update below must then do nothing.
  host.UnInitSingleton();
  EXPECT_FALSE(host.lua());
  client::hooks().luaUpdate(1, 2, 3);
}

TEST_F(Scripts, AFailedStartCanBeTriedAgain) {
  // A copy, because add() overwrites this entry on the next line.
  const Bytes good = *LuaFileUtils::GetLuaFile("Core/Main/LuaPreloadEnd");
  add("Core/Main/LuaPreloadEnd", "error 'no luck'");
  try {
    host.ReBoot_Begin();
    // ADD_FAILURE records the failure and goes on, so the checks after the catch still run.
    ADD_FAILURE();
  } catch (const LuaError& e) {
    EXPECT_NE(std::string(e.what()).find("no luck"), std::string::npos);
  }
  EXPECT_FALSE(host.LuaZaiDone());
  // Put back straight into the map, since add() would scramble the already scrambled bytes once
  // more.
  LuaFileUtils::allLuaFile["Core/Main/LuaPreloadEnd"] = good;
  host.ReBoot_Begin();
  EXPECT_TRUE(host.LuaZaiDone());
}

// Two routes for a script error: the frame hook throws it to its caller, with the stack traceback
// in the message, while the timer callback logs it and returns.
TEST_F(Scripts, AnErrorInAFrameReachesWhoCalls) {
  add("Varnel/LuaEngineBridge",
      "function takeNotes() end LuaEngineBridge = {BeginAddSingleton = function() end,"
      " Update = function() error 'bad update' end}");
  add("Core/Main/LuaPreloadBegin", "CallTimer = {SingletonUpdate = function() error 'bad timer' end}");
  // Emptied because the fixture's version calls note, which the replaced LuaEngineBridge module no
  // longer defines; the start would fail on it.
  add("Core/Main/LuaPreloadEnd", "");
  host.ReBoot_Begin();
  CsCallLuaMgr::InitLuaTable();
  // The LuaEngineBridge above has no UpdatePre, so this passes only if a missing function does not
  // throw.
  client::hooks().luaUpdatePre(1, 2, 3);
  try {
    client::hooks().luaUpdate(1, 2, 3);
    FAIL();
  } catch (const std::exception& e) {
    EXPECT_NE(std::string(e.what()).find("bad update"), std::string::npos);
    EXPECT_NE(std::string(e.what()).find("stack traceback"), std::string::npos);
  }
  SystemTimerBridge::s_callTimer(1, 2);
  EXPECT_NE(faults.find("bad timer"), std::string::npos);
}

// Each name lies in a different set of places, which gives the order of the search: modules in
// memory come before built-in files, and those before unpacked ones. So ui.second is "built in"
// although an unpacked one exists, and ui.third is "stored" although a built-in one exists.
TEST_F(Scripts, ModulesComeFromSeveralPlaces) {
  const std::string builtInScripts = home.path + "/resources/Lua/", unpacked = LuaConst::luaResDir() + "/";
  // Scrambles the text as add() does, but writes it to a file.
  const auto install = [](const std::string& path, const char* text) {
    Bytes script = ByteView(text).copy();
    CryptoUtils::EncryptSimple(script);
    replaceFile(path, script);
  };
  install(unpacked + "ui/first.lua", "return 'unpacked'");
  install(unpacked + "ui/second.lua", "return 'unpacked'");
  install(builtInScripts + "ui/second.lua", "return 'built in'");
  install(builtInScripts + "ui/third.lua", "return 'built in'");
  add("ui/third", "return 'stored'");
  builtIn().unload(true);
  setSetting("folders.resources", home.path + "/resources");
  start();
  // The parentheses around pcall cut its results to the first, so the missing module adds just
  // "false" and not the error message.
  run("note(require 'ui.first', require 'ui.second', require 'ui.third', (pcall(require, 'ui.fourth')))");
  EXPECT_EQ(notes(), "unpacked built in stored false");
  builtIn().unload(true);
  // The setting outlives the test, so the folder used by the others is put back.
  setSetting("folders.resources", "assets/resources");
}

// The error crosses four layers: LuaGlobalinit calls the script's init, that calls Nested.call in
// C++, and that calls the function which raises it. It has to arrive at the outermost caller as a
// LuaError with its text kept.
TEST_F(Scripts, NestedCallsCarryAnErrorOut) {
  start();
  bindLua<Nested>(*host.lua());
  run("LuaGlobal = {init = function() Nested.call(function() error 'deep down' end) end}");
  // LuaGlobal was replaced by a new table, and CsCallLuaMgr would go on using the one it found in
  // start().
  CsCallLuaMgr::InitLuaTable();
  try {
    CsCallLuaMgr::LuaGlobalinit();
    ADD_FAILURE();
  } catch (const LuaError& e) {
    EXPECT_NE(std::string(e.what()).find("deep down"), std::string::npos);
  }
  // A script on the way may catch it.
  run("LuaGlobal.init = function() note(pcall(Nested.call, function() error('known', 0) end)) end");
  // No new InitLuaTable is needed here, as only a field of the known table changed and the
  // function is looked up at the call.
  CsCallLuaMgr::LuaGlobalinit();
  // Level 0 in error('known', 0) adds no position, so the text follows "false" directly. The first
  // 11 characters are compared; what may come after them is left open.
  EXPECT_EQ(notes().substr(0, 11), "false known");
}

TEST_F(Scripts, EntryPoints) {
  // Before the scripts are there.
  CsCallLuaMgr::UpdateAnchors();
  // Before the tables are looked up the entry points differ: UpdateAnchors logs this line, the
  // next ones return quietly or give a default, and SendLogin throws.
  EXPECT_EQ(faults, "CsCallLuaMgr is not inited\n");
  faults.clear();
  CsCallLuaMgr::ShowExit();
  CsCallLuaMgr::OnQualityLevelChange(1);
  CsCallLuaMgr::InstF_CloseSocketCon();
  EXPECT_EQ(CsCallLuaMgr::LuaMemory(), 0);
  EXPECT_EQ(CsCallLuaMgr::GetTrack(), "null _trackFunc");
  EXPECT_THROW(CsCallLuaMgr::SendLogin(), NullReference);
  EXPECT_EQ(faults, "");

  start();
  client::hooks().luaQualityLevel(2);
  SystemTimerBridge::s_callTimer(1, 0.5f);
  ChatCacheUtil::AddPrivateByJson("{}");
  CsCallLuaMgr::InstF_CloseSocketCon();
  CsCallLuaMgr::LuaGlobalAlertMessage("disk full");
  // CloseSocketCon was called without an argument and passes false. The noting functions return
  // nothing, and with that answer from GetShouldLockMsg the alert text is logged as well.
  EXPECT_EQ(notes(),
            "LuaGlobal.OnQualityLevelChange 2; CallTimer.SingletonUpdate 1 0.5; ChatCacheMgr.AddPrivateByJson {}; "
            "SocketManager.InstF_CloseSocketCon false; LuaGlobal.GetShouldLockMsg disk full");
  EXPECT_EQ(faults, "disk full\n");

  run(R"(
    UIShowMgr = {GetShieldUIDs = function() return shielded end, IsStoryOut_Get = function() return 1 end}
    CharacterMgr = {GetMultiPlayerHandles = function() return {4294967295, 7} end}
    LuaPhoneReceive, LuaDisplayBridgeManager = {}, {InstSavePickResultList = function(...)
      note(select('#', ...), ...) end}
    LuaCustomResourceMgr = {CsCallCustomResLoaded = function(name, bytes) note(name, #bytes) end}
  )");
  EXPECT_THROW(CsCallLuaMgr::GetAllPlayerHandles(), NullReference) << "tables are looked up once";
  CsCallLuaMgr::InitLuaTable();
  // The global shielded is still nil, and a nil result becomes an empty optional and not an empty
  // list.
  EXPECT_EQ(CsCallLuaMgr::GetShieldUIDs(), std::nullopt);
  run("shielded = {3, 5}");
  EXPECT_EQ(CsCallLuaMgr::GetShieldUIDs(), std::vector<int32_t>({3, 5}));
  // 4294967295 does not fit into int32_t, so handles have to travel as unsigned numbers.
  EXPECT_EQ(CsCallLuaMgr::GetAllPlayerHandles(), std::vector<uint32_t>({4294967295u, 7}));
  // The script returns the number 1, and a number is not taken for a boolean, although Lua would
  // count it as true.
  EXPECT_THROW(CsCallLuaMgr::GetIsStoryOut(), InvalidCast);
  CsCallLuaMgr::OnReceiveNetState(1);                            // may be missing
  EXPECT_THROW(CsCallLuaMgr::OnWebUrl("x"), NullReference);      // may not
  EXPECT_THROW(CsCallLuaMgr::StoryUIDestory(1), NullReference);  // nor may the table
  // Seven empty arguments arrive as seven nils, not as empty tables. The script notes select('#',
  // ...) first to show that none was dropped from the end.
  CsCallLuaMgr::LuaDisplayBridgeManagerInstSavePickResultList({}, {}, {}, {}, {}, {}, {});
  CsCallLuaMgr::CsCallCustomResLoaded("", ByteView("abc"));
  CsCallLuaMgr::CsCallCustomResLoaded("name", {});
  // Of the three calls only this one reaches the script, as an empty name or empty bytes stop the
  // others. The length is given explicitly because of the zero byte inside, and the script sees
  // all 3 bytes.
  CsCallLuaMgr::CsCallCustomResLoaded("name", ByteView("a\0c", 3));
  EXPECT_EQ(notes(), "7 nil nil nil nil nil nil nil; name 3");

  // Scripts call the same.
  run(R"(
    CsCallLuaMgr.EventMgrRaiseEventString('StopPlayVoice', 'url')
    assert(CsCallLuaMgr.IsInitedTable() and CsCallLuaMgr.GetTrack():find 'traceback')
    assert(CsCallLuaMgr.GetAllPlayerHandles()[2] == 7)
    function LuaGlobal.JudgeIsInOtherPackage() end
    assert(CsCallLuaMgr.JudgeIsInOtherPackage 'sprite' == nil)
    local list = {}
    CsCallLuaMgr.SetLongListTable(list, {1, 2}, 1, 2)
    CsCallLuaMgr.SetDicTable(list, {a = 'b'})
    CsCallLuaMgr.SetListTableByLen(list, {true, 'x', 3}, 2, 4)
    CCore.Config.BuildConfig.UseLuaCSArr = true
    local numbers, texts = {}, {}
    CsCallLuaMgr.SetListTableByLen(numbers, {7, 8}, 2, 3)
    CsCallLuaMgr.SetListTableByLen(texts, {'a'}, 1, 3)
    CCore.Config.BuildConfig.UseLuaCSArr = false
    assert(numbers[1] == 7 and numbers[2] == 8 and numbers[3] == 0 and texts[3] == 'a')
    assert(list[1] == nil and list[2] == '\1\0\0\0\0\0\0\0' and list.a == 'b' and list[4] and list[5] == 'x' and not list[6])
  )");
  // A string event goes through InstRaiseEventInt, too. In the script above, the last argument of
  // SetListTableByLen is the first place to fill: two values from place 4 fill 4 and 5 and leave 6
  // empty. With UseLuaCSArr on, numbers go in from place 1 instead, and place 3 reads 0; texts
  // still start at place 3. Longs are stored as strings of eight bytes, lowest first.
  EXPECT_EQ(notes(), "LuaEventMgr.InstRaiseEventInt StopPlayVoice url");
}

TEST_F(Scripts, ServerMessages) {
  start();
  run(R"(
    SocketPoolData = {}
    for _, name in ipairs {'poolIntList', 'poolStringList', 'poolFloatList', 'poolUIntList', 'poolTypeDataLengthList'} do
      SocketPoolData[name] = {}
    end
    function SocketManager.ReceiveSocketMessage(...)
      local p = SocketPoolData
      note(...)
      note(table.concat(p.poolIntList, ','), table.concat(p.poolStringList, ','), table.concat(p.poolFloatList, ','),
           table.concat(p.poolUIntList, ','), table.concat(p.poolTypeDataLengthList, ','))
    end
  )");
  CsCallLuaMgr::InitLuaTable();
  // places holds pairs of offset and length into the text: (1, 2) of "abc" is "bc" and (0, 1) is
  // "a".
  const int32_t ints[] = {7, 8, 9}, places[] = {1, 2, 0, 1}, counts[] = {3, 1, 2, 1};
  const float floats[] = {0.5f};
  const uint32_t uints[] = {4294967295u};
  CsCallLuaMgr::ReceiveSocketMessage(
      {.ints = ints, .floats = floats, .uints = uints, .text = "abc", .textPlaces = places, .counts = counts});
  // The script gets the sizes of the ints, texts, floats, counts and uints, in this order; the
  // values themselves wait in the pool lists.
  EXPECT_EQ(notes(), "3 2 1 4 1; 7,8,9 bc,a 0.5 4294967295 3,1,2,1");
  // A smaller delivery leaves the rest of the lists as it was.
  const int64_t longs[] = {0x4142434445464748};
  CsCallLuaMgr::ReceiveSocketMessage({.ints = std::span(ints, 1), .longs = longs, .counts = counts});
  // One int was delivered, yet 8 and 9 are still in the list, so a script has to go by the sizes
  // it is given. The long lands in poolUIntList as its eight bytes, lowest first: 0x48 is H, and
  // so on down to 0x41, A.
  EXPECT_EQ(notes(), "1 0 0 4 1; 7,8,9 bc,a 0.5 HGFEDCBA 3,1,2,1");
}

// Handlers may change the list while an event is being raised: first removes itself without second
// being skipped, and third, added on the way, is still called in the same round.
TEST_F(Scripts, GlobalEvents) {
  EventMgr events;
  std::string heard;
  const NotifyStandardDelegate third = [&](const Value& v) { heard += "third " + v.text() + ";"; };
  const NotifyStandardDelegate first = [&](const Value& v) {
    heard += "first " + v.text() + ";";
    events.RemoveEventHandler("E", first);
    events.AddEventHandler("E", third);
  };
  const NotifyStandardDelegate second = [&](const Value& v) { heard += "second " + v.text() + ";"; };
  events.AddEventHandler("E", first);
  events.AddEventHandler("E", second);
  // Added a second time, yet heard once.
  events.AddEventHandler("E", first);
  // Inst() leads to the local object, whose handlers are the ones called.
  EventMgr::Inst()->RaiseEvent("E", 3);
  EXPECT_EQ(heard, "first 3;second 3;third 3;");
  EXPECT_EQ(faults, "CsCallLuaMgr is not inited\n");
  events.RemoveAllEventHandler("E");
  // Removing the handlers does not forget the event's name.
  EXPECT_TRUE(events.HasEvent("E"));
  EXPECT_FALSE(events.HasEvent("F"));

  start();
  events.RaiseEvent("E", 3);
  events.RaiseEventBool("E", true);
  events.RaiseEventInt("E", 4);
  events.RaiseEventString("E", "x");
  // RaiseEvent passes on the name without its value 3; the typed variants pass both.
  EXPECT_EQ(notes(),
            "LuaEventMgr.InstRaiseEvent E; LuaEventMgr.InstRaiseEventBool E true; "
            "LuaEventMgr.InstRaiseEventInt E 4; LuaEventMgr.InstRaiseEventInt E x");
}

TEST_F(Scripts, ReflectionTools) {
  add("GameSystem/Util/LuaReflectionUtil", R"(return {
    CreateInstance = function(name) return {name = name} end,
    GetTableKeys = function(t, tables, functions, others) return {tostring(tables), (next(t))} end,
    ToLong = function(t) return t end})");
  start();
  // The module is fetched by TestLuaInit; until then there is nothing to call.
  EXPECT_THROW(LuaReflectionUtil::GetType("Hero"), NullReference);
  LuaReflectionUtil::TestLuaInit();
  const LuaTable hero = LuaReflectionUtil::CreateInstance("Hero");
  EXPECT_EQ(LuaReflectionUtil::GetTableKeys(hero, true, false, false), std::vector<std::string>({"true", "name"}));
  // The first number tells whether there is a value, then come the upper and lower 32 bits: {1, 1,
  // 0} is 1 * 2^32 + 0 = 4294967296. With 0 in front the rest is ignored, and a list that is too
  // short throws.
  run("long, none, short = {1, 1, 0}, {0, 7, 7}, {1}");
  const LuaTable all = host.lua()->globals();
  EXPECT_EQ(LuaReflectionUtil::ToLong(all.table("long")), 4294967296);
  EXPECT_EQ(LuaReflectionUtil::ToLong(all.table("none")), std::nullopt);
  EXPECT_THROW(LuaReflectionUtil::ToLong(all.table("short")), OutOfRange);
}

namespace {

// Adds what components need: a script function new(), whose tables note the callbacks listed, and
// frames run by hand with a fixed step, so that the number of FixedUpdate calls is predictable.
struct LuaComponents : Scripts {
  LuaComponents() {
    setManualStep(0.1);
    start();
    run(R"(
      function new(name, ...)
        local me = {}
        for _, what in ipairs {...} do me[what] = function(...) note(name .. what, ...) end end
        return me
      end
    )");
  }
  ~LuaComponents() override {
    // Done here because the base class still holds the Lua state at this point, and OnDestroy
    // callbacks run scripts.
    destroyEverything();
    freeDeadMemory();
    setManualStep(0);
  }
  // run() gives nothing back, so the value goes through the global "result", which the next call
  // overwrites.
  LuaTable table(const std::string& expression) {
    run("result = " + expression);
    return host.lua()->globals().table("result");
  }
  static void frame() {
    beginFrameTime();
    runFixedPhase();
    runUpdatePhase();
    runLatePhase();
    sweepDestroyed();
    freeDeadMemory();
  }
};

}  // namespace

TEST_F(LuaComponents, Life) {
  SceneObject* node = SceneObject::make("node");
  auto& mono = node->add<LuaMonoBehaviour>();
  mono.setLuaObj(
      table("new('', 'Awake', 'Start', 'OnEnable', 'OnDisable', 'Update', 'LateUpdate', 'FixedUpdate', "
            "'OnDestroy')"));
  EXPECT_EQ(mono.LuaObj().get<SceneObject*>("gameObject"), node);
  // Awake runs inside setLuaObj. The component was enabled before it had a table, so OnEnable is
  // not made up for.
  EXPECT_EQ(notes(), "Awake");
  frame();
  frame();
  EXPECT_EQ(notes(), "Start; FixedUpdate; Update; LateUpdate; FixedUpdate; Update; LateUpdate");
  mono.setEnabled(false);
  mono.setEnabled(true);
  mono.setLuaObj(table("setmetatable({}, {__index = new('inherited', 'Update')})"));
  frame();
  // The new table has no callbacks of its own; Update is found through __index, and the old
  // table's callbacks are no longer called.
  EXPECT_EQ(notes(), "OnDisable; OnEnable; inheritedUpdate");
  EXPECT_EQ(faults, "重复设置 table\n");
}

// As on a page that is shown later.
TEST_F(LuaComponents, WhoIsBoundWhileHiddenAwakesOnceMoreWhenShown) {
  SceneObject* page = SceneObject::make("page");
  page->setActive(false);
  // The component is added either before the node goes under the hidden page, while it is still
  // active, or afterwards; both have to behave alike.
  for (const bool wasActive : {false, true}) {
    SceneObject* node = SceneObject::make("node");
    LuaMonoBehaviour* mono = wasActive ? &node->add<LuaMonoBehaviour>() : nullptr;
    node->transform().setParent(&page->transform(), Transform::Keep::Local);
    if (!mono) mono = &node->add<LuaMonoBehaviour>();
    mono->setLuaObj(table("new('', 'Awake', 'OnEnable')"));
    EXPECT_EQ(notes(), "Awake");
    page->setActive(true);
    // notes() was emptied above, so this is a second Awake. Later showings bring OnEnable alone.
    EXPECT_EQ(notes(), "Awake; OnEnable");
    page->setActive(false);
    page->setActive(true);
    EXPECT_EQ(notes(), "OnEnable");
    destroyNow(node);
    page->setActive(false);
  }
}

TEST_F(LuaComponents, EndOfATree) {
  SceneObject* root = SceneObject::make("root");
  root->add<LuaMonoBehaviour>().setLuaObj(table("new('root', 'OnDestroy')"));
  SceneObject* child = SceneObject::make("child");
  child->transform().setParent(&root->transform(), Transform::Keep::Local);
  child->setActive(false);
  auto& sleeping = child->add<LuaMonoBehaviour>();
  sleeping.setLuaObj(
      table("{OnDestroy = function() note 'child' error 'last words' end, Awake = function() note 'up' end}"));
  // Awake runs on binding even though the object is inactive.
  EXPECT_EQ(notes(), "up");
  destroyNow(root);
  // The parent comes before the child, and the child gets OnDestroy although it was never active.
  // Its error is logged and does not leave destroyNow.
  EXPECT_EQ(notes(), "rootOnDestroy; child");
  EXPECT_NE(faults.find("last words"), std::string::npos);
}
