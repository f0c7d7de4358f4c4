// CutScenesSingleton: the manager of cutscenes.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

class CutScenesSingleton : public SingletonOf<CutScenesSingleton> {
 public:
  CutScenesSingleton()
      : SingletonOf(true, eSingletonInitDeclare::eCutScenesSingleton, eSingletonDeclare::eCutScenesSingleton) {}

  void InitSingleton() override {}
  void UnInitSingleton() override {}
};

}  // namespace client
