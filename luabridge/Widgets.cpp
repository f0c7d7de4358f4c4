#include "luabridge/Widgets.h"

namespace client {

UiDirectory& uiDirectory() {
  static UiDirectory directory;
  return directory;
}

std::string UiAddress::text() const { return std::to_string(findId) + ", " + std::to_string(componentId); }

Component* UiAddress::widget(const ClassInfo& demanded, Guard guard) const {
  if (!uiDirectory().exists(findId)) {
    if (guard != Guard::None) return nullptr;
    throw NullReference("there is no interface " + text());
  }
  Component* part = uiDirectory().component(findId, componentId);
  if (part && part->classInfo().isA(demanded)) return part;
  if (guard == Guard::Both) return nullptr;
  throw NullReference(part ? text() + " is a " + part->classInfo().name() + ", no " + demanded.name()
                           : "there is no part " + text());
}

SceneObject* UiAddress::node(RootIds roots, Guard guard) const {
  const bool isRoot = componentId == 0 || componentId == -1 || (roots == RootIds::BelowOne && componentId < 1);
  SceneObject* found = isRoot ? uiDirectory().root(findId) : uiDirectory().node(findId, componentId);
  if (found || guard == Guard::Both) return found;
  if (uiDirectory().exists(findId)) throw NullReference("there is no node " + text());
  if (guard == Guard::None) throw NullReference("there is no interface " + text());
  return nullptr;
}

}  // namespace client
