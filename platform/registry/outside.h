// Descriptions of classes that have no describe() of their own, written beside those who need them: scripts and tools
// can then look into objects of such a class, by what they were made as. As parameters and stored fields they stay
// unknown.
//
//   describeOutside<CameraWorld>([](ClassOf<CameraWorld>& c) { c.name("CameraWorld").msg("GetFar", ...); });
//   describeOutside<PhotoCameraWorld, CameraWorld>(...);  // with all that its base has, which was described before
#pragma once

#include "platform/registry/registry.h"

namespace platform {

template <class T>
struct Outside;

// What holds the description; it may build one as any ClassOf may.
template <class T>
class ClassOf<Outside<T>> {
 public:
  static inline ClassInfo info;

  template <class Base>
  static void build(void (*describe)(ClassOf<T>&)) {
    static_assert(!detail::Described<T>, "this class describes itself");
    if (!info.name().empty()) return;
    info.lineage_ = {&info};
    info.size_ = sizeof(T);
    if constexpr (!std::is_void_v<Base>) {
      detail::checkBase<Base, T>();
      info.inherit(infoOf<Base>());
    }
    if constexpr (std::is_polymorphic_v<T>)
      info.typeOfInstance_ = [](const void* self) -> const std::type_info& {
        return typeid(*static_cast<const T*>(self));
      };
    ClassOf<T> c(info);
    describe(c);
    info.finish(typeid(T));
    registerClass(info);
  }

 private:
  template <class Base>
  static const ClassInfo& infoOf() {
    if constexpr (detail::Described<Base>) {
      return classOf<Base>();
    } else {
      const ClassInfo& base = ClassOf<Outside<Base>>::info;
      if (base.name().empty()) throw Error(std::string("a base is described too late: ") + typeid(Base).name());
      return base;
    }
  }
};

template <class T, class Base = void>
void describeOutside(void (*describe)(ClassOf<T>&)) {
  ClassOf<Outside<T>>::template build<Base>(describe);
}

}  // namespace platform
