/*
 * Turns, zooms and resets the model viewer's camera from the mouse, and has the last word on its
 * pose in each frame. onLate first puts back the pose kept from the frame before, lets the input
 * methods change it, then stores the result for the next frame. Until takeCamera has found a
 * camera, nothing else runs. A drag works on the angles in m_CarmeraPos and the radius fDis, which
 * RenderConfig turns into a pose around Target.
 */
#include "tools/editor/DisplayCameraController.h"

#include "core/Classes.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "platform/app/input.h"
#include "platform/base/geometry.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"

namespace client {

// As soon as there is one: the engine's, or in a scene without the engine that scene's.
bool DisplayCameraController::takeCamera() {
  if (RenderSingleton::Inst() && !GlobalConfig::s_EngineInited) return false;
  m_GameCamera = RenderSingleton::Inst() ? RenderSingleton::Inst()->GetMainCamera() : Camera::main();
  if (!m_GameCamera) return false;
  m_GameCamera->transform().setPosition(m_CarmeraPos = m_ResetCameraPos);
  m_GameCamera->transform().lookAt(Target);
  // The distance is shared through RenderConfig and is also the radius of later drags. With the
  // default points (0, 1, 0) and (0, 4, 4) it is sqrt(9 + 16) = 5.
  RenderConfig::s_fDefaultCameraDis = fDis = distance(Target, m_ResetCameraPos);
  return true;
}

void DisplayCameraController::InitTarget(SceneObject& role) {
  Bounds all;
  for (const SkinnedMeshRenderer* skin : role.getAllInChildren<SkinnedMeshRenderer>())
    all = merged(all, skin->bounds());
  Target = all.center;
  // A camera that is already taken stays put here; the new centre and radius show from the next
  // drag step on.
  fDis = distance(Target, m_ResetCameraPos);
  RenderConfig::LookPosHeightOffset = Target.y;
}

Vec3 DisplayCameraController::RotateRoundPoint(Vec3 srcPoint, Vec3 rotateCenter, Vec3 axis, float angle) {
  if (axis == Vec3(-1, 0, 0.1f)) return srcPoint;
  return rotateCenter + quatFromAxis(angle, axis) * (srcPoint - rotateCenter);
}

// After the engine, which would let the camera follow a main figure.
void DisplayCameraController::onLate() {
  if (m_GameCamera) {
    m_GameCamera->transform().setPosition(m_position);
    m_GameCamera->transform().setRotation(m_rotation);
  } else if (!takeCamera()) {
    return;
  }
  CameraScale();
  ViewMiddleClickMouseInput();
  ViewLeftClickMouseInput();
  m_position = m_GameCamera->transform().position();
  m_rotation = m_GameCamera->transform().rotation();
}

void DisplayCameraController::CameraScale() {
  const float wheel = input::axis("Mouse ScrollWheel") * 4;
  float &size = m_GameCamera->orthographicSize, &angle = m_GameCamera->fieldOfView;
  // An axis value of 0.1 makes wheel 0.4: a size of 5 becomes 4.6, but 1.2 becomes 1.0, as steps
  // are halved below 1.5. A field of view of 60 becomes 58.
  if (m_GameCamera->orthographic)
    size = std::clamp(size - (size < 1.5f ? wheel * 0.5f : wheel), 0.1f, 25.f);
  else
    angle = std::clamp(angle - 5 * wheel, 1.f, 120.f);
}

void DisplayCameraController::ViewMiddleClickMouseInput() {
  if (!input::pressed(Key::Mouse2)) return;
  m_LeftClickPositon = input::mousePosition();
  m_GameCamera->transform().setPosition(m_ResetCameraPos);
}

// Only the left button ends a drag.
void DisplayCameraController::ViewLeftClickMouseInput() {
  const Vec2 mouse = input::mousePosition();
  if (input::pressed(Key::Mouse0) || input::pressed(Key::Mouse1)) {
    isMove = true;
    m_LeftClickPositon = mouse;
  }
  if (input::released(Key::Mouse0)) isMove = false;
  if (!isMove || mouse == m_LeftClickPositon || input::guiInUse()) return;
  m_CarmeraPos += Vec3((mouse - m_LeftClickPositon) * 0.3f, 0);
  // z comes from the start position and no drag changes it. With the default of 4 the sum is at
  // least 16, so each step passes.
  if (!IsPointInCycle(m_CarmeraPos.x, m_CarmeraPos.z)) return;
  // From y = 4, a move of 20 pixels along y makes 10 and so a pitch of -10. The clamp stops the
  // view just short of straight up or down.
  RenderConfig::SetCameraLookAt(m_GameCamera->transform(), Target, fDis, std::clamp(-m_CarmeraPos.y, -89.f, 89.f),
                                m_CarmeraPos.x);
  m_LeftClickPositon = mouse;
}

void DisplayCameraController::describe(ClassOf<DisplayCameraController>& c) {
  using T = DisplayCameraController;
  c.name("DisplayCameraController").base<Component>().order(10002);
  c.open("Target", &T::Target).open("m_ResetCameraPos", &T::m_ResetCameraPos);
  FOR_SCRIPTS(InitTarget, IsPointInCycle, RotateRoundPoint);
}

}  // namespace client
