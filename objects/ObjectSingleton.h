// ObjectSingleton: the manager of displays and engine objects.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

class ObjectSingleton : public SingletonOf<ObjectSingleton> {
 public:
  ObjectSingleton()
      : SingletonOf(true, eSingletonInitDeclare::eObjectsSingleton, eSingletonDeclare::eObjectsSingleton) {}

  void InitSingleton() override {}
  void UnInitSingleton() override {}
  bool IsNeedCleanup() override { return false; }
};

}  // namespace client
