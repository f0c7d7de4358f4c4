// ByteSocketManager: the connections to the game server, the main one and that of another server whose players meet
// ours. The scripts drive it through SocketBridge.
//
//   ByteSocketManager::Inst()->F_Connect("game.example", 9000, true, false, true);
//
// `isMainSocket` chooses. What is asked of a connection that isn't there does nothing, or answers false.
#pragma once

#include "core/frame/Singleton.h"
#include "net/ByteSocket.h"
#include "net/SocketUtils.h"

namespace client {

class ByteSocketManager : public SingletonOf<ByteSocketManager> {
 public:
  ByteSocketManager();

  void F_Connect(const std::string& pIp, int32_t pPort, bool pIslogin, bool pForceQuit, bool isMainSocket);
  bool F_ConnectState(bool isMainSocket);
  bool IsConnected(bool isMainSocket) const;
  bool IsCreateThread(bool isMainSocket) const;

  // Empties the message that is being written.
  void ResetWriteProtoStreamBuffer() { SocketUtils::WriteProtoStreamBuffer.Reset(); }
  // Sends it; by the main connection, too, when there is no other.
  bool F_Send(int16_t proId, bool isMainSocket);
  // For the testers' relay: by the main connection, as they are.
  bool SendRaw(Bytes bytes) { return mainSocket->SendRaw(std::move(bytes)); }

  // With isEvt the main connection tells of it by an error event; the other never does. The second isn't used.
  void F_Close(bool isEvt, bool isNotPop, bool isMainSocket);

  // For the connections that are there now; see ByteSocket.
  void setReadMsg(const std::optional<std::vector<int32_t>>& msg);
  void SetSocketLogLevel(int32_t lv);

  void SingletonUpdate(float fTime, float fDTime) override;
  void InitSingleton() override {}
  void UnInitSingleton() override {}

  // None when there is no other.
  const std::shared_ptr<ByteSocket>& GetSocket(bool isMainSocket) const {
    return isMainSocket ? mainSocket : crossSocket;
  }

 private:
  std::shared_ptr<ByteSocket> mainSocket, crossSocket;
};

}  // namespace client
