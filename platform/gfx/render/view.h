// View: a camera's place and frustum, worked out once a rendering.
#pragma once

#include "platform/base/math.h"
#include "platform/gfx/material/uniform_blocks.h"

namespace platform {

class Camera;

struct View {
  explicit View(const Camera& camera);

  Mat4 view, projection, viewProjection, cameraToWorld;
  Vec3 position, forward;
  bool sortsByAxis;  // distances count along `forward`, not to the eye

  bool sees(const Bounds& box) const;
  float distance(Vec3 point) const;

  CameraBlock block(const Camera& camera) const;  // lights included

 private:
  Vec4 planes_[6];  // a point p is inside when dot(planes_[i], (p, 1)) >= 0 for all
};

// Clocks, fog and ambient light as they are now.
FrameBlock frameBlock();

}  // namespace platform
