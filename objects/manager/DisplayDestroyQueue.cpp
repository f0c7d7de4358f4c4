#include "objects/manager/DisplayDestroyQueue.h"

#include <algorithm>

#include "objects/displays/DisplayObjectVx.h"

namespace client {

void DisplayDestroyQueue::UpdateDelayed(float fTime, float fDTime) {
  for (size_t i = 0; i < m_arrDestroy.size(); ++i)  // more may come
    if (m_arrDestroy[i]->bDelayDestroy) m_arrDestroy[i]->Update(fTime, fDTime);
}

bool DisplayDestroyQueue::DestroyOne() {
  const auto found = std::find_if(m_arrDestroy.rbegin(), m_arrDestroy.rend(),
                                  [](const auto& display) { return !display->bDelayDestroy; });
  if (found == m_arrDestroy.rend()) return false;
  const std::shared_ptr<DisplayObjectVx> display = std::move(*found);
  m_arrDestroy.erase(std::next(found).base());
  display->Destroy();
  return true;
}

void DisplayDestroyQueue::DestroyAll() {
  while (!m_arrDestroy.empty()) {
    m_arrDestroy.back()->bDelayDestroy = false;
    DestroyOne();
  }
}

}  // namespace client
