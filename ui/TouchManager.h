// TouchManager: the manager of touches.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

class TouchManager : public SingletonOf<TouchManager> {
 public:
  TouchManager() : SingletonOf(true, eSingletonInitDeclare::eTouchManager, eSingletonDeclare::eTouchManager) {}

  void InitSingleton() override {}
  void UnInitSingleton() override {}
};

}  // namespace client
