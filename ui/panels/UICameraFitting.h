// Components that keep the camera beside them fitted to the screen or to a part of the interface.
#pragma once

#include "ui/base/StreamDataBehaviour.h"

namespace platform {
class Camera;
class Texture;
}  // namespace platform

namespace client {

// Makes one unit of its object one pixel of the screen: for interfaces without a UIRoot.
class UIOrthoCamera : public StreamDataBehaviour {
 public:
  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<UIOrthoCamera>& c);
};

// Lets it draw into the rectangle between two objects, as another camera sees them, and only while the first is active.
class UIViewport : public StreamDataBehaviour {
 public:
  Ref<Camera> sourceCamera;  // at first the main camera
  Ref<Transform> topLeft, bottomRight;
  float fullSize = 1;  // its orthographic size when it fills the screen

  void onStarted() override;
  void onLate() override;
  static void describe(ClassOf<UIViewport>& c);
};

// Marks where, and with which settings, tools take a view's thumbnail.
class UISnapshotPoint : public StreamDataBehaviour {
 public:
  bool isOrthographic = true;
  float nearClip = -100, farClip = 100;
  int32_t fieldOfView = 35;
  float orthoSize = 30;
  Ref<Texture> thumbnail;

  void onStarted() override { object().setTag("EditorOnly"); }
  static void describe(ClassOf<UISnapshotPoint>& c);
};

}  // namespace client
