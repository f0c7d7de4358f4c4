#include "objects/Classes.h"

#include "objects/ObjectSingleton.h"
#include "platform/registry/registry.h"

namespace client {

void registerObjectClasses() { registerClass<ObjectSingleton>(); }

}  // namespace client
