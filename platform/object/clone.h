// Cloning: a deep copy of a scene object's subtree, or of an asset.
#pragma once

#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform {

// Copies the subtree in one call: order of children and components, layers, own active flags and names stay. References
// to objects inside it point into the copy; others, and assets, are shared. Only saved fields travel, and what
// copiesKnow() names; the rest keeps its constructor's value. The callbacks run after every field is set. With a parent
// the copy keeps its local place there.
SceneObject* clone(const SceneObject& original, Transform* parent = nullptr);

// Copies an asset through its described fields, or as its class's makeCopy() does it.
Object* cloneAsset(const Object& original);

template <class T>
T* clone(const Ref<T>& original, Transform* parent = nullptr) {
  return clone(*original, parent);
}

namespace detail {
void addNote(const ClassInfo& type, Field note);
}

// What an object has noted while it was used, like the look that it goes back to: its copies know it, too, or they
// would note anew what the original shows just then. Stored data don't have it. In describe():
//
//   copiesKnow(c, &UIInput::mDoInit, &UIInput::mDefaultText);
template <class T, class... M, class... C>
void copiesKnow(const ClassOf<T>& c, M C::*... notes) {
  (detail::addNote(c.info, {"", uint32_t(std::bit_cast<ptrdiff_t>(static_cast<M T::*>(notes))), &typeOf<M>(), false}),
   ...);
}

}  // namespace platform
