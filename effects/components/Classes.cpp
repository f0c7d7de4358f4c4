/*
 * Registers the component classes of effects with the class registry, in one function that has to
 * be called before they are looked up there.
 */
#include "effects/Classes.h"

#include "effects/components/ChangeEffectRenderQ.h"
#include "effects/components/CustomAnimationController.h"
#include "effects/components/EffectLODCollect.h"
#include "effects/components/EffectLODCollectExt.h"
#include "effects/components/GameObjectOption2D.h"
#include "effects/components/IgnoreRotation.h"
#include "effects/components/ParticleDissolutionBehaviour.h"
#include "effects/components/PlayerEffectControl.h"
#include "platform/registry/registry.h"

namespace client {

void registerTemplateComponentClasses() {
  registerClass<GameObjectOption>();
  registerClass<GameObjectOption2D>();
  // This class has pure virtual methods, so it is registered as a type, while the objects
  // themselves must come from a class derived from it.
  registerClass<CustomAnimationController>();
  registerClass<IgnoreRotation>();
  registerClass<PlayerEffectControl>();
  registerClass<ChangeEffectRenderQ>();
  registerClass<ParticleDissolutionBehaviour>();
  registerClass<EffectLODCollect>();
  registerClass<EffectLODCollectExt>();
}

}  // namespace client
