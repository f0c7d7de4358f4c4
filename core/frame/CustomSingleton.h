// CustomSingleton: a manager that overrides nothing; it is what scripts make with Singleton.New(auto, update, type).
#pragma once

#include "core/Platform.h"
#include "core/frame/Singleton.h"

namespace platform {
template <class T>
class ClassOf;
}

namespace client {

class CustomSingleton final : public Singleton {
 public:
  using Singleton::Singleton;
  static void describe(ClassOf<CustomSingleton>& c);
};

}  // namespace client
