// SocketUtils: what both connections, the scripts and the program's own messages share.
#pragma once

#include "net/CCSocketPoolData.h"
#include "net/KerrowStreamQuick.h"

namespace client {

struct SocketUtils {
  // Decoded messages for the scripts.
  static inline CCSocketPoolData poolData;

  // The body of the message that is being written. Whoever begins one empties it. Main thread.
  static inline KerrowStreamQuick WriteProtoStreamBuffer{10240, false, true};

  // The body of the program's own message that is being read, then what its reader left of it. Under its lock, which is
  // taken after the pool's, never before.
  static inline KerrowStreamQuick ReadProtoStreamBuffer{false, true};
  static inline Lock readLock;
};

}  // namespace client
