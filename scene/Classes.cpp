#include "scene/Classes.h"

#include "platform/registry/registry.h"
#include "scene/SceneSingleton.h"
#include "scene/lights/SceneLightComponents.h"

namespace client {

void registerSceneClasses() {
  registerClass<SceneSingleton>();
  registerSceneBehaviourClasses();
  registerClass<SceneLightInfo>();
  registerClass<SceneLightChecker>();
  registerClass<SceneCombinedObjectColorSet>();
}

}  // namespace client
