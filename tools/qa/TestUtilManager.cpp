#include "tools/qa/TestUtilManager.h"

#include <algorithm>

#include "core/storage/LoginBridge.h"
#include "net/ByteSocketManager.h"
#include "platform/app/settings.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/main_queue.h"

namespace client {
namespace {

constexpr int32_t kPort = 11052;
constexpr size_t kLargestChunk = 1024 * 1024;

void relay(TcpSocket& peer) {
  const std::stop_callback wake(stopToken(), [&] { peer.close(); });
  try {
    Bytes buffer(kLargestChunk);
    while (const size_t length = peer.receive(buffer.data(), buffer.size())) {
      logError("length:" + toText(uint64_t(length)));
      runOnMain([chunk = Bytes(buffer.data(), buffer.data() + length)] { TestUtilManager::F_Send_p(chunk); });
    }
  } catch (const std::exception&) {
    logError("发送错误！！！！！！");
  }
  peer.close();
}

void listen(TcpListener& listener, const std::vector<std::string>& allowed) {
  const std::stop_callback wake(stopToken(), [&] { listener.close(); });
  std::vector<Thread> relays;  // they end with this one
  while (const std::shared_ptr<TcpSocket> peer = listener.accept()) {
    if (std::ranges::find(allowed, peer->peerAddress()) == allowed.end()) {
      peer->close();
      continue;
    }
    logError("连接！！！");
    std::erase_if(relays, [](const Thread& one) { return !one.alive(); });
    relays.emplace_back("relay", [peer] { relay(*peer); });
  }
}

}  // namespace

TestUtilManager& TestUtilManager::Instance() {
  static TestUtilManager only;
  return only;
}

void TestUtilManager::Init() {
  if (std::exchange(isOn, !isOn)) {
    logError("关闭socket!!!");
    listening = {};
    socketwatch = nullptr;
    return;
  }
  const std::vector<std::string> allowed = split(setting("relay.peers"), ", ", Empty::Drop);
  const int32_t port = parseInt32(setting("relay.port")).value_or(kPort);
  socketwatch = std::make_shared<TcpListener>(port, LoginBridge::GetLocalIp());
  logError("开启socket!!!");
  listening = Thread("relay listener", [listener = socketwatch, allowed] { listen(*listener, allowed); });
}

bool TestUtilManager::F_Send_p(Bytes bytes) {
  const uint64_t length = bytes.size();
  if (!ByteSocketManager::Inst() || !ByteSocketManager::Inst()->SendRaw(std::move(bytes))) return false;
  logError("sendBytes.Length:" + toText(length));
  return true;
}

}  // namespace client
