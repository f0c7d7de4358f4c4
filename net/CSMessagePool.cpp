/*
 * Turns received bytes into messages on any thread and hands them to their handlers on the main
 * thread. Receive reads one and queues it; HandleReceived takes the whole queue and works through
 * it without the lock. Forget withdraws the messages of one connection from both lists.
 */
#include "net/CSMessagePool.h"

#include <utility>

#include "platform/base/log.h"

namespace client {

CSMessagePool& CSMessagePool::Inst() {
  static CSMessagePool pool;
  return pool;
}

void CSMessagePool::F_Unregister(int16_t id) {
  handlers.erase(id);
  // Only what is shared between threads needs the lock. A message of this id that is already
  // queued finds no handler later and is dropped.
  const std::lock_guard hold(SocketUtils::readLock);
  messages.erase(id);
}

bool CSMessagePool::IsCSMessage(int16_t pId) const {
  const std::lock_guard hold(SocketUtils::readLock);
  return messages.count(pId) != 0;
}

std::unique_ptr<CSMessage> CSMessagePool::F_GetMessage(int16_t pId) const {
  const std::lock_guard hold(SocketUtils::readLock);
  const auto found = messages.find(pId);
  return found == messages.end() ? nullptr : found->second();
}

void CSMessagePool::Receive(int16_t id, KerrowStreamQuick& stream, const void* connection) {
  // F_GetMessage takes this lock again, also for nested messages, so it has to be recursive.
  const std::lock_guard hold(SocketUtils::readLock);
  std::unique_ptr<CSMessage> message = F_GetMessage(id);
  if (!message) {
    const std::string name = std::to_string(id);
    return logError("收到消息但是无法处理，id:" + name + (connection ? " 正在解析 " + name : ""));
  }
  // The message reads from the shared stream, in place.
  struct Lend {
    KerrowStreamQuick& stream;
    explicit Lend(KerrowStreamQuick& stream) : stream(stream) { std::swap(stream, SocketUtils::ReadProtoStreamBuffer); }
    // Runs when reading() throws as well, so the caller always gets its stream back.
    ~Lend() { std::swap(stream, SocketUtils::ReadProtoStreamBuffer); }
  } lend(stream);
  message->reading();
  cacheCsMessage.push_back({id, std::move(message), connection});
}

void CSMessagePool::Forget(const void* connection) {
  const std::lock_guard hold(SocketUtils::readLock);
  // Emptied, not erased: a handler may lead here while HandleReceived walks this list, and erasing
  // would break its loop.
  for (Received& one : handling)
    if (one.connection == connection) one.message = nullptr;
  std::erase_if(cacheCsMessage, [=](const Received& one) { return one.connection == connection; });
}

bool CSMessagePool::IsWaiting(int16_t id) const {
  const std::lock_guard hold(SocketUtils::readLock);
  return std::ranges::count(cacheCsMessage, id, &Received::id) + std::ranges::count(handling, id, &Received::id) > 0;
}

void CSMessagePool::F_SendHandler(int16_t pId, CSMessage& pInfo) {
  const auto handler = handlers.find(pId);
  if (handler != handlers.end()) handler->second(pInfo);
}

void CSMessagePool::HandleReceived() {
  {
    const std::lock_guard hold(SocketUtils::readLock);
    // Handling is empty here, so the queue starts afresh; what arrives while handlers run waits
    // for the next call.
    std::swap(handling, cacheCsMessage);
  }
  for (Received& one : handling) try {
      // Moved out first, so that a Forget during the handler can't destroy the message in use.
      const auto message = std::move(one.message);
      if (message) F_SendHandler(one.id, *message);
    } catch (const std::exception& e) {
      logException("message " + std::to_string(one.id), e);
    }
  const std::lock_guard hold(SocketUtils::readLock);
  // Until now IsWaiting counts the entire batch, even messages already handled.
  handling.clear();
}

}  // namespace client
