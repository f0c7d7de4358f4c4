/*
 * Searches the loaded objects. Names, paths and tags are looked up by walking the tree from the
 * roots, depth first, while components are filtered out of findLoaded(). Nothing is cached, so a
 * search costs time with the size of the scene.
 */
#include "platform/object/find.h"

#include "platform/object/internal.h"

namespace platform {

namespace {

// The first active object, depth first, that `wanted` accepts.
template <class F>
SceneObject* firstActive(const std::vector<Transform*>& among, F&& wanted) {
  for (Transform* t : among) {
    // Skips the whole subtree, as nothing below an inactive object is active.
    if (!t->object().activeInHierarchy()) continue;
    if (wanted(t->object())) return &t->object();
    if (SceneObject* found = firstActive(t->children(), wanted)) return found;
  }
  return nullptr;
}

// Follows the rest of a path through active objects.
SceneObject* follow(const std::vector<Transform*>& among, std::string_view path) {
  const size_t slash = path.find('/');
  for (Transform* t : among) {
    if (!t->object().activeInHierarchy() || t->name() != path.substr(0, slash)) continue;
    if (slash == path.npos) return &t->object();
    // A dead end doesn't stop the search: with two siblings named "Scene", the second is tried
    // when the first has no "Lamp".
    if (SceneObject* found = follow(t->children(), path.substr(slash + 1))) return found;
  }
  return nullptr;
}

}  // namespace

SceneObject* findActive(std::string_view nameOrPath) {
  if (nameOrPath.starts_with('/')) return follow(rootTransforms(), nameOrPath.substr(1));
  const size_t slash = nameOrPath.find('/');
  SceneObject* found = nullptr;
  // The result is ignored, as it is the object where the path begins; `found` holds its end. For
  // "Scene/Lamp" the walk stops at Scene, and Lamp is returned.
  firstActive(rootTransforms(), [&](SceneObject& o) {
    if (o.name() != nameOrPath.substr(0, slash)) return false;
    found = slash == nameOrPath.npos ? &o : follow(o.transform().children(), nameOrPath.substr(slash + 1));
    return found != nullptr;
  });
  return found;
}

SceneObject* findByTag(std::string_view tag) {
  return firstActive(rootTransforms(), [&](SceneObject& o) { return o.tag() == tag; });
}

std::vector<SceneObject*> rootObjects() {
  std::vector<SceneObject*> roots;
  roots.reserve(rootTransforms().size());
  for (Transform* t : rootTransforms()) roots.push_back(&t->object());
  return roots;
}

std::vector<Component*> findActiveComponents(const ClassInfo& type) {
  std::vector<Component*> found;
  for (Object* o : findLoaded(type))
    if (auto* c = as<Component>(o); c && c->activeAndEnabled()) found.push_back(c);
  return found;
}

}  // namespace platform
