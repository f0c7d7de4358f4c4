// ConditionBase: tells once when all of its conditions hold.
#pragma once

#include <vector>

#include "core/LeakTracker.h"
#include "platform/base/delegate.h"

namespace client {

using Condition = Delegate<bool()>;
using SetCondition = Delegate<void(bool)>;

class ConditionBase : public LeakTracker {
 public:
  void AddCondition(Condition fun);  // also arms it again
  void RemoveCondition(const Condition& fun);
  // Called with true by the first Update that finds all conditions true. Also arms it again.
  void SetOnAllTrue(SetCondition onAllTrue);
  // Arms it again.
  void ReCheck() { m_allTrue = false; }

  // Once a frame, by its owner.
  void Update();
  // All hold, or did at the last Update that asked.
  bool IsTrue() const { return m_allTrue || holds(); }

  void Destroy() override;
  LeakTracker* NewEmpty() const override { return new ConditionBase(); }
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;

 private:
  bool holds() const;

  bool m_allTrue = false;
  std::vector<Condition> m_vCondition;
  SetCondition m_onAllTrue;
};

}  // namespace client
