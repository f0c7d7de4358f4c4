#include "platform/gfx/render/view.h"

#include <algorithm>
#include <cmath>

#include "platform/app/time.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/gfx/services.h"

namespace platform {

namespace {

// Game time grows too large for the precision of shaders; each hour begins anew, and most speeds come out even then.
float inHour(double seconds) { return float(std::fmod(seconds, 3600.0)); }

Vec4 scaled(const Color& c, float by) { return {c.r * by, c.g * by, c.b * by, 1}; }

}  // namespace

View::View(const Camera& camera)
    : view(camera.worldToCamera()),
      projection(camera.projection()),
      viewProjection(projection * view),
      cameraToWorld(camera.cameraToWorld()),
      position(cameraToWorld[3]),
      forward(-Vec3(cameraToWorld[2])) {
  if (camera.orthographic || camera.orthographicSort) sortAxis = forward;
  // A shake turns the camera a little, and of two flat things beside each other the same one still covers the other.
  if (camera.orthographic && std::abs(forward.z) > 0.999f) sortAxis = Vec3(0, 0, forward.z);

  // A point is inside when -w <= x, y, z <= w.
  const Mat4 rows = glm::transpose(viewProjection);
  for (int axis = 0; axis < 3; ++axis) {
    planes_[axis * 2] = rows[3] + rows[axis];
    planes_[axis * 2 + 1] = rows[3] - rows[axis];
  }
}

bool View::sees(const Bounds& box) const {
  for (const Vec4& plane : planes_) {
    const Vec3 normal(plane);
    const float inside = glm::dot(normal, box.center) + plane.w + glm::dot(glm::abs(normal), box.extents);
    if (!(inside >= 0)) return false;  // nor what has no place at all
  }
  return true;
}

float View::distance(Vec3 point) const {
  return sortAxis ? glm::dot(point - position, *sortAxis) : glm::length(point - position);
}

CameraBlock View::block(const Camera& camera, const Texture& image) const {
  CameraBlock b;
  b.viewProjection = viewProjection;
  b.view = view;
  b.projection = projection;
  b.cameraToWorld = cameraToWorld;
  b.cameraPosition = Vec4(position, 1);
  b.cameraPlanes = {camera.nearPlane, camera.farPlane, camera.orthographic ? 1 : 0, 1};
  b.targetSize = pixelSize(image.width(), image.height());
  return b;
}

Vec4 pixelSize(int width, int height) {
  return {float(width), float(height), 1.0f / float(std::max(width, 1)), 1.0f / float(std::max(height, 1))};
}

FrameBlock frameBlock() {
  const RenderSettings& s = renderSettings();
  FrameBlock b;
  b.time = {inHour(gameTime()), deltaTime(), inHour(unscaledTime()), 0};
  b.screenSize = pixelSize(screenWidth(), screenHeight());
  b.fogColor = {s.fogColor.r, s.fogColor.g, s.fogColor.b, s.fog ? float(s.fogMode) : 0};
  b.fogRange = {s.fogStart, s.fogEnd, s.fogDensity, 0};
  const bool three = s.ambientMode == AmbientMode::ThreeColors;
  b.ambientSky = scaled(s.ambientSky, s.ambientIntensity);
  b.ambientEquator = three ? scaled(s.ambientEquator, s.ambientIntensity) : b.ambientSky;
  b.ambientGround = three ? scaled(s.ambientGround, s.ambientIntensity) : b.ambientSky;
  return b;
}

}  // namespace platform
