/*
 * Finds or adds components by registered class name; names that stand for no component class are
 * passed on to the hooks.
 */
#include "platform/registry/factory.h"

#include "platform/registry/registry.h"

namespace platform {

// A registered class that is no component counts as unknown, so the hooks are asked for it too.
static const ClassInfo* componentClass(const std::string& name) {
  const ClassInfo* found = findClass(name);
  return found && found->isA(classOf<Component>()) ? found : nullptr;
}

Component* getComponent(SceneObject& on, const std::string& className) {
  if (const ClassInfo* type = componentClass(className)) return on.get(*type);
  return componentHooks().get(on, className);
}

Component* addComponent(SceneObject& on, const std::string& className) {
  const ClassInfo* type = componentClass(className);
  if (!type) return componentHooks().add(on, className);
  // A found-only class is looked up, never created here.
  return type->isFoundOnly() ? on.get(*type) : on.add(*type);
}

ComponentHooks& componentHooks() {
  static ComponentHooks hooks;
  return hooks;
}

}  // namespace platform
