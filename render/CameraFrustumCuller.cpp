/*
 * Tests shapes against what a camera sees. In 3D, Update() turns the camera set before into six
 * inward planes, which the box and sphere tests share until the next Update(). The 2D tests keep
 * nothing and measure the camera's view at each call.
 */
#include "render/CameraFrustumCuller.h"

#include <algorithm>
#include <cmath>

#include "core/math/MathEx.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/transform.h"

namespace client {

void CameraFrustumCuller::SetCamera(Camera* camera) { s_camera = camera; }

// Without a camera the planes stay as they were.
void CameraFrustumCuller::Update() {
  if (!s_camera) return;
  const Transform& place = s_camera->transform();
  const Vec3 at = place.position(), forward = place.forward(), right = place.right(), up = place.up();
  // With 90 degrees v is 1, and with an aspect of 2 h is 0.5: at depth 10 the side planes then lie
  // 20 to each side and the others 10 up and down.
  const float v = 1 / std::tan(s_camera->fieldOfView / 2 * MathConsts::DEGREES_TO_RADIANS);
  const float h = v / s_camera->aspect();
  const Vec3 sides[] = {forward + h * right, forward - h * right, forward + v * up, forward - v * up};
  for (size_t i = 0; i < 4; ++i) {
    // Unit length makes the plane's value a distance in world units, which the sphere test
    // compares with its radius.
    const Vec3 normal = glm::normalize(sides[i]);
    s_planes[i] = {normal, -glm::dot(normal, at)};
  }
  s_planes[4] = {forward, -glm::dot(forward, at) - s_camera->nearPlane};
  s_planes[5] = {-forward, glm::dot(forward, at) + s_camera->farPlane};
}

bool CameraFrustumCuller::IsInFrustumAABB(Vec3 center, Vec3 extents) {
  // Takes the corner farthest along each normal; the box fails once that corner is behind one
  // plane. A box outside near an edge of the view may still pass.
  return std::ranges::all_of(s_planes, [&](const Plane& plane) {
    return glm::dot(plane.normal, center) + glm::dot(glm::abs(plane.normal), extents) + plane.distance >= 0;
  });
}

bool CameraFrustumCuller::IsInFrustumSphere(Vec3 center, Vec3 extents) {
  const float radius = std::max({extents.x, extents.y, extents.z});
  return std::ranges::all_of(
      s_planes, [&](const Plane& plane) { return glm::dot(plane.normal, center) + plane.distance > radius; });
}

namespace {

// From the middle of what an orthographic camera sees to the point, and half the size of what it sees.
struct View {
  Vec2 to, half;
  // The view's upper right corner less its middle is half its size. This holds for a camera that
  // looks along z and isn't rolled.
  View(const Camera& camera, Vec2 point) {
    const Vec3 at = camera.transform().position();
    to = point - Vec2(at);
    half = Vec2(camera.viewportToWorld({1, 1, 0}) - at);
  }
};

}  // namespace

eIntersection CameraFrustumHandler::Is2DCycleInFrustum(const Camera& camera, Vec2 center, float radius) {
  const View view(camera, center);
  // Beyond is how far the centre lies past each edge, negative inside. With a half size of 10, 5
  // and a centre at 13, 9 it is 3, 4, so the distance is 5: radius 5 gives None, 6 gives
  // Intersect.
  const Vec2 beyond = glm::abs(view.to) - view.half;
  if (beyond.x < -radius && beyond.y < -radius) return eIntersection::Full;
  const Vec2 gap = glm::max(beyond, Vec2(0));
  return glm::dot(gap, gap) < radius * radius ? eIntersection::Intersect : eIntersection::None;
}

eIntersection CameraFrustumHandler::Is2DRectInFrustum(const Camera& camera, Vec2 center, Vec2 extents) {
  const View view(camera, center);
  const Vec2 to = glm::abs(view.to);
  // Touching from outside is None, touching from inside still Full.
  if (to.x >= view.half.x + extents.x || to.y >= view.half.y + extents.y) return eIntersection::None;
  const bool inside = to.x + extents.x <= view.half.x && to.y + extents.y <= view.half.y;
  return inside ? eIntersection::Full : eIntersection::Intersect;
}

eIntersection CameraFrustumHandler::Is2DPointInFrustum(const Camera& camera, Vec2 point) {
  const View view(camera, point);
  const Vec2 to = glm::abs(view.to);
  return to.x < view.half.x && to.y < view.half.y ? eIntersection::Full : eIntersection::None;
}

}  // namespace client
