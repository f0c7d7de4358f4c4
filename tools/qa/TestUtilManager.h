// TestUtilManager: the testers' relay. Whatever a test program sends to port 11052 goes to the game server through the
// main connection, as it came and between the game's own messages; so the program sends whole frames, one at a time.
//
//   CommonBridge.InitTestUtil()           -- on, and the next time off
//
// It listens at this machine's address in the network, to those alone that the setting "relay.peers" names:
// "192.168.1.5, 192.168.1.6". The setting "relay.port" moves it. Main thread only.
#pragma once

#include <memory>

#include "core/Platform.h"
#include "platform/io/socket.h"
#include "platform/io/thread.h"

namespace client {

class TestUtilManager {
 public:
  static TestUtilManager& Instance();

  // Switches it on, or off with all its connections. Throws when the port can't be had; the next call switches it off.
  void Init();
  int Port() const { return socketwatch ? socketwatch->port() : 0; }  // 0 while it is off

  // False when the main connection is down.
  static bool F_Send_p(Bytes bytes);

 private:
  bool isOn = false;
  std::shared_ptr<TcpListener> socketwatch;
  Thread listening;
};

}  // namespace client
