// The kinds of effects that are laid over a camera's picture.
#pragma once

#include "core/Enum.h"
#include "core/Errors.h"

namespace client {

CLIENT_ENUM(ePostEffectType, eBloom = 1, eMotionBlur, eDistortion, eSprite, eGray, eColorMul, eDepthOfField, eBit,
            eBloomPlus, eSceneDistortion, eGlow, eDepthDistortionEffect, eGaussianBlur, eMotionBlurPlus, eMapMask,
            eTest = 50, eTestGray, eScreenTest = 100);

struct PostEffectType {
  // Those that files may name, which are all but eGlow and eGaussianBlur; other numbers throw OutOfRanceError.
  static ePostEffectType GetPostEffectByUint(int32_t value) {
    using enum ePostEffectType;
    const bool known =
        (value >= eBloom && value <= eMapMask) || value == eTest || value == eTestGray || value == eScreenTest;
    if (!known || value == eGlow || value == eGaussianBlur)
      throw OutOfRanceError("post effect " + std::to_string(value));
    return ePostEffectType(value);
  }
};

}  // namespace client
