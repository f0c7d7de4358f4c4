// ElementCombineSingleton: the manager of effect compositions.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

class ElementCombineSingleton : public SingletonOf<ElementCombineSingleton> {
 public:
  // Passes the element singleton's entry of both declaration enums to the base.
  ElementCombineSingleton()
      : SingletonOf(true, eSingletonInitDeclare::eElementSingleton, eSingletonDeclare::eElementSingleton) {}

  // Both hooks are empty: this class adds no setup or teardown.
  void InitSingleton() override {}
  void UnInitSingleton() override {}
};

}  // namespace client
