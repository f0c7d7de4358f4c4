#include "effects/Classes.h"

#include "effects/behaviours/ChainBehaviour.h"
#include "effects/behaviours/CombinedBillBoard.h"
#include "effects/behaviours/LinkStrips.h"
#include "effects/behaviours/TrailBehaviour.h"
#include "effects/combines/ElementCombineSingleton.h"
#include "platform/registry/registry.h"

namespace client {

void registerEffectClasses() {
  registerTemplateComponentClasses();
  registerFxClasses();
  registerClass<EffectMaterilBehaviour>();
  registerClass<TrailBehaviour>();
  registerClass<SmokeTrailBehaviour>();
  registerClass<LightingBoltBehaviour>();
  registerClass<LinkTargetBehaviour>();
  registerClass<LinkBehaviourBase>();
  registerClass<ChainBehaviour>();
  registerClass<CombinedBillBoard>();
  registerClass<ElementCombineSingleton>();
}

}  // namespace client
