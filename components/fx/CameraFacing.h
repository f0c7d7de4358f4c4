// Components that turn their object towards the camera tagged "MainCamera"; in a cutscene that is the cutscene's own.
#pragma once

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/component.h"

namespace platform {
class Camera;
}

namespace client {

// Beside the camera: works out once a frame the turn whose forward axis points back at the viewer.
class CameraRotation final : public Component {
 public:
  Vec3 V_LookDir;
  Quat V_LookRot{1, 0, 0, 0};

  void onLate() override;
  static void describe(ClassOf<CameraRotation>& c);
};

// Takes that turn. It stands still while the main camera has no CameraRotation.
class FaceCamera final : public Component {
 public:
  // The one that all of them follow.
  static Ref<CameraRotation>& V_CameraRote();
  // They follow the first one in this tree, if there is any.
  static void SetCameraRot(const SceneObject& Obj);
  static CameraRotation* FindCameraRot(const SceneObject& Obj);

  void onCreated() override;
  void onLate() override;
  static void describe(ClassOf<FaceCamera>& c);
};

// Stays upright, with its forward axis towards the camera.
class PlatCamera final : public Component {
 public:
  void onCreated() override { onLate(); }
  void onLate() override;
  static void describe(ClassOf<PlatCamera>& c);
};

// Turns its up axis away from the camera, across its forward axis: for beams.
class RotCamera final : public Component {
 public:
  void onCreated() override { onLate(); }
  void onLate() override;
  static void describe(ClassOf<RotCamera>& c);
};

}  // namespace client
