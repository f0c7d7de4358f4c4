// SocketUtils: what both connections, the scripts and the program's own messages share.
#pragma once

#include "net/KerrowStreamQuick.h"
#include "platform/io/thread.h"

namespace client {

struct SocketUtils {
  // For what the receive threads share with the main thread: the messages that wait, and their layout.
  static inline Lock poolLock;

  // The body of the message that is being written. Whoever begins one empties it. Main thread.
  static inline KerrowStreamQuick WriteProtoStreamBuffer{10240, false, true};

  // The body of the program's own message that is being read, then what its reader left of it. Under its lock, which is
  // taken after the pool's, never before.
  static inline KerrowStreamQuick ReadProtoStreamBuffer{false, true};
  static inline Lock readLock;
};

}  // namespace client
