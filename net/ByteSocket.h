// ByteSocket: one connection to a game server. Messages go out whole and in order; those that come are read on a thread
// of their own and reach the scripts in the main thread's next step.
//
//   socket.F_Connect("game.example", 9000, true, false);        // the outcome comes as an event:
//   // "SocketConnect" or "SocketError", or "CrossServerConnect" or "CrossServerConnectError" for the second connection
//
// A message in either direction: the number of bytes that follow, a 0, the id as two bytes, the fields.
// Main thread only.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/io/socket.h"

namespace client {

class ByteSocket {
 public:
  explicit ByteSocket(bool isMainSocket);
  ~ByteSocket();

  // Whether whole numbers take as few bytes as they need, as servers have it unless they are told otherwise. For both
  // connections; to be set while there is none.
  static bool isMessageCompress();
  static void setMessageCompress(bool compress);

  // The login and force-quit flags only stand in the log.
  void F_Connect(const std::string& pIp, int32_t pPort, bool pIslogin, bool pForceQuit);
  // The connection as it is now. The answer is also what IsCreateThread() says from now on: scripts count on that.
  bool F_ConnectState();
  bool IsConnected() const;
  bool IsCreateThread();  // a connect has begun and not ended

  // Sends what is written in SocketUtils::WriteProtoStreamBuffer. False, and an error event, without a connection.
  bool F_Send(int16_t proId);
  // The bytes as they are, between two messages. False without a connection.
  bool SendRaw(Bytes bytes);
  // With an error event in the next step, or without. The second isn't used.
  void F_Close(bool isEvt, bool isNotPop = false);

  // Only these messages are taken from now on, also from the next connection; nothing: all. The layout always is, and
  // so is message -1107, which ends this.
  void setReadMsg(std::optional<std::vector<int32_t>> msg);
  // Above 0 each received message is logged, above 1 also when the scripts can't follow, above 2 each sent one.
  void setLogLevel(int32_t lv);

  // Once a logic frame: hands the scripts what has come, then tells what happened to the connection.
  void SingletonUpdate();

 private:
  struct Settings;
  struct Connection;
  void LookForEnd();
  void Fail(SocketError error);

  const bool isMainSocket;
  const std::shared_ptr<Settings> settings;
  std::shared_ptr<Connection> connection;
  bool isCreateThread = false;
  bool isConnecting = false;      // the same, but F_ConnectState leaves it alone
  bool isConnectSuccess = false;  // the events that the next step raises
  bool m_isError = false;
  SocketError m_errorMsg = SocketError::Success;
};

}  // namespace client
