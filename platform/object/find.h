// Looking for scene objects and components in everything that is loaded.
#pragma once

#include <string_view>
#include <vector>

#include "platform/object/scene_object.h"

namespace platform {

// The first active object of this name or path ("Scene/Lamp"; a leading "/" starts at a root), or nullptr.
SceneObject* findActive(std::string_view nameOrPath);
SceneObject* findByTag(std::string_view tag);

// Roots in order; inactive ones too.
std::vector<SceneObject*> rootObjects();

// Enabled components on active objects, of this class or derived from it, in order of creation.
std::vector<Component*> findActiveComponents(const ClassInfo& type);
// Everything loaded of this class, inactive objects, disabled components and assets too.
std::vector<Object*> findLoaded(const ClassInfo& type);

template <class T>
std::vector<T*> findActiveComponents() {
  return detail::typed<T>(findActiveComponents(classOf<T>()));
}

template <class T>
std::vector<T*> findLoaded() {
  std::vector<T*> found;
  for (Object* o : findLoaded(classOf<T>())) found.push_back(static_cast<T*>(o));
  return found;
}

}  // namespace platform
