#include <arpa/inet.h>
#include <poll.h>
#include <unistd.h>

#include "demo/server/GameServer.h"
#include "net/ByteSocketManager.h"
#include "net/PoolMessageManage.h"
#include "platform/io/main_queue.h"
#include "tests/engine/scripts.h"
#include "tools/qa/TestUtilManager.h"

using namespace client;

namespace {

// Long enough for a busy machine.
bool eventually(const std::function<bool()>& done) {
  for (int i = 0; i < 4000 && !done(); ++i) {
    runMainQueue();
    sleepFor(0.005);
  }
  return done();
}

std::shared_ptr<TcpSocket> connectTo(int port, const std::string& address = "127.0.0.1") {
  const auto socket = std::make_shared<TcpSocket>();
  socket->connect(address, port, [](SocketError) {});
  EXPECT_TRUE(eventually([&] { return socket->connected(); }));
  return socket;
}

// Whether a connection from that address of this machine is ended within the time.
bool isRefused(const std::string& from, int port, int milliseconds) {
  const sockaddr_in own{AF_INET, 0, {inet_addr(from.c_str())}};
  const sockaddr_in other{AF_INET, htons(uint16_t(port)), {inet_addr(ownAddress().c_str())}};
  pollfd peer{socket(AF_INET, SOCK_STREAM, 0), POLLIN};
  EXPECT_EQ(::bind(peer.fd, reinterpret_cast<const sockaddr*>(&own), sizeof own), 0);
  EXPECT_EQ(connect(peer.fd, reinterpret_cast<const sockaddr*>(&other), sizeof other), 0);
  const bool ended = poll(&peer, 1, milliseconds) == 1;
  close(peer.fd);
  return ended;
}

struct Relay : Scripts {
  Relay() { setSetting("relay.port", "0"); }
  ~Relay() override {
    if (relay.Port()) relay.Init();
    setSetting("relay.peers", "");
    deliverWorkerLogs();
    faults.clear();  // the relay tells all that it does as errors
  }
  TestUtilManager& relay = TestUtilManager::Instance();
  ByteSocketManager sockets;
};

}  // namespace

TEST_F(Relay, FramesReachTheGameServer) {
  const GameServer server;
  // Another player, who hears what is said.
  const auto listener = connectTo(server.port());
  std::string heard;
  const auto hears = [&](const std::string& text) {
    return eventually([&] {
      for (char c; listener->available() && listener->receive(&c, 1);) heard += c;
      return heard.find(text) != heard.npos;
    });
  };
  const auto message = [](int16_t id, const std::string& text) {
    KerrowStreamQuick fields(false, true);
    fields.WriteBigString(text);
    return GameServer::frame(id, fields);
  };
  listener->send(message(1001, "Listener"));
  ASSERT_TRUE(hears("Listener"));

  setSetting("relay.peers", ownAddress());
  relay.Init();
  const auto silent = connectTo(relay.Port(), ownAddress()), tester = connectTo(relay.Port(), ownAddress());
  EXPECT_FALSE(TestUtilManager::F_Send_p({1, 2, 3})) << "without a connection";
  sockets.F_Connect("127.0.0.1", server.port(), true, false, true);
  ASSERT_TRUE(eventually([&] { return sockets.IsConnected(true); }));
  tester->send(message(1001, "Tester"));
  for (const char* text : {"the first", "the second", "the third"}) {
    tester->send(message(1002, text));
    EXPECT_TRUE(hears(text));
  }

  relay.Init();
  char c;
  EXPECT_EQ(silent->receive(&c, 1), 0u) << "switched off, it ends its connections";
}

TEST_F(Relay, OnlyNamedPeersAreServed) {
  relay.Init();
  EXPECT_TRUE(isRefused(ownAddress(), relay.Port(), 20000)) << "none is named";
  relay.Init();
  setSetting("relay.peers", "192.0.2.1,127.0.0.2");
  relay.Init();
  EXPECT_TRUE(isRefused("127.0.0.3", relay.Port(), 20000));
  EXPECT_FALSE(isRefused("127.0.0.2", relay.Port(), 200));
}

TEST_F(Relay, AFailedStartIsToBeSwitchedOffToo) {
  {
    const TcpListener taken(0, ownAddress());
    setSetting("relay.port", std::to_string(taken.port()));
    EXPECT_THROW(relay.Init(), IoError);
  }
  relay.Init();
  EXPECT_EQ(relay.Port(), 0);
  relay.Init();
  EXPECT_NE(relay.Port(), 0);
}
