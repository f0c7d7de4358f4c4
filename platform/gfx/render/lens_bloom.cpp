#include "platform/gfx/render/lens_bloom.h"

#include "platform/registry/registry.h"

namespace platform {

void LensBloom::describe(ClassOf<LensBloom>& c) {
  c.name("LensBloom").base<Component>();
  c.open("blurRadius", &LensBloom::blurRadius).open("delta", &LensBloom::delta);
}

}  // namespace platform
