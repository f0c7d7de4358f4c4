#include "objects/manager/DisplayDestroyQueue.h"

#include <algorithm>

#include "objects/displays/DisplayObjectVx.h"

namespace client {

void DisplayDestroyQueue::UpdateDelayed(float fTime, float fDTime) {
  for (size_t i = 0; i < m_arrDestroy.size(); ++i)  // more may come
    if (m_arrDestroy[i]->bDelayDestroy) m_arrDestroy[i]->Update(fTime, fDTime);
}

// While the newest still takes its equipment off, the oldest of the others ends first.
bool DisplayDestroyQueue::DestroyOne() {
  const auto waits = [](const auto& display) { return display->bDelayDestroy; };
  const auto found = std::ranges::find_if_not(m_arrDestroy, waits);
  if (found == m_arrDestroy.end()) return false;
  if (waits(m_arrDestroy.back())) std::swap(*found, m_arrDestroy.back());
  const std::shared_ptr<DisplayObjectVx> display = std::move(m_arrDestroy.back());
  m_arrDestroy.pop_back();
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
