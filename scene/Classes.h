// The classes of this folder that are found by name.
#pragma once

namespace client {

void registerSceneClasses();

}  // namespace client
