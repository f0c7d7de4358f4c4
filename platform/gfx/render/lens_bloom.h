// LensBloom: the stock glow of bright parts. Only its values exist: others switch it and set them.
#pragma once

#include "platform/object/component.h"

namespace platform {

class LensBloom final : public Component {
 public:
  float blurRadius = 1, delta = 1;
  static void describe(ClassOf<LensBloom>& c);
};

}  // namespace platform
