#include "luabridge/Widgets.h"

namespace client {

UiDirectory& uiDirectory() {
  static UiDirectory directory;
  return directory;
}

Component* UiAddress::widget(const ClassInfo& demanded, Guard guard) const {
  const std::string address = std::to_string(findId) + ", " + std::to_string(componentId);
  if (!uiDirectory().exists(findId)) {
    if (guard != Guard::None) return nullptr;
    throw NullReference("there is no interface " + address);
  }
  Component* part = uiDirectory().component(findId, componentId);
  if (part && part->classInfo().isA(demanded)) return part;
  if (guard == Guard::Both) return nullptr;
  throw NullReference(part ? address + " is a " + part->classInfo().name() + ", no " + demanded.name()
                           : "there is no part " + address);
}

SceneObject* UiAddress::node(RootIds roots) const {
  const bool isRoot = componentId == 0 || componentId == -1 || (roots == RootIds::BelowOne && componentId < 1);
  return isRoot ? uiDirectory().root(findId) : uiDirectory().node(findId, componentId);
}

}  // namespace client
