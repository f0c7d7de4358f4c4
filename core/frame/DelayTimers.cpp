#include "core/frame/DelayTimers.h"

namespace client {

void CallLaterList::add(Delegate<void()> action) {
  if (!action) return;
  const std::lock_guard lock(m_lock);
  if (std::find(m_actions.begin(), m_actions.end(), action) == m_actions.end()) m_actions.push_back(std::move(action));
}

void CallLaterList::remove(const Delegate<void()>& action) {
  const std::lock_guard lock(m_lock);
  for (size_t i = m_actions.size(); i-- > 0;)
    if (m_actions[i] == action) {
      m_actions.erase(m_actions.begin() + ptrdiff_t(i));
      if (i < m_due) --m_due;
      return;
    }
}

void CallLaterList::run() {
  std::unique_lock lock(m_lock);
  for (m_due = m_actions.size(); m_due > 0;) {
    const Delegate<void()> action = std::move(m_actions.front());
    m_actions.pop_front();
    --m_due;
    lock.unlock();
    try {
      action();
    } catch (const std::exception& e) {
      logException("a later call", e);
    }
    lock.lock();
  }
}

}  // namespace client
