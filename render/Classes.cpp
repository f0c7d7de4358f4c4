/*
 * Registers two render classes by type, then leaves the post effects to a function of their own.
 */
#include "render/Classes.h"

#include "platform/registry/registry.h"
#include "render/BillBoardBehaviour.h"
#include "render/BrightnessSetting.h"
#include "render/post/Classes.h"

namespace client {

void registerRenderClasses() {
  registerClass<BillBoardBehaviour>();
  registerClass<BrightnessSetting>();
  registerPostEffectClasses();
}

}  // namespace client
