/*
 * Keeps the limits in a map by category, which Admit counts against and ClearROVCurCount resets.
 */
#include "graphics/RenderObjectVisiableMask.h"

#include "platform/base/log.h"

namespace client {

void RenderObjectVisiableMask::SetROVCount(uint32_t rovVal, uint32_t count) {
  if (rovVal == 0) return logWarning("RenderObjectVisiableMask.SetROVCount rovVal = 0!");
  // Makes the entry if there is none; an existing one keeps its current count.
  s_ROVCount[rovVal].mMaxCount = count;
}

void RenderObjectVisiableMask::DelROVCount(uint32_t rovVal) {
  if (!s_ROVCount.erase(rovVal))
    logWarning("RenderObjectVisiableMask.DelROVCount rov 不存在，rovVla = " + std::to_string(rovVal));
}

bool RenderObjectVisiableMask::Admit(uint32_t rovVal) {
  if (IsHidden(rovVal)) return false;
  RenderObjectVisiableData* count = s_ROVCount.find(rovVal);
  // Counts refused objects too: with a maximum of 2, the third call gets false.
  return !count || ++count->mCurCount <= count->mMaxCount;
}

void RenderObjectVisiableMask::ClearROVCurCount() {
  for (auto& [category, count] : s_ROVCount) count.mCurCount = 0;
}

}  // namespace client
