// View: a camera's place and frustum, worked out once a rendering.
#pragma once

#include <optional>

#include "platform/base/math.h"
#include "platform/gfx/material/uniform_blocks.h"

namespace platform {

class Camera;
class Texture;

struct View {
  explicit View(const Camera& camera);

  Mat4 view, projection, viewProjection, cameraToWorld;
  Vec3 position, forward;
  std::optional<Vec3> sortAxis;  // distances count along it, not to the eye

  bool sees(const Bounds& box) const;
  float distance(Vec3 point) const;

  // Without lights; `image` is what is drawn into.
  CameraBlock block(const Camera& camera, const Texture& image) const;

 private:
  Vec4 planes_[6];  // a point p is inside when dot(planes_[i], (p, 1)) >= 0 for all
};

// Width and height, and 1 by each.
Vec4 pixelSize(int width, int height);

// Clocks, fog and ambient light as they are now.
FrameBlock frameBlock();

}  // namespace platform
