// PropertyBinding: keeps a member of one component equal to a member of another.
//
//   "PropertyBinding": {"source": {"mTarget": "#bar.UISprite", "mName": "width"},
//                       "target": {"mTarget": "#number.UILabel", "mName": "text"}}
#pragma once

#include <memory>

#include "ui/base/PropertyReference.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/base/UIEnum.h"

namespace client {

class PropertyBinding final : public StreamDataBehaviour {
 public:
  std::shared_ptr<PropertyReference> source, target;
  ePropertyBindingDirection direction = ePropertyBindingDirection::eSourceUpdatesTarget;
  eUpdateCondition update = eUpdateCondition::eOnUpdate;
  bool editMode = true;  // for tools

  // Copies once. Both ways only between members of one type; the source wins when both have changed.
  void UpdateTarget();

  void onStarted() override;
  void onUpdate() override { updateOn(eUpdateCondition::eOnUpdate); }
  void onLate() override { updateOn(eUpdateCondition::eOnLateUpdate); }
  void onFixed() override { updateOn(eUpdateCondition::eOnFixedUpdate); }
  static void describe(ClassOf<PropertyBinding>& c);

 private:
  void updateOn(eUpdateCondition now) {
    if (update == now) UpdateTarget();
  }

  Value mLastValue;
};

}  // namespace client
