/*
 * Gives the record base its full class name in the registry and describes no fields for it.
 */
#include "ui/base/IUIScriptDataStruct.h"

#include "platform/registry/registry.h"

namespace client {

void IUIScriptDataStruct::describe(ClassOf<IUIScriptDataStruct>& c) {
  c.name("Varnel.CommonSystem.UICommon.IUIScriptDataStruct");
}

}  // namespace client
