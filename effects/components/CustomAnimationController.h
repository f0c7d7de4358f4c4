// CustomAnimationController: plays an effect whose parts were merged into a few meshes.
#pragma once

#include "effects/components/KerrowBehaviour.h"

namespace client {

class CustomAnimationController : public KerrowBehaviour {
 public:
  // From the beginning.
  virtual void Replay() = 0;
  virtual void SetSpeed(float speed) = 0;

  static void describe(ClassOf<CustomAnimationController>& c);
};

}  // namespace client
