/*
 * Refills the sprite list from the kept quads on each update, and at intervals trims its draws to
 * the recent peak.
 */
#include "shelf/objects/UICombineObjectList.h"

#include <algorithm>
#include <utility>

namespace client {

void UICombineObjectList::Update() {
  vList.Clear();
  if (m_visible)
    for (const CombinePlaneInfo* quad : m_data.GetList()) vList.AddData(quad->vertex, quad->uv, quad->color);
  vList.Update();

  mMaxObject = std::max(mMaxObject, vList.RenderCount());
  if (++m_framesSinceTrim < S_MAX_COUNT_DESTROY_OBJECT) return;
  m_framesSinceTrim = 0;
  // The peak starts again from 0, so each trim counts only the updates since the last.
  vList.Trim(std::exchange(mMaxObject, 0));
}

}  // namespace client
