/*
 * Hands ElementCombineSingleton, the one class listed here, to the class registry.
 */
#include "effects/Classes.h"

#include "effects/combines/ElementCombineSingleton.h"
#include "platform/registry/registry.h"

namespace client {

void registerEffectClasses() { registerClass<ElementCombineSingleton>(); }

}  // namespace client
