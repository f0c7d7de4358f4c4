// PrivateCopy: an asset that a component copied for itself, as a renderer does with its material. It ends with this.
// One that others hold by then (a clone draws with it) ends in the frame in which nobody does any more.
//
//   PrivateCopy<Mesh> own(create<Mesh>(*shared));
#pragma once

#include <utility>

#include "platform/object/object.h"

namespace platform {

void endWhenUnused(Ref<Object> asset);

template <class T>
class PrivateCopy {
 public:
  PrivateCopy() = default;
  explicit PrivateCopy(T* copy) : copy_(copy) {}
  PrivateCopy(PrivateCopy&&) = default;
  PrivateCopy& operator=(PrivateCopy other) {
    std::swap(copy_, other.copy_);
    return *this;
  }
  ~PrivateCopy() { endWhenUnused(std::move(copy_)); }

  T* get() const { return static_cast<T*>(copy_.get()); }

 private:
  Ref<Object> copy_;
};

}  // namespace platform
