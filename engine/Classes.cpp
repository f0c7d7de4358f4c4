/*
 * Makes the engine's classes known by calling the registration functions of its folders one after
 * the other: first the classes, then the helpers, then the records. EngineBridge calls
 * registerEngineClasses() at the start of its constructor, before it makes a manager. The
 * functions declared here by hand must match their definitions in name and signature, or the
 * program doesn't link.
 */
#include "engine/Classes.h"

#include "components/Classes.h"
#include "core/Classes.h"
#include "core/Records.h"
#include "cutscenes/Classes.h"
#include "effects/Classes.h"
#include "objects/Classes.h"
#include "platform/classes.h"
#include "render/Classes.h"
#include "scene/Classes.h"
#include "ui/Classes.h"

namespace client {

// Each stands in its folder's HelperClasses.cpp.
void registerComponentHelpers();
void registerCutSceneHelpers();
void registerEffectHelpers();
void registerEngineHelpers();
void registerGraphicsHelpers();
void registerNetHelpers();
void registerObjectHelpers();
void registerRenderHelpers();
void registerResourceHelpers();
void registerSceneHelpers();
void registerUIHelpers();

// And each of these in its RecordClasses.cpp.
void registerComponentRecords();
void registerGraphicsRecords();
void registerRenderRecords();
void registerResourceRecords();
void registerObjectRecords();
void registerSceneRecords();
void registerEffectRecords();
void registerUIRecords();
void registerCutSceneRecords();

// A line a folder.
void registerEngineClasses() {
  // A new folder needs its call here as well as its declaration. One that is declared but not
  // called still links, and its classes are then missing when somebody looks for them by name.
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
  registerComponentHelpers();
  registerCutSceneHelpers();
  registerEffectHelpers();
  registerEngineHelpers();
  registerGraphicsHelpers();
  registerNetHelpers();
  registerObjectHelpers();
  registerRenderHelpers();
  registerResourceHelpers();
  registerSceneHelpers();
  registerUIHelpers();
  registerCoreRecords();
  registerComponentRecords();
  registerGraphicsRecords();
  registerRenderRecords();
  registerResourceRecords();
  registerObjectRecords();
  registerSceneRecords();
  registerEffectRecords();
  registerUIRecords();
  registerCutSceneRecords();
}

}  // namespace client
