// The kinds of effects that are laid over a camera's picture.
#pragma once

#include <string_view>

#include "core/Enum.h"

namespace client {

CLIENT_ENUM(ePostEffectType, eBloom = 1, eMotionBlur, eDistortion, eSprite, eGray, eColorMul, eDepthOfField, eBit,
            eBloomPlus, eSceneDistortion, eGlow, eDepthDistortionEffect, eGaussianBlur, eMotionBlurPlus, eMapMask,
            eTest = 50, eTestGray, eScreenTest = 100);

// Both throw OutOfRanceError for what they don't know.
struct PostEffectType {
  static constexpr std::string_view s_AllTypes[] = {"SceneDistortion"};  // those that have a text
  static ePostEffectType StringToType(std::string_view text);
  static ePostEffectType GetPostEffectByUint(int32_t value);
};

}  // namespace client
