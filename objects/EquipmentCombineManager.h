// EquipmentCombineManager: the manager of models that are joined from a figure's equipment.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

class EquipmentCombineManager : public SingletonOf<EquipmentCombineManager> {
 public:
  EquipmentCombineManager()
      : SingletonOf(true, eSingletonInitDeclare::eMergeEquipManager, eSingletonDeclare::eMergeEquipManager) {}

  void InitSingleton() override {}
  void UnInitSingleton() override {}
};

}  // namespace client
