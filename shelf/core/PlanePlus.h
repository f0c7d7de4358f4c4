// PlanePlus: a plane that knows when it lies along the axes. Its points p have dot(normal, p) = distance.
#pragma once

#include <string>

#include "core/math/PlaneProxy.h"

namespace client {

struct PlanePlus : PlaneClassification {
  static constexpr int32_t ALIGN_ANY = 0, ALIGN_XY_AXIS = 1, ALIGN_YZ_AXIS = 2, ALIGN_XZ_AXIS = 3;

  Vec3 normal;
  float distance = 0;
  int32_t _alignment = ALIGN_ANY;

  PlanePlus() = default;
  PlanePlus(Vec3 normal, Vec3 point) { FromNormalAndPoint(normal, point); }

  // The normal is taken as it is, of whatever length.
  void FromNormalAndPoint(Vec3 normal, Vec3 point);
  void FromPoints(Vec3 p0, Vec3 p1, Vec3 p2);
  // Makes the normal one long. The plane returned has the new normal and the same distance, not its negative.
  Plane Normalize();
  // In lengths of the normal, positive in front.
  float Distance(Vec3 p) const;
  // True in front.
  bool GetSide(Vec3 p) const;
  std::string ToString() const;
};

}  // namespace client
