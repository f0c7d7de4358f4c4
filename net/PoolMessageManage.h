// PoolMessageManage: turns the bodies of received messages into what the main thread takes up: values for the scripts,
// or messages that the program reads itself.
#pragma once

#include <memory>

#include "net/MessagePool.h"
#include "net/PoolFirstTypeCC.h"
#include "net/SocketUtils.h"

namespace client {

struct PoolMessageManage {
  static constexpr int32_t MAX_LIST_LEN = 20000;

  // The layout in force; none before the server has sent it. Under the pool's lock.
  static inline std::shared_ptr<const PoolFirstTypeCC> jsonData;

  // The stream stands behind the message's id. Throws what it finds wrong, and then nothing of the message is kept. A
  // message for the scripts goes to `waiting`, and the program's own is known by `connection`. Under the pool's lock.
  static void read(KerrowStreamQuick& stream, int16_t proId, MessagePool& waiting, const void* connection);
  static bool IsLuaMessage(int16_t proId);

  // Hands the scripts what a connection has received. Main thread.
  static void DeliverReceived(MessagePool& waiting);
  // Hands them these messages, and empties the pool. What goes wrong in the scripts is logged.
  static void Deliver(MessagePool& pool);
};

}  // namespace client
