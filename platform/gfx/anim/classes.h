#pragma once

namespace platform {

// Makes the classes of this folder known by name, and materials known to clips; called at start.
void registerAnimClasses();

}  // namespace platform
