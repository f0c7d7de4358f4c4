// SceneObject: a named node of the world with a transform and components. Its transform's parent places it in the tree.
#pragma once

#include <string_view>
#include <vector>

#include "platform/object/component.h"

namespace platform {

class SceneObject final : public Object {
 public:
  // A new active root: identity transform, layer 0. It survives the frame that made it without any reference.
  static SceneObject* make(const std::string& name);

  Transform& transform() const { return *transform_; }

  // Its own flag, and whether all ancestors are active too. Setting it runs the callbacks of the subtree in the call.
  bool active() const { return active_; }
  bool activeInHierarchy() const { return activeInHierarchy_; }
  void setActive(bool active);

  // 0..31; setting it leaves children as they are.
  int layer() const { return layer_; }
  void setLayer(int layer);
  // For the whole subtree, inactive nodes included.
  void setLayerOfAll(int layer);

  const std::string& tag() const { return tag_; }
  void setTag(const std::string& tag) { tag_ = tag; }

  // Keeps this root when its scene is unloaded.
  void keepAcrossScenes();
  bool keptAcrossScenes() const { return kept_; }

  // Adds a component. On an active object its onCreated and onEnabled run inside this call, before the caller can set
  // fields; on an inactive one they wait for the first activation. Throws when the object is being destroyed.
  template <class T>
  T& add();
  // The same by registered class; nullptr for an abstract one, and for Transform: there is exactly one.
  Component* add(const ClassInfo& type);

  // The first component of this class or one derived from it, or nullptr.
  template <class T>
  T* get() const;
  Component* get(const ClassInfo& type) const;
  // In component order.
  template <class T>
  std::vector<T*> getAll() const;
  // Itself first, then depth first.
  template <class T>
  T* getInChildren(bool inactiveToo = false) const;
  template <class T>
  std::vector<T*> getAllInChildren(bool inactiveToo = false) const;
  // Itself, then the nearest ancestor.
  template <class T>
  T* getInParent(bool inactiveToo = false) const;
  template <class T>
  std::vector<T*> getAllInParent(bool inactiveToo = false) const;
  template <class T>
  T& findOrAdd();

  // All components in order, the transform first. Plain pointers: valid until the end of the frame.
  const std::vector<Component*>& components() const { return components_; }

  static void describe(ClassOf<SceneObject>& c);

 private:
  friend struct ObjectAccess;
  friend class Transform;
  template <class T, class... A>
  friend T* create(A&&... args);
  SceneObject();
  ~SceneObject() override;

  void collect(const ClassInfo& type, bool inactiveToo, bool onlyFirst, std::vector<Component*>& out) const;
  void collectUp(const ClassInfo& type, bool inactiveToo, bool onlyFirst, std::vector<Component*>& out) const;

  std::vector<Component*> components_;
  Transform* transform_ = nullptr;
  std::string tag_ = "Untagged";
  int32_t layer_ = 0;
  bool active_ = true, activeInHierarchy_ = true, kept_ = false;
};

// Names of layers; -1 and "" when there is none.
int layerByName(std::string_view name);
std::string_view layerName(int layer);

namespace detail {
template <class T>
std::vector<T*> typed(std::vector<Component*> list) {
  std::vector<T*> out;
  out.reserve(list.size());
  for (Component* c : list) out.push_back(static_cast<T*>(c));
  return out;
}
}  // namespace detail

template <class T>
T& SceneObject::add() {
  static_assert(std::is_default_constructible_v<T>, "components are made without arguments");
  static_assert(!std::is_same_v<T, Transform>, "every object has its one transform");
  return static_cast<T&>(*add(classOf<T>()));
}
template <class T>
T* SceneObject::get() const {
  return static_cast<T*>(get(classOf<T>()));
}
template <class T>
std::vector<T*> SceneObject::getAll() const {
  std::vector<T*> out;
  for (Component* c : components_)
    if (c->template is<T>()) out.push_back(static_cast<T*>(c));
  return out;
}
template <class T>
T* SceneObject::getInChildren(bool inactiveToo) const {
  std::vector<Component*> found;
  collect(classOf<T>(), inactiveToo, true, found);
  return found.empty() ? nullptr : static_cast<T*>(found[0]);
}
template <class T>
std::vector<T*> SceneObject::getAllInChildren(bool inactiveToo) const {
  std::vector<Component*> found;
  collect(classOf<T>(), inactiveToo, false, found);
  return detail::typed<T>(std::move(found));
}
template <class T>
T* SceneObject::getInParent(bool inactiveToo) const {
  std::vector<Component*> found;
  collectUp(classOf<T>(), inactiveToo, true, found);
  return found.empty() ? nullptr : static_cast<T*>(found[0]);
}
template <class T>
std::vector<T*> SceneObject::getAllInParent(bool inactiveToo) const {
  std::vector<Component*> found;
  collectUp(classOf<T>(), inactiveToo, false, found);
  return detail::typed<T>(std::move(found));
}
template <class T>
T& SceneObject::findOrAdd() {
  T* found = get<T>();
  return found ? *found : add<T>();
}

}  // namespace platform
