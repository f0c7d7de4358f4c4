// DisplayCameraController: the camera of the model viewer. Dragging turns it around a point, the wheel zooms, the
// middle button puts it back.
#pragma once

#include "core/Platform.h"
#include "platform/gfx/render/camera.h"

namespace client {

class DisplayCameraController final : public Component {
 public:
  Vec3 Target{0, 1, 0};
  Vec3 m_ResetCameraPos{0, 4, 4};

  // Turns around the middle of that figure from now on.
  void InitTarget(SceneObject& role);
  static bool IsPointInCycle(float x, float z) { return x * x + z * z >= 1; }
  // Degrees. The axis (-1, 0, 0.1) stands for none.
  static Vec3 RotateRoundPoint(Vec3 srcPoint, Vec3 rotateCenter, Vec3 axis, float angle);

  void onLate() override;
  static void describe(ClassOf<DisplayCameraController>& c);

 private:
  bool takeCamera();
  void CameraScale();
  void ViewMiddleClickMouseInput();
  void ViewLeftClickMouseInput();

  Ref<Camera> m_GameCamera;
  Vec3 m_position;  // where the last frame left it
  Quat m_rotation{1, 0, 0, 0};
  Vec2 m_LeftClickPositon;  // where the drag's next step begins
  bool isMove = false;
  Vec3 m_CarmeraPos;  // degrees: x is the turn, -y the pitch
  float fDis = 0;
};

}  // namespace client
