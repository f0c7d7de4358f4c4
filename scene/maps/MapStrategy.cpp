#include "scene/maps/MapStrategy.h"

#include <algorithm>

namespace client {

void MapStrategy::Destroy() {
  m_released = true;
  m_nLoadedEntity = m_nTotalEntity = 0;
}

float MapStrategy::GetLoadPercent() {
  if (m_nTotalEntity > 0)
    return std::min(1.f, float(m_nLoadedEntity + m_extendLoadedEntity) / float(m_nTotalEntity + m_extendTotalEntity));
  return 0;
}

}  // namespace client
