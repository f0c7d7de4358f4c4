// RenderObjectVisiableMask: hides whole categories of objects, and limits how many of a category are shown at a time.
// A category is a number whose bits are switched; the limit counts the number as a whole. 0 is never hidden.
//
// Main thread only.
#pragma once

#include <cstdint>

#include "core/Platform.h"
#include "platform/base/ordered_map.h"

namespace client {

struct RenderObjectVisiableData {
  uint32_t mMaxCount = 0, mCurCount = 0;
};

struct RenderObjectVisiableMask {
  static inline uint32_t s_ROVMask = 0;  // the hidden bits
  static inline OrderedMap<uint32_t, RenderObjectVisiableData> s_ROVCount;

  // Hides these categories, and shows them again.
  static void OpenMask(uint32_t val) { s_ROVMask |= val; }
  static void CloseMask(uint32_t val) { s_ROVMask &= ~val; }
  // Limits a category, and ends that.
  static void SetROVCount(uint32_t rovVal, uint32_t count);
  static void DelROVCount(uint32_t rovVal);

  static bool IsHidden(uint32_t rovVal) { return (rovVal & s_ROVMask) != 0; }
  // For an object that would be shown: neither hidden nor one too many. Asked once a frame, after ClearROVCurCount.
  static bool Admit(uint32_t rovVal);
  static void ClearROVCurCount();
};

}  // namespace client
