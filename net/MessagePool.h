// Decoded messages on their way to the scripts.
//
// The values of all fields lie one after another in the order in which they were read, each kind in its own list, and
// each message adds four counts, by which the scripts take them apart again:
//
//   message 5 {INT 7, STRING "ab"}   adds   intArr 5 7, stringBuffer "ab", stringByteDataArr 0 2,
//                                           poolTypeDataLength 2 0 1 0
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <tuple>
#include <vector>

#include "core/Platform.h"

namespace client {

class MessagePool {
  auto lists() {
    return std::tie(intArr, floatArr, uintArr, longArr, stringBuffer, stringByteDataArr, poolTypeDataLength);
  }

 public:
  std::vector<int32_t> intArr;  // the message ids too, each before its message's values
  std::vector<float> floatArr;
  std::vector<uint32_t> uintArr;           // each 64-bit number as its high half and its low half,
  std::vector<int64_t> longArr;            // or whole in here, but counted like the former
  std::string stringBuffer;                // the bytes of all strings as they came
  std::vector<int32_t> stringByteDataArr;  // the position and length of each
  // Ints, floats, strings and unsigned values of each message.
  std::vector<int32_t> poolTypeDataLength;

  size_t strings() const { return stringByteDataArr.size() / 2; }
  size_t uints() const { return uintArr.size() + longArr.size(); }
  bool empty() const { return poolTypeDataLength.empty(); }
  // Keeps the memory.
  void Reset() { BackTo({}); }

  // The lengths of all lists, to cut them back to.
  using Mark = std::array<size_t, 7>;
  Mark GetMark() {
    return std::apply([](auto&... list) { return Mark{list.size()...}; }, lists());
  }
  void BackTo(const Mark& mark) {
    const size_t* length = mark.data();
    std::apply([&](auto&... list) { (list.resize(*length++), ...); }, lists());
  }
};

}  // namespace client
