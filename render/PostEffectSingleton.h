// PostEffectSingleton: the manager of post effects.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

class PostEffectSingleton : public SingletonOf<PostEffectSingleton> {
 public:
  PostEffectSingleton()
      : SingletonOf(true, eSingletonInitDeclare::ePostEffectSingleton, eSingletonDeclare::ePostEffectSingleton) {}

  void InitSingleton() override {}
  void UnInitSingleton() override {}
};

}  // namespace client
