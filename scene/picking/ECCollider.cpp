/*
 * Tests rays against boxes and spheres that follow a transform, and fits both shapes to given
 * bounds. The box test turns the ray into the box's own space, where its sides are level with the
 * axes; the sphere test compares squared distances.
 */
#include "scene/picking/ECCollider.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/quaternion.hpp>

namespace client {

bool RayMeetsBox(Vec3 origin, Vec3 direction, Vec3 center, const Quat& turn, Vec3 half) {
  const Quat back = glm::inverse(turn);
  const Vec3 from = back * (origin - center), along = back * direction;
  // Of each pair of sides only the one that faces the ray.
  for (int i = 0; i < 3; ++i) {
    // A ray level with these two sides would divide by almost 0; the other pairs decide.
    if (std::abs(along[i]) < 1e-6f) continue;
    const float distance = ((along[i] < 0 ? half[i] : -half[i]) - from[i]) / along[i];
    if (distance < 0) continue;
    const Vec3 hit = from + along * distance;
    const int j = (i + 1) % 3, k = (i + 2) % 3;
    if (std::abs(hit[j]) <= half[j] && std::abs(hit[k]) <= half[k]) return true;
  }
  return false;
}

bool ECBoxCollider::IsRayCast(Vec3 origin, Vec3 direction) const {
  return RayMeetsBox(origin, direction, center(), m_transform->rotation(), unitExtends * m_transform->worldScale());
}

void ECBoxCollider::ResetMinMax(Vec3 min, Vec3 max) {
  unitCenter = (min + max) * 0.5f;
  unitExtends = (max - min) * 0.5f;
}

bool ECSphereCollider::IsRayCast(Vec3 origin, Vec3 direction) const {
  const Vec3 scale = m_transform->worldScale(), to = center() - origin;
  // The projection and the test below hold only for a direction of length 1.
  const float radius = unitRadius * std::max({scale.x, scale.y, scale.z}), along = glm::dot(direction, to);
  return glm::dot(to, to) - along * along <= radius * radius;
}

void ECSphereCollider::ResetMinMax(Vec3 min, Vec3 max) {
  const Vec3 half = (max - min) * 0.5f;
  unitCenter = min + half;
  // The longest half side counts: {1, 2, 3} gives 3.
  unitRadius = std::max({half.x, half.y, half.z});
}

}  // namespace client
