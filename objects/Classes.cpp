/*
 * Registers the object classes one by one and then has the sound classes registered; a further
 * class needs its include and its own line here.
 */
#include "objects/Classes.h"

#include "objects/FloatStringEffectManager.h"
#include "objects/ObjectSingleton.h"
#include "objects/UIObjectFactory.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/equipment/EquipmentCombineManager.h"
#include "objects/equipment/PlayerColorScript.h"
#include "objects/flat/DisplayObjectPelq.h"
#include "platform/registry/registry.h"

namespace client {

// Declared by hand, so a change to its name or parameters has to be repeated here.
void registerSoundClasses();

void registerObjectClasses() {
  registerClass<ObjectSingleton>();
  registerClass<DisplayObjectVx>();
  registerClass<DisplayObjectPelq>();
  registerClass<EquipmentCombineManager>();
  registerClass<FloatStringEffectManager>();
  registerClass<UIObjectFactory>();
  registerClass<PlayerColorScript>();
  registerSoundClasses();
}

}  // namespace client
