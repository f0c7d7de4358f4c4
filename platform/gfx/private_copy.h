// Assets that a component copied for itself: a renderer's material, a filter's mesh.
#pragma once

#include "platform/object/object.h"

namespace platform {

// Ends the copy together with its owner. One that somebody else holds by now (a clone draws with it) lives on until
// nobody does.
template <class T>
void endPrivateCopy(Ref<T>& copy) {
  constexpr uint32_t ownAndThis = 2;  // the object counts itself
  if (copy && copy.block()->uses <= ownAndThis) destroyNow(copy);
  copy = nullptr;
}

}  // namespace platform
