#include "core/frame/ConditionBase.h"

#include <algorithm>
#include <utility>

namespace client {

void ConditionBase::AddCondition(Condition fun) {
  m_vCondition.push_back(std::move(fun));
  m_allTrue = false;
}

void ConditionBase::RemoveCondition(const Condition& fun) {
  const auto found = std::find(m_vCondition.begin(), m_vCondition.end(), fun);
  if (found != m_vCondition.end()) m_vCondition.erase(found);
}

void ConditionBase::SetOnAllTrue(SetCondition onAllTrue) {
  m_onAllTrue = std::move(onAllTrue);
  m_allTrue = false;
}

bool ConditionBase::holds() const {
  for (size_t i = 0; i < m_vCondition.size(); ++i)  // a condition may add others
    if (const Condition condition = m_vCondition[i]; !condition()) return false;
  return true;
}

void ConditionBase::Update() {
  if (m_allTrue) return;
  m_allTrue = holds();
  if (!m_allTrue) return;
  const SetCondition onAllTrue = m_onAllTrue;  // it may set another one
  onAllTrue(true);
}

void ConditionBase::Destroy() {
  m_allTrue = false;
  m_vCondition.clear();
  m_onAllTrue = nullptr;
}

void ConditionBase::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  LeakTracker::CloneTo(other, bShallowCopy);
  auto* conditions = dynamic_cast<ConditionBase*>(other);
  if (!conditions || conditions == this) return;
  conditions->m_onAllTrue = m_onAllTrue;
  conditions->m_vCondition = m_vCondition;
  conditions->m_allTrue = false;
}

}  // namespace client
