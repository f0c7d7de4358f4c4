/*
 * Builds planes from a normal and a point or from three points, and notes when the normal lies
 * exactly along an axis, so that a distance then needs one product instead of three.
 */
#include "shelf/core/PlanePlus.h"

#include <cmath>
#include <glm/geometric.hpp>

#include "platform/base/number.h"

namespace client {

void PlanePlus::FromNormalAndPoint(Vec3 n, Vec3 point) {
  normal = n;
  distance = glm::dot(n, point);
  _alignment = n.x == 0 && n.y == 0   ? ALIGN_XY_AXIS
               : n.y == 0 && n.z == 0 ? ALIGN_YZ_AXIS
               : n.x == 0 && n.z == 0 ? ALIGN_XZ_AXIS
                                      : ALIGN_ANY;
}

// The order of the points picks the front: (0,0,0), (1,0,0), (0,1,0) give the normal (0,0,1).
void PlanePlus::FromPoints(Vec3 p0, Vec3 p1, Vec3 p2) { FromNormalAndPoint(glm::cross(p1 - p0, p2 - p0), p0); }

Plane PlanePlus::Normalize() {
  const float length = glm::length(normal);
  normal /= length;
  distance /= length;
  return {normal, distance};
}

float PlanePlus::Distance(Vec3 p) const {
  switch (_alignment) {
    case ALIGN_XY_AXIS:
      return p.z * normal.z - distance;
    case ALIGN_YZ_AXIS:
      return p.x * normal.x - distance;
    case ALIGN_XZ_AXIS:
      return p.y * normal.y - distance;
    default:
      return glm::dot(normal, p) - distance;
  }
}

// A zero normal, as from three points on one line, makes the distance NaN in Normalize; every
// point then counts as in front.
bool PlanePlus::GetSide(Vec3 p) const { return std::isnan(distance) || Distance(p) > 0; }

std::string PlanePlus::ToString() const {
  return "Plane3D [a : " + toText(normal.x) + ", b : " + toText(normal.y) + ", c : " + toText(normal.z) +
         ", d : " + toText(distance) + "].";
}

}  // namespace client
