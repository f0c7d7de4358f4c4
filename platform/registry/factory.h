// Components by class name: what templates, trees and scripts use, who know a class only by its registered name.
#pragma once

#include <string>

#include "platform/base/delegate.h"
#include "platform/object/scene_object.h"

namespace platform {

// The first component of this class or one derived from it, or nullptr.
Component* getComponent(SceneObject& on, const std::string& className);
// A new component of this class; nullptr for an abstract class. Of a class described as foundOnly() the one that is
// there.
Component* addComponent(SceneObject& on, const std::string& className);

// Asked for names under which no component class is registered; none are set at the start.
struct ComponentHooks {
  Delegate<Component*(SceneObject&, const std::string&)> get, add;
};
ComponentHooks& componentHooks();

}  // namespace platform
