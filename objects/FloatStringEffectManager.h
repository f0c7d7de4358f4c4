// FloatStringEffectManager: the manager of floating texts.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

class FloatStringEffectManager : public SingletonOf<FloatStringEffectManager> {
 public:
  FloatStringEffectManager()
      : SingletonOf(true, eSingletonInitDeclare::eFloatStringEffectManager,
                    eSingletonDeclare::eFloatStringEffectManager) {}

  void InitSingleton() override {}
  void UnInitSingleton() override {}
};

}  // namespace client
