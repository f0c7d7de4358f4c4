/*
 * Turns a whole mesh of pictures by giving its material one rotation, repeated for each picture,
 * and the list of places. onLate does this only when the camera has turned since the last time;
 * onStarted switches the behaviour off when there are more places than the limit.
 */
#include "components/behaviours/CombinedBillBoard.h"

#include "core/LDebug.h"
#include "platform/base/geometry.h"
#include "platform/base/number.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

static constexpr size_t kMostPictures = 128;  // that the shader holds

void CombinedBillBoard::describe(ClassOf<CombinedBillBoard>& c) {
  c.name("CombinedBillBoard").base<KerrowBehaviour>().order(10001);  // when the managers have placed the camera
  c.open("m_arrPos", &CombinedBillBoard::m_arrPos);
}

void CombinedBillBoard::onStarted() {
  if (m_arrPos.size() <= kMostPictures) return;
  LDebug::Error(name() + " has more pictures than its shader holds: " + toText(int32_t(m_arrPos.size())));
  setEnabled(false);
}

void CombinedBillBoard::onLate() {
  const Camera* camera = Camera::main();
  const Renderer* renderer = object().get<Renderer>();
  Material* material = renderer ? renderer->sharedMaterial() : nullptr;
  if (!camera || !material) return;
  // Without its y the backward direction is level, however far the camera looks up or down.
  const Vec3 back = -camera->transform().forward() * Vec3(1, 0, 1), up = camera->transform().up();
  // A camera that moves without turning changes nothing here. New entries of m_arrPos also wait
  // for the next turn to reach the material.
  if (approximately(back, m_carmeraBackOld) && approximately(up, m_cameraUpOld)) return;
  m_carmeraBackOld = back;
  m_cameraUpOld = up;
  // The places are in world coordinates, so the object itself must add no shift or turn.
  transform().setPosition(Vec3(0.0f));
  transform().setLocalRotation(Quat(1, 0, 0, 0));
  std::vector<Vec4> places;
  for (const Vec3& place : m_arrPos) places.emplace_back(place, 0);
  material->values.setMatrixArray(propertyId("_TransMatrix"),
                                  std::vector<Mat4>(places.size(), rotation(lookRotation(back, up))));
  material->values.setVectorArray(propertyId("_TransPos"), places);
}

}  // namespace client
