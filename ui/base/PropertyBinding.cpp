/*
 * Keeps two component members in step through a pair of PropertyReferences. The start and frame
 * callbacks all lead to UpdateTarget: the one at the start whatever the chosen moment is, each
 * later one only when it matches the update condition.
 */
#include "ui/base/PropertyBinding.h"

#include "platform/registry/registry.h"

namespace client {

void PropertyBinding::onStarted() {
  UpdateTarget();
  if (update == eUpdateCondition::eOnStart) setEnabled(false);
}

void PropertyBinding::UpdateTarget() {
  if (!source || !target || !source->isValid() || !target->isValid()) return;
  if (direction == ePropertyBindingDirection::eSourceUpdatesTarget) {
    target->Set(source->Get());
  } else if (direction == ePropertyBindingDirection::eTargetUpdatesSource) {
    source->Set(target->Get());
  } else if (source->GetPropertyType() == target->GetPropertyType()) {
    // mLastValue tells which side has changed: with 5 remembered, source 5 and target 7, the first
    // test fails and 7 goes to the source.
    if (const Value fromSource = source->Get(); mLastValue.isNone() || mLastValue != fromSource)
      target->Set(mLastValue = fromSource);
    else if (const Value fromTarget = target->Get(); mLastValue != fromTarget)
      source->Set(mLastValue = fromTarget);
  }
}

void PropertyBinding::describe(ClassOf<PropertyBinding>& c) {
  using B = PropertyBinding;
  c.name("Varnel.CommonSystem.UICommon.Internal.PropertyBinding").base<StreamDataBehaviour>();
  c.open("source", &B::source).open("target", &B::target).open("direction", &B::direction);
  c.open("update", &B::update).open("editMode", &B::editMode);
  c.msg("UpdateTarget", &B::UpdateTarget);
}

}  // namespace client
