// Files from the web: for scripts, full of messages, and from whichever content server answers.
#include "app/util/HttpUtils.h"
#include "core/config/BuildConfig.h"
#include "demo/server/GameServer.h"
#include "engine/lua/CallBackManager.h"
#include "net/CorvaWebRequestDecorator.h"
#include "net/PoolMessageManage.h"
#include "net/UnpackManager.h"
#include "platform/app/time.h"
#include "platform/io/main_queue.h"
#include "platform/object/phases.h"
#include "platform/object/scene_object.h"
#include "tests/engine/scripts.h"
#include "tests/local_server.h"

using namespace client;

namespace {

// Drives downloads the way scripts see them: script functions note each answer, and frame() turns
// the loop by hand so that worker results, unpacked messages and callbacks reach those notes.
// fetch() builds a call, after() runs it and next() turns frames until enough has been noted. The
// local server counts requests, which tells a cached file from a downloaded one.
struct WebFiles : Scripts {
  WebFiles() {
    SceneObject::make("Game");
    PoolMessageManage::jsonData = std::make_shared<PoolFirstTypeCC>(GameServer::layout());
    start();
    // The sums are the bridge's own: four length entries belong to a message, so 8 of them note as
    // "messages 2". The join stops at the given number of strings, because the pool's list may be
    // longer than the current message.
    run(R"(
      http = luaBridge.EngineBridge.HttpBridge
      SocketPoolData = {poolIntList = {}, poolStringList = {}, poolFloatList = {}, poolUIntList = {},
                        poolTypeDataLengthList = {}}
      function SocketManager.ReceiveSocketMessage(ints, strings, floats, counts)
        note('messages', counts / 4, table.concat(SocketPoolData.poolStringList, ',', 1, strings))
      end
      function LuaCallBackMgr.CallStringDelegateList(n)
        for i = 1, n do
          note(LuaCallBackMgr.CallOnTouchDic_intBuffer0[i], LuaCallBackMgr.CallOnTouchDic_stringBuffer0[i])
        end
      end
    )");
    CsCallLuaMgr::InitLuaTable();
  }
  ~WebFiles() override {
    destroyEverything();
    freeDeadMemory();
  }

  // The order carries an answer through in one turn: the main queue takes what workers left, the
  // manager of messages then delivers, and callbacks to scripts go last. The short sleep gives
  // server and workers real time.
  static void frame() {
    beginFrameTime();
    deliverWorkerLogs();
    runMainQueue();
    runUpdatePhase();
    runDueWork();
    runLatePhase();
    UnpackManager::SingletonUpdate();
    UnpackManager::Deliver();
    CallBackManager::Inst()->SingletonUpdate(0, 0);
    sleepFor(0.002);
  }
  // What the scripts note until they have done so this often, and a little longer.
  std::string next(int times = 1) {
    std::string all;
    // At 2 ms a frame this gives up after four seconds or more and returns what there is, perhaps
    // an empty string. Once enough has come, ten frames still pass, so a surplus answer lands in
    // the result and spoils the comparison.
    for (int i = 0, quiet = 0; i < 2000 && quiet < 10; ++i) {
      frame();
      const std::string more = notes();
      // Counts frames with notes, not notes: two answers within one frame lower the count by one.
      if (!more.empty()) all += (all.empty() ? "" : "; ") + more, --times;
      if (times <= 0) ++quiet;
    }
    return all;
  }
  std::string after(const std::string& call) {
    run("http." + call);
    return next();
  }
  // A call of a download by its last arguments.
  std::string fetch(const std::string& function, const std::string& file, int id, const std::string& rest) {
    // The file's name starts with a slash and serves both address and cache path, so a second
    // fetch of the same name meets the copy of the first. An empty name gives an empty address.
    const std::string url = file.empty() ? "" : server.url(file);
    return after(function + "('" + url + "', '" + home.path + "/cache" + file + "', " + std::to_string(id) + ", " +
                 rest + ")");
  }

  LocalServer server;
};

}  // namespace

TEST_F(WebFiles, ForScripts) {
  server.serve("/a", "\xEF\xBB\xBFtext");
  // The first call stores the file, the second finds it, and the third reads the stored copy
  // without its three-byte mark at the start. Hence a single request for three calls.
  EXPECT_EQ(fetch("DownloadFile", "/a", 1, "false, false"), "1 ok");
  EXPECT_EQ(fetch("DownloadFile", "/a", 2, "false, false"), "2 exist");
  EXPECT_EQ(fetch("DownloadStringFile", "/a", 3, "false, false"), "3 text");
  EXPECT_EQ(server.requests().size(), 1u);
  server.serve("/a", "new");
  // With the first flag true the stored copy is passed over and the server asked again.
  EXPECT_EQ(fetch("DownloadStringFile", "/a", 4, "true, false"), "4 new");
  EXPECT_EQ(fetch("DownloadFile", "/none", 5, "false, false"), "5 networkerror");
  EXPECT_EQ(fetch("DownloadStringFile", "/none", 6, "false, false"), "6 ERROR");
  EXPECT_EQ(fetch("DownloadStringFile", "", 7, "true, false"), "7 ERROR");
  EXPECT_EQ(fetch("DownloadByteFile", "/none", 8, "false, false, false"), "8 networkerror");
  // Without an address there is nothing to tell.
  run("http.DownloadFile('', '" + home.path + "/other', 9, false, false)");
  // Had call 9 answered, its note would stand in front of this one.
  EXPECT_EQ(fetch("DownloadFile", "/a", 10, "false, false"), "10 exist");
}

TEST_F(WebFiles, FullOfMessages) {
  const Bytes letters = GameServer::letters();
  server.serve("/letters", std::string(ByteView(letters).text()));
  const std::string expected = "messages 2 Mira,Welcome to the valley.,The smith,Your sword is sharp again.";
  EXPECT_EQ(fetch("DownloadByteFile", "/letters", 1, "false, false, false"), expected);
  // The stored file has to be unpacked again although nothing is downloaded.
  EXPECT_EQ(fetch("DownloadByteFile", "/letters", 1, "false, false, false"), expected);
  EXPECT_EQ(server.requests().size(), 1u);

  // Two at once arrive one after the other. Damaged ones give nothing and hold up no others.
  const auto queue = [](Bytes file) {
    // Taken before the move, since arguments are evaluated in no fixed order and the size could
    // otherwise be read from an emptied vector.
    const int32_t length = int32_t(file.size());
    UnpackManager::read(KerrowStreamQuick(std::move(file), length, false, true), 5);
  };
  Bytes cut = letters, longer = letters, noId = GameServer::frame(0, KerrowStreamQuick(false, true));
  cut.pop_back();
  longer.insert(longer.end(), {0, 0});
  noId.insert(noId.end(), letters.begin(), letters.end());
  // Six files are queued and only the first and last are whole. Those two must be heard, in spite
  // of an empty file, one short of a byte, one with two bytes too many and one led by a frame with
  // id 0.
  for (const Bytes& file : {letters, Bytes(), cut, longer, noId, letters}) queue(file);
  EXPECT_EQ(next(2), expected + "; " + expected);
  EXPECT_NE(faults.find("error data format"), std::string::npos);

  // Little-endian: only numbers of fixed width differ.
  KerrowStreamQuick little(true, true);
  little.WriteInt(0), little.WriteInt(0), little.WriteShort(2002);
  little.WriteBigString("a"), little.WriteBigString("b");
  const Bytes file = little.ToByteArray();
  std::string bytes;
  // Writes each byte as a Lua escape of three decimal digits, such as \007 for 7, so that zeros
  // and quotes survive inside the quoted string.
  for (const uint8_t byte : file)
    bytes += "\\" + std::to_string(byte / 100) + std::to_string(byte / 10 % 10) + std::to_string(byte % 10);
  EXPECT_EQ(after("UnPackBytes('" + bytes + "', true, 1)"), "messages 1 a,b");
}

// The next server is asked when one fails; in the end the caller gets what there is.
TEST_F(WebFiles, FromWhicheverServerAnswers) {
  LocalServer second, third;
  third.serve("/start.txt", "found");
  BuildConfig::cdnIpAddressList = {"10.0.0.1", "10.0.0.2", "10.0.0.3"};
  BuildConfig::CdnUrl = "http://10.0.0.1:80";
  const auto at = [](const char* host, const LocalServer& one) {
    return std::string(host) + ":80 > 127.0.0.1:" + std::to_string(one.port());
  };
  // Maps the three made-up addresses to the ports of local servers. Only the third has the file.
  setSetting("connect", at("10.0.0.1", server) + ", " + at("10.0.0.2", second) + ", " + at("10.0.0.3", third));
  std::string result;
  const auto load = [&](int32_t tries) {
    result = "";
    auto loader = CorvaWebRequestDecorator::Get("http://10.0.0.1:80/start.txt", tries, 5);
    // A loader that hasn't been sent yet already counts as done.
    EXPECT_TRUE(loader->IsDone());
    // Appending rather than assigning makes a second callback visible, as "foundfound".
    HttpUtils::Inst().start(CorvaWebRequestDecorator::SendWebRequest(
        loader, [&](WebRequest& request) { result += request.failed() ? "failed" : request.text(); }));
    return loader;
  };
  const auto wait = [&] {
    for (int i = 0; i < 1000 && result.empty(); ++i) frame();
  };
  auto loader = load(2);
  wait();
  EXPECT_EQ(result, "found");
  EXPECT_TRUE(loader->IsDone());
  loader = load(1);
  wait();
  EXPECT_EQ(result, "failed");
  // The number of tries counts those after the first: with 2 the third server is reached, with 1
  // the search ends at the second. Each load therefore costs the first two servers two requests
  // together, and the third is asked once.
  EXPECT_EQ(server.requests().size() + second.requests().size(), 4u);
  EXPECT_EQ(third.requests().size(), 1u);
  // Whoever asks for more begins with the one that had it.
  EXPECT_EQ(std::exchange(BuildConfig::CdnUrl, ""), "http://10.0.0.3:80");
  loader = load(2);
  // After this the callback must stay silent, even while the frames below give an answer time to
  // come.
  loader->Dispose();
  for (int i = 0; i < 50; ++i) frame();
  EXPECT_EQ(result, "");
  BuildConfig::cdnIpAddressList.clear();
  setSetting("connect", "");
}
