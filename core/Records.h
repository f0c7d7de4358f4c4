// Lets scripts look into the program objects that they are given: records, rows of tables, resources, cameras ...
//
//   RECORD_FOR_SCRIPTS(Resource, ResID, GetResInfo, IsLoaded)
//   RECORD_FOR_SCRIPTS_OF(TextureResource, Resource, GetTexture)   // and all that Resource has
//   registerRecords<Resource, TextureResource>();                  // bases first
//
// The members are named as for FOR_SCRIPTS.
#pragma once

#include "core/Classes.h"
#include "platform/registry/outside.h"

namespace client {

// Those of core, the bases of others.
void registerCoreRecords();

template <class T>
struct Record;

// With more than a list of names:  DESCRIBE_RECORD(Resource, LeakTracker) { c.name("Resource"); ... }
#define DESCRIBE_RECORD(T, B)            \
  template <>                            \
  struct Record<T> {                     \
    using Base = B;                      \
    static void describe(ClassOf<T>& c); \
  };                                     \
  inline void Record<T>::describe(ClassOf<T>& c)
#define RECORD_FOR_SCRIPTS_OF(T, B, ...) \
  DESCRIBE_RECORD(T, B) {                \
    c.name(#T);                          \
    FOR_SCRIPTS(__VA_ARGS__)             \
  }
#define RECORD_FOR_SCRIPTS(T, ...) RECORD_FOR_SCRIPTS_OF(T, void, __VA_ARGS__)

// Takes classes that describe themselves, too: then their names are known.
template <class... T>
void registerRecords() {
  const auto add = []<class R>(std::type_identity<R>) {
    if constexpr (platform::detail::Described<R>)
      registerClass<R>();
    else
      describeOutside<R, typename Record<R>::Base>(&Record<R>::describe);
  };
  (add(std::type_identity<T>()), ...);
}

}  // namespace client
