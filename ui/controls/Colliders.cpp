/*
 * Looks up the component by which a control is touched, with the quick collider before the
 * engine's. Whether it is enabled plays no part, so a switched-off collider can be found and
 * switched on again.
 */
#include "ui/controls/Colliders.h"

#include "components/picking/Collider2DQuick.h"
#include "core/config/GlobalConfig.h"
#include "platform/object/collider.h"
#include "platform/registry/registry.h"

namespace client {

Component* quickColliderOf(const SceneObject& go) {
  return GlobalConfig::s_bUIUseSelfBoxCollider ? go.get<Collider2DQuick>() : nullptr;
}

Component* engineColliderOf(const SceneObject& go) {
  Component* solid = go.get<Collider>();
  return solid ? solid : go.get<Collider2D>();
}

Component* colliderOf(const SceneObject& go) {
  Component* quick = quickColliderOf(go);
  return quick ? quick : engineColliderOf(go);
}

}  // namespace client
