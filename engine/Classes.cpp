#include "engine/Classes.h"

#include "components/Classes.h"
#include "core/Classes.h"
#include "cutscenes/Classes.h"
#include "effects/Classes.h"
#include "objects/Classes.h"
#include "platform/classes.h"
#include "render/Classes.h"
#include "scene/Classes.h"
#include "ui/Classes.h"

namespace client {

// A line a folder.
void registerEngineClasses() {
  registerPlatformClasses();
  registerCoreClasses();
  registerComponentClasses();
  registerCutSceneClasses();
  registerEffectClasses();
  registerManagerClasses();
  registerObjectClasses();
  registerRenderClasses();
  registerSceneClasses();
  registerUIClasses();
}

}  // namespace client
