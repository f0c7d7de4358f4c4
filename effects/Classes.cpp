#include "effects/Classes.h"

#include "effects/components/GameObjectOption2D.h"
#include "platform/registry/registry.h"

namespace client {

void registerEffectClasses() {
  registerClass<GameObjectOption>();
  registerClass<GameObjectOption2D>();
}

}  // namespace client
