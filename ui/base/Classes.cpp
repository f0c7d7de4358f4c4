/*
 * Registers the classes of this folder that are found by name. IUIScriptDataStruct goes in before
 * EventDelegate, whose description names it as its base.
 */
#include "ui/Classes.h"

#include "platform/registry/registry.h"
#include "ui/base/EventDelegate.h"
#include "ui/base/PlumeDebug.h"
#include "ui/base/PropertyBinding.h"
#include "ui/base/RealTime.h"
#include "ui/base/UIParameter.h"

namespace client {

void registerUIBaseClasses() {
  registerClass<StreamDataBehaviour>();
  registerClass<IUIScriptDataStruct>();
  registerClass<EventDelegate>();
  registerClass<PropertyBinding>();
  registerClass<PropertyReference>();
  registerClass<UIParameter>();
  registerClass<RealTime>();
  registerClass<PlumeDebug>();
}

}  // namespace client
