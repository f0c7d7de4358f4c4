#include "scene/Classes.h"

#include "platform/registry/registry.h"
#include "scene/SceneSingleton.h"
#include "scene/lights/SceneLightComponents.h"
#include "scene/picking/Collider2DQuick.h"

namespace client {

void registerSceneClasses() {
  registerClass<SceneSingleton>();
  registerClass<Collider2DQuick>();
  registerClass<BoxCollider2DQuick>();
  registerClass<PolygonCollider2DQuick>();
  registerClass<SceneLightInfo>();
  registerClass<SceneLightChecker>();
  registerClass<SceneCombinedObjectColorSet>();
}

}  // namespace client
