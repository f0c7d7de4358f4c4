// Decoded messages on their way to the scripts.
//
// The values of all fields lie one after another in the order in which they were read, each kind in its own list, and
// each message adds four counts, by which the scripts take them apart again:
//
//   message 5 {INT 7, STRING "ab"}   adds   intArr 5 7, stringByteArr "ab", poolTypeDataLength 2 0 1 0
//
// Clearing keeps the lists' memory.
#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/io/thread.h"

namespace client {

struct MessagePool {
  std::vector<int32_t> intArr;  // the message ids too, each before its message's values
  std::vector<float> floatArr;
  std::vector<uint32_t> uintArr;           // each 64-bit number as its high half and its low half
  std::vector<std::string> stringByteArr;  // bytes as they came
  // Ints, floats, strings and unsigned values of each message.
  std::vector<int32_t> poolTypeDataLength;

  bool empty() const { return poolTypeDataLength.empty(); }
  void Reset() {
    intArr.clear();
    floatArr.clear();
    uintArr.clear();
    stringByteArr.clear();
    poolTypeDataLength.clear();
  }
};

// The messages of both connections. Receive threads fill it, the main thread empties it into the scripts' tables once a
// logic frame, everybody under its lock.
struct CCSocketPoolData : MessagePool {
  Lock lock;

  // Instead of uintArr while BuildConfig::UseLongByte is set: 64-bit numbers whole. They count as unsigned values.
  std::vector<int64_t> longArr;
  // Instead of stringByteArr while BuildConfig::UseProtoStringByteBuff is set: all strings in one buffer, and the
  // position and length of each.
  std::string stringBuffer;
  std::vector<int32_t> stringByteDataArr;

  int32_t stringListLength() const { return int32_t(stringByteArr.size() + stringByteDataArr.size() / 2); }
  int32_t uintListLength() const { return int32_t(uintArr.size() + longArr.size()); }
  void Reset() {
    MessagePool::Reset();
    longArr.clear();
    stringBuffer.clear();
    stringByteDataArr.clear();
  }
};

// The messages of a file that was downloaded, one file at a time.
struct UnPackByteData : MessagePool {
  std::atomic<bool> unpackFinish = false;  // they wait for the scripts; until then they belong to the worker
  int32_t callbackId = 0;

  void Reset() {
    MessagePool::Reset();
    callbackId = 0;
    unpackFinish = false;
  }
};

struct SocketUtils {
  static inline CCSocketPoolData poolData;
  static inline UnPackByteData unpackData;
};

}  // namespace client
