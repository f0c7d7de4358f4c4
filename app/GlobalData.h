// GlobalData: scratch values and constants that scripts find by name.
#pragma once

#include <cstdint>
#include <string>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

struct GlobalData {
  static inline Vec3 calVec0{0}, calVec1{0}, calVec2{0}, calVec3{0};
  static inline Vec2 cal2Vec0{0}, cal2Vec1{0}, cal2Vec2{0}, cal2Vec3{0};
  static inline const Vec2 zero2{0};
  static constexpr int64_t zeroLong = 0;
  static inline const std::string s_NN_DOUBLECHAR = "\\n";  // a line break as tables write it
};

}  // namespace client
