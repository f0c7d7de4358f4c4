// GF: the time since the program started, as everything above the engine layer reads it, and classes by their names.
#pragma once

#include <cstdint>
#include <string_view>

#include "core/Platform.h"

namespace platform {
class ClassInfo;
}

namespace client {

class GF {
 public:
  static constexpr int32_t INT32_MAX_VALUE = 2147483647;

  // When this frame began: the same throughout the frame. Seconds and milliseconds.
  static float Timer() { return float(m_fCurFrameBeginTime); }
  static int32_t MTimer();
  // Now, in whole milliseconds; any thread.
  static float RealTimer() { return float(Seconds()); }
  static int32_t RealtimeSinceStartup() { return int32_t(Milliseconds()); }
  // The same with full precision, for differences in a program that has run for hours.
  static double Seconds() { return double(Milliseconds()) / 1000; }
  static double FrameBegin() { return m_fCurFrameBeginTime; }

  // The frame clock's side: the new frame begins now.
  static void NewFrame() { m_fCurFrameBeginTime = Seconds(); }

  // The upper 32 bits of a whole number held in a double; beyond the range the nearest end.
  static uint32_t FloorDoubleUint(double d);

  // The class of that name; an unknown one throws Error, or gives nullptr.
  static const ClassInfo* GetType(std::string_view typeName, bool throwOnError, bool ignoreCase = false);

 private:
  static int64_t Milliseconds();
  static inline double m_fCurFrameBeginTime = 0;
};

}  // namespace client
