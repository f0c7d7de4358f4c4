/*
 * Turns objects towards the main camera during late updates. CameraRotation works out one rotation
 * from the camera beside it and FaceCamera objects copy it through a single shared reference,
 * while PlatCamera and RotCamera each calculate their own from the camera's position.
 * CameraRotation is ordered one step earlier, so that what is copied belongs to the same frame.
 * Without a main camera, the last two leave their objects as they are.
 */
#include "components/fx/CameraFacing.h"

#include "core/Classes.h"
#include "platform/base/geometry.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

constexpr int kAfterCamera = 10002;  // the managers place it at 10000, and CameraRotation looks at it then

Transform* mainCameraPlace() {
  const Camera* camera = Camera::main();
  return camera ? &camera->transform() : nullptr;
}

void findSharedRotation() {
  if (const Camera* camera = Camera::main()) FaceCamera::V_CameraRote() = camera->object().get<CameraRotation>();
}

}  // namespace

void CameraRotation::onLate() {
  const auto* camera = object().get<Camera>();
  if (!camera) return;
  const Mat4 toWorld = camera->cameraToWorld();
  // The third column of the matrix is the camera's z axis in world space, the second its y axis.
  V_LookDir = Vec3(toWorld[2]);
  V_LookRot = lookRotation(V_LookDir, Vec3(toWorld[1]));
}

void CameraRotation::describe(ClassOf<CameraRotation>& c) {
  c.name("FX.EffectMake.CameraRotation").base<Component>().order(kAfterCamera - 1);
  c.open("V_LookDir", &CameraRotation::V_LookDir).open("V_LookRot", &CameraRotation::V_LookRot);
}

// --- FaceCamera

Ref<CameraRotation>& FaceCamera::V_CameraRote() {
  // Never deleted, so the reference stays valid while static objects are destroyed at exit.
  static auto* shared = new Ref<CameraRotation>;
  return *shared;
}

CameraRotation* FaceCamera::FindCameraRot(const SceneObject& Obj) { return Obj.getInChildren<CameraRotation>(true); }

void FaceCamera::SetCameraRot(const SceneObject& Obj) {
  if (CameraRotation* found = FindCameraRot(Obj)) V_CameraRote() = found;
}

void FaceCamera::onCreated() {
  if (!V_CameraRote()) findSharedRotation();
  if (V_CameraRote()) onLate();
}

void FaceCamera::onLate() {
  if (const CameraRotation* shared = V_CameraRote().get())
    transform().setRotation(shared->V_LookRot);
  else
    findSharedRotation();
}

void FaceCamera::describe(ClassOf<FaceCamera>& c) {
  c.name("FX.EffectMake.FaceCamera").base<Component>().order(kAfterCamera);
  c.fn("SetCameraRot", &SetCameraRot).fn("FindCameraRot", &FindCameraRot);
  FOR_SCRIPTS(V_CameraRote);
}

// --- PlatCamera and RotCamera

void PlatCamera::onLate() {
  const Transform* camera = mainCameraPlace();
  if (!camera) return;
  const Vec3 towards = camera->position() - transform().position();
  // Only x and z count, so height does not tilt the object: an offset of (1, 5, 1) to the camera
  // gives 45 degrees.
  transform().setEuler({0, glm::degrees(std::atan2(towards.x, towards.z)), 0});
}

void PlatCamera::describe(ClassOf<PlatCamera>& c) {
  c.name("FX.EffectMake.PlatCamera").base<Component>().order(kAfterCamera);
}

void RotCamera::onLate() {
  const Transform* camera = mainCameraPlace();
  if (!camera) return;
  Transform& own = transform();
  const Vec3 forward = own.forward();
  // The offset to the camera without its part along forward, negated: forward (0, 0, 1) and an
  // offset of (0, 3, 4) give (0, -3, 0).
  own.setUp(glm::cross(glm::cross(camera->position() - own.position(), forward), forward));
}

void RotCamera::describe(ClassOf<RotCamera>& c) { c.name("FX.Effect.RotCamera").base<Component>().order(kAfterCamera); }

}  // namespace client
