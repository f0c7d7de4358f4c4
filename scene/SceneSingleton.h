// SceneSingleton: the manager of maps.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

class SceneSingleton : public SingletonOf<SceneSingleton> {
 public:
  SceneSingleton() : SingletonOf(true, eSingletonInitDeclare::eSceneSingleton, eSingletonDeclare::eSceneSingleton) {}

  void InitSingleton() override {}
  void UnInitSingleton() override {}
};

}  // namespace client
