// MapFocusHandler2D: keeps what the camera of a 2D game looks at half a window within the map.
#pragma once

#include "core/math/MathEx.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/transform.h"

namespace client {

class MapFocusHandler2D {
 public:
  static void SetCamera(Camera* camera) { s_camera = camera; }
  static void OnSceneChange(float w, float h) { s_sceneSize = {w, h}; }
  static void OnWindowResize() {
    if (s_camera) s_halfWindow = Vec2(s_camera->viewportToWorld({1, 1, 0}) - s_camera->transform().position());
  }

  // Added to every focus before it is limited.
  static void SetFocusOffset(float x, float y, float z) { s_focusOffset = {x, y, z}; }
  static void SetFocus(float x, float y, float z) {
    OnWindowResize();  // the camera may come nearer, too
    s_focus = {limit(x, 0), limit(y, 1), z};
  }
  static Vec3 focus() { return s_focus; }
  static void GetFocusLimit(float x, float y, Vec3& limited) { limited = {limit(x, 0), limit(y, 1), limited.z}; }

 private:
  static float limit(float value, int axis) {
    return MathEx::ClampNumber(s_focusOffset[axis] + value, s_halfWindow[axis], s_sceneSize[axis] - s_halfWindow[axis]);
  }

  static inline Ref<Camera> s_camera;
  static inline Vec2 s_halfWindow, s_sceneSize;
  static inline Vec3 s_focus, s_focusOffset;
};

}  // namespace client
