// test_camera_follow: a click moves its object there, and the main camera keeps its offset from it. Ground is what has
// a collider in the layer of scene models and "_hm" in its name; where a click meets nothing, the object keeps its
// height.
#pragma once

#include "core/Platform.h"
#include "platform/gfx/render/camera.h"

namespace client {

class test_camera_follow final : public Component {
 public:
  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<test_camera_follow>& c);

 private:
  void moveAlong(const Ray& ray);

  Ref<Camera> _cmr;
  Vec3 _cmrBias;
};

}  // namespace client
