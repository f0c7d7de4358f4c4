#include "render/Classes.h"

#include "platform/registry/registry.h"
#include "render/BillBoardBehaviour.h"

namespace client {

void registerRenderClasses() { registerClass<BillBoardBehaviour>(); }

}  // namespace client
