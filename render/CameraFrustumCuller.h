// What cameras see: CameraFrustumCuller for the scene's camera in 3D, CameraFrustumHandler for any orthographic one.
//
// Main thread only.
#pragma once

#include <array>

#include "core/Enum.h"
#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/ref.h"

namespace platform {
class Camera;
}

namespace client {

struct CameraFrustumCuller {
  static void SetCamera(Camera* camera);
  // Each frame.
  static void Update();

  // A box, by its centre and half its size, isn't wholly outside.
  static bool IsInFrustumAABB(Vec3 center, Vec3 extents);
  // A sphere, as large as the longest of these, is wholly inside.
  static bool IsInFrustumSphere(Vec3 center, Vec3 extents);

 private:
  static inline Ref<Camera> s_camera;
  static inline std::array<Plane, 6> s_planes;  // left, right, bottom, top, near, far; they point inwards
};

CLIENT_ENUM(eIntersection, None, Intersect, Full);
struct IntersectionType {
  static eIntersection ToType(int32_t value) { return eIntersection(value == 1 || value == 2 ? value : 0); }
};

struct CameraFrustumHandler {
  static eIntersection Is2DCycleInFrustum(const Camera& camera, Vec2 center, float radius);
  static eIntersection Is2DRectInFrustum(const Camera& camera, Vec2 center, Vec2 extents);  // half its size
  static eIntersection Is2DPointInFrustum(const Camera& camera, Vec2 point);
};

}  // namespace client
