/*
 * Keeps the game's two connections and passes each call on to the one that isMainSocket picks. The
 * main one lives as long as this object; the other is made by its first F_Connect and let go by
 * F_Close. Once a logic frame the main connection takes its step, then the other if there is one,
 * and UnpackManager comes last.
 */
#include "net/ByteSocketManager.h"

#include "net/MessageManager.h"
#include "net/UnpackManager.h"

namespace client {

ByteSocketManager::ByteSocketManager()
    : SingletonOf(true, eGameSingletonDeclare::eByteSocket, eGameSingletonDeclare::eByteSocket),
      mainSocket(std::make_shared<ByteSocket>(true)) {
  MessageManager::Inst();
}

void ByteSocketManager::F_Connect(const std::string& pIp, int32_t pPort, bool pIslogin, bool pForceQuit,
                                  bool isMainSocket) {
  // A connect while the other connection exists reuses the same object, so what was set on it
  // stays.
  if (!isMainSocket && !crossSocket) crossSocket = std::make_shared<ByteSocket>(false);
  GetSocket(isMainSocket)->F_Connect(pIp, pPort, pIslogin, pForceQuit);
}

bool ByteSocketManager::F_ConnectState(bool isMainSocket) {
  const auto& socket = GetSocket(isMainSocket);
  return socket && socket->F_ConnectState();
}

bool ByteSocketManager::IsConnected(bool isMainSocket) const {
  const auto& socket = GetSocket(isMainSocket);
  return socket && socket->IsConnected();
}

bool ByteSocketManager::IsCreateThread(bool isMainSocket) const {
  const auto& socket = GetSocket(isMainSocket);
  return socket && socket->IsCreateThread();
}

bool ByteSocketManager::F_Send(int16_t proId, bool isMainSocket) {
  // Falls back only while there is no other object. One that exists but isn't connected still gets
  // the message, and answers false.
  return GetSocket(isMainSocket || !crossSocket)->F_Send(proId);
}

void ByteSocketManager::F_Close(bool isEvt, bool isNotPop, bool isMainSocket) {
  if (const auto& socket = GetSocket(isMainSocket)) socket->F_Close(isEvt);
  if (!isMainSocket) crossSocket = nullptr;
}

void ByteSocketManager::setReadMsg(const std::optional<std::vector<int32_t>>& msg) {
  for (const auto& socket : {mainSocket, crossSocket})
    if (socket) socket->setReadMsg(msg);
}

void ByteSocketManager::SetSocketLogLevel(int32_t lv) {
  for (const auto& socket : {mainSocket, crossSocket})
    if (socket) socket->setLogLevel(lv);
}

void ByteSocketManager::SingletonUpdate(float fTime, float fDTime) {
  // The scripts may close a connection while it tells them something.
  mainSocket->SingletonUpdate();
  // A copy, not a reference: F_Close empties the member, and without this the object could be
  // destroyed in the middle of its own step.
  if (const auto socket = crossSocket) socket->SingletonUpdate();
  UnpackManager::SingletonUpdate();
  UnpackManager::Deliver();
}

}  // namespace client
