/*
 * Computes where a ray meets boxes, triangles and a level height from the arguments alone, with no
 * state kept. Both box tests move the ray into a frame with the box's centre at the origin, then
 * share intoBox.
 */
#include "components/picking/RayTests.h"

#include <cmath>
#include <glm/gtc/quaternion.hpp>

namespace client {

// Into the box around the origin. Of each pair of sides only the one that faces the ray counts.
static float intoBox(Vec3 from, Vec3 along, Vec3 half) {
  float nearest = -1;
  for (int i = 0; i < 3; ++i) {
    // A ray almost parallel to this pair of sides can only enter through another pair, and the
    // division would blow up.
    if (std::abs(along[i]) < 1e-6f) continue;
    // From x = -5 along 2 with half 1, the facing side is -1 and the distance (-1 + 5) / 2 = 2.
    const float distance = ((along[i] < 0 ? half[i] : -half[i]) - from[i]) / along[i];
    if (distance < 0 || (nearest >= 0 && nearest <= distance)) continue;
    const Vec3 hit = from + along * distance;
    const int j = (i + 1) % 3, k = (i + 2) % 3;
    if (std::abs(hit[j]) <= half[j] && std::abs(hit[k]) <= half[k]) nearest = distance;
  }
  return nearest;
}

float RayToBox(const Ray& ray, Vec3 center, const Quat& turn, Vec3 half) {
  // Turning the ray instead of the box leaves the distance unchanged.
  const Quat back = glm::inverse(turn);
  return intoBox(back * (ray.origin - center), back * ray.direction, glm::abs(half));
}

float BoundProxy::IntersectRay(const Ray& ray, Vec3 center, Vec3 extend, float distance) {
  const float nearest = intoBox(ray.origin - center, ray.direction, extend);
  return nearest <= distance ? nearest : -1;
}

float RayCastProxy::IntersectTriangleV3(Vec3 rori, Vec3 rdir, Vec3 v0, Vec3 v1, Vec3 v2) {
  const Vec3 e1 = v1 - v0, e2 = v2 - v0, p = glm::cross(rdir, e2);
  const float side = glm::dot(e1, p), det = std::abs(side);
  if (det < 1e-4f) return -1;
  // Flipping t with the sign of side lets both faces be tested against a positive det; the
  // division waits until the hit is certain.
  const Vec3 t = side > 0 ? rori - v0 : v0 - rori, q = glm::cross(t, e1);
  const float u = glm::dot(t, p), v = glm::dot(rdir, q);
  return u < 0 || v < 0 || u + v > det ? -1 : glm::dot(e2, q) / det;
}

float RayCastProxy::IntersectPlane(const Ray& ray, Vec3 v0, Vec3 v1, Vec3 v2) {
  const Vec3 normal = glm::cross(v1 - v0, v2 - v0);
  const float length = glm::length(normal);
  return glm::dot(ray.direction, length > 1e-5f ? normal / length : normal);
}

Vec3 GoundRayCastProxy::Raycast(float heightLevel, const Ray& ray) {
  if (ray.direction.y == 0) return {ray.origin.x, heightLevel, ray.origin.z};
  return ray.origin + (heightLevel - ray.origin.y) / ray.direction.y * ray.direction;
}

}  // namespace client
