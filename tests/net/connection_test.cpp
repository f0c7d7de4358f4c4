// The game connection with its scripts, against the demo world's server and against servers that misbehave.
#include "core/config/BuildConfig.h"
#include "core/streams/ZipUtils.h"
#include "demo/server/GameServer.h"
#include "engine/lua/EventMgr.h"
#include "net/ByteSocketManager.h"
#include "net/PoolMessageManage.h"
#include "platform/app/system_info.h"
#include "platform/base/number.h"
#include "platform/base/pack.h"
#include "platform/lua/bind.h"
#include "tests/engine/scripts.h"
#include "tests/rounds.h"

using namespace client;

namespace {

// Plays the client's connections over local sockets. The scripts here note each message and event
// as text; tests let a server act, step the socket manager until a certain note appears, and
// compare what was noted up to then. The main connection and the one to a cross server run side by
// side and differ by the isMain flag. Layout, layout version and compression are static, so the
// fixture resets the first two, and a test that changes compression has to restore it.
constexpr char kScripts[] = R"(
  local socket = luaBridge.EngineBridge.SocketBridge
  SocketPoolData = {poolIntList = {}, poolStringList = {}, poolFloatList = {}, poolUIntList = {},
                    poolTypeDataLengthList = {}}
  local pools = {SocketPoolData.poolIntList, SocketPoolData.poolFloatList, SocketPoolData.poolStringList,
                 SocketPoolData.poolUIntList}
  -- Takes the messages apart by their four counts.
  function SocketManager.ReceiveSocketMessage(ints, strings, floats, counts, uints)
    local at = {0, 0, 0, 0}
    for m = 0, counts - 1, 4 do
      local message = 'message'
      for kind = 1, 4 do
        for _ = 1, SocketPoolData.poolTypeDataLengthList[m + kind] do
          at[kind] = at[kind] + 1
          message = message .. ' ' .. pools[kind][at[kind]]
        end
      end
      if #message > 250 then message = message:sub(1, 30) .. '...' .. #message end
      note(message)
    end
    assert(at[1] == ints and at[2] == floats and at[3] == strings and at[4] == uints)
  end
  function connect(port, isMain) socket.F_Connect('127.0.0.1', port, true, false, isMain) end
  function send(id, text, isMain)
    socket.ResetWriteProtoStreamBuffer()
    ProtoBridge.WriteBigString(text)
    return socket.F_Send(id, isMain)
  end
  function walk(x, z, isMain)
    socket.ResetWriteProtoStreamBuffer()
    ProtoBridge.WriteFloat(x)
    ProtoBridge.WriteFloat(z)
    return socket.F_Send(1004, isMain)
  end
  LoginManager = {SendLogin = function() note 'login' send(1001, 'Lin', true) end}
)";

struct GameConnection : Scripts {
  GameConnection() {
    // No version and no layout, as on a first run. What an earlier test's server had sent would
    // otherwise decide how messages are read here.
    BuildConfig::messageVersion = "";
    PoolMessageManage::jsonData = nullptr;
    start();
    run(kScripts);
    deliverWorkerLogs();  // those of earlier tests
    faults.clear();
    // Has to come after the scripts, which have just replaced the tables of SocketPoolData.
    CsCallLuaMgr::InitLuaTable();
    // Both events carry an error code. Only the latest is kept, and -2 means that none has come
    // yet.
    for (const char* name : {"SocketError", "CrossServerConnectError"})
      events.AddEventHandler(name, [this](const Value& value) { lastError = int32_t(value.number()); });
  }

  // Steps until the scripts have noted this; returns all that they noted.
  std::string until(const std::string& note) {
    std::string all;
    // Waits only after steps that brought no notes, so it gives up after about five seconds of
    // silence. A note that doesn't come fails the test but doesn't stop it; the caller gets what
    // was heard so far.
    for (int i = 0; i < 1000 && all.find(note) == all.npos; ++i) {
      sockets.SingletonUpdate(0, 0);
      const std::string more = notes();
      if (!more.empty()) all += (all.empty() ? "" : "; ") + more;
      if (more.empty()) sleepFor(0.005);
    }
    EXPECT_NE(all.find(note), all.npos) << note << " didn't come, but " << all << "\n" << faults;
    return all;
  }
  void connect(int port, bool isMain = true) {
    run("connect(" + toText(port) + ", " + (isMain ? "true" : "false") + ")");
  }

  EventMgr events;
  ByteSocketManager sockets;
  int32_t lastError = -2;
};

// What the scripts do when they are told something, once.
struct WhenTold {
  static inline std::function<void()> plan;
  static void now() {
    // The plan is taken out before it runs, so it can set the next one, and a call from within it
    // doesn't start it again.
    if (plan) std::exchange(plan, {})();
  }
};
void describe(LuaClass<WhenTold>& c) { c.name("WhenTold").fn("now", &WhenTold::now); }

// The two strings of a chat message, 2002, in compressed form.
KerrowStreamQuick text(const std::string& from, const std::string& text) {
  KerrowStreamQuick out(false, true);
  out.WriteBigString(from);
  out.WriteBigString(text);
  return out;
}

}  // namespace

TEST_F(GameConnection, LogsInAndPlays) {
  GameServer server;
  connect(server.port());
  // The map comes first: kind -33, two entries, both bits for single kinds, kinds -6 and -6, then
  // 1 to 120 and 2 to 24. The string follows, and at the end the two halves of a 64-bit number,
  // since the script prints kind by kind.
  EXPECT_EQ(until("message 2001"),
            "LuaEventMgr.InstRaiseEvent SocketConnect; login; message 2001 -33 2 3 -6 -6 1 120 2 24 Lin 1792 1");
  EXPECT_TRUE(sockets.IsConnected(true));
  // The answer turns from false to true with nothing but the call of F_ConnectState in between, so
  // the order of these checks matters.
  EXPECT_FALSE(sockets.IsCreateThread(true));
  EXPECT_TRUE(sockets.F_ConnectState(true));
  EXPECT_TRUE(sockets.IsCreateThread(true));  // as scripts know it

  run("assert(send(1002, 'Hello, 世界', true))");
  EXPECT_EQ(until("message 2002"), "message 2002 Lin Hello, 世界");

  // Another server beside it: its events have other names, and its messages arrive in the same way.
  EXPECT_FALSE(sockets.F_ConnectState(false));
  GameServer other;
  // Without a cross connection, a message meant for it goes to the main one, and the answer comes
  // back there.
  run("send(1002, 'to the only one', false)");
  until("to the only one");
  connect(other.port(), false);
  // Its hello makes the scripts log in again.
  EXPECT_NE(until("message 2001").find("CrossServerConnect"), std::string::npos);
  other.send(2002, text("far away", "hi"));
  until("message 2002 far away hi");
  // The first flag asks for the end to be told. For the cross connection no error event follows
  // even so, as the next notes show.
  sockets.F_Close(true, false, false);
  EXPECT_FALSE(sockets.IsConnected(false));
  run("send(1002, 'still here', true)");
  EXPECT_EQ(until("still here").find("Error"), std::string::npos);
  EXPECT_EQ(faults, "关闭socket\n");
}

// As the guide tells authors: lists, maps and messages within others.
TEST_F(GameConnection, AuthorsReadEveryKindOfField) {
  // An entry in package.loaded makes require return this table instead of loading the real file.
  // The names are matched to the layout's fields by position, so both have to list the seven
  // fields of 2100 in the same order.
  run(R"(
    function attempt(call, ...) call(...) end
    package.loaded['Net.Messages'] = {
      [2002] = {{'from', 'text'}, {'text', 'text'}},
      [2100] = {{'isOpen', 'bool'}, {'who', 'message'}, {'nobody', 'message'}, {'words', 'list'}, {'times', 'list'},
                {'names', 'map'}, {'end', 'int'}}}
  )");
  run(readText("demo/content/scripts/Net/Socket.lua"));
  CsCallLuaMgr::InitLuaTable();  // it has a pool of its own
  run(R"(Socket.on(2100, function(m)
    local all = {tostring(m.isOpen), m.who.text, tostring(m.nobody), m.words[2], m.times[1], m.names[7], m['end']}
    note(table.concat(all, ' '))
  end))");
  GameServer server;
  // Set before the client connects, because the layout comes with the server's greeting.
  server.setLayout("all kinds", R"([{"mid":2002,"attr":[{"type":-18},{"type":-18}]},
    {"mid":2100,"attr":[{"type":-2},{"type":2002},{"type":2002},{"type":-11,"vt":-18},{"type":-11,"vt":-7},
                        {"type":-12,"kt":-6,"vt":-18},{"type":-6}]}])");
  connect(server.port());
  until("login");
  KerrowStreamQuick out(false, true);
  // The header of a list: its kind, the count, 1 for "one kind for all items", and that kind. The
  // items follow without any kind of their own.
  const auto list = [&](int32_t count, int16_t kind) {
    out.WriteShort(SerializerType::ArrayList_JAVA);
    out.WriteInt(count);
    out.WriteByte(1);
    out.WriteShort(kind);
  };
  out.WriteBool(false);
  out.WriteShort(2002);
  out.WriteStream(text("Mira", "hello"));
  // Stands in place of a message id, so no fields follow it; the script sees nil.
  out.WriteShort(SerializerType::MISSING);
  list(2, PoolType::STRING);
  out.WriteStream(text("one", "two"));
  list(1, PoolType::LONG);
  out.WriteLong(-5);
  out.WriteShort(SerializerType::HashMap_JAVA);
  out.WriteInt(1);
  // Both bits are set: one kind for all keys and one for all values, which come next in that
  // order.
  out.WriteByte(3);
  out.WriteShort(PoolType::INT);
  out.WriteShort(PoolType::STRING);
  out.WriteInt(7);
  out.WriteBigString("seven");
  out.WriteInt(99);
  server.send(2100, out);
  // Items count from 1, so words[2] is "two". The 99 at the end shows that the fields before it
  // took just their own bytes.
  EXPECT_NE(until("99").find("false hello nil two -5 seven 99"), std::string::npos);
}

// Whoever appears between a player's login and his first walk is among the figures around him, and then there is news.
TEST_F(GameConnection, MissesNobodyWhoComesOrGoes) {
  GameServer server;
  connect(server.port());
  until("message 2001");
  // The cross connection serves as a second client of the same server.
  connect(server.port(), false);  // a second player
  until("message 2001");
  run("walk(10, 20, false)");
  const std::string valley = until("message 2009");
  // Six figures of kind 2006 with three ints, two floats and two strings each. They are stored by
  // kind, so first come all 18 ints, then 12 floats, then the names, each followed by an empty
  // string. The first player hasn't walked yet and is not among them.
  EXPECT_EQ(valley,
            "message 2009 -24 6 1 2006 -6 6 300 -5 6 300 -4 6 300 -3 3 0 -2 2 0 -1 4 0 "
            "72 31.5 70 36.5 65 33 62.5 55.5 50 52 57.5 67.5 Wolf  Wolf  Wolf  Mira  Old Wen  The gatekeeper ");
  run("walk(30, 40, true)");
  const std::string both = until("message 2009");
  // The six from before and the second player, whose ints are 2 1 0.
  EXPECT_NE(both.find("-24 7 1 2006"), both.npos) << both;
  EXPECT_NE(both.find(" 2 1 0 "), both.npos) << both;
  run("walk(11, 21, false)");
  // Now that the first player has walked too, he hears of the other's steps one by one, and below,
  // of his leaving.
  until("message 2006 2 1 0 11 21");
  sockets.F_Close(true, false, false);
  until("message 2008 2");
}

TEST(Layout, AHostileOneCostsLittle) {
  // 17 MB of spaces pack into very few bytes, so the unpacked size has to be limited while
  // unpacking.
  EXPECT_THROW(ZipUtils::UnCompressByGZip(deflate(Bytes(17 << 20, ' '), Packing::Gzip, 1)), BadData);
  // Fields of type -4 take no bytes and leave nothing in the lists, so a layout drops them and
  // only the int remains.
  EXPECT_EQ(PoolFirstTypeCC(R"([{"mid":1,"attr":[{"type":-4},{"type":-6},{"type":-4}]}])").find(1)->size(), 1u);
}

TEST_F(GameConnection, ClosedByAHandlerOrWhileItConnects) {
  GameServer server;
  // A bare listener: it lets the client connect but sends nothing. Port 0 lets the system choose a
  // free one.
  TcpListener other(0);
  connect(other.port(), false);
  until("CrossServerConnect");
  // The handler closes the cross connection in the midst of the main one's news.
  run("LoginManager.SendLogin = function() luaBridge.EngineBridge.SocketBridge.F_Close(true, false, false) note 'shut' "
      "end");
  connect(server.port());
  EXPECT_EQ(until("shut").find("Error"), std::string::npos);
  sockets.F_Close(false, false, true);

  connect(other.port());
  // No step lies between the two calls, so the attempt may still be under way when it is closed.
  sockets.F_Close(false, false, true);
  EXPECT_FALSE(sockets.IsCreateThread(true));
}

// Whoever closes both connections at the first news hears nothing more of either.
TEST_F(GameConnection, ClosedConnectionsAreSilent) {
  run(R"(function closeBoth()
           for _, isMain in ipairs{true, false} do luaBridge.EngineBridge.SocketBridge.F_Close(false, false, isMain) end
         end
         function SocketManager.ReceiveSocketMessage() note 'news' closeBoth() end)");
  GameServer server;
  const auto meet = [&](const std::string& atLogin) {
    run("function LoginManager.SendLogin() note 'login' " + atLogin + " end");
    connect(server.port());
    connect(server.port(), false);
    // Gives both connections time to have news waiting before the first step. Otherwise the second
    // would have nothing to keep quiet about.
    sleepFor(0.2);
    const std::string heard = until("login");
    sockets.SingletonUpdate(0, 0);
    return heard + notes();
  };
  const std::string begun = meet("closeBoth()");
  // The first and the last login are the same one: the second connection was closed before its own
  // was told.
  EXPECT_EQ(begun.find("login"), begun.rfind("login")) << begun;
  meet("");
  // Both the message and the end are waiting when the scripts are stepped again. The handler of
  // the first message closes both connections, and the end must then stay unheard.
  server.send(2002, text("server", "goodbye"));
  server.disconnect();
  sleepFor(0.1);
  EXPECT_EQ(until("news").find("CrossServerConnectError"), std::string::npos);
}

TEST_F(GameConnection, WithNumbersOfFullWidth) {
  // A static switch, set before connecting and put back at the end, as each later connection would
  // use it too.
  ByteSocket::setMessageCompress(false);
  TcpListener server(0);
  connect(server.port());
  const auto peer = server.accept();
  until("SocketConnect");
  run("send(1002, 'a', true)");
  Bytes frame(15);
  EXPECT_TRUE(peer->receiveAll(frame.data(), frame.size()));
  // The length, 11, leaves out its own four bytes: four zeros, two bytes for the id 1002, four for
  // the text's length and one for the text make 11. Sent back as it is, the frame is read as
  // message 1002, so both directions have the same form.
  EXPECT_EQ(frame, (Bytes{0, 0, 0, 11, 0, 0, 0, 0, 0x03, 0xEA, 0, 0, 0, 1, 'a'}));
  peer->send(frame);
  until("message 1002");
  sockets.F_Close(false, false, true);
  ByteSocket::setMessageCompress(true);
}

TEST_F(GameConnection, StoresTheLayoutOfMessages) {
  const std::string version = home.path + "/files/messagever.txt", layout = home.path + "/files" + "/messageLua.json";
  // Meets a new server with this version and layout, and returns how the scripts heard one chat
  // message: with its texts if the layout in use knows them, else as a bare id. The close at the
  // end is silent, so no error event gets into the next call's notes.
  const auto meets = [&](const std::string& serversVersion, const std::string& serversLayout) {
    GameServer server;
    server.setLayout(serversVersion, serversLayout);
    connect(server.port());
    until("message 2001");
    server.send(2002, text("a", "b"));
    const std::string heard = until("message 2002");
    sockets.F_Close(false, false, true);
    return heard;
  };
  // What a new run does: nothing in memory, and the stored files read again.
  const auto restart = [&] {
    PoolMessageManage::jsonData = nullptr;
    run("luaBridge.EngineBridge.CommonBridge.InitData()");
  };
  EXPECT_EQ(meets("7", GameServer::layout()), "message 2002 a b");
  EXPECT_EQ(readText(version), "7");
  // The stored text is the server's layout byte for byte.
  EXPECT_EQ(readText(layout), GameServer::layout());
  // Again in the same run, and in the next: the same version needs no new layout.
  EXPECT_EQ(meets("7", "[]"), "message 2002 a b");
  restart();
  // The server offers an empty layout here. That the texts still arrive shows that it wasn't used.
  EXPECT_EQ(meets("7", "[]"), "message 2002 a b");
  EXPECT_EQ(readText(layout), GameServer::layout());
  // A new version, though, and one whose stored layout doesn't fit the messages or is damaged.
  EXPECT_EQ(meets("8", "[]"), "message 2002");
  EXPECT_EQ(readText(layout), "[]");
  restart();
  // The version is the same, 8, but the stored layout doesn't describe the messages, so the client
  // must get it anew in spite of that.
  EXPECT_EQ(meets("8", GameServer::layout()), "message 2002 a b");
  EXPECT_EQ(readText(version) + readText(layout), "8" + GameServer::layout());
  // Cut off in the middle, as JSON that can't be parsed.
  replaceFile(layout, R"([{"mid":2002,"at)");
  restart();
  EXPECT_EQ(meets("8", GameServer::layout()), "message 2002 a b");
  EXPECT_EQ(readText(layout), GameServer::layout());
  // A damaged one from the server isn't stored, and doesn't last.
  EXPECT_EQ(meets("9", "[{"), "message 2002");
  // The version file stays at 8, so version and layout on disk still belong together.
  EXPECT_EQ(readText(version), "8");
  EXPECT_EQ(meets("9", GameServer::layout()), "message 2002 a b");

  // The game goes on with one that can't be stored, and the next run asks for it again.
  deleteFile(layout);
  // A folder with something in it now has the file's name, so writing the layout must fail.
  makeFolders(layout + "/in the way");
  EXPECT_EQ(meets("10", GameServer::layout()), "message 2002 a b");
  EXPECT_NE(faults.find("缓存文件到本地失败，请检查空间或权限是否足够。errorCode：MessageError"), std::string::npos);
  // Without a version file the next run can't take its stored layout for current.
  EXPECT_FALSE(fileExists(version));
}

// However a connection ends, the scripts are told, once.
TEST_F(GameConnection, Ends) {
  // Waits for the error event, then takes one more step that must bring nothing: the end is told
  // once.
  const auto ended = [this] {
    const std::string heard = until("SocketError");
    EXPECT_FALSE(sockets.IsConnected(true));
    EXPECT_FALSE(sockets.F_ConnectState(true));
    sockets.SingletonUpdate(0, 0);
    EXPECT_EQ(notes(), "");
    return heard;
  };
  // Sending without any connection fails at once, and the event follows at a later step.
  EXPECT_FALSE(sockets.F_Send(1001, true));
  EXPECT_EQ(ended(), "LuaEventMgr.InstRaiseEvent SocketError");
  EXPECT_EQ(lastError, 10051);

  int freePort;
  {
    GameServer server;
    // Kept for after the block. By then the server is gone and nobody listens on its port.
    freePort = server.port();
    // The server says goodbye; what it said before comes first.
    connect(server.port());
    until("message 2001");
    server.send(2002, text("server", "goodbye"));
    // Lets the message arrive before the server hangs up.
    sleepFor(0.1);
    server.disconnect();
    EXPECT_EQ(ended(), "message 2002 server goodbye; LuaEventMgr.InstRaiseEvent SocketError");
    EXPECT_EQ(lastError, 10054);

    // In the middle of a message.
    connect(server.port());
    until("message 2001");
    Bytes half = GameServer::frame(2002, text("server", std::string(1000, 'x')));
    // The frame holds more than 1000 bytes, so the client is left waiting for the rest when the
    // connection ends.
    half.resize(500);
    server.sendRaw(half);
    sleepFor(0.1);
    server.disconnect();
    ended();

    // Not at all: it stays, until the scripts have enough.
    connect(server.port());
    until("message 2001");
    // A tenth of a second of steps in which nothing may happen.
    for (int i = 0; i < 20; ++i) sockets.SingletonUpdate(0, 0), sleepFor(0.005);
    EXPECT_EQ(notes(), "");
    EXPECT_TRUE(sockets.IsConnected(true));
    sockets.F_Close(true, false, true);
    ended();

    // A device without a network.
    connect(server.port());
    until("message 2001");
    // The switch holds for the whole process, so it is set back right after the send. The server
    // is still there; the failed send alone ends the connection.
    setInternetReachable(false);
    EXPECT_FALSE(sockets.F_Send(1003, true));
    setInternetReachable(true);
    ended();

    // Scripts that connect anew as soon as a send has failed keep the new connection.
    connect(server.port());
    until("message 2001");
    server.disconnect();
    sleepFor(0.1);
    EXPECT_FALSE(sockets.F_Send(1003, true));
    // Nothing has been stepped since the send failed, so its error is still untold. Closing
    // silently drops it, and the new connection must not inherit it.
    sockets.F_Close(false, false, true);
    connect(server.port());
    EXPECT_EQ(until("message 2001").find("SocketError"), std::string::npos);
    EXPECT_TRUE(sockets.IsConnected(true));
    sockets.F_Close(false, false, true);

    // So do those that send before it stands.
    connect(server.port());
    sockets.F_Send(1003, true);
    while (sockets.IsCreateThread(true)) sleepFor(0.005);
    EXPECT_EQ(until("message 2001").find("SocketError"), std::string::npos);
    sockets.F_Close(false, false, true);
  }
  connect(freePort);
  ended();
  EXPECT_EQ(lastError, 10061);
  // Names under .invalid are reserved and don't resolve. It is reported with the same code as a
  // port where nobody listens.
  sockets.F_Connect("no.such.host.invalid", 80, true, false, true);
  ended();
  EXPECT_EQ(lastError, 10061);
  sockets.F_Connect("", 80, true, false, true);
  // Without a host no attempt is started at all.
  EXPECT_FALSE(sockets.IsCreateThread(true));
}

// What other bytes than a server's do: they end the connection, or are passed over. The client goes on.
TEST_F(GameConnection, HostileServers) {
  // Writes the bytes as they are, so that a case can hold lengths that no writer would produce.
  const auto fields = [](std::initializer_list<int> bytes) {
    KerrowStreamQuick out(false, true);
    for (const int byte : bytes) out.WriteByte(uint8_t(byte));
    return out;
  };
  struct Case {
    const char* what;
    Bytes bytes;
    bool ends;
  };
  // The length in front is compressed: 4 means 2, 5 means -3, and 80 80 80 40 means 2^26. A wrong
  // length ends the connection, since nobody can tell where the next frame begins. In the last
  // three cases the frame is whole and only its fields are wrong, so it can be passed over.
  const Case cases[] = {
      {"an empty frame", {0, 0, 0, 0}, true},
      {"a frame of two bytes", {4, 0, 0, 0}, true},
      {"a frame of negative length", {5, 0, 0, 0}, true},
      {"a frame of 2 GB", {0xFE, 0xFF, 0xFF, 0xFF, 0x0F, 0}, true},
      {"a frame of 64 MB", {0x80, 0x80, 0x80, 0x40, 0}, true},
      {"a string past the end", GameServer::frame(2002, fields({0xFE, 0x7F, 'a'})), false},
      {"a list of 20000 in 10 bytes", GameServer::frame(2001, fields({2, 0, 0xFF, 0xE8, 0xC0, 0xB8, 2, 1, 1, 1})),
       false},
      {"no fields at all", GameServer::frame(2002, fields({})), false},
  };
  for (const Case& c : cases) {
    GameServer server;
    connect(server.port());
    until("message 2001");
    server.sendRaw(c.bytes);
    if (c.ends) {
      EXPECT_EQ(until("SocketError"), "LuaEventMgr.InstRaiseEvent SocketError") << c.what;
    } else {
      server.send(2002, text("after", "it"));
      // Compared as a whole: the bad message must leave no trace in the notes.
      EXPECT_EQ(until("message 2002"), "message 2002 after it") << c.what;
      sockets.F_Close(false, false, true);
    }
  }

  // A greeting holds the version, the packed layout's size and the layout. The first has two bytes
  // that are no gzip, the second promises 2147483647 bytes and sends none.
  const std::pair<const char*, KerrowStreamQuick> hellos[] = {
      {"is no gzip", fields({2, '1', 4, 1, 2})},
      {"promises too much", fields({2, '1', 0xFE, 0xFF, 0xFF, 0xFF, 0x0F})},
  };
  for (const auto& [what, hello] : hellos) {
    // A plain listener, because a GameServer would send a greeting of its own.
    TcpListener server(0);
    connect(server.port());
    const auto peer = server.accept();
    peer->send(GameServer::frame(-1135, hello));
    peer->send(GameServer::frame(2002, text("after", "it")));
    // Both texts arrive, so the layout from before is still in use.
    EXPECT_NE(until("message 2002").find("message 2002 after it"), std::string::npos) << what;
    sockets.F_Close(false, false, true);
  }
}

// Large messages, slow servers, and more than the scripts can take at once.
TEST_F(GameConnection, Floods) {
  GameServer server;
  connect(server.port());
  until("message 2001");
  const std::string large(3'000'000, 'x');
  server.send(2002, text("large", large));
  // The script shortens long notes to their first 30 characters, which still hold the id and the
  // first text.
  until("message 2002 large");

  // One byte at a time: even the length in front comes in pieces.
  for (const uint8_t byte : GameServer::frame(2002, text("slow", "one"))) {
    server.sendRaw({byte});
    sleepFor(0.002);
  }
  EXPECT_EQ(until("slow"), "message 2002 slow one");

  // A thousand texts wait at most, the rest stays with the server.
  for (int i = 0; i < 5000; ++i) server.send(2002, text("flood", toText(i)));
  sleepFor(1);
  // Each message has two texts, so a thousand of them are about 500 messages. The first batch
  // should therefore reach 400 but not 550.
  std::string all = until("flood 400");
  EXPECT_EQ(all.find("flood 550"), all.npos);
  all += until("flood 4999");
  size_t at = 0;
  // The search goes on from the last find, so it checks the order as well as that none is lost. It
  // stops at the first gap, as all later ones would fail too.
  for (int i = 0; i < 5000; ++i) ASSERT_NE(at = all.find("message 2002 flood " + toText(i), at), all.npos) << i;
}

// However large they are, only some of them wait here.
TEST_F(GameConnection, LargeMessagesWaitWithTheServer) {
  GameServer server;
  connect(server.port());
  until("message 2001");
  const std::string large(600'000, 'x');
  // On a thread of its own, because the server may have to wait until the client takes more, and
  // the client takes more only while this thread steps it.
  std::thread sender([&] {
    for (int i = 0; i < 20; ++i) server.send(2002, text(toText(i), large));
  });
  sleepFor(0.3);
  // By the first step the third of the 600 KB messages must not have been taken in yet.
  EXPECT_EQ(until("message 2002 0 ").find("message 2002 2 "), std::string::npos);
  until("message 2002 19 ");
  // Joined while the server still exists, since the thread uses it.
  sender.join();
}

// A server may change its messages while players are on. One that does nothing else costs the client little.
TEST_F(GameConnection, NewLayouts) {
  GameServer server;
  connect(server.port());
  until("message 2001");
  // A greeting frame whose layout gives message 2002 one text instead of two.
  const auto layout = [](int version) {
    KerrowStreamQuick out(false, true);
    const Bytes packed = deflate(R"([{"mid":2002,"attr":[{"type":-18}]}])", Packing::Gzip);
    out.WriteBigString(toText(version));
    out.WriteInt(int32_t(packed.size()));
    out.WriteBytes(packed);
    return GameServer::frame(-1135, out);
  };
  server.sendRaw(layout(0));
  KerrowStreamQuick one(false, true);
  one.WriteBigString("new form");
  // Written in the new form. Read by the old layout, its second text would be missing.
  server.send(2002, one);
  EXPECT_NE(until("new form").find("message 2002 new form"), std::string::npos);

  for (int i = 1; i <= 200; ++i) server.sendRaw(layout(i));
  sleepFor(0.1);
  sockets.SingletonUpdate(0, 0);
  // One step has taken in one layout, though 200 were sent.
  EXPECT_EQ(BuildConfig::messageVersion, "1") << "the others are still with the server";
  for (int i = 0; i < 10000 && BuildConfig::messageVersion != "200"; ++i) sockets.SingletonUpdate(0, 0), sleepFor(0.001);
  EXPECT_EQ(BuildConfig::messageVersion, "200");
}

// What came with the connection is told before it.
TEST_F(GameConnection, MessagesComeFirst) {
  // The plain listener sends no layout, and without one the message would arrive as a bare id.
  PoolMessageManage::jsonData = std::make_shared<PoolFirstTypeCC>(GameServer::layout());
  TcpListener server(0);
  connect(server.port());
  const auto peer = server.accept();
  peer->send(GameServer::frame(2002, text("a", "b")));
  // Connection and message are then both waiting at the first step, so the order in the notes is
  // the client's choice.
  sleepFor(0.1);
  EXPECT_EQ(until("SocketConnect"), "message 2002 a b; LuaEventMgr.InstRaiseEvent SocketConnect");
}

TEST_F(GameConnection, OnlyWantedMessages) {
  GameServer server;
  run("luaBridge.EngineBridge.SocketBridge.setReadMsg({2001, 2003, 2004})");
  connect(server.port());
  until("message 2001");
  const auto sendAll = [&] {
    server.send(2002, text("no", ""));
    // The byte 2 is the number 1, which the scripts see as its halves, 0 and 1.
    server.send(2003, KerrowStreamQuick(Bytes{2}, 1, false, true));
  };
  sendAll();
  EXPECT_EQ(until("2003"), "message 2003 0 1");
  // The skipped message is logged by a worker, so the log has to be delivered before faults can be
  // checked.
  deliverWorkerLogs();
  EXPECT_EQ(faults, "主动忽略协议，id:2002\n");
  // Arrives though it isn't among the wanted ids, and lifts the restriction: the same two messages
  // now both come through.
  server.send(-1107, KerrowStreamQuick(false, true));
  sendAll();
  EXPECT_EQ(until("2003"), "message -1107; message 2002 no ; message 2003 0 1");
}

// Whatever was done before, to this connection or beside it: only the newest counts, and what happens to it is told
// once.
TEST_F(GameConnection, EachIsLikeAFreshOne) {
  bindLua<WhenTold>(*host.lua());
  // The greeting of either connection leads to a login over the main one, which may be closed by
  // then. A send would then raise an error event that the test doesn't expect, so the script asks
  // first.
  run("function LoginManager.SendLogin() note 'login' "
      "if luaBridge.EngineBridge.SocketBridge.F_ConnectState(true) then send(1001, 'Lin', true) end WhenTold.now() end "
      "local receive = SocketManager.ReceiveSocketMessage "
      "function SocketManager.ReceiveSocketMessage(...) receive(...) WhenTold.now() end");
  GameServer server, other;
  // The listener is gone at the end of this line, so connections to its port are refused.
  const int nobody = TcpListener(0).port();
  struct Line {
    bool isMain;
    std::string connected, failed;
    // Whether sends go to this connection. The main one counts from the start, because sends
    // without a cross connection go there.
    bool isThere = isMain;
    // What the scripts may still hear of.
    bool mayConnect = false, mayFail = false;
  };
  Line lines[] = {{true, "SocketConnect", "SocketError"}, {false, "CrossServerConnect", "CrossServerConnectError"}};
  for (Line& line : lines) {
    events.AddEventHandler(line.connected, [&](const Value&) {
      // Each opening allows one such event; a second finds the flag already cleared and fails.
      EXPECT_TRUE(std::exchange(line.mayConnect, false));
      WhenTold::now();
    });
    events.AddEventHandler(line.failed, [&](const Value&) {
      EXPECT_TRUE(std::exchange(line.mayFail, false));
      // Cleared before the plan runs, as the plan may open the connection again and set it anew.
      line.mayConnect = false;
      WhenTold::now();
    });
  }
  const auto open = [&](Line& line, int port) {
    line.isThere = line.mayConnect = line.mayFail = true;
    connect(port, line.isMain);
  };
  const auto close = [&](Line& line, bool tells) {
    // After a close the connect event is no longer allowed. The main connection may still tell of
    // a failure that was allowed before, the cross connection may not.
    line.mayConnect = false;
    if (!line.isMain) line.isThere = line.mayFail = false;
    sockets.F_Close(tells, false, line.isMain);
  };
  // A send can fail, and the failure is told for the connection that it really went to.
  const auto send = [&](Line& line) {
    (line.isThere ? line : lines[0]).mayFail = true;
    run(std::string("send(1002, 'hello', ") + (line.isMain ? "true)" : "false)"));
  };
  const auto count = [](const std::string& all, const std::string& what) {
    int n = 0;
    for (size_t at = 0; (at = all.find(what, at)) != all.npos; ++at) ++n;
    return n;
  };
  forRounds(50, [&](Round& round) {
    // Made anew for a connection whenever needed, so that a plan can also draw one of these steps
    // from within an event.
    const auto steps = [&](Line& line) -> Round::Steps {
      return {{"connect", [&] { open(line, server.port()); }},
              {"connect to the other", [&] { open(line, other.port()); }},
              {"connect to nobody", [&] { open(line, nobody); }},
              {"close", [&] { close(line, false); }},
              {"close and tell", [&] { close(line, true); }},
              {"close and connect", [&] { close(line, false), open(line, server.port()); }},
              {"send", [&] { send(line); }},
              {"send without a network", [&] { setInternetReachable(false), send(line), setInternetReachable(true); }},
              {"look", [&] { sockets.F_ConnectState(line.isMain), sockets.IsCreateThread(line.isMain); }},
              {"want only chat", [&] {
                 sockets.setReadMsg({{2002}});
               }}};
    };
    for (int32_t left = round.below(20); left > 0; --left) {
      Line& line = lines[round.below(2)];
      round.note(line.isMain ? "main:" : "cross:");
      Round::Steps all = steps(line);
      // Steps that concern no single connection, or that put one off until the scripts are next
      // told something. Entries listed more than once get a larger share of the draw. The plans
      // copy steps, which would otherwise be gone when they run.
      for (const auto& [name, take] :
           Round::Steps{{"when told,", [&, steps] { WhenTold::plan = [&, steps] { round.step(steps(line)); }; }},
                        {"when told,", [&, steps] { WhenTold::plan = [&, steps] { round.step(steps(line)); }; }},
                        {"the server hangs up", [&] { server.disconnect(); }},
                        {"the server speaks", [&] { server.send(2002, text("server", "hello")); }},
                        {"wait", [&] { sleepFor(0.001 * round.below(10)); }},
                        {"go on", [&] { sockets.SingletonUpdate(0, 0); }},
                        {"go on", [&] { sockets.SingletonUpdate(0, 0); }},
                        {"go on", [&] { sockets.SingletonUpdate(0, 0); }}})
        all.push_back({name, take});
      round.step(all);
    }
    // A plan left over would use this round's objects and disturb the checks below.
    WhenTold::plan = {};
    for (Line& line : lines) close(line, false);
    // An empty list lifts the restriction to chat; otherwise message 2001 couldn't arrive.
    sockets.setReadMsg({});
    notes();
    // From here on nothing is random: whatever the steps left behind, a new connection has to act
    // like a first one. The main one comes first, since the other's login goes through it.
    for (Line& line : lines) {  // the scripts log in by the main one each time
      open(line, server.port());
      const std::string heard = until("message 2001");
      for (const std::string& once : {line.connected, std::string("login"), std::string("message 2001")})
        EXPECT_EQ(count(heard, once), 1) << heard;
      EXPECT_EQ(count(heard, "server hello"), 0) << "that was for the last one";
      EXPECT_TRUE(sockets.IsConnected(line.isMain));
    }
    server.disconnect();
    std::string heard;
    // Until both failures have been told, but for at most 1000 steps, so a missing one fails the
    // check below instead of hanging.
    for (int i = 0; i < 1000 && (lines[0].mayFail || lines[1].mayFail); ++i) {
      sockets.SingletonUpdate(0, 0);
      heard += notes();
      sleepFor(0.001);
    }
    for (const Line& line : lines) EXPECT_EQ(count(heard, "InstRaiseEvent " + line.failed), 1) << heard;
    sockets.SingletonUpdate(0, 0);
    EXPECT_EQ(notes(), "");
  });
}
