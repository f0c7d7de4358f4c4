// CSMessagePool: the messages that the program reads itself, by id, and what is done with them.
//
//   CSMessagePool::Inst().F_Register<SM_MessageVersion>(SM_MessageVersion::ID, bind<&MessageManager::onVersion>(this));
//
// Handlers run on the main thread, in the connections' step.
#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "net/CSMessage.h"
#include "platform/base/delegate.h"

namespace client {

using CSNetMessageCallback = Delegate<void(CSMessage&)>;

class CSMessagePool {
 public:
  static CSMessagePool& Inst();

  // The first registration of an id stays.
  template <class M>
  void F_Register(int16_t id, CSNetMessageCallback handler) {
    F_RegisterBean<M>(id);
    handlers.try_emplace(id, std::move(handler));
  }
  // A message that only stands inside others.
  template <class M>
  void F_RegisterBean(int16_t id) {
    const std::lock_guard hold(SocketUtils::readLock);
    messages.try_emplace(id, [] { return std::unique_ptr<CSMessage>(new M()); });
  }
  void F_Unregister(int16_t id);

  // Any thread.
  bool IsCSMessage(int16_t pId) const;
  std::unique_ptr<CSMessage> F_GetMessage(int16_t pId) const;  // none for an id that isn't registered
  // Reads a message from the stream and keeps it for its handler, unless its connection is closed before. Throws what
  // it finds wrong.
  void Receive(int16_t id, KerrowStreamQuick& stream, const void* connection = nullptr);
  void Forget(const void* connection);
  // Whether a message of that id waits for its handler, or is with it.
  bool IsWaiting(int16_t id) const;

  // Main thread.
  void F_SendHandler(int16_t pId, CSMessage& pInfo);
  // Calls the handlers of all messages that have come, in their order.
  void HandleReceived();

 private:
  struct Received {
    int16_t id;
    std::unique_ptr<CSMessage> message;
    const void* connection;
  };

  std::unordered_map<int16_t, std::unique_ptr<CSMessage> (*)()> messages;  // under readLock, like the next two
  std::vector<Received> cacheCsMessage;
  std::vector<Received> handling;  // in their turn; without the message once its connection is closed
  std::unordered_map<int16_t, CSNetMessageCallback> handlers;
};

}  // namespace client
