// LanguageSingleton: the manager of the game's languages.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

class LanguageSingleton : public SingletonOf<LanguageSingleton> {
 public:
  LanguageSingleton()
      : SingletonOf(true, eSingletonInitDeclare::eLanguageSingleton, eSingletonDeclare::eLanguageSingleton) {}

  void InitSingleton() override {}
  void UnInitSingleton() override {}
};

}  // namespace client
