/*
 * Registers the scene's component classes with the platform's registry; their describe functions
 * in SceneBehaviours.cpp give the names and bases.
 */
#include "scene/Classes.h"

#include "platform/registry/registry.h"
#include "scene/behaviours/SceneBehaviours.h"

namespace client {

void registerSceneBehaviourClasses() {
  registerClass<LightSparkHelper>();
  registerClass<ObstacleDisappear>();
  registerClass<MeshSize>();
  registerClass<TriggerMessager>();
  registerClass<InteractiveMessager>();
  registerClass<CameraLock>();
  registerClass<GrassData>();
}

}  // namespace client
