#include "effects/Classes.h"

#include "effects/components/CustomAnimationController.h"
#include "effects/components/GameObjectOption2D.h"
#include "effects/components/IgnoreRotation.h"
#include "effects/components/PlayerEffectControl.h"
#include "platform/registry/registry.h"

namespace client {

void registerTemplateComponentClasses() {
  registerClass<GameObjectOption>();
  registerClass<GameObjectOption2D>();
  registerClass<CustomAnimationController>();
  registerClass<IgnoreRotation>();
  registerClass<PlayerEffectControl>();
}

}  // namespace client
