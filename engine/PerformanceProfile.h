// PerformanceProfile: counters for tools and scripts that measure the game. The engine itself writes none of them.
#pragma once

#include <cstdint>

namespace client {

struct PerformanceProfile {
  // Of one frame.
  static inline int32_t CurFrameDrawTrisNum = 0, CurFrameDrawCallNum = 0, CurFrameRenderStateChangeNum = 0,
                        CurFrameDrawParticlesAnimatorNums = 0, CurFrameDrawParticlesNums = 0, CurSkeletonNum = 0,
                        CurSkeletonObjectNum = 0, CurAnimationObjectNum = 0;
  static void OnFrameBegin() {
    CurFrameDrawTrisNum = CurFrameDrawCallNum = CurFrameRenderStateChangeNum = CurFrameDrawParticlesAnimatorNums =
        CurFrameDrawParticlesNums = CurSkeletonNum = CurSkeletonObjectNum = CurAnimationObjectNum = 0;
  }

  // Of what is there.
  static inline int32_t CurFrameRenderObjectNodeNums = 0, CurFloatStringObjectNodeNums = 0,
                        CurFrameObjectWrapperNums = 0, CurFrameObjectCacheNums = 0, CurFrameDisplayObjectVxNums = 0,
                        CurResourceNums = 0;
  static inline uint32_t CurResourceInternalMemory = 0, CurResourceVideoMemory = 0;

  static constexpr uint32_t s_128MB = 1u << 27, s_256MB = 1u << 28, s_512MB = 1u << 29, s_1G = 1u << 30,
                            s_2G = 1u << 31;
};

}  // namespace client
