/*
 * Makes the engine's own object classes known to the registry in one call. Base classes come
 * before the classes derived from them, so a new entry belongs below its base.
 */
#include "platform/object/classes.h"

#include "platform/object/collider.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform {

void registerObjectClasses() {
  registerClass<SceneObject>();
  registerClass<Component>();
  registerClass<Transform>();
  registerClass<Collider>();
  registerClass<BoxCollider>();
  registerClass<SphereCollider>();
  registerClass<Collider2D>();
  registerClass<BoxCollider2D>();
  registerClass<CircleCollider2D>();
  registerClass<PolygonCollider2D>();
  registerClass<Body2D>();
}

}  // namespace platform
