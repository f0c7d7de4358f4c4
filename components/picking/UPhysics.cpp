/*
 * Answers point, circle and ray queries by walking ColliderManager's quick colliders or the
 * engine's hit lists, and stores what fits. No query grows an array: the returned count says how
 * many leading entries are hits, and what lies beyond isn't part of the answer.
 */
#include "components/picking/UPhysics.h"

#include <algorithm>

#include "core/LDebug.h"
#include "platform/object/scene_object.h"

namespace client {

int32_t UPhysics::OverlapPointNonAlloc(Vec2 postion, std::span<Collider2DQuick*> results) {
  size_t count = 0;
  for (const auto& [id, collider] : ColliderManager::s_quick2DCld()) {
    if (count == results.size()) break;
    if (collider->OverlapPoint(postion)) results[count++] = collider;
  }
  return int32_t(count);
}

int32_t UPhysics::OverlapCycleSqrDistance(Vec2 postion, float radius, std::span<Collider2DQuick*> results) {
  std::ranges::fill(results, nullptr);
  size_t count = 0;
  for (const auto& [id, collider] : ColliderManager::s_quick2DCld()) {
    if (count == results.size()) break;
    if (!collider->OverlapCycleSqrDistance(postion, radius)) continue;
    results[count++] = collider;
    // Stopping at 49 leaves the last slot of a 50-entry array null. An array shorter than 49 fills
    // up first and ends the loop without the warning.
    if (count == s_maxRayCastHit - 1) {
      LDebug::Warning("UI拾取包围px盒过多，请适当缩px小包围盒大小或px者拾取半径！！！");
      break;
    }
  }
  return int32_t(count);
}

int32_t UPhysics::RaycastNonAlloc(const Ray& ray, std::span<RayCastInfo> results, float maxDistance,
                                  int32_t layerMask) {
  size_t count = 0;
  for (const ColliderHit& hit : hitColliders(ray, maxDistance, uint32_t(layerMask)))
    if (count < std::min(results.size(), size_t(s_maxRayCastHit)))
      results[count++] = {&hit.collider->object(), hit.distance, hit.point};
  // The size test comes first, so no slot past the end is touched; after a miss the next collider
  // gets the same slot.
  for (const auto& [id, collider] : ColliderManager::s_quick2DCld())
    if (count < results.size() && collider->RayCastNonAlloc(ray, results[count])) ++count;
  return int32_t(count);
}

Collider2DHit UPhysics2D::Raycast(Vec2 origin, Vec2 direction) {
  const auto hits = hitColliders2D(origin, direction);
  return hits.empty() ? Collider2DHit() : hits.front();
}

int32_t UPhysics2D::RaycastNonAlloc(Vec2 origin, Vec2 direction) {
  const auto hits = hitColliders2D(origin, direction);
  // The buffer is shared: entries past the count remain from earlier casts.
  const int32_t count = std::min(int32_t(hits.size()), s_maxRayCastHit);
  std::copy_n(hits.begin(), count, s_rayCastHitBuffer);
  return count;
}

}  // namespace client
