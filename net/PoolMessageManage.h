// PoolMessageManage: turns the bodies of received messages into what the main thread takes up: values for the scripts,
// or messages that the program reads itself.
#pragma once

#include <memory>

#include "net/PoolFirstTypeCC.h"
#include "net/SocketUtils.h"

namespace client {

struct PoolMessageManage {
  static constexpr int32_t MAX_LIST_LEN = 20000;

  // The layout in force; none before the server has sent it. Under the pool's lock.
  static inline std::shared_ptr<const PoolFirstTypeCC> jsonData;

  // The stream stands behind the message's id. Throws what it finds wrong, and then nothing of the message is kept.
  // Under the pool's lock.
  static void read(KerrowStreamQuick& stream, int16_t proId);
  static bool IsLuaMessage(int16_t proId);

  // Hands the scripts what both connections have received. Main thread.
  static void DeliverReceived();
  // Hands them these messages, and empties the pool. What goes wrong in the scripts is logged.
  static void Deliver(MessagePool& pool);
};

}  // namespace client
