/*
 * Registers the scene classes that are looked up by name: managers and terrain objects first, then
 * whatever the sub-folders add through registerSceneBehaviourClasses, and finally the light
 * classes and the colour set.
 */
#include "scene/Classes.h"

#include "platform/registry/registry.h"
#include "scene/SceneSingleton.h"
#include "scene/environment/EnvironmentSingleton.h"
#include "scene/environment/TerrainElementManagerSingleton.h"
#include "scene/lights/SceneLightComponents.h"

namespace client {

void registerSceneClasses() {
  registerClass<SceneSingleton>();
  registerClass<EnvironmentSingleton>();
  registerClass<TerrainElementManagerSingleton>();
  registerClass<TerrainElementObject>();
  registerSceneBehaviourClasses();
  registerClass<SceneLightInfo>();
  registerClass<SceneLightChecker>();
  registerClass<SceneCombinedObjectColorSet>();
}

}  // namespace client
