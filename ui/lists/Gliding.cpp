/*
 * Turns the current pointer into points on a plane in the world, which a drag can compare from
 * step to step.
 */
#include "ui/lists/Gliding.h"

#include "platform/gfx/render/camera.h"
#include "ui/events/UICamera.h"

namespace client {

Plane planeOfPress(const Quat& rotation) {
  return planeThrough(UICamera::lastWorldPosition, rotation * Vec3(0, 0, -1));
}

// Empty without a current camera or when the ray misses the plane, so callers must check before
// using the point.
std::optional<Vec3> pointOn(const Plane& plane, Vec2 screen) {
  if (!UICamera::currentCamera) return {};
  const Ray ray = UICamera::currentCamera->rayThrough(screen);
  float distance = 0;
  if (!raycast(plane, ray, distance)) return {};
  return ray.origin + ray.direction * distance;
}

bool isSideButton() { return UICamera::currentTouchID == -2 || UICamera::currentTouchID == -3; }

}  // namespace client
