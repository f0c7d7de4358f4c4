// GameServer: the server of the demo world. It speaks to clients on this machine only, and keeps nothing.
//
//   GameServer server(9000);            // as long as it lives
//
// Everybody who connects is told the layout of the messages. Then the client speaks:
//   1001 login {STRING account}         answered by 2001: who the player is, and his bag; and by the greeting, a
//                                       2002, if there is one
//   1002 chat {STRING text}             goes to all players as 2002
//   1003 heartbeat {}                   answered by 2003 with the server's time
//   1004 walk {FLOAT x, z}              goes to the others as 2006. The first is answered by 2009, the figures around
//                                       him; from then on he is in the valley and hears of it
//   1005 strike {INT id}                goes to all in the valley as 2007
//   1006 farewell {}                    the server hangs up
//   1007 dress {STRING wears}           goes to the others as 2006
//  -2113 a voice message                goes to all players as 2005
//
// Those in the valley also hear who appears or sets out (2006), and who has left (2008).
#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "demo/server/Valley.h"
#include "net/KerrowStreamQuick.h"
#include "platform/base/crypto.h"
#include "platform/io/socket.h"
#include "platform/io/thread.h"

class GameServer {
 public:
  // Port 0 takes a free one.
  explicit GameServer(int port = 0);
  ~GameServer();
  int port() const { return listener_.port(); }

  // The layout of the messages, which clients store under its version.
  void setLayout(std::string version, std::string json);
  static std::string layout();
  // What everybody hears who logs in.
  void setGreeting(std::string from, std::string text);
  // The player's letters, messages 2004, as a file for the content server. Big-endian.
  static platform::Bytes letters();

  // For all who are connected.
  void send(int16_t id, const client::KerrowStreamQuick& fields);
  void sendRaw(const platform::Bytes& bytes);
  void disconnect();

  // A message as it goes over the line, and as it stands in a file.
  static platform::Bytes frame(int16_t id, const client::KerrowStreamQuick& fields);

 private:
  using Connection = std::shared_ptr<platform::TcpSocket>;
  struct Player {
    int32_t id;
    std::string account;
    bool isInValley = false;
  };
  void accept();
  void passTime();
  void serve(const Connection& connection);
  void answer(const Connection& connection, int16_t id, client::KerrowStreamQuick& fields);
  // These three are called with the mutex held.
  void logIn(const Connection& connection, std::string account);
  void tellValley(int16_t id, const client::KerrowStreamQuick& fields, int32_t butPlayer = 0);
  void tellValley(const Valley::Figure& figure);

  platform::TcpListener listener_;
  std::mutex mutex_;
  std::string layout_ = layout(), version_ = platform::md5(layout_);  // clients store it until there is another version
  std::string greeter_, greeting_;
  std::map<Connection, Player> players_;
  int32_t lastPlayer_ = 0;
  Valley valley_;
  std::vector<platform::Thread> threads_;
  platform::Thread accepter_, clock_;
};
