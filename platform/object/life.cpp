// The life of components and scene objects: which callback runs when.
#include <algorithm>

#include "platform/object/internal.h"
#include "platform/object/routine.h"

namespace platform {

void ObjectAccess::wake(Component& c) {
  if (ending(c) || !c.owner_ || !c.owner_->activeInHierarchy_) return;
  if (!(c.state_ & Created)) {
    c.state_ |= Created | Creating;
    guarded(c, "onCreated", [&] { c.onCreated(); });
    c.state_ &= uint8_t(~Creating);
  }
  followFlags(c);
}

void ObjectAccess::followFlags(Component& c) {
  // Until onCreated is through nothing else runs; wake() comes back here after it.
  if (!c.owner_ || !(c.state_ & Created) || (c.state_ & Creating)) return;
  const bool wanted = c.enabled_ && c.owner_->activeInHierarchy_ && !ending(c);
  if (wanted == bool(c.state_ & Enabled)) return;
  if (wanted) {
    c.state_ |= Enabled;
    join(c);
    guarded(c, "onEnabled", [&] { c.onEnabled(); });
  } else {
    c.state_ &= uint8_t(~Enabled);
    leave(c);
    guarded(c, "onDisabled", [&] { c.onDisabled(); });
  }
}

void ObjectAccess::followActivity(SceneObject& top) {
  const Transform* parent = top.transform_->parent_;
  const bool active = top.active_ && (!parent || parent->owner_->activeInHierarchy_);
  if (active == top.activeInHierarchy_) return;
  // The whole subtree changes at once, then the callbacks run, parents first. They may change anything again.
  std::vector<Component*> components;
  auto flip = [&](auto& self, SceneObject& o) -> void {
    o.activeInHierarchy_ = active;
    components.insert(components.end(), o.components_.begin() + 1, o.components_.end());
    for (Transform* child : o.transform_->children_)
      if (child->owner_->active_) self(self, *child->owner_);
  };
  flip(flip, top);
  for (Component* c : components) active ? wake(*c) : followFlags(*c);
}

void ObjectAccess::endTree(SceneObject& top) {
  std::vector<SceneObject*> objects;
  std::vector<Component*> components;
  auto mark = [&](auto& self, SceneObject& o) -> void {
    if (ending(o)) return;  // from a callback of a part that is ending already, and ends by itself
    o.life_ |= Dying;
    objects.push_back(&o);
    for (Component* c : o.components_)
      if (!ending(*c)) {
        c->life_ |= Dying;
        components.push_back(c);
      }
    for (Transform* child : o.transform_->children_) self(self, *child->owner_);
  };
  mark(mark, top);

  for (Component* c : components) followFlags(*c);
  for (Component* c : components) endCallbacks(*c);

  detach(*top.transform_);
  for (Component* c : components) {
    c->owner_ = nullptr;
    bury(*c);
  }
  for (SceneObject* o : objects) {
    // A part that is ending by itself, further up in the calls, stays whole until then.
    for (Transform* child : std::vector<Transform*>(o->transform_->children_))
      if (!(child->life_ & Dead)) place(*child, nullptr);
    o->activeInHierarchy_ = false;
    bury(*o);
  }
}

void ObjectAccess::endComponent(Component& c) {
  c.life_ |= Dying;
  followFlags(c);
  endCallbacks(c);
  if (c.owner_) std::erase(c.owner_->components_, &c);
  c.owner_ = nullptr;
  bury(c);
}

void ObjectAccess::endCallbacks(Component& c) {
  if (c.state_ & Created) guarded(c, "onDestroyed", [&] { c.onDestroyed(); });
  // While it still reaches its object: the routines' locals may want it.
  if (c.state_ & HasRoutines) endRoutines(c);
  if (c.state_ & HasInvokes) endInvokes(c);
}

}  // namespace platform
