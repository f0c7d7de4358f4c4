// The classes of this folder that are found by name.
#pragma once

namespace client {

void registerSceneClasses();
// Those of its sub-folders, which that calls.
void registerSceneBehaviourClasses();

}  // namespace client
