// PostEffectProxy: how scripts and maps set the parameters of post effects by name. Their manager fills the hook.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/base/delegate.h"

namespace client {

struct PostEffectProxy {
  static inline Delegate<void(int32_t worldType, int32_t effectType, const std::string& name, float value)>
      s_setPostEffect;

  static void SetPostEffect(int32_t worldType, int32_t effectType, const std::string& name, float value) {
    s_setPostEffect(worldType, effectType, name, value);
  }
};

}  // namespace client
