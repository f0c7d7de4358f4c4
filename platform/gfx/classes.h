#pragma once

namespace platform {

// Makes the graphics' classes findable by name. Called at start.
void registerGraphicsClasses();

}  // namespace platform
