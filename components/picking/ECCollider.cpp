/*
 * Tests rays against boxes and spheres, either following a transform or fixed in the world. The
 * following ones read the transform at each test, whereas the static box works out its world
 * centre and size once per reset.
 */
#include "components/picking/ECCollider.h"

#include <algorithm>

#include "components/picking/RayTests.h"

namespace client {

bool ECBoxCollider::IsRayCast(Vec3 origin, Vec3 direction) const {
  return RayToBox({origin, direction}, center(), m_transform->rotation(), unitExtends * m_transform->worldScale()) >= 0;
}

void ECBoxCollider::ResetMinMax(Vec3 min, Vec3 max) { Reset((min + max) * 0.5f, (max - min) * 0.5f); }

bool ECSphereCollider::IsRayCast(Vec3 origin, Vec3 direction) const {
  const Vec3 scale = m_transform->worldScale(), to = center() - origin;
  // The direction must have length 1, or the projection is wrong. Along +z from the origin, a
  // centre at (3,0,10) gives 109 - 100 = 9, so radius 3 just meets.
  const float radius = unitRadius * std::max({scale.x, scale.y, scale.z}), along = glm::dot(direction, to);
  return glm::dot(to, to) - along * along <= radius * radius;
}

void ECSphereCollider::ResetMinMax(Vec3 min, Vec3 max) {
  const Vec3 half = (max - min) * 0.5f;
  Reset(min + half, std::max({half.x, half.y, half.z}));
}

void StaticECBoxCollider::ResetBox(Vec3 unitCenter, Vec3 unitExtends) {
  // An axis without scale gets 0 instead of a division by zero.
  for (int i = 0; i < 3; ++i) unitCenter[i] = m_scale[i] != 0 ? unitCenter[i] / m_scale[i] : 0;
  m_center = m_position + m_rotation * unitCenter;
  m_ext = unitExtends * m_scale;
}

float StaticECBoxCollider::Distance(Vec3 origin, Vec3 direction) const {
  return RayToBox({origin, direction}, m_center, m_rotation, m_ext);
}

}  // namespace client
