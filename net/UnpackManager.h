// UnpackManager: files with messages of the game server, one after the other, which a worker takes apart for the
// scripts like those that come by the connection. A file that is damaged gives them nothing.
//
// In a file each message has its length, a 0, its id as two bytes, then its fields. Main thread only.
#pragma once

#include <cstdint>

#include "net/SocketUtils.h"

namespace client {

struct UnpackManager {
  static constexpr int32_t MAX_LIST_LEN = 99999999;

  // Puts a file into the queue.
  static void read(KerrowStreamQuick val, int32_t callbackId);
  // Begins with the next file once the scripts have the one before.
  static void SingletonUpdate();
  // Hands the scripts the messages of a file that is done.
  static void Deliver();
};

}  // namespace client
