// UIObjectFactory: makes the objects of the interface that are joined from several.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

class UIObjectFactory : public SingletonOf<UIObjectFactory> {
 public:
  UIObjectFactory() : SingletonOf(true, eSingletonInitDeclare::eUIObjectFactory, eSingletonDeclare::eUIObjectFactory) {}

  void InitSingleton() override {}
  void UnInitSingleton() override {}
};

}  // namespace client
