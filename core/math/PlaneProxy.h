// PlaneProxy: where rays meet planes, and planes as texts. PlaneClassification: on which side of a plane things lie.
#pragma once

#include <cstdint>
#include <string>

#include "core/math/MathEx.h"
#include "platform/base/number.h"

namespace client {

struct PlaneClassification {
  static constexpr int32_t BACK = 0, FRONT = 1;
  static constexpr int32_t IN = 0, OUT = 1, INTERSECT = 2;
};

struct PlaneProxy {
  static Plane Normalize(const Plane& a) { return a; }  // as it is: callers keep the length of their normals
  static constexpr auto GetRayCastPoint = MathEx::GetRayCastPoint;
  // Without the distance.
  static std::string ToString(const Plane& a) {
    return "Plane [a : " + toText(a.normal.x) + ", b : " + toText(a.normal.y) + ", c : " + toText(a.normal.z) + "].";
  }
};

}  // namespace client
