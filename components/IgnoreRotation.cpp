/*
 * Overwrites the object's rotation with the identity quaternion, w first, in each late update, so
 * a turn made earlier in the frame doesn't last.
 */
#include "components/IgnoreRotation.h"

#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

void IgnoreRotation::onLate() { transform().setRotation(Quat(1, 0, 0, 0)); }

void IgnoreRotation::describe(ClassOf<IgnoreRotation>& c) {
  c.name("Varnel.CommonSystem.Proxy.Component.IgnoreRotation").base<KerrowBehaviour>();
  c.order(-101);  // before the particles below it
}

}  // namespace client
