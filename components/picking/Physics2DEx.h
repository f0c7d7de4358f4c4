// What a script meets when it asks by name for the physics of a plane, which the client doesn't have: each setting and
// each query logs an error that names it and answers with nothing, -1 or false. Picking has its own colliders
// (Collider2DQuick.h).
//
//   CommonBridge.ReflectCall("Varnel.CommonSystem.Proxy.UPhysics.Physics2DEx", "Raycast")   -- an error line, and nil
#pragma once

#include <cstdint>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace platform {
template <class T>
class ClassOf;
}

namespace client {

struct PhysicsEx {
  static constexpr int32_t IgnoreRaycastLayer = 4, DefaultRaycastLayers = -5, AllLayers = -1;  // masks of layers
};

struct Physics2DEx : PhysicsEx {
  static void describe(ClassOf<Physics2DEx>& c);
};

// Only keeps its corners.
struct PolygonCollider2DEx {
  std::vector<Vec2> points;
  static constexpr int32_t pathCount = 1;
  static constexpr bool autoTiling = true;
};

}  // namespace client
