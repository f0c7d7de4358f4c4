/*
 * Hands the 2D and 3D collider classes of picking, and Physics2DEx, to the type registry, with one
 * registerClass call for each; a class that is added needs a line of its own, since nothing here
 * finds classes by itself.
 */
#include "scene/Classes.h"

#include "platform/registry/registry.h"
#include "scene/picking/Collider2DEx.h"
#include "scene/picking/Collider2DQuick.h"
#include "scene/picking/ColliderEx.h"
#include "scene/picking/Physics2DEx.h"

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
