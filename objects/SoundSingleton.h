// SoundSingleton: the manager of sounds and voices.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

class SoundSingleton : public SingletonOf<SoundSingleton> {
 public:
  SoundSingleton() : SingletonOf(true, eSingletonInitDeclare::eSoundSinleton, eSingletonDeclare::eSoundSinleton) {}

  void InitSingleton() override {}
  void UnInitSingleton() override {}
  bool IsNeedCleanup() override { return false; }
};

}  // namespace client
