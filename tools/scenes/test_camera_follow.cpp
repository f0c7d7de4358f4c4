#include "tools/scenes/test_camera_follow.h"

#include "core/config/Enumerations.h"
#include "platform/app/input.h"
#include "platform/base/log.h"
#include "platform/object/collider.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "platform/startui/debug_gui.h"

namespace client {

void test_camera_follow::onStarted() {
  if (!(_cmr = Camera::main())) return logError("Can not find main camera!");
  _cmrBias = _cmr->transform().position();
}

void test_camera_follow::onUpdate() {
  if (!_cmr && !(_cmr = Camera::main())) return;
  if (input::released(Key::Mouse0) && !gui::isTouched()) moveAlong(_cmr->rayThrough(input::mousePosition()));
  _cmr->transform().setPosition(transform().position() + _cmrBias);
}

void test_camera_follow::moveAlong(const Ray& ray) {
  const std::vector<ColliderHit> hits = hitColliders(ray, INFINITY, 1u << eCullLayerDefine::eCL_SceneModel);
  std::optional<Vec3> target;
  for (const ColliderHit& hit : hits)
    if (hit.collider->name().find("_hm") != std::string::npos && (!target || hit.point.y > target->y))
      target = hit.point;
  if (hits.empty() && ray.direction.y != 0)
    target = ray.origin + ray.direction * ((transform().position().y - ray.origin.y) / ray.direction.y);
  if (target) transform().setPosition(*target);
}

void test_camera_follow::describe(ClassOf<test_camera_follow>& c) { c.name("test_camera_follow").base<Component>(); }

}  // namespace client
