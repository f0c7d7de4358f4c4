// KerrowBehaviour: base of the components that the engine layer puts on the objects it builds from templates. Any
// folder may derive from it.
//
// What a clone takes over, and by which name scripts, templates and clips find a class, is told by its describe(). What
// must end with the component ends in onDestroyed().
#pragma once

#include "core/Platform.h"
#include "platform/object/component.h"

namespace client {

class KerrowBehaviour : public Component {
 public:
  // Its place among the components that one object's template names.
  int32_t _nOrder = 0;

  // Its number in eInnerBehaviour or eOutterBehaviour; 0 for the classes that have none.
  virtual int32_t GetTrueType() const { return 0; }

  // Lets go of what it holds, for owners that end it before its object ends.
  virtual void Destroy() {}

  static void describe(ClassOf<KerrowBehaviour>& c);
};

}  // namespace client
