/*
 * Builds the nodes of the scene tree, switches them on and off, gives them components and searches
 * those up and down the tree. A node's component list begins with its transform, and the tree
 * exists only in the parent and child links of the transforms, so each walk over the hierarchy
 * goes through them. Roots have no parent to list them and stand in one shared list instead. What
 * follows from a change of activity is left to ObjectAccess.
 */
#include "platform/object/scene_object.h"

#include "platform/object/internal.h"

namespace platform {

// Allocated once and not freed, so the list is still there for whatever runs during static
// destruction.
std::vector<Transform*>& rootTransforms() {
  static auto* roots = new std::vector<Transform*>;
  return *roots;
}

SceneObject::SceneObject() {
  transform_ = create<Transform>();
  transform_->owner_ = this;
  transform_->state_ = ObjectAccess::Created;
  components_.reserve(3);  // few have more, and less saves no memory
  components_.push_back(transform_);
}

SceneObject::~SceneObject() = default;

SceneObject* SceneObject::make(const std::string& name) {
  auto* object = create<SceneObject>();
  object->setName(name);
  // The constructor enters the transform in no list; without this line the sibling functions would
  // not find it.
  rootTransforms().push_back(object->transform_);
  return object;
}

void SceneObject::describe(ClassOf<SceneObject>& c) {
  c.name("SceneObject").base<Object>();
  c.open("active", &SceneObject::active, &SceneObject::setActive);
  c.open("activeInHierarchy", &SceneObject::activeInHierarchy);
  c.open("layer", &SceneObject::layer, &SceneObject::setLayer);
  c.open("tag", &SceneObject::tag, &SceneObject::setTag);
  c.open("transform", &SceneObject::transform);
  c.fn("Destroy", +[](SceneObject* object) { destroy(object); });
}

void SceneObject::setActive(bool active) {
  if (active_ == active) return;
  // The flag changes first, since followActivity() is handed the object but not the new value.
  active_ = active;
  ObjectAccess::followActivity(*this);
}

void SceneObject::setLayer(int layer) {
  // Checked before anything is written: a bad number in setLayerOfAll() throws at the top node,
  // with no child changed.
  if (layer < 0 || layer > 31) throw OutOfRange("layer " + std::to_string(layer) + " of " + name());
  layer_ = layer;
}

void SceneObject::setLayerOfAll(int layer) {
  setLayer(layer);
  for (Transform* child : transform_->children()) child->object().setLayerOfAll(layer);
}

void SceneObject::keepAcrossScenes() {
  if (transform_->parent())
    logWarning("only a root can be kept when scenes change: " + transform_->path());
  else
    kept_ = true;
}

Component* SceneObject::add(const ClassInfo& type) {
  if (ObjectAccess::ending(*this)) throw Error("adding " + type.name() + " to an object that is destroyed: " + name());
  if (!type.isA(classOf<Component>())) throw InvalidCast(type.name() + " is no component");
  // A Transform is turned away like a class that make() cannot build, which keeps it at one for
  // each object.
  Object* made = &type == &classOf<Transform>() ? nullptr : type.make();
  if (!made) return nullptr;
  auto* component = static_cast<Component*>(made);
  component->owner_ = this;
  components_.push_back(component);
  // Owner and list entry are set before this, so callbacks can already reach the object and find
  // the component on it.
  if (activeInHierarchy_) ObjectAccess::wake(*component);
  return component;
}

Component* SceneObject::get(const ClassInfo& type) const {
  for (Component* c : components_)
    if (c->classInfo().isA(type)) return c;
  return nullptr;
}

void SceneObject::collect(const ClassInfo& type, bool inactiveToo, bool onlyFirst, std::vector<Component*>& out) const {
  if (!inactiveToo && !activeInHierarchy_) return;
  for (Component* c : components_)
    if (c->classInfo().isA(type)) {
      out.push_back(c);
      if (onlyFirst) return;
    }
  for (Transform* child : transform_->children()) {
    child->object().collect(type, inactiveToo, onlyFirst, out);
    // A filled list is the sign to stop, so with onlyFirst the caller must pass `out` empty.
    if (onlyFirst && !out.empty()) return;
  }
}

void SceneObject::collectUp(const ClassInfo& type, bool inactiveToo, bool onlyFirst,
                            std::vector<Component*>& out) const {
  for (const Transform* t = transform_; t; t = t->parent()) {
    // Goes on instead of stopping, because an ancestor of an inactive node may well be active.
    if (!inactiveToo && !t->object().activeInHierarchy_) continue;
    for (Component* c : t->object().components_)
      if (c->classInfo().isA(type)) {
        out.push_back(c);
        if (onlyFirst) return;
      }
  }
}

static constexpr std::pair<int, std::string_view> layers[] = {{0, "Default"}, {5, "UI"}, {18, "Posteffect"}};

int layerByName(std::string_view name) {
  for (const auto& [number, text] : layers)
    if (text == name) return number;
  return -1;
}

std::string_view layerName(int layer) {
  for (const auto& [number, text] : layers)
    if (number == layer) return text;
  return "";
}

}  // namespace platform
