// Cloning: a deep copy of a scene object's subtree, or of an asset.
#pragma once

#include "platform/object/scene_object.h"
#include "platform/object/transform.h"

namespace platform {

// Copies the subtree in one call: order of children and components, layers, own active flags and names stay. References
// to objects inside it point into the copy; others, and assets, are shared. Only described saved fields travel, the
// rest keeps its constructor's value. The callbacks run after every field is set. With a parent the copy keeps its
// local place there.
SceneObject* clone(const SceneObject& original, Transform* parent = nullptr);

// Copies an asset through its described fields, or as its class's makeCopy() does it.
Object* cloneAsset(const Object& original);

template <class T>
T* clone(const Ref<T>& original, Transform* parent = nullptr) {
  return clone(*original, parent);
}

}  // namespace platform
