/*
 * Ties a component to its scene object: the name is the object's while there is one, and the
 * enabled flag takes effect through ObjectAccess.
 */
#include "platform/object/component.h"

#include "platform/object/internal.h"

namespace platform {

void Component::describe(ClassOf<Component>& c) {
  c.name("Component").base<Object>();
  c.open("enabled", &Component::enabled, &Component::setEnabled);
  c.open("object", &Component::owner);
}

SceneObject& Component::object() const {
  if (!owner_) throw NullReference(classInfo().name() + " has no scene object, or is destroyed");
  return *owner_;
}

Transform& Component::transform() const { return object().transform(); }

const std::string& Component::name() const { return owner_ ? owner_->name() : Object::name(); }

void Component::setName(const std::string& name) {
  if (owner_)
    owner_->setName(name);
  else
    Object::setName(name);
}

void Component::setEnabled(bool enabled) {
  enabled_ = enabled;
  // Must follow the assignment, as it compares the flag with the callbacks already run. Setting
  // the same value again therefore runs nothing.
  ObjectAccess::followFlags(*this);
}

bool Component::activeAndEnabled() const { return enabled_ && owner_ && owner_->activeInHierarchy(); }

}  // namespace platform
