/*
 * Enters the component classes of this folder in the registry, after the functions of its three
 * sub-folders have entered theirs. A new class of the folder needs a line in this list to be found
 * by name.
 */
#include "components/Classes.h"

#include "components/CustomAnimationController.h"
#include "components/EffectLODCollect.h"
#include "components/EffectLODCollectExt.h"
#include "components/GameObjectOption2D.h"
#include "components/IgnoreRotation.h"
#include "components/ParticleDissolutionBehaviour.h"
#include "components/PlayerEffectControl.h"
#include "components/behaviours/ChainBehaviour.h"
#include "components/behaviours/CombinedBillBoard.h"
#include "components/behaviours/LinkStrips.h"
#include "components/behaviours/TrailBehaviour.h"
#include "platform/registry/registry.h"

namespace client {

void registerComponentClasses() {
  registerFxClasses();
  registerPickingClasses();
  registerIdleClasses();
  // Some of these classes have no include under their own name and are declared through the other
  // headers, so dropping an include can affect more than one line here.
  registerClass<GameObjectOption>();
  registerClass<GameObjectOption2D>();
  registerClass<CustomAnimationController>();
  registerClass<IgnoreRotation>();
  registerClass<PlayerEffectControl>();
  registerClass<ParticleDissolutionBehaviour>();
  registerClass<EffectLODCollect>();
  registerClass<EffectLODCollectExt>();
  registerClass<EffectMaterilBehaviour>();
  registerClass<TrailBehaviour>();
  registerClass<SmokeTrailBehaviour>();
  registerClass<LightingBoltBehaviour>();
  registerClass<LinkTargetBehaviour>();
  registerClass<LinkBehaviourBase>();
  registerClass<ChainBehaviour>();
  registerClass<CombinedBillBoard>();
}

}  // namespace client
