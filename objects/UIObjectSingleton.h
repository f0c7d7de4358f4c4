// UIObjectSingleton: the manager of interface objects by name.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

class UIObjectSingleton : public SingletonOf<UIObjectSingleton> {
 public:
  UIObjectSingleton()
      : SingletonOf(true, eSingletonInitDeclare::eUIResourceSingleton, eSingletonDeclare::eUIResourceSingleton) {}

  void InitSingleton() override {}
  void UnInitSingleton() override {}
};

}  // namespace client
