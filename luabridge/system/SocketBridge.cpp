#include "luabridge/system/SocketBridge.h"

#include "net/ByteSocketManager.h"

namespace client {
namespace {

ByteSocketManager& sockets() {
  if (ByteSocketManager* all = ByteSocketManager::Inst()) return *all;
  throw NullReference("the game connections are not there yet");
}

}  // namespace

void describe(LuaClass<SocketBridge>& c) {
  c.name("luaBridge.EngineBridge.SocketBridge");
  c.fn("EnterFrame", [] {});
  c.fn("IsConnected", [](bool isMainSocket) { return sockets().IsConnected(isMainSocket); });
  c.fn("IsCreateThread", [](bool isMainSocket) { return sockets().IsCreateThread(isMainSocket); });
  c.fn("F_ConnectState", [](bool isMainSocket) { return sockets().F_ConnectState(isMainSocket); });
  c.fn("F_Connect", [](const std::string& pIp, int32_t pPort, bool pIslogin, bool pForceQuit, bool isMainSocket) {
    sockets().F_Connect(pIp, pPort, pIslogin, pForceQuit, isMainSocket);
  });
  c.fn("ResetWriteProtoStreamBuffer", [] { sockets().ResetWriteProtoStreamBuffer(); });
  c.fn("F_Send", [](int16_t proId, bool isMainSocket) { return sockets().F_Send(proId, isMainSocket); });
  c.fn("F_Close",
       [](bool isEvt, bool isNotPop, bool isMainSocket) { sockets().F_Close(isEvt, isNotPop, isMainSocket); });
  c.fn("setReadMsg", [](const std::optional<std::vector<int32_t>>& msg) { sockets().setReadMsg(msg); });
  c.fn("SetSocketLogLevel", [](int32_t level) { sockets().SetSocketLogLevel(level); });
}

}  // namespace client
