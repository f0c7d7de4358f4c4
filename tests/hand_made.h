// HandMade: a file that is put together field by field, without the code that reads it.
//
//   const Bytes file = HandMade()(39, "name", true, 0.5).bytes();   // int32, text, bool, float
#pragma once

#include "core/streams/KerrowStream.h"

namespace client {

class HandMade {
 public:
  template <class... T>
  HandMade& operator()(const T&... values) {
    (put(values), ...);
    return *this;
  }
  Bytes bytes() { return m_out.PopBuffer(); }

 private:
  template <class T>
  void put(const T& plain) {
    static_assert(std::is_standard_layout_v<T> && std::is_trivially_destructible_v<T>);
    m_out.Write(ByteView(&plain, sizeof plain));
  }
  void put(double number) { m_out.WriteFloat(float(number)); }
  void put(const char* text) { m_out.WriteString(text); }
  void put(const Bytes& more) { m_out.Write(more); }

  KerrowStream m_out;
};

}  // namespace client
