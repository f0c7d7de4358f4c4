/*
 * Checks the CommonBridge functions that scripts call for numbers and texts, web requests, parts
 * of pages and events. Scripts start on a scene that the fixture builds, with LuaHttpManager
 * replaced by a table that notes the calls made to it. A test runs Lua, drives the main queue and
 * due work itself where an answer comes later, and then compares notes() or the C++ side with the
 * expected text. A local server plays the web services, and all log lines are gathered in console.
 */
#include <atomic>
#include <regex>

#include "engine/lua/EventMgr.h"
#include "luabridge/Widgets.h"
#include "luabridge/system/CommonBridge.h"
#include "platform/base/pack.h"
#include "platform/io/main_queue.h"
#include "platform/io/thread.h"
#include "platform/object/phases.h"
#include "platform/object/scene_object.h"
#include "tests/engine/scripts.h"
#include "tests/local_server.h"

using namespace client;

namespace {

// The members are ready before the constructor's body runs, so the Game object exists when the
// scripts start and the listener catches what they log while starting. LuaHttpManager is replaced
// before InitLuaTable is called.
struct Common : Scripts {
  Common() {
    logged().add(listener);
    start();
    run("C = luaBridge.EngineBridge.CommonBridge LuaHttpManager = noting 'http' CsCallLuaMgr.InitLuaTable()");
  }
  // The listener writes to console, so it goes first. The scene is torn down while the server
  // still stands, because members are destroyed only after this body.
  ~Common() override {
    logged().remove(listener);
    destroyEverything();
    freeDeadMemory();
  }
  std::string eval(const std::string& expression) {
    run("result = tostring((" + expression + "))");
    return host.lua()->globals().get<std::string>("result");
  }
  // The first that the scripts hear of it.
  std::string answerTo(const std::string& call) {
    run("C." + call);
    std::string heard;
    // Answers arrive through the main queue and the due work, so this loop must run both. It gives
    // up after 2000 rounds of 5 ms or more and then returns an empty text, which matches no
    // expected answer.
    for (int i = 0; i < 2000 && heard.empty(); ++i) {
      sleepFor(0.005);
      runMainQueue();
      runDueWork();
      heard = notes();
    }
    return heard;
  }

  SceneObject& game = *SceneObject::make("Game");
  LocalServer server;
  std::string console;
  const LogEvent::Handler listener = [this](const std::string& text, const std::string&, LogKind) {
    console += text + "\n";
  };
};

TEST_F(Common, Values) {
  // A 64-bit number comes as two halves, the high one first: (1, 0) is 4294967296, and (2097152,
  // 1) is 2^53 + 1, which a double can't hold and which therefore returns as an LL value. The
  // filled width leaves out the sign, so -5 in 3 digits is -005. 1e39 counts as not a number
  // because it is beyond the range of a float, while 1e38 is within it. Halves round to the even
  // neighbour: 2.5 to 2, 3.5 to 4. A byte that isn't UTF-8 becomes the three bytes of U+FFFD.
  const struct {
    const char *expression, *result;
  } cases[] = {
      {"C.ToFillInt(7, 0)", "7"},
      {"C.ToFillInt(-5, 3)", "-005"},
      {"C.LongToString(4294967295, 4294967295)", "-1"},
      {"C.LongToInt(1, 5)", "5"},
      {"C.LongToNum(1, 0)", "4294967296"},
      {"C.LongToLong(2097152, 1)", "9007199254740993LL"},
      {"C.IsNaN(1e39)", "true"},
      {"C.IsNaN(1e38)", "false"},
      {"C.GetRoundDouble(2.5)", "2"},
      {"C.GetRoundDouble(3.5)", "4"},
      {"C.GetRoundDouble(-0.4)", "0"},
      {"C.TryParseDouble(' -3 ')", "true"},
      {"C.TryParseDouble('abc')", "false"},
      {"C.GetMD5('')", "d41d8cd98f00b204e9800998ecf8427e"},
      {"C.EscapeURL('a b/ü~')", "a+b%2f%c3%bc~"},
      {"C.GetUTF8Str('a\\255')", "a\xEF\xBF\xBD"},
      {"C.Decode('x')", "nil"},
      {"C.DecompressFromGzip('x')", "nil"},
      {"C.GetOpenGLVer()", "30000"},
      {"#C.GetSupportFormat()", "4"},
  };
  for (const auto& c : cases) EXPECT_EQ(eval(c.expression), c.result) << c.expression;
}

TEST_F(Common, AnswersOfWebServices) {
  server.serve("/text", "fine");
  const Bytes packed = deflate(ByteView("packed ä"), Packing::Gzip);
  server.serve("/zip", std::string(packed.begin(), packed.end()));
  const auto url = [&](const char* path) { return "'" + server.url(path) + "'"; };
  // The number in each call comes back in the notice, which ties an answer to its request. isZip=1
  // in the address has the body unpacked, so the plain text of request 4 is an error although the
  // server answered it.
  const struct {
    std::string call;
    const char* heard;
  } cases[] = {
      {"SendHttpRequest(1, " + url("/text?token=secret") + ", true, true)", "http.OnHttpResponse 1 fine"},
      {"SendHttpRequest(2, " + url("/none?token=secret") + ", false, true)", "http.OnHttpError 2"},
      {"SendHttpRequest2(3, " + url("/zip?isZip=1") + ", false, false, false)", "http.OnHttpResponse 3 packed ä"},
      {"SendHttpRequest2(4, " + url("/text?isZip=1") + ", false, false, false)", "http.OnHttpError 4"},
      {"PostWWW(" + url("/text") + ", 5, {'name'}, {'secret'})", "http.OnHttpResponse 5 fine"},
      {"PostWebRequestAsync(" + url("/text") + ", 'secret', nil, nil, nil, 6)", "http.OnHttpResponse 6 fine"},
      {"PostWebRequestAsync(" + url("/none?token=secret") + ", 'secret', nil, nil, nil, 7)", "http.OnHttpError 7"},
  };
  for (const auto& c : cases) EXPECT_EQ(answerTo(c.call), c.heard) << c.call;
  // The word stands in addresses and in posted data, for requests that succeed and for ones that
  // fail, and none of it may reach the log.
  EXPECT_EQ(console.find("secret"), console.npos) << console;
  // The request gets a parameter v of 14 digits, joined with & because the address already has a
  // query.
  const std::string first = server.requests().at(0).path;
  EXPECT_TRUE(std::regex_match(first, std::regex("/text\\?token=secret&v=\\d{14}"))) << first;
}

TEST_F(Common, PostsDoNotHoldTheFrame) {
  // The answer waits for the main thread to go on.
  const auto wentOn = std::make_shared<std::atomic<bool>>(false), inTime = std::make_shared<std::atomic<bool>>(false);
  // The handler copies the shared pointers, so the flags live as long as it does. If the post
  // blocked the main thread, wentOn could not be set, the handler would give up after about 5 s
  // and inTime would stay false.
  server.on("/post", [=](const auto&) {
    for (int i = 0; i < 500 && !*wentOn; ++i) sleepFor(0.01);
    *inTime = wentOn->load();
    return LocalServer::Answer{};
  });
  run("C.PostWebRequest('" + server.url("/post") + "', 'text')");
  *wentOn = true;
  for (int i = 0; i < 500 && !*inTime; ++i) sleepFor(0.01);
  EXPECT_TRUE(*inTime);
}

// What a script makes on a page that the player never opens ends with it.
TEST_F(Common, APartOfAHiddenPageHearsOfItsEnd) {
  SceneObject& page = *SceneObject::make("page");
  page.setActive(false);
  // The lambda refers to the local page, so the directory is emptied again as soon as the part has
  // been made.
  uiDirectory().root = [&](int32_t) { return &page; };
  run("C.CreateLuaMonoByParentId(1, 0, 'part', {Awake = function() note 'up' end, OnDestroy = function() note 'end' "
      "end})");
  uiDirectory() = {};
  EXPECT_EQ(notes(), "up");
  // The page was never active, yet destroying it must still call OnDestroy on the part below it.
  destroyNow(&page);
  EXPECT_EQ(notes(), "end");
}

TEST_F(Common, EventsReachProgramAndScripts) {
  EventMgr events;
  std::string values;
  events.AddEventHandler("X", [&](const Value& v) { values += v.text() + ";"; });
  // Both calls reach the C++ handler with their value. On the Lua side the int goes along with the
  // event, while the text event is noted by its name alone.
  run("C.LuaCallCSEventInt('X', 3) C.LuaCallCSEvent('X', 'text')");
  EXPECT_EQ(values, "3;text;");
  EXPECT_EQ(notes(), "LuaEventMgr.InstRaiseEventInt X 3; LuaEventMgr.InstRaiseEvent X");
}

}  // namespace
