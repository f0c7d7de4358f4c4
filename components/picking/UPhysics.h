// UPhysics: which quick colliders lie at a point, at a circle or on a ray. UPhysics2D: the same of the engine's flat
// colliders. Main thread only.
//
//   Collider2DQuick* found[UPhysics::s_maxRayCastHit];
//   const int32_t count = UPhysics::OverlapPointNonAlloc(point, found);
#pragma once

#include <span>

#include "components/picking/Collider2DQuick.h"
#include "platform/object/collider.h"

namespace client {

// Each query fills the caller's array from its beginning, as far as it reaches, and answers how many it stored. Quick
// colliders come in the order in which they were enabled, whatever their layer.
struct UPhysics {
  static constexpr int32_t s_maxRayCastHit = 50;

  static int32_t OverlapPointNonAlloc(Vec2 postion, std::span<Collider2DQuick*> results);
  // Empties the array first; gives up with a warning at 49.
  static int32_t OverlapCycleSqrDistance(Vec2 postion, float radius, std::span<Collider2DQuick*> results);
  // First the engine's 3D colliders within the distance and the mask, then all quick ones that the ray meets.
  static int32_t RaycastNonAlloc(const Ray& ray, std::span<RayCastInfo> results, float maxDistance, int32_t layerMask);
};

struct UPhysics2D {
  static constexpr int32_t s_maxRayCastHit = 50;

  // The nearest; its collider is none when nothing is met.
  static Collider2DHit Raycast(Vec2 origin, Vec2 direction);
  // Into s_rayCastHitBuffer, nearest first; good for this frame.
  static int32_t RaycastNonAlloc(Vec2 origin, Vec2 direction);
  static inline Collider2DHit s_rayCastHitBuffer[s_maxRayCastHit];
  static std::vector<Collider2D*> OverlapCircleAll(Vec2 point, float radius) { return overlapCircle(point, radius); }

  static Vec2 gravity() { return gravity2D(); }
  static void setGravity(Vec2 gravity) { setGravity2D(gravity); }
};

}  // namespace client
