/*
 * Registers the clock's class with time and deltaTime, which are functions and so are read afresh.
 */
#include "ui/base/RealTime.h"

#include "platform/registry/registry.h"

namespace client {

void RealTime::describe(ClassOf<RealTime>& c) {
  c.name("Varnel.CommonSystem.UICommon.Internal.RealTime").base<StreamDataBehaviour>();
  c.open("time", &RealTime::time).open("deltaTime", &RealTime::deltaTime);
}

}  // namespace client
