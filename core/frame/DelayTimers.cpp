#include "core/frame/DelayTimers.h"

namespace client {

void CallLaterList::add(Delegate<void()> action) {
  if (!action) return;
  const std::lock_guard lock(m_lock);
  if (std::find(m_actions.begin(), m_actions.end(), action) == m_actions.end()) m_actions.push_back(std::move(action));
}

void CallLaterList::remove(const Delegate<void()>& action) {
  if (!action) return;
  const std::lock_guard lock(m_lock);
  // Its place stays, so that those behind it keep theirs while the list runs.
  std::replace(m_actions.begin(), m_actions.end(), action, Delegate<void()>());
}

void CallLaterList::run() {
  const std::lock_guard lock(m_lock);
  const size_t due = m_actions.size();
  for (size_t i = 0; i < due; ++i) try {
      if (const Delegate<void()> action = m_actions[i]) action();
    } catch (const std::exception& e) {
      logException("a later call", e);
    }
  m_actions.clear();
}

}  // namespace client
