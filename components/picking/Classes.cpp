/*
 * Registers the colliders and Physics2DEx in one call. A base doesn't always come before what
 * derives from it: BoxCollider2DQuickEx is registered ahead of Collider2DEx, which its description
 * names as its base.
 */
#include "components/Classes.h"

#include "components/picking/Collider2DEx.h"
#include "components/picking/Collider2DQuick.h"
#include "components/picking/ColliderEx.h"
#include "components/picking/Physics2DEx.h"
#include "platform/registry/registry.h"

namespace client {

void registerPickingClasses() {
  registerClass<Collider2DQuick>();
  registerClass<BoxCollider2DQuick>();
  registerClass<PolygonCollider2DQuick>();
  registerClass<BoxCollider2DQuickEx>();
  registerClass<PolygonCollider2DQuickEx>();
  registerClass<Collider2DEx>();
  registerClass<BoxCollider2DEx>();
  registerClass<CircleCollider2DEx>();
  registerClass<ColliderBase>();
  registerClass<ColliderEx>();
  registerClass<BoxColliderEx>();
  registerClass<SphereColliderEx>();
  registerClass<Physics2DEx>();
}

}  // namespace client
