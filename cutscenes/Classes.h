#pragma once

namespace client {

// Makes the classes of this folder known by name; called at start.
void registerCutSceneClasses();

}  // namespace client
