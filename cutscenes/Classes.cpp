/*
 * Hands the cutscene viewer and the cutscene singleton to the platform's registry, one call each.
 */
#include "cutscenes/Classes.h"

#include "cutscenes/CutScenesSingleton.h"
#include "cutscenes/preview/CutSceneViewer.h"
#include "platform/registry/registry.h"

namespace client {

void registerCutSceneClasses() {
  registerClass<CutSceneViewer>();
  registerClass<CutScenesSingleton>();
}

}  // namespace client
