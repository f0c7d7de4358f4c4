#include "ui/Classes.h"

#include "platform/registry/registry.h"
#include "ui/base/PropertyBinding.h"

namespace client {

void registerUIBaseClasses() {
  registerClass<StreamDataBehaviour>();
  registerClass<IUIScriptDataStruct>();
  registerClass<PropertyBinding>();
  registerClass<PropertyReference>();
}

}  // namespace client
